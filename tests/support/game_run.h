#pragma once
#include <thread>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "core/gui/gui_screen_manager.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"

// One start of the whole program, from the bootstrap scene to the menu.
struct GameRun {
  Services services;
  World world{services};
  double secondsToMenu = 0;

  explicit GameRun(bool goesToMenu = true) {
    MainInstaller::InstallBindings(services);
    ServicesInstaller::InstallBindings(services);
    world.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    if (goesToMenu) GoToMenu();
  }
  void GoToMenu() {
    const double start = Clock::Main().UnscaledNow();
    StepUntil([] {
      const auto screens = GUIScreenManager::InstanceIfExist();
      const auto* menu = screens ? screens->ScreenByType(GUIScreenType::Menu) : nullptr;
      return menu && menu->IsShown();
    });
    secondsToMenu = Clock::Main().UnscaledNow() - start;
  }
  // The game's time runs faster than ours: a peer gets a moment for its answer.
  bool StepUntil(const std::function<bool()>& condition, double seconds = 100) {
    for (int i = 0; i < seconds * 60 && !condition(); ++i) {
      world.Step();
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return condition();
  }
};
