#pragma once
#include "app/loader/loader_screen.h"

class Application;
class IOnLoadProgressSubscriber;

// The root of the bootstrap scene, which stays beside the game's for the life of the program. Loads the
// groups of steps on its children; when that fails, the player may try again.
class GameBootstrap : public Component {
 public:
  REFLECT(GameBootstrap, loaderScreen)
  static inline Event<> ApplicationLoaded;

  void Construct(Services& services) override;
  void OnStart() override { Start(Load()); }

 private:
  Task<> Load();
  Task<bool> TryLoading();

  Ref<LoaderScreen> loaderScreen;
  IOnLoadProgressSubscriber* progressSubscriber_ = nullptr;
  Application* application_ = nullptr;
};
