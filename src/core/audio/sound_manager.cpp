/*
 * Turns a key into a sounding player: finds its config, makes room if the key has a limit, takes
 * the next player of the music or effects set and fills its source with the config's values.
 * Initialize() has to run first, since it loads the configs and creates the players. Tick() sees
 * when a started player no longer plays and calls its callback. Muting and pausing are left to the
 * players, which keep the reasons.
 */
#include "core/audio/sound_manager.h"

#include "engine/log.h"
#include "engine/platform/preferences.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<SoundManager>;
template struct RegisteredSettings<SoundTable>;

void SoundManager::Initialize() {
  configs_ = Asset<SoundTable>("sound/sounds.json")->sounds;
  for (const auto& [key, config] : configs_)
    if (config.shouldUsePreload) config.files.front()->Prepare();
  Fill(music_, maxMusicCount);
  Fill(sounds_, maxSoundsCount);
}
void SoundManager::Fill(PlayerSet& set, int count) {
  for (int i = 0; i < count; ++i) {
    auto& player = *set.players.emplace_back(std::make_unique<AudioSourceWrapper>());
    player.source_ = &GetNode().AddChild("player").Add<AudioSource>();
    // Points into the set itself: Unmute() reads the switch there, and Stop() tells music from
    // effects by this address.
    player.isEnabled_ = &set.isEnabled;
  }
  // Nothing stored counts as 1, so music and sounds are on until the player turns them off.
  Switch(set, Preferences::Main().GetInt(set.storedKey, 1) == 1);
}
void SoundManager::AddSound(const std::string& key, SoundConfig config, bool replaceIfExists, int limiter) {
  if (replaceIfExists || !ContainsSound(key)) configs_[key] = std::move(config);
  // Applies even if the present config stays. With 0 or less an earlier limit remains.
  if (limiter > 0) limits_[key] = static_cast<std::size_t>(limiter);
}

AudioSourceWrapper* SoundManager::PlayAudioWithKey(const std::string& key,
                                                   AudioSourceWrapper::FinishCallback finished) {
  return PlayAudioWithKey(key, GetNode().WorldPosition(), std::move(finished));
}
AudioSourceWrapper* SoundManager::PlayAudioWithKey(const std::string& key, Vec2 position,
                                                   AudioSourceWrapper::FinishCallback finished) {
  const auto found = configs_.find(key);
  if (found == configs_.end()) {
    LogWarning("Sound \"{}\" not found!", key);
    return nullptr;
  }
  // Has to come before the player takes the key, or one still sounding from another key would be
  // counted under this one.
  MakeRoom(key);
  const SoundConfig& config = found->second;
  PlayerSet& set = config.group == MixerGroup::Music ? music_ : sounds_;
  // With 24 players, 23 is followed by 0. With a single music player the index stays 0, so new
  // music takes the place of the old.
  set.current = (set.current + 1) % set.players.size();
  AudioSourceWrapper& player = *set.players[set.current];
  player.key_ = key;
  player.finished_ = std::move(finished);
  // A mark left from a paused sound would make IsPlaying() true for good, and Tick() would never
  // see the end of the new one.
  player.isPaused_ = false;
  player.isActive_ = true;
  player.start_ = ++starts_;
  AudioSource& source = *player.source_;
  source.Stop(set.fade);
  source.GetNode().SetWorldPosition(position);
  source.clip = SelectClip(key, config);
  source.outputGroup = config.group;
  source.volume = config.volume;
  // A pitch of 1 with a spread of 0.05 gives something between 0.95 and 1.05; a spread of 0 leaves
  // the pitch as it is.
  source.pitch = config.pitch * std::uniform_real_distribution(1 - config.pitchSpread, 1 + config.pitchSpread)(random_);
  source.loop = config.loop;
  source.priority = config.priority;
  source.stereoPan = config.stereoPan;
  source.spatialBlend = config.spatialBlend;
  source.dopplerLevel = config.dopplerLevel;
  source.spread = config.spread;
  source.rolloffMode = config.rolloffMode;
  source.minDistance = config.minDistance;
  source.maxDistance = config.maxDistance;
  // Follows the player's switch alone, so MuteAll() doesn't silence later starts.
  // AudioManager::Block() refuses them for that reason.
  source.muted = !set.isEnabled;
  source.Play();
  return &player;
}

