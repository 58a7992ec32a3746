/*
 * Passes the game's wishes on to a SoundManager on the same node, clicks when something in the
 * interface is pressed, and sets the mixer's volumes for effects and music. Whoever wants the
 * background lowered has an entry in lowerings_. Each change there computes both volumes anew from
 * the whole list, so senders may come and go in any order.
 */
#include "core/audio/audio_manager.h"

#include "core/gui/text_links_reactor.h"
#include "core/keys/audio_keys.h"
#include "engine/scene/node.h"

template struct Registered<AudioManager>;

namespace {
constexpr float kGlide = 0.5f;  // seconds
}

void AudioManager::RegisterInstance() {
  // Created and filled before the base registers this instance, because the other methods use
  // soundManager_ without a check.
  soundManager_ = &GetNode().Add<SoundManager>();
  soundManager_->Initialize();
  SingletonComponent::RegisterInstance();
}
void AudioManager::OnEnable() {
  const auto play = [this](UISoundType type) {
    if (type == UISoundType::Button) PlayAudioWithKey(AudioKeys::UI::BUTTON_CLICK_3);
  };
  Listen(Selectable::pressed, [play](const Selectable& pressed) {
    // A button with a ButtonAudioReactor is heard through ButtonClicked below; without this test
    // it could click twice.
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
void AudioManager::ChangeBackgroundVolume() {
  std::erase_if(lowerings_, [](const Lowering& lowering) { return !lowering.sender; });
  float sounds = _foregroundAudioMixerVolumeOffset;
  // The lowest wish wins. With the default offsets, one sender at -40 and another at -100 give
  // -100; when the second restores, effects rise to -40, and after the last to 0.
  for (const auto& lowering : lowerings_) sounds = std::min(sounds, lowering.sounds);
  Mixer::SetVolume(MixerGroup::Effects, sounds, kGlide);
  Mixer::SetVolume(MixerGroup::Music,
                   lowerings_.empty() ? _foregroundAudioMixerVolumeOffset : _backgroundMusicMixerVolumeOffset, kGlide);
}
void AudioManager::LowerBackground(const Component& sender, float sounds) {
  // A sender has one entry at most, so a new wish replaces its old one and a single restore undoes
  // it.
  std::erase_if(lowerings_, [&](const Lowering& lowering) { return lowering.sender == &sender; });
  lowerings_.push_back({&sender, sounds});
  ChangeBackgroundVolume();
}
void AudioManager::LowerBackgroundSoundsVolume(const Component& sender) {
  LowerBackground(sender, _backgroundAudioMixerVolumeOffset);
}
void AudioManager::LowerBackgroundMusicVolumeAndMuteSounds(const Component& sender) {
  constexpr float kSilence = -100;
  LowerBackground(sender, kSilence);
}
void AudioManager::RestoreBackgroundVolume(const Component& sender) {
  std::erase_if(lowerings_, [&](const Lowering& lowering) { return lowering.sender == &sender; });
  ChangeBackgroundVolume();
}
