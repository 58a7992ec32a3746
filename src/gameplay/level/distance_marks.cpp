/*
 * Puts the best-distance flag and line and the league lines on the road, moves them and celebrates
 * when the penguin passes a line. Init sets up a run and Clear removes its nodes; in between,
 * Update shifts the marks by an offset, CreateLeagueLines adds lines that have come within reach,
 * and CheckCrossings looks for passed ones. A crossing is decided by comparing distances, so the
 * drawn position of a mark has no say in it.
 */
#include "gameplay/level/distance_marks.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"
#include "economy/record/statistics_manager.h"
#include "engine/time/clock.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/level.h"
#include "meta/leagues/league_manager.h"

template struct Registered<DistanceMark>;

void DistanceMark::Init(Vec2 relativeSpeed, float distanceForReach) {
  relativeSpeed_ = relativeSpeed;
  distanceForReach_ = distanceForReach;
  if (!hasGlow) return;
  const auto create = [this](const char* name) {
    return ParticleSystemManager::Instance()->CreateSystem(name, true, &GetNode());
  };
  idle_ = create(ParticleSystemKeys::BEST_SCORE_LINE_IDLE);
  reflection_ = create(ParticleSystemKeys::BEST_SCORE_LINE_IDLE_REFLECTION);
  if (idle_) idle_->Play();
}
void DistanceMark::UpdateMark(Vec2 offset) {
  GetNode().SetWorldPosition(GetNode().WorldPosition() + offset * relativeSpeed_);
}
void DistanceMark::StartReflectionEffect() {
  if (reflection_) reflection_->Play();
}

void DistanceMark::Cross() {
  for (const auto& effect : {idle_, reflection_})
    if (effect) effect->Stop();
  ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::BOUND_END, &GetNode());
  const auto game = GameManager::Instance();
  game->ChangeTimeScale(Clock::Main().BaseScale(), crossingTimeScale, crossingTimeScaleDuration);
  // Sets the speed back to 1 once the slowdown's duration is over. The callback captures the game
  // and the duration but not the mark, so it does not depend on the mark still being there.
  Scheduler::Instance().CallMethodWithDelay(
      &*game,
      [duration = crossingTimeScaleDuration, game] { game->ChangeTimeScale(Clock::Main().BaseScale(), 1, duration); },
      crossingTimeScaleDuration);
}

// Mixes the mark's distance with the level's by relativeSpeed_.x, then converts to road units. For
// a mark at 1000 with ratio 0.5, level distance 400 and coefficient 10, passed is 500 + 200 = 700
// and x is startX_ - 70. When the level reaches 1000 the ratio cancels out and x is startX_ - 100.
float DistanceMarks::XAt(float atDistance) const {
  const float passed = atDistance * (1 - relativeSpeed_.x) + level_->Distance() * relativeSpeed_.x;
  return startX_ - passed / level_->ScoreCoefficient();
}

DistanceMark* DistanceMarks::Create(const Asset<Template>& from, float atDistance) const {
  if (!from) return nullptr;
  Node& node = level_->GetWorld().Instantiate(*from, level_->GetNode());
  // The template's own position stays in effect as an offset from that x.
  node.SetWorldPosition(node.WorldPosition() + Vec2{XAt(atDistance), 0});
  auto* mark = node.Get<DistanceMark>();
  mark->Init(relativeSpeed_, atDistance);
  return mark;
}

void DistanceMarks::Init(Level& level, Vec2 relativeSpeed, float startX) {
  level_ = &level;
  relativeSpeed_ = relativeSpeed;
  startX_ = startX;
  isBestScoreReached_ = false;
  // The index restarts here, but leagueLines_ is emptied by Clear, which has to run before a new
  // Init.
  nextLeagueLine_ = 0;
  comingLeagues_.clear();
  for (const League& league : LeagueManager::Instance()->Leagues()) comingLeagues_.push_back(&league);
  CreateBestScoreMarks();
}
void DistanceMarks::CreateBestScoreMarks() {
  for (const auto& mark : {flag_, line_})
    if (mark) mark->GetNode().Destroy();
  const float best = StatisticsManager::Instance()->MaxDistance;
  if (best <= 0) return;
  flag_ = Create(bestScoreFlagTemplate, best);
  line_ = Create(bestScoreLineTemplate, best);
}
void DistanceMarks::ScaleChanged() {
  if (level_) CreateBestScoreMarks();
}

void DistanceMarks::Update(Vec2 offset) {
  for (const auto& mark : {flag_, line_})
    if (mark) mark->UpdateMark(offset);
  for (const auto& mark : leagueLines_) mark->UpdateMark(offset);
}

void DistanceMarks::CreateLeagueLines() {
  if (!leagueLineTemplate || !LeagueManager::Instance()->IsFakeLeague()) return;
  const float best = StatisticsManager::Instance()->MaxDistance;
  // Leagues at or below the best distance get no line. At distance 1500 a league at 2400 gets one
  // and leaves the list, while one at 2600 waits. Lines are appended, so leagueLines_ keeps its
  // order only if the leagues come sorted.
  std::erase_if(comingLeagues_, [&](const League* league) {
    if (league->distanceForReach <= best || std::abs(league->distanceForReach - level_->Distance()) > kReach)
      return false;
    leagueLines_.emplace_back(Create(leagueLineTemplate, league->distanceForReach));
    return true;
  });
}

void DistanceMarks::Celebrate(DistanceMark& mark) {
  mark.Cross();
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PENGUIN_ESKETIT);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::ANNOUNCER_AMAZING_KICK);
}

void DistanceMarks::CheckCrossings() {
  const float best = StatisticsManager::Instance()->MaxDistance;
  // Happens once per run, and the event is raised even without a line. A best of 0 means there is
  // no record to pass.
  if (!isBestScoreReached_ && best > 0 && level_->Distance() >= best) {
    isBestScoreReached_ = true;
    if (line_) Celebrate(*line_);
    Level::OnBestScoreLineReached.Raise();
  }
  // At most one league line is handled per call; a second one passed in the same step waits for
  // the next call.
  if (nextLeagueLine_ < leagueLines_.size() &&
      level_->Distance() >= leagueLines_[nextLeagueLine_]->LineDistanceForReach()) {
    CustomDebug::Log("[ZBD] League Line Reached");
    Celebrate(*leagueLines_[nextLeagueLine_++]);
    Level::OnLeagueLineReached.Raise();
  }
}

void DistanceMarks::IceHoleEntered(float right, float left) {
  const auto reflect = [&](const Ref<DistanceMark>& line) {
    // A missing line gets an x just outside the range, so the test below fails before it is
    // dereferenced.
    const float x = line ? line->GetNode().WorldPosition().x : right + 1;
    if (left <= x && x <= right) line->StartReflectionEffect();
  };
  reflect(line_);
  std::ranges::for_each(leagueLines_, reflect);
}

void DistanceMarks::Clear() {
  for (const auto& mark : {flag_, line_})
    if (mark) mark->GetNode().Destroy();
  for (const auto& mark : leagueLines_) mark->GetNode().Destroy();
  leagueLines_.clear();
  flag_ = line_ = {};
}
