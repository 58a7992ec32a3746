/*
 * Runs a match as a state machine driven by taps and by events from the penguin, the bear and the
 * menus. A tap in WaitingJump starts the jump, a tap in WaitingKick swings the bat, and an
 * accepted hit leads to Flying. When the penguin comes to rest, a bomb or a revive may continue
 * the flight; otherwise the throw is finished. SetState does the entry work of a state and then
 * tells listeners. The steps share distance_, KickType and the combo counters, so their order
 * matters.
 */
#include "gameplay/level/level.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/gui/screen_events.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/platform/app_events.h"
#include "engine/scene/services.h"
#include "gameplay/boards/bigboard_map_view.h"
#include "gameplay/flight/collidables/dead_character.h"
#include "gameplay/flight/collidables/ice_hole_obstacle.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/road/obstacle_manager.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/locations/background_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/missions/missions_manager.h"
#include "services/analytics/common_events.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<Level>;

namespace {
const Vec2 kDashTutorialKick{-6500, 2000};
// A death type counts as an end even while the state still says otherwise.
bool HasEnded(const FlyingCharacter& penguin) {
  using enum FlyingCharacterState;
  const auto state = penguin.CurrentFlyingCharacterState();
  return state == Finish || state == DeathFalling || state == DeathFlagFalling ||
         penguin.DeathType() != FlyingCharacterDeathType::None;
}
constexpr std::array kMilestones = {5, 10, 15, 25, 35, 50, 75, 100};  // finished matches
}  // namespace

void Level::Construct(Services& services) {
  // A lookup may find nothing, so reviveService_ and ads_ are tested before use.
  reviveService_ = services.Find<IReviveService>();
  ads_ = services.Find<CustomAdvertisingManager>();
  partnerGoal.Construct(services);
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}

void Level::OnEnable() {
  ListenToGame();
  ListenToFlight();
  ListenToMenus();
}
void Level::ListenToGame() {
  Listen(GameScreenEvents::OnMainButtonClicked, &Level::MainButtonPressed);
  Listen(GameScreenEvents::OnMainButtonReleased, [this] {
    // At distance 0 the release belongs to the tap that began the jump or the kick, not to an
    // ability.
    if (distance_ > 0 && penguin_) penguin_->StopCommonAbility();
  });
  Listen(GameManager::OnGameStart, [this] {
    // Starting the game counts as the first tap, so a waiting penguin jumps at once; the hit
    // tutorial is the exception.
    if (!TutorialManager::Instance()->IsHitTutorialActive()) MainButtonPressed();
  });
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan) {
    // The popup is meant for a flight interrupted by the background, and not for a game already
    // paused or a player with few matches.
    if (!isEnteredBackground || state_ != LevelState::Flying || GameManager::Instance()->IsGamePaused() ||
        StatisticsManager::Instance()->MatchesCount() < minPausePopupMatches)
      return;
    GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Pause, "game_suspend");
  });
  Listen(GameManager::OnGamePause, [this](bool isPaused) {
    if (state_ == LevelState::Flying) SetBannerShown(!isPaused);
  });
  // The long frame after a return from the background is no play time.
  Listen(AppEvents::focusChanged, [this] { isFrameSkipped_ = true; });
  Listen(AppEvents::pauseChanged, [this] { isFrameSkipped_ = true; });
}
void Level::ListenToFlight() {
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, &Level::FlyingCharacter_OnStateChanged);
  Listen(FlyingCharacter::OnCollide, &Level::FlyingCharacter_OnCollide);
  // Kept until the first touch that is no coin or gem, where FlyingCharacter_OnCollide reports it
  // and sets it to 0.
  Listen(FlyingCharacter::DiveStarted, [this] { dashDistance_ = static_cast<int>(distance_); });
  Listen(FlyingCharacter::OnWhackFinished, &Level::FlyingCharacter_OnWhackFinished);
  Listen(FlyingCharacter::OnCrapStart, [this] {
    if (bear_) bear_->ReactToCrap();
  });
  Listen(BeatingCharacter::OnBeat, &Level::BeatingCharacter_OnBeat);
  Listen(BeatingCharacter::OnWhack, [this] {
    if (state_ == LevelState::WhackAMole) whacking.BatHits(*penguin_);
  });
  Listen(BeatingCharacter::OnShot, [this] {
    if (state_ == LevelState::WhackAMole) whacking.BlowEnds(*bear_);
  });
  Listen(ObstacleManager::Placed, [this](ObstacleGeneral& obstacle) {
    deadCharacters.GiveWayTo(obstacle);
    lessons.Placed(obstacle);
  });
  Listen(DeadCharacter::OnDeadFlyingCharacterRemoved,
         [this](DeadCharacter& character) { deadCharacters.KnockedAway(character); });
  Listen(IceHoleObstacle::OnIceHoleEntered, [this](Vec2 right, Vec2 left) { marks.IceHoleEntered(right.x, left.x); });
  Listen(BackgroundManager::OnNeedChangeBackground, [this](BackgroundType next) {
    // A null result keeps the current background_.
    if (auto* made = BackgroundManager::Instance()->ChangeBackground(next, GetNode())) background_ = made;
  });
}
void Level::ListenToMenus() {
  Listen(BigboardMapView::OnBigboardAppear, &Level::StartFatality);
  Listen(GUIScreen::OnShow, &Level::GUIScreen_OnShow);
  Listen(GUIScreen::OnHide, &Level::GUIScreen_OnHide);
  for (auto* event : {&BitsChoosingPopupEvents::OnNewBitSelected, &BitsUpgradingPopupEvents::OnNewBitSelected})
    Listen(*event, [this] {
      if (bear_) bear_->ReceiveNewBit();
    });
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this](UpgradeType type) {
    if (type == UpgradeType::VelocityIncreasing) UpdateScoreMultiplier();
  });
  Listen(UpgradeManager::AnalyticUpgradeSend, [this](UpgradeInfo& upgrade, const std::string&, float) {
    // A type found in both lists goes to the bear if there is one.
    const auto cheersFor = [&](const auto& types) { return std::ranges::find(types, upgrade.Type()) != types.end(); };
    if (cheersFor(beatingCharacterUpgradeTypes) && bear_)
      bear_->PlayUpgradeJoyAnimation();
    else if (cheersFor(flyingCharacterUpgradeTypes) && penguin_)
      penguin_->PlayUpgradeJoyAnimation();
  });
}

