/*
 * Brings an application up and down, with one active host at a time. Run claims the slot behind
 * Active, listens to the desktop's pause and quit events, starts the plug-ins layer by layer and
 * launches, which ends in the first resume. Two flags guard what follows: pause, resume and quit
 * do nothing before the launch, and a quit tells the pause first. The builder collects the
 * container, events, handlers and plug-ins and shares them with the host it makes.
 */
#include "toolkit/app/app_host.h"

#include "engine/log.h"
#include "engine/platform/app_events.h"
#include "engine/time/waits.h"
#include "toolkit/storage/storage_service.h"

namespace {
AppHost*& Active() {
  static AppHost* host = nullptr;
  return host;
}
// Nobody above the desktop's events could do anything about an error.
template <class F>
void LogErrorsOf(F work) {
  try {
    work();
  } catch (const std::exception& e) {
    LogError("{}", e.what());
  }
}
// The pointer has an empty owner, so the container refers to the host without owning it; an owning
// one would delete a host that belongs to whoever built it.
ServiceDescriptor ServiceFor(AppHost& host) {
  return ServiceOf<AppHost>()
      .Instance(std::shared_ptr<AppHost>(std::shared_ptr<void>(), &host))
      .BindTo<AppHost>(ServiceBindingOptions::Exclusive);
}
// The co_return is never reached but makes this a coroutine: the error stays in the task until
// Result, instead of flying out of the destructor that calls this.
Task<> Abandoned() {
  throw std::runtime_error("The application host went before it had started.");
  co_return;
}
}  // namespace

AppHost* AppHost::Instance() { return Active(); }
AppHost& AppHost::Running() {
  if (!Active()) throw std::logic_error("No application host runs.");
  return *Active();
}
AppHostBuilder AppHost::CreateDefault() {
  AppHostBuilder builder;
  builder.AddPlugin(std::make_shared<StorageServicePlugin>());
  return builder;
}

AppHost::AppHost(std::shared_ptr<ServiceContainer> services, std::shared_ptr<EventAggregator> events,
                 std::shared_ptr<AppLifecycleDispatcher> lifecycle, std::shared_ptr<AppHostPlugins> plugins)
    : events_(std::move(events)),
      lifecycle_(std::move(lifecycle)),
      plugins_(std::move(plugins)),
      services_(std::move(services)) {
  services_->AddService(ServiceFor(*this));
}
AppHost::~AppHost() {
  if (start_ && !start_->Done()) *start_ = Abandoned();
  LogErrorsOf([&] { Quit(); });
  // Quit returns at once for a host that never launched, so one that goes in mid-start gives up
  // the slot here.
  if (Active() == this) Detach();
  services_->RemoveService(ServiceFor(*this));  // the builder may still hold the container
}

IStorageService& AppHost::StorageService() {
  if (!storage_) storage_ = services_->GetRequiredService<IStorageService>();
  return *storage_;
}

// ---- start ----
void AppHost::Attach() {
  if (Active() == this) throw std::logic_error("The application host runs already.");
  if (Active()) throw std::logic_error("Another application host is already active.");
  Active() = this;
}
void AppHost::Detach() {
  desktop_.clear();
  if (Active() != this)
    LogWarning("Failed to detach application host because it is not attached.");
  else
    Active() = nullptr;
}

Task<> AppHost::Run() {
  Attach();
  // This copy stays with the coroutine if the host goes first: the destructor puts a failing task
  // into the shared object, so the wait ends and Result throws without touching the host.
  const auto start = start_ = std::make_shared<Task<>>(Start());
  co_await Until([start] { return start->Done(); });
  start->Result();
}
Task<> AppHost::Start() {
  try {
    desktop_.push_back(AppEvents::pauseChanged.Subscribe(
        [this](bool isPaused) { LogErrorsOf([&] { isPaused ? Pause() : Resume(); }); }));
    desktop_.push_back(AppEvents::quitting.Subscribe([this] { LogErrorsOf([&] { Quit(); }); }));
    co_await StartPlugins();
    Launch();
  } catch (...) {
    LogErrorsOf([&] { Quit(); });  // for those who were launched
    // A Quit of a launched host has detached already, and a second Detach would log a warning.
    if (Active() == this) Detach();
    throw;
  }
}
Task<> AppHost::StartPlugins() {
  // Run may count on the Configure of its whole layer and on both steps of the higher ones: layer
  // 100 is through before 10 is configured.
  for (const auto& [layer, plugins] : plugins_->Chunks()) {
    for (const auto& plugin : plugins) co_await plugin->Configure(*this);
    for (const auto& plugin : plugins) co_await plugin->Run(*this);
  }
}
Task<> AppHost::RunAndLogErrors() {
  try {
    co_await Run();
  } catch (const std::exception& e) {
    LogError("{}", e.what());
  }
}

