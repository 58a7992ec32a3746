#include "core/audio/sound_manager.h"

#include "engine/log.h"
#include "engine/platform/preferences.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<SoundManager>;
template struct RegisteredSettings<SoundTable>;

void SoundManager::Initialize() {
  table_ = Asset<SoundTable>("sound/sounds.json");
  Fill(music_, maxMusicCount);
  Fill(sounds_, maxSoundsCount);
}
void SoundManager::Fill(PlayerSet& set, int count) {
  for (int i = 0; i < count; ++i) set.players.push_back({&GetNode().Add<AudioSource>(), {}});
  Switch(set, Preferences::Main().GetInt(set.storedKey, 1) == 1);
}

void SoundManager::PlayAudioWithKey(const std::string& key) {
  const auto found = table_->sounds.find(key);
  if (found == table_->sounds.end()) {
    LogWarning("Sound \"{}\" not found!", key);
    return;
  }
  const SoundConfig& config = found->second;
  PlayerSet& set = config.group == MixerGroup::Music ? music_ : sounds_;
  set.current = (set.current + 1) % set.players.size();
  Player& player = set.players[set.current];
  player.key = key;
  AudioSource& source = *player.source;
  source.Stop(set.fade);
  source.clip = SelectClip(key, config);
  source.outputGroup = config.group;
  source.volume = config.volume;
  source.pitch = std::uniform_real_distribution(1 - config.pitchSpread, 1 + config.pitchSpread)(random_);
  source.loop = config.loop;
  source.muted = !set.isEnabled;
  source.Play();
}

const Asset<Sound>& SoundManager::SelectClip(const std::string& key, const SoundConfig& config) {
  if (config.order == SoundOrder::Random)
    return config.files[std::uniform_int_distribution<std::size_t>(0, config.files.size() - 1)(random_)];
  auto& series = series_[key];
  const double now = Clock::Main().UnscaledNow();
  if (now - series.lastStart > config.seriesPause) series.next = 0;
  series.lastStart = now;
  return config.files[series.next++ % config.files.size()];
}

void SoundManager::StopAudioWithKey(const std::string& key) {
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const Player& player : set->players)
      if (player.key == key) player.source->Stop(set->fade);
}
bool SoundManager::IsPlaying(const std::string& key) const {
  const auto plays = [&](const Player& player) { return player.key == key && player.source->IsPlaying(); };
  return std::ranges::any_of(music_.players, plays) || std::ranges::any_of(sounds_.players, plays);
}

void SoundManager::MuteAll() {
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const Player& player : set->players) player.source->muted = true;
}
void SoundManager::UnmuteAll() {
  for (const PlayerSet* set : {&music_, &sounds_})
    for (const Player& player : set->players) player.source->muted = !set->isEnabled;
}
void SoundManager::Switch(PlayerSet& set, bool on) {
  set.isEnabled = on;
  Preferences::Main().SetInt(set.storedKey, on ? 1 : 0);
  for (const Player& player : set.players) player.source->muted = !on;
}
