#include "core/audio/audio_manager.h"

#include "core/gui/text_links_reactor.h"
#include "core/keys/audio_keys.h"
#include "engine/scene/node.h"

template struct Registered<AudioManager>;

namespace {
constexpr float kGlide = 0.5f;  // seconds
}

void AudioManager::RegisterInstance() {
  soundManager_ = &GetNode().Add<SoundManager>();
  soundManager_->Initialize();
  SingletonComponent::RegisterInstance();
}
void AudioManager::OnEnable() {
  const auto play = [this](UISoundType type) {
    if (type == UISoundType::Button) PlayAudioWithKey(AudioKeys::UI::BUTTON_CLICK_3);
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

// Sounds of the interface stay as they are. The others glide, so that a blow that still sounds isn't cut off.
void AudioManager::ChangeBackgroundSoundsVolume(float decibels) {
  Mixer::SetVolume(MixerGroup::Effects, decibels, kGlide);
}
void AudioManager::ChangeBackgroundMusicVolume(float decibels) {
  Mixer::SetVolume(MixerGroup::Music, decibels, kGlide);
}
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
