#pragma once
#include <functional>

#include "engine/reflect/enum.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"
#include "services/analytics/analytics_sender_service.h"

ENUM(GdprConsentState, None = 0, Granted = 1, AutoGranted = 2, Revoked = 3)

// Whether the player agrees to the collection of data. Only an answer of the player's own changes it.
class UserConsentManager {
 public:
  using AddParameters = std::function<void(AnalyticsParameters&)>;
  static UserConsentManager& Instance();

  // Asks what has to be asked. Ends also when the services behind it don't answer.
  void StartFlow(std::function<void()> onFlowFinished, bool isGpp);
  bool IsFlowFinished() const { return isFlowFinished_; }

  bool HasPrivacySettings() const { return false; }  // there is a window to show
  void ShowPrivacySettings(const std::string& /*language*/ = "") {}

  bool GdprConsent() const;
  bool IsGdprAnswered() const;
  bool IsGdprConsentRevoked() const;
  void GrantGdprConsent() { Store(GdprConsentState::Granted); }
  void RevokeGdprConsent() { Store(GdprConsentState::Revoked); }
  Event<bool> GdprConsentChanged;

  void AddDataCollectionToggleParameters(AddParameters addParameters) {
    dataCollectionToggleParameters_.push_back(std::move(addParameters));
  }
  void CollectDataCollectionToggleParameters(AnalyticsParameters& parameters) const {
    for (const auto& add : dataCollectionToggleParameters_) add(parameters);
  }

 private:
  Task<> RunFlow(std::function<void()> onFlowFinished);
  void Store(GdprConsentState state);

  std::vector<AddParameters> dataCollectionToggleParameters_;
  bool isFlowFinished_ = false;
};
