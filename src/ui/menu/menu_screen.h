#pragma once
#include "core/gui/gui_screen.h"
#include "engine/scene/template.h"
#include "ui/menu/gui_moving_menu_control.h"
#include "ui/offers/proposal_manager.h"
#include "ui/screens/gui_screen_back_button.h"
#include "ui/widgets/pointer_event_trigger.h"
#include "ui/widgets/side_button.h"

class ExchangeLotsData;
class GUIUpgradeControl;
class IBitService;
class IZbdCashOutPromptService;
class ZivazadAnalyticsSender;
class ZivazadHandler;
class UniversalScreen;
enum class UpgradeType;
struct ZbdSettings;

// The main menu between matches. A tap on the open space starts one; buttons at the side lead to missions,
// bats and trade; the cells at the bottom hold an offer and the upgrades.
class MenuScreen : public GUIScreen, public IGUIScreenBackButton {
 public:
  static inline Event<MenuScreenProposalType> OnProposalShow;
  REFLECT(MenuScreen, startButtonPointer, _dailyMissionSideButton, _dailyMissionNotificationAlert, _shopSideButton,
          _shopButtonNotificationAlert, _exchangeButton, _exchangeNotification, showHideControl,
          bottomPanelUpgradeCellTemplate, bottomPanelProposalCellTemplate, bottomPanelParent,
          bottomPanelAppearAnimation, _proposalPanelSize, _upgradePanelSize, _panelSizeIncrement, _foldedPanelSize,
          faderAnimation)

  void RefreshExchangeButtonNotification();
  void ApplyBackAction() override;

  using GUIScreen::Hide;
  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void ListenToButtons();
  void StartButton_OnClick();
  void LeaveBehind(Tweener& tween);
  void ExchangeButton_OnClick();

  // ---- what comes and goes as a whole ----
  void ShowContent();
  void HideContent();
  void SetSideButtonsInteractable(bool on);
  void RefreshButtons();
  void RefreshDailyMissionAlert();
  void RefreshBitAlert();

  // ---- what waits for the player's return ----
  void TryShowZivazadPopup();
  void TryShowZbdCashOutPopup();

  // ---- menu_cells.cpp ----
  void InitializeMovingControls();
  void CreateMovingControls();
  GUIMovingMenuControl& CreateCell(const Asset<Template>& cell, float size, float foldedSize, bool isVisible);
  void LayOutCells();
  void ActivateCell(const GUIMovingMenuControl& activated);
  void Cell_EnabledChanged();
  void ShowMarkedUpgrade();
  void EnableUpgradeTutorial(bool isEnabled);

  Ref<PointerEventTrigger> startButtonPointer;
  Ref<SideButton> _dailyMissionSideButton, _shopSideButton, _exchangeButton;
  Ref<Node> _dailyMissionNotificationAlert, _shopButtonNotificationAlert, _exchangeNotification;
  Ref<GUIControl> showHideControl;
  Asset<Template> bottomPanelUpgradeCellTemplate, bottomPanelProposalCellTemplate;
  Ref<UiRect> bottomPanelParent;
  Ref<Tweener> bottomPanelAppearAnimation;
  float _proposalPanelSize = 0, _upgradePanelSize = 0, _panelSizeIncrement = 0, _foldedPanelSize = 0;
  Ref<Tweener> faderAnimation;  // of the dark behind the first upgrade

  std::vector<Ref<GUIMovingMenuControl>> movingMenuControls_;  // the offer, then the upgrades in their order
  std::vector<Ref<GUIUpgradeControl>> upgradeControls_;
  bool isUpgradesPurchaseAvailable_ = false;  // when the cells were made
  bool wasUpgradeBought_ = false;             // since then
  bool isStartingGame_ = false;               // only while the tap is answered
  bool isPosterTapped_ = false;               // it may have toppled over by the time the finger leaves
  Ref<UniversalScreen> universalScreen_;

  IBitService* bitService_ = nullptr;
  ExchangeLotsData* exchangeLotsData_ = nullptr;
  const ZbdSettings* zbdSettings_ = nullptr;
  IZbdCashOutPromptService* zbdCashOutPromptService_ = nullptr;
  ZivazadHandler* zivazadHandler_ = nullptr;
  ZivazadAnalyticsSender* zivazadAnalyticsSender_ = nullptr;
};
