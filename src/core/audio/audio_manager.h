#pragma once
#include "core/audio/sound_manager.h"
#include "core/singletons/singleton_component.h"

// What the game says to its sounds: play by key, step back behind a popup, be silent while an ad runs.
class AudioManager : public SingletonComponent<AudioManager> {
 public:
  REFLECT(AudioManager, _foregroundAudioMixerVolumeOffset, _backgroundAudioMixerVolumeOffset)

  void PlayAudioWithKey(const std::string& key);
  void StopAudioWithKey(const std::string& key) { soundManager_->StopAudioWithKey(key); }
  bool IsPlaying(const std::string& key) const { return soundManager_->IsPlaying(key); }

  void Block();  // mutes what plays and refuses new sounds
  void Unblock();
  void MuteSounds() { soundManager_->MuteAll(); }
  void UnMuteSounds() { soundManager_->UnmuteAll(); }

  // The player's own settings.
  void EnableMusic() { soundManager_->SetStateMusic(true); }
  void DisableMusic() { soundManager_->SetStateMusic(false); }
  void EnableSounds() { soundManager_->SetStateSounds(true); }
  void DisableSounds() { soundManager_->SetStateSounds(false); }
  bool IsMusicEnabled() const { return soundManager_->IsMusicEnabled(); }
  bool IsSoundsEnabled() const { return soundManager_->IsSoundsEnabled(); }

  void LowerBackgroundSoundsVolume();
  void LowerBackgroundMusicVolumeAndMuteSounds();
  void RestoreBackgroundVolume();

  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  static void ChangeBackgroundSoundsVolume(float decibels);
  static void ChangeBackgroundMusicVolume(float decibels);
  Ref<SoundManager> soundManager_;
  float _foregroundAudioMixerVolumeOffset = 0, _backgroundAudioMixerVolumeOffset = -40;
  bool isBlocked_ = false;
};
