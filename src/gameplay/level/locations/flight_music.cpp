/*
 * Chooses the music of a flight by height and location. Events keep place_ and isFlying_ up to
 * date, and Tick changes the tune once another has suited for long enough.
 */
#include "gameplay/level/locations/flight_music.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "gameplay/level/level.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/level/locations/background_manager.h"

template struct Registered<FlightMusic>;

void FlightMusic::OnEnable() {
  Listen(BackgroundManager::OnBackgroundChanged, [this](BackgroundType type) { place_ = type; });
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) {
    // Goes on only when a flight begins; a repeated Flying keeps the tune and the count.
    if (std::exchange(isFlying_, state == LevelState::Flying) || !isFlying_) return;
    tune_ = AudioKeys::Music::MAIN_THEME;  // which the level begins
    otherwise_ = 0;
  });
}
const char* FlightMusic::PlaceTune() const {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (level && level->CurrentFlyingCharacterPosition().y > spaceHeight) return AudioKeys::Music::SPACE_THEME;
  return place_ == BackgroundType::ColonyLocation ? AudioKeys::Music::VILLAGE_THEME : AudioKeys::Music::MAIN_THEME;
}
void FlightMusic::Tick(float dt) {
  if (!isFlying_) return;
  const char* suited = PlaceTune();
  // With a patience of 1 and ticks of 0.25 the fourth tick in a row switches; one suiting tick in
  // between starts the count again.
  otherwise_ = suited == tune_ ? 0 : otherwise_ + dt;
  if (otherwise_ < patience) return;
  tune_ = suited;
  AudioManager::Instance()->PlayAudioWithKey(tune_);
}
