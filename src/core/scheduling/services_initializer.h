#pragma once
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/reflect/enum.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "engine/time/task.h"

class IScheduler;

ENUM(InitializationStatus, None = 0, Success = 1, Failed = 2, Warning = 3)

// An outside service that has to be started.
class IInitializable {
 public:
  virtual ~IInitializable() = default;
  // Raised once it has started, on any thread, perhaps inside Initialize itself.
  Event<IInitializable&, InitializationStatus> OnServiceInitialized;
  virtual bool IsAsyncInitializationEnabled() const { return false; }  // Initialize runs on a worker thread
  virtual void PreInitialize() {}                                      // on the main thread, before that
  virtual void SetUserConsent(bool isConsentAvailable) = 0;
  virtual void Initialize() = 0;
};

// Starts a set of services in order and tells once, on the main thread, how it went as a whole. The
// base of managers that stand before several outside services. Services must outlive it.
class ServicesInitializer : public Object {
 public:
  Event<InitializationStatus> OnInitialized;

  // Completes when every service has been started, not when all have reported.
  Task<> Initialize(std::vector<IInitializable*> services);

 protected:
  virtual bool IsConsentAvailable() const = 0;  // the player's own answer, told to each service
  virtual void BeforeInitializationCallback(InitializationStatus) {}
  virtual void AfterInitializationCallback(InitializationStatus) {}
  // Runs on the reporting thread, under the lock: must neither block nor touch the scene.
  virtual void AvailableServicesChanged(IInitializable& /*service*/, bool /*added*/) {}

 private:
  void StartService(IInitializable& service, bool hasConsent);
  Task<> StartOnWorker(std::reference_wrapper<IInitializable> started);
  void Report(IInitializable& service, InitializationStatus status);
  void Finish(InitializationStatus status);

  IScheduler* scheduler_ = nullptr;
  std::mutex mutex_;
  std::vector<IInitializable*> initializing_, available_;
  std::map<IInitializable*, Subscription> reports_;
  bool hasFailed_ = false;
};
