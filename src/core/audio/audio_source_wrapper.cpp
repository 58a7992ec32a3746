/*
 * Pauses and mutes one audio source by lists of reasons, where undoing a reason removes all its
 * entries at once, however often it was given.
 */
#include "core/audio/audio_source_wrapper.h"

void AudioSourceWrapper::Pause(const std::string& reason) {
  if (!reason.empty()) pausedReasons_.push_back(reason);
  // Read before the source is paused. IsPlaying() counts an earlier pause too, so a second Pause()
  // keeps the mark.
  isPaused_ = IsPlaying();
  source_->Pause();
}
void AudioSourceWrapper::Unpause(const std::string& reason) {
  std::erase(pausedReasons_, reason);
  if (!pausedReasons_.empty()) return;
  isPaused_ = false;
  source_->Resume();
}
void AudioSourceWrapper::Mute(const std::string& reason) {
  if (!reason.empty()) mutedReasons_.push_back(reason);
  source_->muted = true;
}
void AudioSourceWrapper::Unmute(const std::string& reason) {
  std::erase(mutedReasons_, reason);
  // With no reason left the player's own switch decides, so a source stays muted while that is
  // off.
  if (mutedReasons_.empty()) source_->muted = !*isEnabled_;
}
std::string AudioSourceWrapper::ToString() const {
  const auto shown = [](bool on) { return on ? "True" : "False"; };
  return fmt::format("[AudioSourceWrapper] clip = {}; isPlaying = {}; loop = {}",
                     source_->clip ? source_->clip.Path() : "null", shown(source_->IsPlaying()), shown(source_->loop));
}
