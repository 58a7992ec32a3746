#pragma once
#include <random>

#include "core/audio/audio_source_wrapper.h"
#include "core/audio/sound_table.h"
#include "engine/math/vec2.h"

// Plays sounds and music by the keys of sound/sounds.json, with a fixed set of players that take turns: a
// new start cuts off the oldest. Remembers whether the player wants music and sounds. The game speaks to
// AudioManager instead.
class SoundManager : public Component {
 public:
  int maxMusicCount = 1;
  int maxSoundsCount = 24;  // enough that a shower of coins doesn't cut off a snowball that rolls on
  REFLECT(SoundManager, (maxMusicCount, .min = 1), (maxSoundsCount, .min = 1))

  void Initialize();
  // One that is there stays unless it is to be replaced. More of the key than `limiter`, if that is above 0, never
  // sound together.
  void AddSound(const std::string& key, SoundConfig config, bool replaceIfExists, int limiter = 0);
  bool ContainsSound(const std::string& key) const { return configs_.contains(key); }

  // Null when there is no such key. `finished` is called in the step after its end, however it came to it.
  AudioSourceWrapper* PlayAudioWithKey(const std::string& key, AudioSourceWrapper::FinishCallback finished = {});
  AudioSourceWrapper* PlayAudioWithKey(const std::string& key, Vec2 position,
                                       AudioSourceWrapper::FinishCallback finished = {});
  void StopAudioWithKey(const std::string& key);
  bool Stop(AudioSourceWrapper& player);  // whether it played
  void StopAll();
  bool IsPlaying(const std::string& key) const;

  // What plays now.
  void MuteAll(const std::string& reason = "");
  void UnmuteAll(const std::string& reason = "");
  void PauseAll(const std::string& reason = "");
  void UnpauseAll(const std::string& reason = "");

  bool IsMusicEnabled() const { return music_.isEnabled; }
  bool IsSoundsEnabled() const { return sounds_.isEnabled; }
  void SetStateMusic(bool on) { Switch(music_, on); }
  void SetStateSounds(bool on) { Switch(sounds_, on); }
  Event<bool> OnMusicChanged, OnSoundChanged;

  void Tick(float) override;

 private:
  struct PlayerSet {
    const char* storedKey;
    Event<bool>& changed;
    float fade = 0;  // seconds in which what is stopped dies away
    std::vector<std::unique_ptr<AudioSourceWrapper>> players = {};
    std::size_t current = 0;
    bool isEnabled = true;
  };
  struct Series {
    std::size_t next = 0;
    double lastStart = 0;
  };
  void Fill(PlayerSet& set, int count);
  const Asset<Sound>& SelectClip(const std::string& key, const SoundConfig& config);
  void MakeRoom(const std::string& key);
  std::vector<AudioSourceWrapper*> Playing() const;  // in the order of their starts
  static void Switch(PlayerSet& set, bool on);

  std::map<std::string, SoundConfig> configs_;
  std::map<std::string, std::size_t> limits_;
  std::map<std::string, Series> series_;
  std::minstd_rand random_;  // its own: another choice of sounds must not change the game
  int starts_ = 0;
  PlayerSet music_{.storedKey = "music_key", .changed = OnMusicChanged, .fade = 0.8f};
  PlayerSet sounds_{.storedKey = "sound_key", .changed = OnSoundChanged};
};
