#pragma once
#include "core/gui/gui_screen.h"
#include "economy/boosters/boosters_menu_config.h"
#include "ui/boosters/boosters_menu.h"

class RemoteConfigService;

// Where boosters are taken, bought and armed, before a throw or in the middle of it. The game holds
// meanwhile, and a countdown leads back into it.
class BoostersMenuScreen : public GUIScreen {
 public:
  struct BoostersMenuVariant {
    BoostersMenuType BoostersMenuType{};
    BoostersMenuSide BoostersMenuSide{};
    Asset<Template> BoostersMenuTemplate;
    REFLECT(BoostersMenuVariant, BoostersMenuType, BoostersMenuSide, BoostersMenuTemplate)
  };
  REFLECT(BoostersMenuScreen, _hideBoostersMenuButton, _continueLabelDoTweenAnimation, _countdownAnimation,
          _boostersMenuContainer, _boostersMenuVariants, _besideMenu,
          (BoostersMenuConfigJSON, .remote = "BoostersMenuConfig"))
  static bool IsOpen();

  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void HideBoostersMenu();
  void ShowContinueLabel() { _continueLabelDoTweenAnimation->Play(true); }
  void HideContinueLabel() { _continueLabelDoTweenAnimation->Play(false); }
  BoostersMenu* Menu() const { return menu_.Get(); }

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;  // whatever closed it, the game goes on

 private:
  const BoostersMenuVariant& Variant() const;
  Task<> GoOn();

  Ref<Button> _hideBoostersMenuButton;
  Ref<Tweener> _continueLabelDoTweenAnimation;
  Ref<SkeletonAnimation> _countdownAnimation;
  Ref<Node> _boostersMenuContainer;
  std::vector<BoostersMenuVariant> _boostersMenuVariants;  // the first is the usual one
  std::vector<Ref<UiRect>> _besideMenu;                    // on the left, when it is on the right
  std::string BoostersMenuConfigJSON;
  Ref<BoostersMenu> menu_;
  RemoteConfigService* remoteConfigService_ = nullptr;
  bool isLeaving_ = false;
};
