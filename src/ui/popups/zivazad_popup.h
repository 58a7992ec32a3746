#pragma once
#include "core/gui/gui_popup.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"

class ZivazadAnalyticsSender;
class ZivazadDistanceProvider;
class ZivazadHandler;
struct ZivazadRemoteConfig;

// The partner's promotion: how far to fly for the next code, or the code to copy.
class ZivazadPopup : public GUIPopup {
 public:
  REFLECT(ZivazadPopup, _playGroup, _playButtons, _instructionsLabel, _instructionsKey, _instructionsVerseKey,
          _returnKey, _returnVerseKey, _goalGroup, _goalLabel, _limitGroup, _codeGroup, _codeLabel, _copyInstruction,
          _activationInstruction, _codeNotification, _copyButton, _loadingGroup, _gameLinkButton, _videoLinkButton)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Construct(Services& services) override;
  void OnEnable() override;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void CloseButton_OnClick() override;

 private:
  Task<> Initialize();
  void SetupLinkButton(Button& button, const std::string& link);
  void SetupGroups();
  void SetupInstructionsLabel();
  void CopyCode();
  void ReturnToMenu();
  void Report(const std::string& action) const;

  Ref<Node> _playGroup;
  std::vector<Ref<Button>> _playButtons;
  Ref<Label> _instructionsLabel;
  std::string _instructionsKey, _instructionsVerseKey;  // how far to fly
  std::string _returnKey, _returnVerseKey;              // there are no more codes today
  Ref<Node> _goalGroup;
  Ref<Label> _goalLabel;
  Ref<Node> _limitGroup;
  Ref<Node> _codeGroup;
  Ref<Label> _codeLabel;
  Ref<Node> _copyInstruction, _activationInstruction, _codeNotification;
  Ref<Button> _copyButton;
  Ref<Node> _loadingGroup;  // until there is a network
  Ref<Button> _gameLinkButton, _videoLinkButton;

  ZivazadHandler* zivazadHandler_ = nullptr;
  const ZivazadRemoteConfig* zivazadRemoteConfig_ = nullptr;
  const ZivazadDistanceProvider* zivazadDistanceProvider_ = nullptr;
  const ZivazadAnalyticsSender* zivazadAnalyticsSender_ = nullptr;
  bool isLoaded_ = false;
  static inline int distanceForAnalytics_ = 0;  // of the popup that was last ready
};
