#pragma once
#include "engine/scene/component.h"

class RemoteConfigService;

// Keeps what stands beside the result only for players who get posters there.
class FirebaseRemoteConfigSceneObjectActuator : public Component {
 public:
  REFLECT(FirebaseRemoteConfigSceneObjectActuator, (GadsmeFinishLevel, .remote = "GadsmeFinishLevel"))
  void Construct(Services& services) override;
  void OnStart() override;

 private:
  int GadsmeFinishLevel = 0;
  RemoteConfigService* remote_ = nullptr;
};
