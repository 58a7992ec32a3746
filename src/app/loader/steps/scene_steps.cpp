/*
 * Steps that show the splash, hide it, and put the game scene into the world; each then gives up
 * one frame.
 */
#include "app/loader/steps/scene_steps.h"

#include "app/loader/loader_screen.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

template struct Registered<ShowLoaderScreenLoadingStep>;
template struct Registered<HideLoaderScreenLoadingStep>;
template struct Registered<GameSceneLoadingStep>;

Task<> ShowLoaderScreenLoadingStep::LoadStepInternal() {
  loaderScreen->Show();
  co_await NextFrame();
}
Task<> HideLoaderScreenLoadingStep::LoadStepInternal() {
  // The step ends a frame later and doesn't wait for OnLoaderHide.
  loaderScreen->Hide();
  co_await NextFrame();
}
Task<> GameSceneLoadingStep::LoadStepInternal() {
  // A _sceneName of "Game" loads templates/scenes/Game.json.
  GetWorld().Instantiate(*Asset<Template>("templates/scenes/" + _sceneName + ".json"));
  co_await NextFrame();
}
