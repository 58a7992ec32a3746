/*
 * Passes consent to the app services SDK, which may still be starting. A value that comes too
 * early goes into one of two Pending queues, whose coroutine calls the same public method again
 * once the SDK is ready; without an SDK the value is dropped. SetConsentSignals also sets the
 * collection switch if the player's answer is known. ApplyConsentFromUmp derives the signals from
 * the purposes string in the preferences.
 */
#include "services/consent/firebase_consent_manager.h"

#include "engine/platform/preferences.h"
#include "engine/time/waits.h"
#include "services/analytics/data_services.h"
#include "services/consent/consent_log.h"
#include "services/consent/sdk_consent.h"

namespace {
constexpr auto kTag = "[Firebase Consent Manager]";

// A value on its way to a service that may not be ready: the latest one counts.
template <class T>
class Pending {
 public:
  Pending(void (*apply)(T), const char* giveUpText) : apply_(apply), giveUpText_(giveUpText) {}
  void Queue(T value) {
    value_ = value;
    // One loop serves all values: one queued while it runs replaces the old one and gets just the
    // attempts that are left, so after 50 of 60 it has ten.
    if (!std::exchange(isRunning_, true)) Detach(Retry());
  }
  void Clear() { value_.reset(); }

 private:
  Task<> Retry() {
    for (int attempts = 0; value_ && attempts < FirebaseConsentManager::MaxRetryAttempts; ++attempts) {
      co_await UnscaledDelay(1);
      // Having no SDK counts as ready: the value is handed over, and the method behind it finds no
      // SDK and lets it go instead of waiting out the minute.
      const bool isReady = !DataServices::appServices || DataServices::appServices->IsReady();
      // Tested again, since Clear may have run during the delay. The value is taken out before the
      // call, so one queued from inside it is kept for the next round.
      if (value_ && isReady) apply_(*std::exchange(value_, std::nullopt));  // may queue it again
    }
    isRunning_ = false;
    // A value left here has used up all attempts; one that was applied or cleared ends the loop
    // without the warning.
    if (std::exchange(value_, std::nullopt)) ConsentLog::Warning("{} {}", kTag, giveUpText_);
  }
  void (*apply_)(T);
  const char* giveUpText_;
  std::optional<T> value_;
  bool isRunning_ = false;
};

Pending<IAppServicesSdk::Consent> pendingSignals(
    [](IAppServicesSdk::Consent consent) {
      ConsentLog::Info("{} Applying pending consent after Firebase init.", kTag);
      FirebaseConsentManager::SetConsentSignals(consent.analyticsStorage, consent.adStorage, consent.adUserData,
                                                consent.adPersonalization);
    },
    "Gave up waiting for Firebase after 60s.");
Pending<bool> pendingCollection([](bool enabled) { FirebaseConsentManager::SetAnalyticsCollectionEnabled(enabled); },
                                "Gave up waiting for Firebase to set analytics collection after 60s.");

// Both callers have checked that the SDK is there and ready. A direct switch clears the queue, so
// an older value can't overwrite it later.
void SwitchCollection(bool enabled) {
  DataServices::appServices->SetAnalyticsCollectionEnabled(enabled);
  pendingCollection.Clear();
  ConsentLog::Info("{} Analytics collection enabled: {}", kTag, ConsentLog::Shown(enabled));
}
}  // namespace

void FirebaseConsentManager::RegisterSdkConsent() {
  if (SdkConsent::IsRegistered(FirebaseSdk) || !DataServices::appServices) return;
  SdkConsent::Register(FirebaseSdk, &SetAnalyticsCollectionEnabled, &LogToggleEvent, true);
}

void FirebaseConsentManager::SetConsentSignals(bool analyticsStorage, bool adStorage, bool adUserData,
                                               bool adPersonalization) {
  const auto& sdk = DataServices::appServices;
  if (!sdk) return ConsentLog::Info("{} Firebase not found!", kTag);
  const IAppServicesSdk::Consent consent{analyticsStorage, adStorage, adUserData, adPersonalization};
  if (!sdk->IsReady()) {
    ConsentLog::Warning("{} Firebase not yet initialized. Will retry automatically.", kTag);
    return pendingSignals.Queue(consent);
  }
  try {
    sdk->SetConsent(consent);
    pendingSignals.Clear();
    ConsentLog::Info("{} Consent signals applied: analytics={} adStorage={} adUserData={} adPersonalization={}", kTag,
                     ConsentLog::Shown(analyticsStorage), ConsentLog::Shown(adStorage), ConsentLog::Shown(adUserData),
                     ConsentLog::Shown(adPersonalization));
    // The switch follows the player's answer, not the analyticsStorage signal.
    if (const auto known = SdkConsent::Known()) SwitchCollection(*known);  // without an answer it stays as it is
  } catch (const std::exception& e) {
    ConsentLog::Error("{} Failed to set consent: {}", kTag, e.what());
  }
}

void FirebaseConsentManager::ApplyConsentFromUmp() {
  const std::string purposes = Preferences::Main().GetString(PurposesKey);
  if (purposes.empty()) return ConsentLog::Info("{} IABTCF_PurposeConsents is empty, skipping consent apply.", kTag);
  // For "1001" all four signals are true. For "1110" only the ad personalization is false, because
  // it needs both purposes; for "0001" all four are false. A string shorter than four characters
  // counts as a no to the fourth purpose.
  const bool purpose1 = purposes[0] == '1', purpose4 = purposes.size() >= 4 && purposes[3] == '1';
  ConsentLog::Info("{} IABTCF_PurposeConsents: {}, purpose1={}, purpose4={}", kTag, purposes,
                   ConsentLog::Shown(purpose1), ConsentLog::Shown(purpose4));
  SetConsentSignals(purpose1, purpose1, purpose1, purpose1 && purpose4);
}

bool FirebaseConsentManager::SetAnalyticsCollectionEnabled(bool enabled) {
  const auto& sdk = DataServices::appServices;
  if (!sdk) return false;
  if (!sdk->IsReady()) {
    ConsentLog::Warning("{} Firebase not yet initialized. Will retry setting analytics collection to {}.", kTag,
                        ConsentLog::Shown(enabled));
    pendingCollection.Queue(enabled);
    return false;
  }
  try {
    SwitchCollection(enabled);
    return true;
  } catch (const std::exception& e) {
    ConsentLog::Error("{} Failed to set analytics collection: {}", kTag, e.what());
    return false;
  }
}

bool FirebaseConsentManager::LogToggleEvent(const ToggleEvent& toggleEvent) {
  const auto& sdk = DataServices::appServices;
  if (!sdk) return false;
  if (!sdk->IsReady()) {
    ConsentLog::Warning("{} Firebase is not initialized yet, {} is not logged.", kTag, ToggleEvent::Name);
    return false;
  }
  if (toggleEvent.Parameters().size() > 1) {
    try {
      sdk->LogEvent(ToggleEvent::Name, toggleEvent.ToAppServices());
      return true;
    } catch (const std::exception& e) {
      ConsentLog::Warning("{} {} with the game's parameters failed, it is logged without them: {}", kTag,
                          ToggleEvent::Name, e.what());
    }
  }
  // The value alone, for an event without further parameters or one whose full form has just
  // failed. An exception from this call goes on to the caller.
  sdk->LogEvent(ToggleEvent::Name, {{ToggleEvent::ValueName, toggleEvent.ValueText()}});
  return true;
}