// ---- the life of the application: up from the innermost layer, down towards it ----
void AppHost::Launch() {
  // Set before anybody is told, so a handler may quit during the launch; the Resume below then
  // does nothing.
  if (std::exchange(isLaunched_, true)) return;
  lifecycle_->Forward(&IAppLifecycleHandler::OnAppLaunch);
  AppLaunch.Raise();
  Resume();
}
void AppHost::Resume() {
  // isPaused_ starts as true, which lets the first resume through. Before the launch the test
  // stops at isLaunched_, so an early desktop event cannot use that resume up.
  if (!isLaunched_ || !std::exchange(isPaused_, false)) return;
  lifecycle_->Forward(&IAppLifecycleHandler::OnAppResume);
  AppResume.Raise();
}
void AppHost::TellPause(ErrorList& errors) {
  if (!isLaunched_ || std::exchange(isPaused_, true)) return;
  AppPause.RaiseToEach([&](const std::exception&) { errors.Add(std::current_exception()); });
  lifecycle_->Backward(&IAppLifecycleHandler::OnAppPause, errors);
}
void AppHost::Pause() {
  ErrorList errors;
  TellPause(errors);
  errors.ThrowIfAny("One or more exceptions occurred while the application was paused.");
}
void AppHost::Quit() {
  if (!isLaunched_) return;
  ErrorList errors;
  TellPause(errors);
  if (std::exchange(isLaunched_, false)) {  // else somebody quit when he heard of the pause
    AppQuit.RaiseToEach([&](const std::exception&) { errors.Add(std::current_exception()); });
    lifecycle_->Backward(&IAppLifecycleHandler::OnAppQuit, errors);
    Detach();
  }
  errors.ThrowIfAny("One or more exceptions occurred while the application quit.");
}

// ---- what it is made of ----
namespace {
std::logic_error InUse(std::string_view what) {
  return std::logic_error(
      fmt::format("Failed to change a {0} implementation because current implementation is already in use. To avoid "
                  "this issue you should call Set{0} on top before any other methods of IAppHostBuilder.",
                  what));
}
}  // namespace

AppHostBuilder& AppHostBuilder::SetServiceContainer(std::shared_ptr<ServiceContainer> services) {
  // Measured against a fresh container rather than zero, so what a container holds from the
  // beginning doesn't count as use.
  if (services_->Count() > ServiceContainer().Count()) throw InUse("ServiceContainer");
  services_ = std::move(services);
  return *this;
}
AppHostBuilder& AppHostBuilder::SetEventAggregator(std::shared_ptr<EventAggregator> events) {
  if (events_->SubscribersCount() > 0) throw InUse("EventAggregator");
  events_ = std::move(events);
  return *this;
}
AppHostBuilder& AppHostBuilder::AddAppLifecycleHandler(IAppLifecycleHandler& handler) {
  lifecycle_->Add(handler);
  return *this;
}
AppHostBuilder& AppHostBuilder::AddPlugin(const std::shared_ptr<IAppHostPlugin>& plugin) {
  if (!plugin) return *this;
  // Comes before Setup, so a second plug-in of the same class throws before it can change the
  // builder.
  plugins_->Add(plugin);
  plugin->Setup(*this);
  return *this;
}
std::unique_ptr<AppHost> AppHostBuilder::Build() {
  return std::make_unique<AppHost>(services_, events_, lifecycle_, plugins_);
}
