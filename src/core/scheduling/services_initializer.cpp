/*
 * Starts services one after another, on the calling thread or on a worker, and gathers their
 * reports into one result. initializing_ holds those still awaited; Report takes a service out
 * and, once the list is empty, has the scheduler run Finish. Reports may come from several threads
 * and take mutex_, while Finish runs later, outside the lock.
 */
#include "core/scheduling/services_initializer.h"

#include "core/logging/custom_debug.h"
#include "core/scheduling/scheduler.h"
#include "engine/reflect/type_name.h"
#include "engine/time/waits.h"
#include "engine/time/workers.h"

Task<> ServicesInitializer::Initialize(std::vector<IInitializable*> services) {
  if (services.empty()) {
    BeforeInitializationCallback(InitializationStatus::None);
    OnInitialized.Raise(InitializationStatus::None);
    co_return;
  }
  // Fetched here because Report may run on a worker, where the scheduler must not be created.
  scheduler_ = &Scheduler::Instance();
  {
    // All are listed before the first is started; otherwise one that reports inside Initialize
    // would empty the list and end the whole too early. The lock is released before the loop
    // because Report takes it too.
    const std::lock_guard lock(mutex_);
    std::erase_if(services,
                  [&](IInitializable* s) { return std::ranges::find(initializing_, s) != initializing_.end(); });
    initializing_.insert(initializing_.end(), services.begin(), services.end());
  }
  for (IInitializable* service : services) {
    // Subscribed before the start, or a report raised inside Initialize would be missed.
    reports_[service] = service->OnServiceInitialized.Subscribe(
        [this](IInitializable& s, InitializationStatus status) { Report(s, status); });
    if (service->IsAsyncInitializationEnabled()) {
      co_await StartOnWorker(*service);
    } else {
      StartService(*service, IsConsentAvailable());
    }
  }
}

void ServicesInitializer::StartService(IInitializable& service, bool hasConsent) {
  service.SetUserConsent(hasConsent);
  service.Initialize();
}

Task<> ServicesInitializer::StartOnWorker(std::reference_wrapper<IInitializable> started) {
  IInitializable& service = started;
  std::string error;
  try {
    service.PreInitialize();
    const Completion<std::string> ended;
    // Consent is read while the lambda is built, before the worker takes over. A failure travels
    // back as text through ended.
    Workers::Run([this, &service, ended, hasConsent = IsConsentAvailable()] {
      std::string problem;
      try {
        StartService(service, hasConsent);
      } catch (const std::exception& e) {
        problem = e.what();
      }
      ended.Set(problem);
    });
    error = co_await ended;
  } catch (const std::exception& e) {
    error = e.what();
  }
  if (error.empty()) co_return;
  CustomDebug::Log("Starting a service failed: {}", error);
  Report(service, InitializationStatus::Failed);
}

void ServicesInitializer::Report(IInitializable& service, InitializationStatus status) {
  const std::lock_guard lock(mutex_);
  if (status == InitializationStatus::Failed) {
    hasFailed_ = true;
    CustomDebug::LogError("Service {} initialized with status {}", TypeName(typeid(service)), NameOf(status));
    if (std::erase(available_, &service) > 0) AvailableServicesChanged(service, false);
  } else {
    // Any status but Failed counts as available, Warning included.
    available_.push_back(&service);
    AvailableServicesChanged(service, true);
  }
  std::erase(initializing_, &service);
  if (!initializing_.empty()) return;
  const auto overall = hasFailed_ ? InitializationStatus::Failed : InitializationStatus::Success;
  // This is the one scheduler call open to other threads. With this object as target, the call is
  // dropped if the object has gone by then.
  scheduler_->CallMethodWithDelay(
      Ref<Object>(this), [this, overall] { Finish(overall); }, 0);
}

void ServicesInitializer::Finish(InitializationStatus status) {
  BeforeInitializationCallback(status);
  OnInitialized.Raise(status);
  AfterInitializationCallback(status);
}
