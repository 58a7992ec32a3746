/*
 * Decides which sources sound and with what gain, pitch and pan. Play only enters a source into
 * active_; AdvanceAll, once a step, gives it a voice when its clip is decoded, updates that voice,
 * lets the output mix and then ends what has run out. Stop hands the voice over to fade, so the
 * source can start anew at once.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/audio_output.h"
#include "engine/log.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<AudioSource>;

namespace {
constexpr float kSpeedOfSound = 34'000;  // units a second: the penguin is a metre tall

Vec2 ListenerPosition() { return Camera::All().empty() ? Vec2{} : Camera::All().front()->GetNode().WorldPosition(); }
}  // namespace

std::vector<Ref<AudioSource>> AudioSource::active_;

void AudioSource::Play() {
  Stop();
  if (!clip) return;
  clip->Prepare();
  static std::uint64_t starts = 0;
  started_ = ++starts;
  state_ = State::Playing;
  active_.emplace_back(this);
}
void AudioSource::Stop(float fade) {
  if (voice_) Voice::FadeOut(std::move(voice_), fade);
  state_ = State::Stopped;
  std::erase(active_, this);
}
void AudioSource::Pause() {
  if (state_ != State::Playing) return;
  state_ = State::Paused;
  if (voice_) voice_->Pause();
}
void AudioSource::Resume() {
  if (state_ != State::Paused) return;
  state_ = State::Playing;
  if (voice_) voice_->Play();
}
float AudioSource::Time() const { return voice_ ? voice_->Time() : 0; }

void AudioSource::End() {
  // Stopping comes before the event, so a handler may call Play again and that start is kept.
  Stop();
  try {
    ended.Raise();
  } catch (const std::exception& e) {
    LogError("a handler of the end of \"{}\" failed: {}", clip.Path(), e.what());
  }
}

// Whether this one may sound; the least important of the others ends when there are too many.
bool AudioSource::MakeRoom() const {
  std::vector<AudioSource*> sounding;
  for (const auto& source : active_)
    if (source && source->voice_) sounding.push_back(source.Get());
  if (sounding.size() < Voice::kMost) return true;
  // What repeats would be missed longest.
  const auto importance = [](const AudioSource* s) {
    // Compared from left to right, and the smallest ends: priority 200 becomes -200 and goes
    // before -128, then false before true for loop, then the lower gain, then the earlier start.
    return std::tuple(-s->priority, s->loop, s->muted ? 0 : s->volume * Mixer::Gain(s->outputGroup), s->started_);
  };
  AudioSource& least = *std::ranges::min(sounding, {}, importance);
  // A newcomer with 200 gives way when the least important has 128; at equal numbers the newcomer
  // wins.
  if (least.priority < priority) return false;
  least.End();
  return true;
}

Voice::Settings AudioSource::Placed() {
  Voice::Settings sounding{muted ? 0 : volume * Mixer::Gain(outputGroup), pitch, stereoPan};
  if (spatialBlend > 0) {
    const Vec2 offset = GetNode().WorldPosition() - ListenerPosition();
    // With distances 100 to 500 and the camera 200 away, Linear gives 1 - 100 / 400 = 0.75 and
    // Logarithmic 100 / 200 = 0.5. A range of at least 1 avoids a division by zero.
    const float distance = offset.Length(), range = std::max(maxDistance - minDistance, 1.f);
    const float near = std::clamp(distance, minDistance, minDistance + range);
    const float heard = rolloffMode == RolloffMode::Linear ? 1 - (near - minDistance) / range : minDistance / near;
    const float side = offset.x / std::max(distance, 1.f) * (1 - spread / 180);
    // Positive when moving away. A new voice has no earlier distance, so its speed starts at 0 and
    // the pitch does not jump.
    const float speed = (distance - distance_.value_or(distance)) / static_cast<float>(Clock::kStep);
    distance_ = distance;
    sounding.gain *= Lerp(1.f, heard, spatialBlend);
    sounding.pan = Lerp(stereoPan, side, spatialBlend);
    // Moving away at 3400 units a second gives 34000 / 37400, about 0.91. The lower bound of the
    // divisor limits the rise to double pitch.
    sounding.pitch *= kSpeedOfSound / std::max(kSpeedOfSound + speed * dopplerLevel * spatialBlend, kSpeedOfSound / 2);
  }
  sounding.pan = std::clamp(sounding.pan, -1.f, 1.f);
  return sounding;
}

void AudioSource::Advance() {
  if (state_ != State::Playing) return;
  if (voice_) {
    voice_->Set(Placed(), loop);
    return;
  }
  const auto clipState = clip->GetState();
  if (clipState == Sound::State::Decoding) return;
  // A broken clip ends like one that played out, so whoever waits for `ended` still hears of it.
  if (clipState == Sound::State::Broken || !MakeRoom()) {
    End();
    return;
  }
  distance_.reset();
  voice_ = std::make_unique<Voice>(*clip);
  voice_->Set(Placed(), loop);
  voice_->Play();
}

// Handlers of `ended` may start, stop and destroy any source, hence the copies.
void AudioSource::AdvanceAll() {
  Mixer::Advance(static_cast<float>(Clock::kStep));
  // Main() would create the output; this check spares a program that has played nothing.
  if (!AudioOutput::IsUsed()) return;
  std::erase_if(active_, [](const auto& source) { return !source; });
  const auto forEachActive = [](auto call) {
    for (const auto& source : std::vector(active_))
      if (source) call(*source);
  };
  forEachActive([](AudioSource& source) { source.Advance(); });
  AudioOutput::Main().Step();
  Voice::AdvanceFading();
  forEachActive([](AudioSource& source) {
    if (source.voice_ && source.voice_->IsOver()) source.End();
  });
}
