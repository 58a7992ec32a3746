#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/audio/audio_source.h"

// One of SoundManager's players. Whoever mutes or pauses it may give a reason; it goes on when the last reason is
// gone. It is used again and again, so keep it only as long as its sound lasts.
class AudioSourceWrapper {
 public:
  using FinishCallback = std::function<void(AudioSourceWrapper&)>;

  void Pause(const std::string& reason = "");
  void Unpause(const std::string& reason = "");
  void Mute(const std::string& reason = "");
  void Unmute(const std::string& reason = "");
  bool IsPlaying() const { return source_->IsPlaying() || isPaused_; }
  bool IsMuted() const { return source_->muted; }
  float Time() const { return source_->Time(); }  // seconds into the clip
  std::string ToString() const;

  float Volume() const { return source_->volume; }
  void SetVolume(float volume) { source_->volume = volume; }
  bool Loop() const { return source_->loop; }
  void SetLoop(bool loop) { source_->loop = loop; }

 private:
  friend class SoundManager;
  Ref<AudioSource> source_;
  const bool* isEnabled_ = nullptr;  // the player's own switch
  std::string key_;                  // of its latest start
  FinishCallback finished_;
  std::vector<std::string> mutedReasons_, pausedReasons_;
  bool isPaused_ = false;
  bool isActive_ = false;  // started, its end not yet told
  int start_ = 0;          // order among all starts
};
