/*
 * Starts the game and turns a failure into an exit code. The options come first, then the
 * Application, then the bindings in its services, and only then the first scene, so that what it
 * asks of the services is already bound. Run's result is the exit code; an exception from these
 * steps ends in a message and the code 1.
 */
#include <iostream>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "app/gallery.h"
#include "backend/profile/application_identity.h"
#include "engine/log.h"
#include "engine/platform/application.h"
#include "engine/platform/message_box.h"
#include "engine/scene/template.h"

namespace {
void TellWhenNothingIsSaved(const LaunchOptions& options) {
  if (Files::CanWriteData()) return;
  const auto text = fmt::format("You can play, but nothing will be saved: the folder {} can't be written to.",
                                Files::DataFolder().string());
  LogWarning("{}", text);
  if (!options.headless) ShowMessageBox(MessageKind::Warning, options.title, text);
}
constexpr std::string_view kGallery = "--gallery";

void LoadFirstScene(Application& application, const LaunchOptions& options) {
  application.GetWorld().LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
  ApplicationIdentity::PrintVersion();
  for (const auto& word : options.rest) {
    if (!word.starts_with(kGallery)) continue;
    if (options.headless) PrepareRecord();
    // What follows the sign is the folder: --gallery=shots gives shots, since 9 letters and the =
    // are cut. A bare --gallery is only 9 long, so min keeps substr from throwing and the folder
    // is empty.
    Detach(ShowGallery(application, word.substr(std::min(word.size(), kGallery.size() + 1))));
  }
}
}  // namespace

int main(int count, char** arguments) {
  // Parsed outside the try, so that the catch can still read headless and title.
  const auto options = LaunchOptions::Parse(
      count, arguments,
      {{std::string(kGallery), "every screen and popup in turn; --gallery=FOLDER leaves pictures there"}});
  try {
    Application application(options);
    TellWhenNothingIsSaved(options);
    MainInstaller::InstallBindings(application.GetServices());
    ServicesInstaller::InstallBindings(application.GetServices());
    LoadFirstScene(application, options);
    return application.Run();
  } catch (const std::exception& e) {
    std::cerr << "The game can't go on: " << e.what() << "\n";
    if (!options.headless) ShowMessageBox(MessageKind::Error, options.title, e.what());
    return 1;
  }
}
