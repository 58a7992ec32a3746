#include "services/consent/user_consent_manager.h"

#include "core/util/outside_service.h"
#include "engine/log.h"
#include "engine/platform/preferences.h"

namespace {
constexpr auto kStateKey = "ucm_gdpr_state";
constexpr auto kTag = "[Velko User Consent Manager]";
GdprConsentState StoredState() { return static_cast<GdprConsentState>(Preferences::Main().GetInt(kStateKey)); }
}  // namespace

UserConsentManager& UserConsentManager::Instance() {
  static UserConsentManager manager;
  return manager;
}

bool UserConsentManager::GdprConsent() const {
  return StoredState() == GdprConsentState::Granted || StoredState() == GdprConsentState::AutoGranted;
}
bool UserConsentManager::IsGdprAnswered() const { return StoredState() != GdprConsentState::None; }
bool UserConsentManager::IsGdprConsentRevoked() const { return StoredState() == GdprConsentState::Revoked; }

void UserConsentManager::Store(GdprConsentState state) {
  const bool before = GdprConsent();
  Preferences::Main().SetInt(kStateKey, static_cast<int>(state));
  Preferences::Main().Flush();
  if (before != GdprConsent()) GdprConsentChanged.Raise(GdprConsent());
}

void UserConsentManager::StartFlow(std::function<void()> onFlowFinished, bool isGpp) {
  LogInfo("{} StartFlow called with isGpp: {}", kTag, isGpp ? "True" : "False");
  Detach(RunFlow(std::move(onFlowFinished)));
}
Task<> UserConsentManager::RunFlow(std::function<void()> onFlowFinished) {
  constexpr double kTimeout = 7;
  try {
    if (!co_await Within(kTimeout, Outside::Ask(OutsideService::Consent)))
      LogWarning("{} No answer after {} s", kTag, kTimeout);
  } catch (const std::exception& e) {
    LogError("{} UCM flow exception: {}", kTag, e.what());
  }
  isFlowFinished_ = true;
  if (onFlowFinished) onFlowFinished();
}
