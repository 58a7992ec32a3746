#include "core/audio/audio_manager.h"

#include "core/gui/text_links_reactor.h"
#include "engine/scene/node.h"

template struct Registered<AudioManager>;

void AudioManager::RegisterInstance() {
  soundManager_ = &GetNode().Add<SoundManager>();
  soundManager_->Initialize();
  SingletonComponent::RegisterInstance();
}
void AudioManager::OnEnable() {
  const auto play = [this](UISoundType type) {
    if (type == UISoundType::Button) PlayAudioWithKey("button_press_3");
  };
  Listen(Selectable::pressed, [play](const Selectable& pressed) {
    if (!pressed.Get<ButtonAudioReactor>()) play(UISoundType::Button);
  });
  Listen(ButtonAudioReactor::ButtonClicked, play);
  Listen(TextLinksReactor::LinkClicked, play);
}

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

// Sounds of the interface stay as they are.
void AudioManager::ChangeBackgroundSoundsVolume(float decibels) { Mixer::SetVolume(MixerGroup::Effects, decibels); }
void AudioManager::ChangeBackgroundMusicVolume(float decibels) { Mixer::SetVolume(MixerGroup::Music, decibels); }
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
