#pragma once
#include <random>

#include "core/audio/sound_table.h"
#include "engine/audio/audio_source.h"

// Plays sounds and music by the keys of sound/sounds.json, with a fixed set of players that take turns: a
// new start cuts off the oldest. Remembers whether the player wants music and sounds. The game speaks to
// AudioManager instead.
class SoundManager : public Component {
 public:
  int maxMusicCount = 1;
  int maxSoundsCount = 24;  // enough that a shower of coins doesn't cut off a snowball that rolls on
  REFLECT(SoundManager, (maxMusicCount, .min = 1), (maxSoundsCount, .min = 1))

  void Initialize();
  void PlayAudioWithKey(const std::string& key);
  void StopAudioWithKey(const std::string& key);
  bool IsPlaying(const std::string& key) const;

  void MuteAll();  // what plays now
  void UnmuteAll();

  bool IsMusicEnabled() const { return music_.isEnabled; }
  bool IsSoundsEnabled() const { return sounds_.isEnabled; }
  void SetStateMusic(bool on) { Switch(music_, on); }
  void SetStateSounds(bool on) { Switch(sounds_, on); }

 private:
  struct Player {
    Ref<AudioSource> source;
    std::string key;  // of its latest start
  };
  struct PlayerSet {
    const char* storedKey;
    float fade = 0;  // seconds in which what is stopped dies away
    std::vector<Player> players;
    std::size_t current = 0;
    bool isEnabled = true;
  };
  struct Series {
    std::size_t next = 0;
    double lastStart = 0;
  };
  void Fill(PlayerSet& set, int count);
  const Asset<Sound>& SelectClip(const std::string& key, const SoundConfig& config);
  static void Switch(PlayerSet& set, bool on);

  Asset<SoundTable> table_;
  std::map<std::string, Series> series_;
  std::minstd_rand random_;  // its own: another choice of sounds must not change the game
  PlayerSet music_{.storedKey = "music_key", .fade = 0.8f}, sounds_{.storedKey = "sound_key"};
};
