#pragma once
#include "core/effects/particle_system_handler.h"
#include "core/gui/gui_popup.h"
#include "core/gui/gui_screen.h"
#include "core/pools/object_pool.h"
#include "gameplay/level/level.h"
#include "ui/announcers/announcer_screen.h"
#include "ui/screens/boosters_menu_button.h"
#include "ui/screens/tap_hint.h"
#include "ui/widgets/ui_text_counter.h"

class ComboRewardControl;
class IZbdPresenter;
class IZbdService;
class RemoteConfigService;
struct ZbdSettings;

// What the bar shows on one of the screens.
struct CoinsScreenChangeSettings {
  GUIScreenType screenType = GUIScreenType::None;
  bool isBackButtonActive = true;
  Asset<Texture> backButtonIconSprite;
  bool isCoinsButtonAvailable = true;
  bool isHideImmediately = true;
  REFLECT(CoinsScreenChangeSettings, screenType, isBackButtonActive, (backButtonIconSprite, .optional = true),
          isCoinsButtonAvailable, isHideImmediately)
};

// The top bar, over every screen for the life of the game: balances, the back button, and what the game calls out to
// the player during a flight.
class UniversalScreen : public GUIScreen {
 public:
  REFLECT(UniversalScreen, changeSettings, currenciesMoveControl, currenciesCanvas, _commonCanvas, backButton,
          backButtonAppearControl, backButtonIconImage, coinsLabel, _gemsCounter, bitcoinsButton, bitcoinsLabel,
          coinsEffectParentTransform, gemsEffectParentTransform, bitcoinsEffectParentTransform, chestTransform,
          chestEffectContainer, tapHint, boostersMenuButton, announcerScreen, minCollisionNumber,
          upgradesAnnouncersType, startGameAnnouncersType, startGameAnnouncerShowChance, comboRewardControlTemplate,
          _touchBlocker, (MultiplierComboReward, .remote = "MultiplierComboReward"))
  static inline Event<bool> OnTapToStartVisibilityChanged;

  void RegisterParticlesAttractor(ParticleEmitter& gems);  // they fly to their counter
  void ShowBoostersMenuButton() { boostersMenuButton->Show(); }
  void HideBoostersMenuButton() { boostersMenuButton->Hide(); }
  // Of coins that are just being added: they fly there, and the balance counts up as they land.
  void ReceiveCoins(int amount, Vec2 from);                      // in the world
  static constexpr double kCoinsFlight = 0.95;                   // seconds, until the last one has landed
  void ShowCollisionLabel(int comboCount, Vec2 collisionPoint);  // in the world

  using GUIScreen::Hide;
  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ListenToGame();
  void ListenToInterface();

  // ---- screens and popups ----
  void GUIScreen_OnShowStart(GUIScreen& screen);
  void GUIScreen_OnHide(GUIScreen& screen);
  void GUIPopup_OnShowStart(GUIPopup& popup);
  void GUIPopup_OnHide(GUIPopup& popup);
  void ApplySettings(const CoinsScreenChangeSettings& settings);
  void SetAbovePopups(bool isAbove);  // the balances
  void UpdateBackButton();
  void HideChest();

  // ---- universal_screen_counters.cpp ----
  void ShowCoins();
  void SendCoin(Vec2 from, double delay, int amount);
  void StatisticsManager_OnCoinsChanged(bool isAdded);
  void StatisticsManager_OnGemsChanged(bool isAdded);
  void Celebrate(Ref<ParticleSystemHandler>& effect, const char* name, Node& parent);
  void ConnectBitcoins();
  void ShowBitcoins(std::optional<int> balance);  // nothing: it isn't known
  Task<> RefreshBitcoins();                       // when the bar appears, and when the service has started
  Task<> CelebrateBitcoins();

  // ---- universal_screen_match.cpp ----
  void Level_OnLevelStateChanged(LevelState state);
  void ClearAnnouncements();
  void BeatingCharacter_OnNotIdealKick();
  void Level_OnCollisionWithObstacle(int number, Vec2 point);
  void ShowRandomAnnouncer(const std::vector<AnnouncerType>& types);

  std::vector<CoinsScreenChangeSettings> changeSettings;
  Ref<GUIControl> currenciesMoveControl;
  Ref<Canvas> currenciesCanvas;
  Ref<Tweener> _commonCanvas;  // shows all the rest, which is away while a popup is open
  Ref<Button> backButton;
  Ref<GUIControl> backButtonAppearControl;
  Ref<Image> backButtonIconImage;
  Ref<Label> coinsLabel;
  int coinsOnTheirWay_ = 0;
  Ref<UITextCounter> _gemsCounter;
  Ref<Button> bitcoinsButton;
  Ref<Label> bitcoinsLabel;
  Ref<Node> coinsEffectParentTransform, gemsEffectParentTransform, bitcoinsEffectParentTransform;
  Ref<Node> chestTransform, chestEffectContainer;

  Ref<TapHint> tapHint;
  Ref<BoostersMenuButton> boostersMenuButton;

  Ref<AnnouncerScreen> announcerScreen;
  int minCollisionNumber = 1;
  std::vector<AnnouncerType> upgradesAnnouncersType, startGameAnnouncersType;
  float startGameAnnouncerShowChance = 0.5f;
  Asset<Template> comboRewardControlTemplate;

  Ref<Node> _touchBlocker;
  float MultiplierComboReward = 1;

  RemoteConfigService* remoteConfigService_ = nullptr;
  IZbdService* zbdService_ = nullptr;
  IZbdPresenter* zbdPresenter_ = nullptr;
  const ZbdSettings* zbdSettings_ = nullptr;
  Ref<GUIScreen> appliedSettingsScreen_;
  bool isBackButtonActive_ = true;  // on that screen
  int currentCollisionNumber_ = 0;
  std::vector<Ref<ComboRewardControl>> comboRewardControls_;  // shown since the last clearing
  Ref<ParticleSystemHandler> coinsEffect_, gemsEffect_, bitcoinsEffect_, showChestEffect_;
};