// ---- states ----

void Level::SetState(LevelState state) {
  // The new state is stored before the entry work, and a repeat does nothing.
  // BeatingCharacter_OnBeat and the penguin's own state event may both ask for Flying, yet
  // EnterFlying runs once.
  if (state == std::exchange(state_, state)) return;
  using enum LevelState;
  if (ads_) ads_->SetFlying(state == Flying);
  SetBannerShown(state == Flying && !TutorialManager::Instance()->IsRizadoZivevAbilityTutorialActive());
  if (state == WaitingJump) {
    SetDistance(0);
    playTime_ = 0;
    idleTime_ = 0;
    partnerGoal.Prepare();
  }
  if (state != WaitingJump && state != MainMenu) StatisticsManager::Instance()->CanUseFakeFlyingCharacter = false;
  if (state == WaitingKick) EnterWaitingKick();
  if (state == Flying) EnterFlying();
  if (state == Finish) EnterFinish();
  if (state == WhackAMole) EnterWhackAMole();
  // Raised last, so that listeners find the counters and statistics already updated.
  OnLevelStateChanged.Raise(state, CurrentFlyingCharacterPosition());
}

void Level::SetBannerShown(bool isShown) const {
  if (ads_) isShown ? ads_->ShowBanner() : ads_->HideBanner();
}

void Level::EnterWaitingKick() {
  isPlayTimeRunning_ = true;
  const auto statistics = StatisticsManager::Instance();
  // A match is counted at the jump, so a missed kick counts too.
  statistics->SetMatchesCount(statistics->MatchesCount() + 1);
  CommonEvents::SendLevelStart();
}

void Level::EnterFlying() {
  ObstacleManager::Instance()->SetGenerationObstaclesAvailability(true, TutorialManager::Instance()->ActiveLesson());
  CameraController::Instance()->ApplyShakeWithDuration(beatShakeDuration, beatShakeRadius, 0);
  StatisticsManager::Instance()->SetMissInARowCount(0);
}

