#include <SDL_messagebox.h>

#include <iostream>

#include "engine/platform/application.h"
#include "engine/scene/template.h"

int main(int count, char** arguments) {
  const auto options = LaunchOptions::Parse(count, arguments);
  try {
    Application application(options);
    application.GetWorld().LoadScene(*Asset<Template>("templates/playground/scene.json"));
    return application.Run();
  } catch (const std::exception& e) {
    std::cerr << "The game can't go on: " << e.what() << "\n";
    if (!options.headless) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(), e.what(), nullptr);
    return 1;
  }
}
