#include <iostream>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "app/gallery.h"
#include "engine/platform/application.h"
#include "engine/scene/template.h"

int main(int count, char** arguments) {
  try {
    const auto options = Application::ParseArguments(
        count, arguments,
        {{"--playground", "a throw without the game around it"},
         {"--gallery", "every screen and popup in turn; --gallery=FOLDER leaves pictures there"}});
    Application application(options);
    MainInstaller::InstallBindings(application.GetServices());
    ServicesInstaller::InstallBindings(application.GetServices());
    std::string scene = "templates/scenes/bootstrap.json";
    for (const auto& word : options.rest) {
      if (word == "--playground") scene = "templates/playground/scene.json";
      if (word.starts_with("--gallery")) Detach(ShowGallery(application, word.substr(std::min(word.size(), 10ul))));
    }
    application.GetWorld().LoadScene(*Asset<Template>(scene));
    return application.Run();
  } catch (const std::exception& e) {
    std::cerr << "The game can't go on: " << e.what() << "\n";
    return 1;
  }
}
