/*
 * Keeps a short stored list of where earlier penguins ended and lays them on the road again in
 * later runs. Init copies the list into coming_, PlaceNear moves records from there to lying_ as
 * the run nears them, and Update passes the road's movement on to those placed. Remember and
 * KnockedAway load and save the stored list afresh and leave coming_ as it was. Init must come
 * first, because it sets level_.
 */
#include "gameplay/level/dead_characters.h"

#include "core/logging/custom_debug.h"
#include "core/prefs/custom_prefs.h"
#include "engine/reflect/outside_text.h"
#include "gameplay/flight/collidables/dead_character.h"
#include "gameplay/flight/collidables/obstacle_general.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/content_manager.h"
#include "gameplay/level/level.h"

namespace {
constexpr auto kKey = "dead_characters";
}  // namespace

std::vector<DeadFlyingCharacter> DeadCharacters::Load() {
  std::vector<DeadFlyingCharacter> stored;
  if (!ReadOutsideText(kKey, CustomPrefs::GetString(kKey), stored)) stored.clear();  // damaged: counts as empty
  return stored;
}
void DeadCharacters::Save(const std::vector<DeadFlyingCharacter>& characters) {
  CustomPrefs::SetString(kKey, ToJson(characters));
}

void DeadCharacters::Init(Level& level, Vec2 relativeSpeed) {
  level_ = &level;
  relativeSpeed_ = relativeSpeed;
  coming_ = Load();
}

void DeadCharacters::Remember(const FlyingCharacter& penguin) {
  if (level_->Distance() < minDeadFlyingCharacterDistance || penguin.DeathType() == FlyingCharacterDeathType::Eaten)
    return;
  auto characters = Load();
  // The position is stored as the negated, rounded distance: 1234.6 becomes -1235.
  characters.push_back(
      {std::nearbyint(-level_->Distance()), penguin.SpecialDeadAnimationName(), penguin.SkinAnimationName()});
  // One record is added per call, so dropping the oldest keeps a list of five at five.
  if (static_cast<int>(characters.size()) > deadFlyingCharactersCount) characters.erase(characters.begin());
  Save(characters);
}

void DeadCharacters::PlaceNear(float distance) {
  const Template* look = ContentManager::Instance()->DeadFlyingCharacterTemplate();
  if (!look) return;
  // A placed record leaves coming_, so it is laid down once per run. With -1500 stored and a
  // distance of 600 the gap is 900 and it is placed; at 400 the gap is 1100 and it waits.
  std::erase_if(coming_, [&](const DeadFlyingCharacter& record) {
    if (std::abs(record.xPosition + distance) > MAX_DISTANCE_BETWEEN_DEAD_CHARACTER_AND_CAMERA) return false;
    auto* character = level_->GetWorld().Instantiate(*look, level_->GetNode()).Get<DeadCharacter>();
    character->BodyAnimation().Play(record.animationName, true);
    character->Init(relativeSpeed_, level_->XAtDistance(-record.xPosition));
    lying_.push_back({character, record});
    return true;
  });
}

void DeadCharacters::Update(Vec2 offset, float leftEdge, float rightEdge) {
  for (const auto& [character, record, isKnockedAway] : lying_)
    if (character) character->UpdateDeadCharacter(offset, leftEdge, rightEdge);
}

void DeadCharacters::KnockedAway(const DeadCharacter& character) {
  const auto found = std::ranges::find_if(lying_, [&](const auto& l) { return l.character.Get() == &character; });
  // A repeated report stops here; it could otherwise delete an equal record of another penguin.
  if (found == lying_.end() || std::exchange(found->isKnockedAway, true)) return;
  auto characters = Load();
  // Matched by value, because the stored list may have changed since this record was loaded.
  const auto stored = std::ranges::find_if(characters, [&](const auto& other) {
    return other.xPosition == found->record.xPosition && other.animationName == found->record.animationName;
  });
  if (stored == characters.end()) return;
  characters.erase(stored);
  Save(characters);
}

void DeadCharacters::GiveWayTo(const ObstacleGeneral& obstacle) const {
  for (const auto& [character, record, isKnockedAway] : lying_)
    if (character && !isKnockedAway) obstacle.RecalculateDeadFlyingCharacterPosition(*character);
}

void DeadCharacters::Clear() {
  for (const auto& [character, record, isKnockedAway] : lying_)
    if (character) character->GetNode().Destroy();
  lying_.clear();
}
void DeadCharacters::DeleteFlyingCharacters() {
  Clear();
  // Without this, records still waiting would be laid down later in the same run.
  coming_.clear();
  CustomPrefs::SetString(kKey, "");
}
