#pragma once
#include <map>

#include "engine/scene/event.h"

// Where loaders tell how far they are.
class IOnLoadProgressSubscriber {
 public:
  virtual ~IOnLoadProgressSubscriber() = default;
  virtual void OnLoadProgress(float progress, const void* loader) = 0;
  virtual void OnLoadStep(const std::string& stepName) = 0;
};

class LoadingsManager : public IOnLoadProgressSubscriber {
 public:
  Event<float> OnChangeProgress;  // the average of all that run
  Event<const std::string&> OnStepLoaded;

  void OnLoadProgress(float progress, const void* loader) override;
  void OnLoadStep(const std::string& stepName) override { OnStepLoaded.Raise(stepName); }

 private:
  std::map<const void*, float> loadings_;
};
