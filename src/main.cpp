#include <iostream>

#include "engine/platform/application.h"
#include "engine/scene/template.h"

int main(int count, char** arguments) {
  try {
    Application application(Application::ParseArguments(count, arguments));
    application.GetWorld().LoadScene(*Asset<Template>("templates/playground/scene.json"));
    return application.Run();
  } catch (const std::exception& e) {
    std::cerr << "The game can't go on: " << e.what() << "\n";
    return 1;
  }
}
