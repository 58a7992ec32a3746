#include <SDL_messagebox.h>

#include <iostream>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "app/gallery.h"
#include "engine/platform/application.h"
#include "engine/scene/template.h"

namespace {
constexpr std::string_view kGallery = "--gallery";

void LoadFirstScene(Application& application, const LaunchOptions& options) {
  application.GetWorld().LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
  for (const auto& word : options.rest) {
    if (!word.starts_with(kGallery)) continue;
    if (options.headless) SkipLessons();
    Detach(ShowGallery(application, word.substr(std::min(word.size(), kGallery.size() + 1))));
  }
}
}  // namespace

int main(int count, char** arguments) {
  const auto options = LaunchOptions::Parse(
      count, arguments,
      {{std::string(kGallery), "every screen and popup in turn; --gallery=FOLDER leaves pictures there"}});
  try {
    Application application(options);
    MainInstaller::InstallBindings(application.GetServices());
    ServicesInstaller::InstallBindings(application.GetServices());
    LoadFirstScene(application, options);
    return application.Run();
  } catch (const std::exception& e) {
    std::cerr << "The game can't go on: " << e.what() << "\n";
    if (!options.headless) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(), e.what(), nullptr);
    return 1;
  }
}
