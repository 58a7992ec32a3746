/*
 * Stages the league map after a throw, from its fall to the finish flag. Show takes the stored
 * best distance as the old state, sets the checkpoints and cups to it, notes the rewards owed and
 * starts Play. Play scrolls to the throw's league or, after a record, goes from from_ to to_,
 * opening and filling the checkpoints on the way. InitializeCheckpoints sets the progress that
 * OweRewards and Open later compare with, so it has to run before them.
 */
#include "gameplay/boards/bigboard_map_view.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/input.h"
#include "gameplay/boards/falling_board.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/levels_manager.h"

template struct Registered<BigboardMapView>;

namespace {
constexpr auto kLastReachedLeague = "last_reached_league_key";
constexpr auto kIsFirstTime = "is_first_time_bigboard_shown";
// Just above 0, because opening, colouring and owing all test for progress > 0; with a plain 0 the
// last league would not open.
constexpr float kMinimumReachedProgress = 1e-6f;  // of the last league, which has no way on
constexpr float kDelayBeforeScrolling = 1;
// Index -1 makes the league with index 0 the next one and marks a checkpoint without a reward.
// Views keep a pointer to this object, which its static lifetime allows.
const League kStart{.leagueKey = "default_legue", .leagueIndex = -1};
}  // namespace

void BigboardMapView::OnEnable() {
  Listen(boardAnimation->Player().event, [this](const Clip&, const std::string& event) {
    if (event != endFallingEventName) return;
    AudioManager::Instance()->PlayAudioWithKey(appearSoundName);
    const float x = GetNode().WorldPosition().x;
    if (const auto level = LevelsManager::Instance()->CurrentLevel())
      level->BoardEndFalling(x - leftBorderOffset, x + rightBorderOffset);
  });
  Listen(CameraController::ResolutionChanged, [this](Vec2) {
    GetNode().SetWorldPosition({CameraController::Instance()->View().Centre().x, GetNode().WorldPosition().y});
    GetNode().SetScale(Vec2{1, 1} * FallingBoard::ScaleForWindow());
    ResizeBackgroundFade();
  });
  Listen(Input::pointer, [this](const PointerEvent& event) {
    // A press completes only the scroll that is running; openings and later scrolls still play.
    if (event.phase != PointerPhase::Down || !scrolling_.IsPlaying()) return;
    scrolling_.Complete();
    OnScrollSkipped.Raise();
  });
  Listen(GameManager::OnGameUnload, [this] {
    // Checkpoints that owe nothing ignore the call, so they need no filter here.
    for (const Checkpoint& checkpoint : checkpointViews) checkpoint->PayReward();
  });
}

// ---- the ladder on the map ----

BigboardCheckpointView* BigboardMapView::CheckpointWithDistance(float distance) const {
  // Needs checkpoints in rising order of distance, and a distance not below the first one's. With
  // 0, 100 and 300, a distance of 150 finds 300 and steps back to 100; beyond the last, end()
  // steps back to the last.
  const auto beyond = std::ranges::find_if(
      checkpointViews, [=](const Checkpoint& c) { return c->GetLeague().distanceForReach > distance; });
  return std::prev(beyond)->Get();  // the start's distance is 0
}

BigboardCheckpointView* BigboardMapView::GetNextCheckpoint(const BigboardCheckpointView& from) const {
  const int index = from.GetLeague().leagueIndex + 1;
  const auto next =
      std::ranges::find(checkpointViews, index, [](const Checkpoint& c) { return c->GetLeague().leagueIndex; });
  return next == checkpointViews.end() ? nullptr : next->Get();
}

float BigboardMapView::LeagueProgress(const BigboardCheckpointView& checkpoint, float distance) const {
  const auto* next = GetNextCheckpoint(checkpoint);
  if (!next) return kMinimumReachedProgress;
  const float start = checkpoint.GetLeague().distanceForReach;
  // Between leagues at 100 and 300, a distance of 150 gives 0.25. Exactly 100 gives 0, so that
  // league opens only with a longer throw.
  return Clamp01((distance - start) / (next->GetLeague().distanceForReach - start));
}

BigboardCupView* BigboardMapView::CupOf(const BigboardCheckpointView& checkpoint) const {
  const auto cup =
      std::ranges::find(checkpointCups, checkpoint.LeagueKey(), [](const auto& c) { return c->LeagueKey(); });
  return cup == checkpointCups.end() ? nullptr : cup->Get();
}

// ---- a showing ----

void BigboardMapView::Show(Vec2 appearPosition, float distance) {
  const float best = StatisticsManager::Instance()->MaxDistance;
  GetNode().SetWorldPosition(appearPosition);
  // Comes before the lookups below, which read the league of each view, and before ShowAsNext,
  // since Initialize hides the labels again.
  InitializeCheckpoints(best);
  LeagueManager::Instance()->CheckDistance(std::max(best, distance));
  from_ = CheckpointWithDistance(best);
  to_ = CheckpointWithDistance(distance);
  flagView->Hide();
  backFadeSpriteTweenColor->SetBeginStateImmediately();
  boardAnimation->Play(appearAnimationName, false);
  if (auto* next = GetNextCheckpoint(*from_)) next->ShowAsNext(true);
  if (distance > best) OweRewards(distance);
  Start(Play(best, distance));
}