const Asset<Sound>& SoundManager::SelectClip(const std::string& key, const SoundConfig& config) {
  if (config.order == SoundOrder::Random)
    return config.files[std::uniform_int_distribution<std::size_t>(0, config.files.size() - 1)(random_)];
  auto& series = series_[key];
  const double now = Clock::Main().UnscaledNow();
  // With three files and a pause of 1, starts at 10, 10.5 and 12 seconds take files 0, 1 and 0, as
  // the last gap of 1.5 is too long. A series that goes on past its last file begins again at the
  // first.
  if (now - series.lastStart > config.seriesPause) series.next = 0;
  series.lastStart = now;
  return config.files[series.next++ % config.files.size()];
}
void SoundManager::MakeRoom(const std::string& key) {
  const auto limit = limits_.find(key);
  if (limit == limits_.end()) return;
  auto playing = Playing();
  std::erase_if(playing, [&](const auto* player) { return player->key_ != key; });
  if (playing.size() >= limit->second) Stop(*playing.back());
}

// Paused players are included, so they count towards a key's limit and UnpauseAll() can find them.
// The list is a separate one, so callers may stop players while they go through it.
std::vector<AudioSourceWrapper*> SoundManager::Playing() const {
  std::vector<AudioSourceWrapper*> playing;
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const auto& player : set->players)
      if (player->IsPlaying()) playing.push_back(player.get());
  std::ranges::sort(playing, {}, &AudioSourceWrapper::start_);
  return playing;
}
bool SoundManager::IsPlaying(const std::string& key) const {
  return std::ranges::any_of(Playing(), [&](const auto* player) { return player->key_ == key; });
}
void SoundManager::StopAudioWithKey(const std::string& key) {
  for (auto* player : Playing())
    if (player->key_ == key) Stop(*player);
}
bool SoundManager::Stop(AudioSourceWrapper& player) {
  if (!player.IsPlaying()) return false;
  // Without this a paused player would go on counting as playing after its source has stopped.
  player.isPaused_ = false;
  player.source_->Stop(player.isEnabled_ == &music_.isEnabled ? music_.fade : sounds_.fade);
  return true;
}
void SoundManager::StopAll() {
  for (auto* player : Playing()) Stop(*player);
}
void SoundManager::Tick(float) {
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const auto& player : set->players)
      if (player->isActive_ && !player->IsPlaying()) {
        // The mark and the callback are cleared before the call, because the callback may start a
        // sound that gets this very player. Clearing them afterwards would wipe out the new start.
        player->isActive_ = false;
        if (const auto finished = std::exchange(player->finished_, {})) finished(*player);
      }
}

void SoundManager::MuteAll(const std::string& reason) {
  // Reaches silent players too, unlike PauseAll(), which gives its reason only to those that play.
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const auto& player : set->players) player->Mute(reason);
}
void SoundManager::UnmuteAll(const std::string& reason) {
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const auto& player : set->players) player->Unmute(reason);
}
void SoundManager::PauseAll(const std::string& reason) {
  for (auto* player : Playing()) player->Pause(reason);
}
void SoundManager::UnpauseAll(const std::string& reason) {
  for (auto* player : Playing()) player->Unpause(reason);
}
void SoundManager::Switch(PlayerSet& set, bool on) {
  // Set before the loop, since Unmute() reads it. No reason is passed there, so switching on
  // leaves a player muted that still holds one from MuteAll().
  set.isEnabled = on;
  Preferences::Main().SetInt(set.storedKey, on ? 1 : 0);
  set.changed.Raise(on);
  for (const auto& player : set.players) on ? player->Unmute() : player->Mute();
}
