/*
 * Decides which kind of obstacle comes next. GenerateObstacle serves a queue and draws only when
 * that is empty: a chance that shifts with distance picks the good or the bad list, and a weighted
 * draw among the eligible rows picks the kind. Tutorial and first-match lists enter the same
 * queue, so they come before fresh draws. Match numbers kept in prefs decide when a chest or a
 * cheated generation is due. Drawing reads step_ and currentGeneratedObstacleXPosition_, which
 * must be set first.
 */
#include "core/prefs/custom_prefs.h"
#include "core/util/collections.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "gameplay/flight/road/obstacle_manager.h"

namespace {
constexpr auto kLastChestMatch = "last_match_number_with_generated_chest";
constexpr auto kLastCheatedMatch = "last_match_number_with_cheated_generation";
int MatchesCount() { return StatisticsManager::Instance()->MatchesCount(); }
}  // namespace

// ---- which kind ----

const Template* ObstacleManager::TemplateOf(ObstacleType type) const {
  std::vector<const Template*> found;
  for (const auto& candidate : obstaclesTemplates)
    if (candidate->Root().Get<ObstacleGeneral>()->Kind() == type) found.push_back(candidate.Get());
  return RandomObject(found);
}

ObstacleManager::Rows ObstacleManager::WorkingList(RoadList list) const {
  // Each template adds its own row, so two templates of one kind with weight 1 count like a single
  // one with weight 2.
  Rows rows;
  for (const auto& candidate : obstaclesTemplates) {
    const auto& obstacle = *candidate->Root().Get<ObstacleGeneral>();
    if (obstacle.Road().list == list && obstacle.Road().weight > 0) rows.push_back({obstacle.Kind(), obstacle.Road()});
  }
  if (!rows.empty()) return rows;
  CustomDebug::LogWarning("List with obstacles is empty!");
  return {{ObstacleType::FakeEmpty1, {}}};
}

ObstacleType ObstacleManager::GenerateObstacle(float currentDistance) {
  if (preGeneratedObstacles_.empty()) {
    const auto [start, finish] = currentGenerationInfo_;
    // Equal ends would divide by zero. With ends 0 and 1000, no curve and the default random
    // chances, a distance of 500 gives t = 0.5 and a chance of 0.55.
    float t = start == finish ? 0 : Clamp01((currentDistance - start) / (finish - start));
    const Curve& curve =
        isCheatedGenerationActive_ ? positiveDuvivuModeCheatedChanceCurve : positiveDuvivuModeRandomChanceCurve;
    if (!curve.IsEmpty()) t = Clamp01(curve(t));
    const float chance = isCheatedGenerationActive_
                             ? Lerp(startPositiveDuvivuCheatedChance, finishPositiveDuvivuCheatedChance, t)
                             : Lerp(startPositiveDuvivuRandomChance, finishPositiveDuvivuRandomChance, t);
    Random::Unit() <= chance ? GeneratePositiveObstacle() : GenerateNegativeObstacle();
  }
  if (preGeneratedObstacles_.empty()) return ObstacleType::None;
  const ObstacleType next = preGeneratedObstacles_.front();
  preGeneratedObstacles_.pop_front();
  return next;
}

void ObstacleManager::GeneratePositiveObstacle() {
  // A due chest goes before the weighted draw; the flag holds it to one until InitObstacles or
  // ResetGeneration clears it.
  if (isChestAvailable_ && !isChestCreated_ && countBounce_ >= countBounceForCreateChest_) {
    preGeneratedObstacles_.push_back(ObstacleType::Chest);
    isChestCreated_ = true;
    CustomPrefs::SetInt(kLastChestMatch, MatchesCount());
    DrawChestThreshold();
  } else if (const auto type = GenerateWeightedObstacle(positiveRows_); type != ObstacleType::None) {
    preGeneratedObstacles_.push_back(type);
  }
}

void ObstacleManager::GenerateNegativeObstacle() {
  const ObstacleType type = GenerateWeightedObstacle(negativeRows_);
  if (type == ObstacleType::FakePositive) return GeneratePositiveObstacle();
  // FakeEmpty2 and FakeEmpty3 are queued two and three times, so one draw serves that many calls.
  std::size_t count = 1;
  if (type == ObstacleType::None) count = 0;
  if (type == ObstacleType::FakeEmpty2) count = 2;
  if (type == ObstacleType::FakeEmpty3) count = 3;
  preGeneratedObstacles_.insert(preGeneratedObstacles_.end(), count, type);
}