void BigboardMapView::InitializeCheckpoints(float bestDistance) {
  for (const Checkpoint& checkpoint : checkpointViews) {
    const League* league = LeagueManager::Instance()->GetLeague(checkpoint->LeagueKey());
    checkpoint->Initialize(league ? *league : kStart);
  }
  // A second pass, because LeagueProgress also reads the next checkpoint's league, which the first
  // pass has to set.
  for (const Checkpoint& checkpoint : checkpointViews) {
    // LeagueProgress is above 0 for the last league at any distance, so whether it is reached must
    // be tested apart.
    const bool isReached = checkpoint->GetLeague().distanceForReach <= bestDistance;
    const float progress = isReached ? LeagueProgress(*checkpoint, bestDistance) : 0;
    checkpoint->SetFill(progress);
    if (const auto* cup = CupOf(*checkpoint)) cup->SetProgress(progress);
  }
}

// Fixed before anything moves, so that leaving early costs nothing.
void BigboardMapView::OweRewards(float distance) {
  for (const Checkpoint& checkpoint : checkpointViews) {
    const League& league = checkpoint->GetLeague();
    const bool isPassed = league.leagueIndex >= 0 && league.distanceForReach <= distance;
    // Matches the test in TryOpenCheckpoint, so what is owed here is what the opening pays. With a
    // best of 50, a throw of 350 and leagues at 100 and 300, both are owed.
    if (isPassed && checkpoint->Progress() <= 0 && LeagueProgress(*checkpoint, distance) > 0) checkpoint->OweReward();
  }
}

Task<> BigboardMapView::Play(float bestDistance, float distance) {
  const bool isFirstTime = CustomPrefs::GetBool(kIsFirstTime, true);
  const Vec2 start = checkpointViews.front()->CheckpointSpritePosition();
  JumpTo(isFirstTime ? checkpointViews.back()->CheckpointSpritePosition() : start);
  co_await Delay(kDelayBeforeScrolling);

  ResizeBackgroundFade();
  backFadeSpriteTweenColor->SetEndState();
  if (isFirstTime) {  // all there is to win, from the end back to the start
    // Cleared before the long scroll, so leaving during it does not bring the tour back next time.
    CustomPrefs::SetBool(kIsFirstTime, false);
    co_await MoveTo(start, Ease::sineInOut);
  }
  if (bestDistance < distance) {
    CustomPrefs::SetString(kLastReachedLeague, to_->LeagueKey(), true);
    co_await OpenUpTo(distance);
  } else {
    co_await MoveTo(to_->CheckpointSpritePosition(), Ease::sineInOut);
  }
  ShowFinishFlag(distance);
  OnBigboardAppear.Raise();
}

Task<> BigboardMapView::OpenUpTo(float distance) {
  // Begins with the league already held, whose way may be partly filled. With leagues at 100, 300
  // and 500, going from 150 to 350 fills the first from 0.25 to 1 and the second from 0 to 0.25,
  // then stops.
  for (Checkpoint checkpoint = from_; checkpoint; checkpoint = GetNextCheckpoint(*checkpoint)) {
    co_await MoveTo(checkpoint->CheckpointSpritePosition(), Ease::sineInOut);
    if (auto* next = GetNextCheckpoint(*checkpoint)) next->ShowAsNext(false);
    co_await Open(checkpoint, LeagueProgress(*checkpoint, distance));
    if (checkpoint.Get() == to_.Get()) break;
  }
}

Task<> BigboardMapView::Open(Checkpoint checkpoint, float progress) {
  // Read once before FillProgress raises it, so checkpoint and cup judge the same step.
  const float before = checkpoint->Progress();
  auto opening = checkpoint->TryOpenCheckpoint(before, progress);
  if (auto* cup = CupOf(*checkpoint)) co_await cup->TryOpen(before, progress);
  co_await opening;
  co_await checkpoint->FillProgress(progress);
}

float BigboardMapView::ScrollFor(Vec2 point) const {
  const float most = (_locationsRect->Size().x - _viewportRect->Size().x) / 2;
  // Solves position + point.x = focus, then keeps the content's edges out of the window. Content
  // 5000 wide in a window of 1000 may move 2000 either way, so with focus 0 a point at 2500 gives
  // -2000. The content must be at least as wide as the window, as clamp needs ordered bounds.
  return std::clamp(focus - point.x, -most, most);
}
void BigboardMapView::JumpTo(Vec2 point) { _locationsRect->position.x = ScrollFor(point); }

Task<> BigboardMapView::MoveTo(Vec2 point, Ease ease) {
  const float from = _locationsRect->position.x;
  const float to = ScrollFor(point);
  // Kept in a member so that the pointer listener can complete it.
  scrolling_ = Sequence(GetNode());
  // Time follows distance: 2000 at a velocity of 1000 lasts 2. The velocity has to be above 0.
  scrolling_.Append({std::abs(to - from) / movingVelocity,
                     [=, this](float t) { _locationsRect->position.x = Lerp(from, to, t); }, ease});
  scrolling_.Play();
  co_await scrolling_.Ended();
}

void BigboardMapView::ShowFinishFlag(float distance) {
  flagView->Show(to_->PositionOnRoad(LeagueProgress(*to_, distance)), distance);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::FINISH_FLAG_APPEAR);
}

void BigboardMapView::ResizeBackgroundFade() {
  const Rect view = CameraController::Instance()->View();
  backFadeSprite->size = view.Size() * 2;  // the camera may still move
  backFadeSprite->GetNode().SetWorldPosition(view.Centre());
}
