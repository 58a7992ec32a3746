/*
 * Plays sounds by key through a SoundManager that it adds to its own node, and answers every press
 * of a Selectable with the button sound. Block and Unblock switch a flag that each request passes,
 * beside muting what is already playing.
 */
#include "app/game/audio_manager.h"

#include "engine/ui/selectable.h"

template struct Registered<AudioManager>;

// The sound manager is ready before the instance is registered, so whoever finds the singleton can
// play at once.
void AudioManager::RegisterInstance() {
  soundManager_ = &GetNode().Add<SoundManager>();
  soundManager_->Initialize();
  SingletonComponent::RegisterInstance();
}
void AudioManager::OnEnable() {
  Listen(Selectable::pressed, [this] { PlayAudioWithKey("button_press_3"); });
}

// An empty key means no sound and is dropped quietly, as are requests while blocked; they are not
// played later.
void AudioManager::PlayAudioWithKey(const std::string& key) {
  if (!isBlocked_ && !key.empty()) soundManager_->PlayAudioWithKey(key);
}
void AudioManager::Block() {
  MuteSounds();
  isBlocked_ = true;
}
void AudioManager::Unblock() {
  UnMuteSounds();
  isBlocked_ = false;
}

void AudioManager::ChangeBackgroundSoundsVolume(float) {}
void AudioManager::ChangeBackgroundMusicVolume(float) {}
void AudioManager::LowerBackgroundSoundsVolume() {
  ChangeBackgroundSoundsVolume(_backgroundAudioMixerVolumeOffset);
  ChangeBackgroundMusicVolume(_backgroundAudioMixerVolumeOffset);
}
void AudioManager::LowerBackgroundMusicVolumeAndMuteSounds() {
  constexpr float kSilence = -100;
  ChangeBackgroundMusicVolume(_backgroundAudioMixerVolumeOffset);
  ChangeBackgroundSoundsVolume(kSilence);
}
void AudioManager::RestoreBackgroundVolume() {
  ChangeBackgroundSoundsVolume(_foregroundAudioMixerVolumeOffset);
  ChangeBackgroundMusicVolume(_foregroundAudioMixerVolumeOffset);
}