void Level::EnterFinish() {
  const auto statistics = StatisticsManager::Instance();
  statistics->Distance = distance_;
  LeagueManager::Instance()->CheckDistance(distance_);
  // Has to come before SendFinish, which resets KickType to MISS; after that the boosters would be
  // kept even when the kick had landed.
  LoseBoosters();
  SendFinish(false);
  // A throw that went nowhere is not a finished match.
  if (distance_ > 0) {
    statistics->MatchesFinished += 1;
    ++statistics->SessionMatchesFinished;
  }
  if (!penguin_) return;
  statistics->LastFlyingCharacterDeathType = static_cast<int>(penguin_->DeathType());
  // The effect is attached to the background node but placed at the penguin's world position.
  if (penguin_->DeathType() == FlyingCharacterDeathType::Stick && background_)
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::FLYING_CHARACTER_COLLISION,
                                                      penguin_->GetNode().WorldPosition(), 0, &background_->GetNode(),
                                                      TransformMode::World);
  if (penguin_->DeathType() != FlyingCharacterDeathType::Eaten)
    ObstacleManager::Instance()->SetGenerationObstaclesAvailability(false);
}

void Level::LoseBoosters() {
  // A miss keeps the active boosters.
  if (KickType == BitKickType::NORMAL || KickType == BitKickType::AMAZING)
    BoostersInventory::Instance()->LoseActiveBoosters();
}

void Level::SendFinish(bool leave) {
  const auto statistics = StatisticsManager::Instance();
  if (distance_ > 0 && !leave && std::ranges::find(kMilestones, statistics->MatchesFinished.Get()) != kMilestones.end())
    MilestoneReached.Raise(fmt::format("complete_level_{}", statistics->MatchesFinished.Get()));
  isPlayTimeRunning_ = false;
  const bool isHit = KickType == BitKickType::NORMAL || KickType == BitKickType::AMAZING;
  // Leaving outranks the kick: after an amazing hit the result is Skip, while the last argument
  // still says amazing.
  CommonEvents::SendLevelFinish(static_cast<int>(playTime_),
                                leave   ? LevelResult::Skip
                                : isHit ? LevelResult::Complete
                                        : LevelResult::Fail,
                                !isHit                             ? "miss"
                                : KickType == BitKickType::AMAZING ? "amazing"
                                                                   : "normal");
  // The next throw counts as a miss until KickType is set again.
  KickType = BitKickType::MISS;
}

void Level::SetDistance(float distance) {
  distance_ = distance;
  // Listeners get whole units: 12.9 is sent as 12, while distance_ keeps the fraction.
  OnDistanceChanged.Raise(std::trunc(distance));
}

void Level::UpdateScoreMultiplier() {
  const auto* upgrade = UpgradeManager::Instance()->Get<UpgradeVelocityIncreasing>(UpgradeType::VelocityIncreasing);
  const float multiplier = upgrade ? upgrade->CurrentVelocityIncreasingValue().distanceMultiplier : 1;
  // The new multiplier is stored even when the method returns here, as it does in state None.
  // Otherwise the marks are rebuilt, because the same distance now lies at another x.
  if (multiplier == std::exchange(scoreMultiplier_, multiplier) || state_ == LevelState::None) return;
  OnScoreMultiplierUpdate.Raise(multiplier);
  marks.ScaleChanged();
}

// ---- taps and the kick ----

bool Level::IsGameStartAvailable() const {
  return bear_ && penguin_ && bear_->IsMainAnimationAvailable() && penguin_->IsMainAnimationAvailable();
}

void Level::StartLevel() {
  SetState(LevelState::WaitingJump);
  // Reset even if the level was already in WaitingJump and SetState returned early.
  collisionsInAir_ = comboMax_ = 0;
  skyDiverTime_ = 0;
}

void Level::MainButtonPressed() {
  if (!IsGameStartAvailable()) return;
  if (state_ == LevelState::WaitingJump) {
    bear_->BeatStart();
    penguin_->Jump({penguin_->GetNode().Position().x, 0});
    SetState(LevelState::WaitingKick);
  } else if (state_ == LevelState::WaitingKick) {
    Beat();
  } else if (state_ == LevelState::Flying) {
    // A fart goes first; the ability gets the tap when no fart is available.
    if (penguin_->IsFartAvailable()) {
      penguin_->Fart();
    } else if (TutorialManager::Instance()->IsAbilityAvailable()) {
      penguin_->StartAbility();
      lessons.DiveStarted();
    }
  }
}

