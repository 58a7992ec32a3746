/*
 * Shows texts for a recommended update or for a version that is no longer supported, and reports
 * what happens to analytics. Show asks the remote config which case applies and leaves the choice
 * of texts and buttons to ShowFor, before the popup itself appears. Construct has to run first,
 * since the check and the analytics both read its service.
 */
#include "ui/story/force_update_popup.h"

#include "core/platform/store_page.h"
#include "engine/platform/links.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<ForceUpdatePopup>;

void ForceUpdatePopup::Construct(Services& services) { remoteConfigService_ = &services.Get<RemoteConfigService>(); }
void ForceUpdatePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(_updateButton->clicked, [this] {
    SendAnalytics("click_update");
    Links::Open(StorePage::Instance().storePageLink);
  });
}
void ForceUpdatePopup::Show(const ShowRequest& request) {
  ShowFor(remoteConfigService_->CheckVersion());
  GUIPopup::Show(request);
}
void ForceUpdatePopup::ShowFor(CurrentUpdateType targetType) {
  IsShowed = true;
  // Whatever isn't RecommendedToUpdate counts as unsupported. SendAnalytics reads this flag too,
  // so it is set before "show" goes out.
  isNotRecommendedVersion_ = targetType == CurrentUpdateType::RecommendedToUpdate;
  notRecommendedTexts->SetActive(isNotRecommendedVersion_);
  invalidTexts->SetActive(!isNotRecommendedVersion_);
  _updateButton->SetInteractable(StorePage::IsKnown());
  // The close button is missing only when the update is a must and the store page is known.
  _closeButton->GetNode().SetActive(isNotRecommendedVersion_ || !StorePage::IsKnown());
  SendAnalytics("show");
}
void ForceUpdatePopup::Hide(const HideRequest& request) {
  GUIPopup::Hide(request);
  SendAnalytics("close");
}
void ForceUpdatePopup::SendAnalytics(const std::string& action) const {
  const auto& versions = remoteConfigService_->ConfigAppVersionRequirement;
  GameManager::Instance()->SendForceUpdatePopup(action, !isNotRecommendedVersion_, versions.MinimumSupportedVersion,
                                                versions.RecommendedVersion);
}
