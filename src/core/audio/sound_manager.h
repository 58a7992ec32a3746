#pragma once
#include <string>

#include "engine/scene/component.h"

// Plays sounds and music by key.
class SoundManager : public Component {
 public:
  REFLECT(SoundManager)
  void Initialize() {}
  void PlayAudioWithKey(const std::string& /*key*/) {}
  void StopAudioWithKey(const std::string& /*key*/) {}
  bool IsPlaying(const std::string& /*key*/) const { return false; }
  void MuteAll() {}
  void UnmuteAll() {}
  bool IsMusicEnabled() const { return isMusicEnabled_; }
  bool IsSoundsEnabled() const { return isSoundsEnabled_; }
  void SetStateMusic(bool on) { isMusicEnabled_ = on; }
  void SetStateSounds(bool on) { isSoundsEnabled_ = on; }

 private:
  bool isMusicEnabled_ = true, isSoundsEnabled_ = true;
};
