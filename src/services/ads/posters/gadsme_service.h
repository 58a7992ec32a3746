#pragma once
#include "engine/scene/event.h"

class Camera;
class GadsmeSdk;

// Ads on billboards inside the world.
class IGadsmeService {
 public:
  virtual ~IGadsmeService() = default;
  virtual bool IsReady() const = 0;  // the world is there and can be seen
  virtual void Initialize() = 0;     // with the player's consent, which it follows from then on
  virtual void SetTargetCamera(const Camera& camera) = 0;
  virtual void SetReady(bool isReady) = 0;
};

class GadsmeService : public IGadsmeService {
 public:
  explicit GadsmeService(GadsmeSdk& sdk) : sdk_(sdk) {}
  bool IsReady() const override { return isReady_; }
  void Initialize() override;
  void SetTargetCamera(const Camera& camera) override;
  void SetReady(bool isReady) override { isReady_ = isReady; }

 private:
  GadsmeSdk& sdk_;
  bool isReady_ = false;
  Subscription consent_;
};
