#pragma once
#include "core/gui/tweener.h"
#include "ui/widgets/side_button.h"

class RemoteConfigService;

// The way from the menu to the boosters, at the side that the remote values choose.
class BoostersMenuButton : public Component {
 public:
  REFLECT(BoostersMenuButton, _showBoostersMenuSideButton, _showBoostersMenuButtonNotificationAlert,
          _leftSideButtonContainer, leftSideButtonContainerAnimation, rightSideButtonContainerAnimation,
          (BoostersMenuConfigJSON, .remote = "BoostersMenuConfig"))
  void Show();
  void Hide();

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Initialize();

  Ref<SideButton> _showBoostersMenuSideButton;
  Ref<Node> _showBoostersMenuButtonNotificationAlert, _leftSideButtonContainer;
  Ref<Tweener> leftSideButtonContainerAnimation, rightSideButtonContainerAnimation;
  Ref<Tweener> animation_;  // one of the two
  std::string BoostersMenuConfigJSON;
  RemoteConfigService* remoteConfigService_ = nullptr;
};
