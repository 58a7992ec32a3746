#pragma once
#include "core/util/event_dispatcher.h"
#include "engine/scene/event.h"
#include "toolkit/app/app_host_plugins.h"
#include "toolkit/ioc/service_container.h"

class IStorageService;

// The root of an application: its services, its events, its plug-ins, and whoever hears of its launch, pause
// and end.
//
//   const auto host = AppHost::CreateDefault().AddPlugin(std::make_shared<News>()).Build();
//   co_await host->Run();
class AppHost {
 public:
  AppHost(std::shared_ptr<ServiceContainer> services, std::shared_ptr<EventAggregator> events,
          std::shared_ptr<AppLifecycleDispatcher> lifecycle, std::shared_ptr<AppHostPlugins> plugins);
  ~AppHost();  // quits first; a start that isn't over ends, and its task fails
  AppHost(const AppHost&) = delete;
  AppHost& operator=(const AppHost&) = delete;

  static AppHost* Instance();             // the one that runs, or null
  static AppHost& Running();              // throws std::logic_error when none does
  static AppHostBuilder CreateDefault();  // with the storage service

  ServiceContainer& Services() { return *services_; }
  EventAggregator& Events() { return *events_; }
  AppLifecycleDispatcher& Lifecycle() { return *lifecycle_; }
  IStorageService& StorageService();

  Event<> AppLaunch, AppResume, AppPause, AppQuit;

  // Brings up the plug-ins, launches and resumes. The task fails with the first error, and the host is no
  // longer the one that runs.
  Task<> Run();
  Task<> RunAndLogErrors();

  // What the desktop tells a running host by itself. Pause and quit reach everybody, then throw all errors together.
  void Resume();
  void Pause();
  void Quit();

 private:
  Task<> Start();
  Task<> StartPlugins();
  void Attach();
  void Detach();
  void Launch();
  void TellPause(ErrorList& errors);

  std::shared_ptr<EventAggregator> events_;
  std::shared_ptr<AppLifecycleDispatcher> lifecycle_;
  std::shared_ptr<AppHostPlugins> plugins_;
  std::shared_ptr<ServiceContainer> services_;  // goes before what its services may hold on to
  std::shared_ptr<IStorageService> storage_;
  std::vector<Subscription> desktop_;
  std::shared_ptr<Task<>> start_;  // whoever waits for it may outlive the host
  bool isLaunched_ = false, isPaused_ = true;
};

class AppHostBuilder {
 public:
  ServiceContainer& Services() { return *services_; }
  EventAggregator& Events() { return *events_; }
  // Both throw std::logic_error once the one before is in use.
  AppHostBuilder& SetServiceContainer(std::shared_ptr<ServiceContainer> services);
  AppHostBuilder& SetEventAggregator(std::shared_ptr<EventAggregator> events);

  AppHostBuilder& AddAppLifecycleHandler(IAppLifecycleHandler& handler);
  AppHostBuilder& AddPlugin(const std::shared_ptr<IAppHostPlugin>& plugin);
  template <class T>
  T* GetPlugin() const {
    return plugins_->Get<T>();
  }
  std::unique_ptr<AppHost> Build();

 private:
  std::shared_ptr<EventAggregator> events_ = std::make_shared<EventAggregator>();
  std::shared_ptr<AppLifecycleDispatcher> lifecycle_ = std::make_shared<AppLifecycleDispatcher>();
  std::shared_ptr<AppHostPlugins> plugins_ = std::make_shared<AppHostPlugins>();
  std::shared_ptr<ServiceContainer> services_ = std::make_shared<ServiceContainer>();  // goes first, as the host's
};
