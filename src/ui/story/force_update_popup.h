#pragma once
#include "core/gui/gui_popup.h"

class RemoteConfigService;
enum class CurrentUpdateType;

// Asks for an update: kindly when there is a better version, and without a way out when this one is no longer
// supported. Who couldn't get the new one may always go on.
class ForceUpdatePopup : public GUIPopup {
 public:
  REFLECT(ForceUpdatePopup, notRecommendedTexts, invalidTexts, _updateButton)
  static inline bool IsShowed = false;  // in this run of the program

  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void ShowFor(CurrentUpdateType targetType);  // another one than the running version's
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void SendAnalytics(const std::string& action) const;
  Ref<Node> notRecommendedTexts, invalidTexts;
  Ref<Button> _updateButton;
  bool isNotRecommendedVersion_ = false;
  RemoteConfigService* remoteConfigService_ = nullptr;
};