void Level::Beat() {
  // The bear is given the height predicted for the end of the swing's delay, not the present one,
  // since the penguin keeps moving meanwhile.
  bear_->Beat(penguin_->CalculateYPositionInMomentOfFallingDown(BeatingCharacter::DELAY_BEFORE_BEAT_ANIMATION_EVENT));
}
void Level::ForceBeat() {
  // Outside the hit tutorial, or when no kick is awaited, the call is ignored.
  if (state_ == LevelState::WaitingKick && TutorialManager::Instance()->IsHitTutorialActive()) Beat();
}

void Level::BeatingCharacter_OnBeat() {
  if (state_ != LevelState::WaitingKick || !penguin_) return;  // a revive's blow is no kick
  auto velocity = bear_->CalculateBeatVelocity(penguin_->GetNode().WorldPosition());
  // Without a velocity there is no kick: the state stays WaitingKick and the music does not start.
  if (!velocity) return;
  // Replaces the velocity of a hit only after the check above, so a miss stays a miss in the
  // tutorial too.
  if (TutorialManager::Instance()->IsRizadoZivevAbilityTutorialActive()) velocity = kDashTutorialKick;
  // If the penguin refuses the kick, the state stays as it is, though the theme below still plays.
  if (penguin_->TryKick(*velocity, KickType == BitKickType::AMAZING, TutorialManager::Instance()->ActiveLesson())) {
    SetState(LevelState::Flying);
    OnFlyingStart.Raise(penguin_->FlyingVelocity());
  }
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::Music::MAIN_THEME);
}

// ---- what the penguin tells ----

void Level::FlyingCharacter_OnStateChanged(FlyingCharacter& character, FlyingCharacterState state) {
  // The event is not tied to one penguin, and another one must not drive this level.
  if (&character != penguin_.Get()) return;
  using enum FlyingCharacterState;
  // An eaten penguin counts as swimming for the camera although its state is Finish.
  const bool isEaten = state == Finish && character.DeathType() == FlyingCharacterDeathType::Eaten;
  CameraController::Instance()->EnableSwimming(state == Swimming || state == DeathSwimming ||
                                               state == DeathSwimmingSliding || isEaten);
  if (state == Flying) SetState(LevelState::Flying);
  if (state != Finish) return;
  // The bomb is tried before the revive, so a used bomb leaves the revive for a later stop. A
  // throw of distance 0 tries neither and goes straight to FinishThrow.
  if (distance_ > 0) {
    if (BoostersInventory::Instance()->TryUseBooster(BoosterType::Bomb, true)) {
      character.UseBomb();
      character.Relaunch(_launchVector * BoostersBombForce);
      // If the level is still Flying this changes nothing, so the work of EnterFlying is not
      // repeated.
      SetState(LevelState::Flying);
      return;
    }
    if (reviveService_ && TutorialManager::Instance()->IsAmazingHitTutorialFinished() && character.CanRevived() &&
        reviveService_->IsReviveAvailable()) {
      Start(ProcessRevive());
      return;
    }
  }
  Start(FinishThrow());
}

void Level::FlyingCharacter_OnCollide(CollidableType type, CollisionReactionType reaction) {
  lessons.FlyerCollided(type);
  // Sends the first touch after a dive once; coins and gems leave the value waiting. Since 0 means
  // that no dive is pending, a dive begun at 0.8, stored as 0, is not sent.
  if (dashDistance_ > 0 && type != CollidableType::Coin && type != CollidableType::Gem)
    CommonEvents::SendHit(NameOf(type), std::exchange(dashDistance_, 0));
  if (reaction == CollisionReactionType::Reset || HasEnded(*penguin_)) {  // no praise for a deadly touch
    // After four counted touches a Reset leaves comboMax_ at 4 or more, and the event below
    // carries 0.
    comboMax_ = std::max(comboMax_, collisionsInAir_);
    collisionsInAir_ = 0;
  } else if (reaction == CollisionReactionType::Add) {
    const auto missions = MissionsManager::Instance();
    missions->SetMissionProgress(MissionType::ComboGod, ++collisionsInAir_);
    // The test is for equality, so a chain that grows longer adds to Combinator just once.
    if (collisionsInAir_ == MIN_COMBO_COLLIDES_COUNT) missions->AddMissionProgress(MissionType::Combinator, 1);
  }
  OnCollisionWithObstacle.Raise(collisionsInAir_, CurrentFlyingCharacterPosition());
}
