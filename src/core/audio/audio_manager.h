#pragma once
#include "core/audio/sound_manager.h"
#include "core/singletons/singleton_component.h"

// What the game says to its sounds: play by key, step back behind a popup, be silent while an ad runs.
class AudioManager : public SingletonComponent<AudioManager> {
 public:
  REFLECT(AudioManager, _foregroundAudioMixerVolumeOffset, _backgroundAudioMixerVolumeOffset,
          _backgroundMusicMixerVolumeOffset)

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

  // The game steps back while anybody stands before it, as far as one of them wants.
  void LowerBackgroundSoundsVolume(const Component& sender);
  void LowerBackgroundMusicVolumeAndMuteSounds(const Component& sender);
  void RestoreBackgroundVolume(const Component& sender);

  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  struct Lowering {
    Ref<const Component> sender;
    float sounds;
  };
  void LowerBackground(const Component& sender, float sounds);
  void ChangeBackgroundVolume();
  Ref<SoundManager> soundManager_;
  float _foregroundAudioMixerVolumeOffset = 0, _backgroundAudioMixerVolumeOffset = -40;
  float _backgroundMusicMixerVolumeOffset = -14;  // still to be heard
  std::vector<Lowering> lowerings_;
  bool isBlocked_ = false;
};
