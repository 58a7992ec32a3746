/*
 * Declares the features of the app services as interfaces with a common base, and the functions
 * through which the game reaches them. The base gives each module a priority and a start, which
 * FirebaseManager::Initialize() uses to bring them up in order. Afterwards GetModule() finds a
 * feature by its interface, and the short functions at the end do this for analytics.
 */
#pragma once
#include <functional>

#include "services/analytics/data_services.h"

// One feature of the app services. Those with a higher priority are ready before the others start.
class IFirebaseModule {
 public:
  virtual ~IFirebaseModule() = default;
  virtual int InitializationPriority() const { return 0; }
  // Ends at once, for a module that has nothing to prepare.
  virtual Task<> Initialize() { co_return; }
};

class IFirebaseAnalytics : public IFirebaseModule {
 public:
  virtual void SetUserConsent(bool isConsentAvailable) = 0;
  virtual void LogEvent(const std::string& eventName, const AnalyticsParameters& parameters) = 0;
  virtual void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) = 0;
  virtual void SetScreenName(const std::string& screenName, const std::string& screenClass) = 0;
  virtual void SetUserId(const std::string& userId) = 0;
};
class IFirebaseAuthentication : public IFirebaseModule {
 public:
  virtual bool IsLoggedIn() const = 0;
  virtual void SignIn(const std::string& token, const std::function<void(bool)>& callback) = 0;
};
class IFirebaseCrashlytics : public IFirebaseModule {
 public:
  virtual void SetUserMetadata(const std::string& dataKey, const std::string& dataValue) = 0;
  virtual void SetUserId(const std::string& userId) = 0;
  virtual void LogException(const std::string& exception) = 0;
};
class IFirebaseDatabase : public IFirebaseModule {
 public:
  virtual void SetUserData(const std::string& data, const std::function<void(bool)>& callback) = 0;
  virtual void GetUserData(const std::function<void(const std::string&)>& callback) = 0;
};
class IFirebaseInitialization : public IFirebaseModule {};
class IFirebaseInstallations : public IFirebaseModule {
 public:
  virtual void FetchInstanceId(const std::function<void(const std::string&)>& callback) = 0;  // empty: there is none
};

// The face of the app services: starts their features, then passes each call to its own.
namespace FirebaseManager {
extern Event<> OnInitialize;  // everything is ready
bool IsInitialized();
Task<> Initialize();

// The list owns the modules. Pointers taken from it, also those of GetModule(), must not be
// deleted.
const std::vector<std::unique_ptr<IFirebaseModule>>& FirebaseModules();
template <class Module>
Module* GetModule() {  // none for a feature that this build doesn't have
  // Tries the modules in list order and returns the first that has the wanted type. Asking for the
  // base IFirebaseModule would therefore give the first entry.
  for (const auto& module : FirebaseModules())
    if (auto* found = dynamic_cast<Module*>(module.get())) return found;
  return nullptr;
}

// The result isn't checked for null here or in the functions below. This rests on
// FirebaseModules() listing an implementation of IFirebaseAnalytics, which must stay there.
inline void SetUserConsent(bool isAvailable) { GetModule<IFirebaseAnalytics>()->SetUserConsent(isAvailable); }
inline void LogEvent(const std::string& eventName, const AnalyticsParameters& parameters) {
  GetModule<IFirebaseAnalytics>()->LogEvent(eventName, parameters);
}
inline void SetUserProperty(const std::string& name, const std::string& value) {
  GetModule<IFirebaseAnalytics>()->SetUserProperty(name, value);
}
// Reaches analytics only. The id for crash reports has to be set through IFirebaseCrashlytics.
inline void SetUserId(const std::string& userId) { GetModule<IFirebaseAnalytics>()->SetUserId(userId); }
}  // namespace FirebaseManager
