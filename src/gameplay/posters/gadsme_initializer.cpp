/*
 * Hands the main camera to the billboard service once the game is loaded, and only then marks it
 * ready, so that it isn't ready without a camera.
 */
#include "gameplay/posters/gadsme_initializer.h"

#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "services/ads/posters/gadsme_service.h"

template struct Registered<GadsmeInitializer>;

void GadsmeInitializer::Construct(Services& services) {
  Listen(GameManager::OnGamePostLoad, [service = &services.Get<IGadsmeService>()] {
    service->SetTargetCamera(CameraController::Instance()->MainCamera());
    service->SetReady(true);
  });
}
