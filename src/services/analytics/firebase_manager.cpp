/*
 * Passes the calls of each feature module to the one SDK object in DataServices::appServices and
 * starts the modules in order of priority. The modules are built at the first call of
 * FirebaseModules() and then stay for the rest of the run. Initialize() walks them group by group,
 * then sets the flag and raises OnInitialize. The flag holds nothing back: a call that comes
 * before the start is over goes to the SDK all the same.
 */
#include "services/analytics/firebase_manager.h"

#include "core/logging/custom_debug.h"
#include "engine/platform/preferences.h"

namespace {
bool isInitialized = false;

// Nothing happens in a build without the service.
template <class... Parameters, class... Args>
void Call(void (IAppServicesSdk::*operation)(Parameters...), const Args&... args) {
  // The pointer is looked at again for each call, so an SDK that is put in place or taken away
  // later counts from the next call on. Without one the arguments are simply dropped.
  if (DataServices::appServices) (DataServices::appServices.get()->*operation)(args...);
}

class FirebaseInitializationImplementation : public IFirebaseInitialization {
 public:
  // The other modules keep the default of 0, so the dependency check forms a group of its own and
  // ends before they start.
  int InitializationPriority() const override { return 100; }
  Task<> Initialize() override {
    if (!DataServices::appServices) co_return;
    const std::string status = co_await DataServices::appServices->CheckAndFixDependencies();
    // A bad status is only logged. Initialize() goes on with the next group and the modules still
    // pass their calls on.
    if (status != "Available") LogError("Could not resolve all Firebase dependencies: {}", status);
  }
};

class FirebaseAnalyticsImplementation : public IFirebaseAnalytics {
 public:
  void SetUserConsent(bool isConsentAvailable) override {
    Call(&IAppServicesSdk::SetAnalyticsCollectionEnabled, isConsentAvailable);
    CustomDebug::Log("[Firebase] Set user consent to {}", isConsentAvailable ? "True" : "False");
  }
  void LogEvent(const std::string& eventName, const AnalyticsParameters& parameters) override {
    // Begins as an object, so that an event without parameters hands over {} and not null.
    auto converted = AnalyticsParameters::object();
    for (const auto& [name, value] : parameters.items()) converted[name] = Converted(value);
    Call(&IAppServicesSdk::LogEvent, eventName, converted);
  }
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override {
    Call(&IAppServicesSdk::SetUserProperty, propertyName, propertyValue);
  }
  void SetScreenName(const std::string& screenName, const std::string&) override {
    // A screen change travels as an ordinary event. It skips Converted(), since its one value is a
    // text already, and the screen class is left out.
    Call(&IAppServicesSdk::LogEvent, "screen_view", AnalyticsParameters{{"screen_name", screenName}});
  }
  void SetUserId(const std::string& userId) override { Call(&IAppServicesSdk::SetUserId, userId); }

 private:
  // The service knows numbers and texts only.
  static AnalyticsParameters Converted(const AnalyticsParameters& value) {
    if (value.is_number() || value.is_string()) return value;
    // Must stand before dump(), which would give "true" in lower case. So true becomes "True",
    // while a list [1,2] becomes the text "[1,2]" and null becomes "null".
    if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
    return value.dump();
  }
};

class FirebaseCrashlyticsImplementation : public IFirebaseCrashlytics {
 public:
  void SetUserMetadata(const std::string& dataKey, const std::string& dataValue) override {
    Call(&IAppServicesSdk::SetCrashReportKey, dataKey, dataValue);
  }
  void SetUserId(const std::string& userId) override { Call(&IAppServicesSdk::SetCrashReportUserId, userId); }
  void LogException(const std::string& exception) override { Call(&IAppServicesSdk::LogException, exception); }
};

class FirebaseInstallationsImplementation : public IFirebaseInstallations {
 public:
  void FetchInstanceId(const std::function<void(const std::string&)>& callback) override { Detach(Fetch(callback)); }

 private:
  // Takes the callback by value: the coroutine outlives the call of FetchInstanceId, and a
  // reference would dangle after the first wait.
  static Task<> Fetch(std::function<void(const std::string&)> callback) {
    std::string id;
    try {
      if (DataServices::appServices) id = (co_await DataServices::appServices->RequestInstallationId()).value_or("");
    } catch (const std::exception& e) {
      CustomDebug::LogWarning("{}", e.what());
    }
    if (id.empty())
      CustomDebug::LogError("Failed Firebase Id fetch");
    else
      CustomDebug::Log("Firebase Id fetched: {}", id);
    // Reached on each path, also without an SDK, without an id or after an exception in the
    // request. The callback then gets an empty text.
    if (callback) callback(id);
  }
};

// Features that this build doesn't have.
class FirebaseAuthenticationDummy : public IFirebaseAuthentication {
 public:
  bool IsLoggedIn() const override { return false; }
  void SignIn(const std::string&, const std::function<void(bool)>& callback) override {
    if (callback) callback(false);
  }
};
class FirebaseDatabaseDummy : public IFirebaseDatabase {
 public:
  void SetUserData(const std::string&, const std::function<void(bool)>& callback) override {
    if (callback) callback(false);
  }
  void GetUserData(const std::function<void(const std::string&)>& callback) override {
    if (callback) callback("");
  }
};

template <class... Modules>
std::vector<std::unique_ptr<IFirebaseModule>> Make() {
  // Filled by push_back in the order of the template arguments, because an initializer list would
  // have to copy the unique_ptrs.
  std::vector<std::unique_ptr<IFirebaseModule>> modules;
  (modules.push_back(std::make_unique<Modules>()), ...);
  return modules;
}
}  // namespace

Event<> FirebaseManager::OnInitialize;
bool FirebaseManager::IsInitialized() { return isInitialized; }

const std::vector<std::unique_ptr<IFirebaseModule>>& FirebaseManager::FirebaseModules() {
  static const auto modules =
      Make<FirebaseAnalyticsImplementation, FirebaseAuthenticationDummy, FirebaseCrashlyticsImplementation,
           FirebaseDatabaseDummy, FirebaseInitializationImplementation, FirebaseInstallationsImplementation>();
  return modules;
}

Task<> FirebaseManager::Initialize() {
  if (BuildInfo::IsDebugBuild)  // the service's own switches
    for (const char* key : {"/google/firebase/debug_mode", "/google/measurement/debug_mode"})
      Preferences::Main().SetString(key, "true");
  // Sorted from the highest priority down: 100 comes before 0. Modules of equal priority share a
  // group.
  std::map<int, std::vector<IFirebaseModule*>, std::greater<>> groups;
  for (const auto& module : FirebaseModules()) groups[module->InitializationPriority()].push_back(module.get());
  for (const auto& [priority, group] : groups) {
    std::vector<Task<>> starting;
    // All tasks of a group are created before the first is awaited, and the next group waits for
    // the last of them.
    for (auto* module : group) starting.push_back(module->Initialize());
    for (auto& task : starting) co_await std::move(task);
  }
  // Set before the event, so that a handler that asks IsInitialized() hears true. An exception out
  // of one of the waits above skips both.
  isInitialized = true;
  OnInitialize.Raise();
}
