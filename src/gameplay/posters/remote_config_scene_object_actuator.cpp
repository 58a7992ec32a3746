/*
 * Removes its node at the start unless enough matches are finished for the remote poster level.
 */
#include "gameplay/posters/remote_config_scene_object_actuator.h"

#include "engine/scene/node.h"
#include "engine/scene/services.h"
#include "gameplay/posters/poster_level.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<FirebaseRemoteConfigSceneObjectActuator>;

void FirebaseRemoteConfigSceneObjectActuator::Construct(Services& services) {
  remote_ = &services.Get<RemoteConfigService>();
}
void FirebaseRemoteConfigSceneObjectActuator::OnStart() {
  remote_->Bind(*this);
  // Needs the bound value: the default of 0 would remove the node for everyone. When the level is
  // reached, just this component goes.
  IsPosterLevelReached(GadsmeFinishLevel) ? Destroy() : GetNode().Destroy();
}