bool ObstacleManager::IsEligible(const Row& row) const {
  // Gaps are measured between the places where the flyer meets things, as Place stores them in
  // lastX_, because the road itself moves. With the flyer at 0, x at -1000 and speed 0.5, the
  // drift is 1000 and the meeting is at -2000. A speed of 1 would divide by zero.
  const float x = currentGeneratedObstacleXPosition_ - step_->DriftUntilMeeting(currentGeneratedObstacleXPosition_);
  const auto last = lastX_.find(row.type);
  const float way = std::abs(x - (last == lastX_.end() ? 0 : last->second));
  const auto& [list, weight, fromMatch, fromDistance, places, gap, lesson, isTaughtAlone] = row.place;
  return (gap <= 0 || way > gap) && Has(places, step_->place) && step_->distance >= fromDistance &&
         MatchesCount() >= fromMatch;
}

ObstacleType ObstacleManager::GenerateWeightedObstacle(const Rows& rows) const {
  std::vector<const Row*> eligible;
  float sum = 0;
  for (const auto& row : rows) {
    if (!IsEligible(row)) continue;
    eligible.push_back(&row);
    sum += row.place.weight;
  }
  // Weights 1 and 3 give a sum of 4; a draw of 2.5 passes the first row, leaving 1.5, and takes
  // the second.
  float draw = Random::Range(0.0f, sum);
  for (const auto* row : eligible) {
    if (draw <= row->place.weight) return row->type;
    draw -= row->place.weight;
  }
  return ObstacleType::None;
}

// ---- fixed lists and generous matches ----

void ObstacleManager::SetGenerationObstaclesAvailability(bool isAvailable, Lesson lesson) {
  isGeneratingObstaclesEnabled_ = isAvailable;
  if (!isAvailable) return;
  lesson_ = lesson;
  const auto append = [this](const std::vector<ObstacleType>& list) {
    preGeneratedObstacles_.insert(preGeneratedObstacles_.end(), list.begin(), list.end());
  };
  if (lesson == Lesson::Dash) return append(rizadoZivevAbilityTutorialGenerationSettings);
  if (lesson == Lesson::IdealHit) return append(amazingHitTutorialGenerationSettings);
  if (lesson == Lesson::Hit) return append(hitTutorialGenerationSettings);
  // Lessons have returned by now, so they don't use up an available cheated generation.
  if (std::exchange(isCheatedGenerationAvailable_, false)) {
    isCheatedGenerationActive_ = true;
    CustomPrefs::SetInt(kLastCheatedMatch, MatchesCount());
  }
  const auto match = static_cast<std::size_t>(MatchesCount());
  if (match < firstMatchesGenerationSettings.size()) append(firstMatchesGenerationSettings[match].InternalList);
}

void ObstacleManager::RecalculateCheatedGenerationAvailability(double secondsAway) {
  if (isCheatedGenerationAvailable_) return;
  // Once true, it stays so until a match uses it. Callers without a time away pass -1, which is
  // below the default minimum.
  isCheatedGenerationAvailable_ = secondsAway >= minSecondsOfflineForCheatedGeneration ||
                                  boughtUpgradesForCheatedGeneration_ >= minBoughtUpgradesForCheatedGeneration;
  const int matches = MatchesCount();
  if (isCheatedGenerationAvailable_ || matches < minMatchesForCheatedGeneration) return;
  const int period = matchesBetweenCheatedGeneration + matchesLastingCheatedGeneration;
  // By default the period is 9 and, with nothing stored, last is 1 - 8 = -7, so match 1 gives 8 %
  // 9 = 8 and is due. Once used there, match 9 is the next.
  const std::int64_t last =
      CustomPrefs::GetInt(kLastCheatedMatch, minMatchesForCheatedGeneration - matchesBetweenCheatedGeneration);
  const auto since = period >= 1 ? (matches - last) % period : 0;
  isCheatedGenerationAvailable_ = since >= matchesBetweenCheatedGeneration;
}

// ---- chests ----

void ObstacleManager::CheckChestGenerationConditions() {
  // The interval is at least 1 because the remainder divides by it. After a chest in match 4, an
  // interval of 5 makes matches 9 and 14 due.
  const std::int64_t matches = MatchesCount(), interval = std::max(1, countGamesBetweenChests);
  isChestAvailable_ = matches >= minMatchesForChest && (matches - CustomPrefs::GetInt(kLastChestMatch)) % interval == 0;
}
void ObstacleManager::DrawChestThreshold() {
  countBounceForCreateChest_ = Random::Range(minBounceForChestCreate, maxBounceForChestCreate + 1);
}
