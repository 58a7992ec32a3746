#include "engine/audio/audio_source.h"

#include <AL/al.h>
#include <AL/alext.h>

#include "engine/audio/audio_output.h"
#include "engine/log.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<AudioSource>;

namespace {
constexpr std::size_t kMaxVoices = 32;
constexpr float kMaxGain = 16, kMinPitch = 0.01f;
constexpr float kSpeedOfSound = 34'000;  // units a second: the penguin is a metre tall

Vec2 ListenerPosition() { return Camera::All().empty() ? Vec2{} : Camera::All().front()->GetNode().WorldPosition(); }
}  // namespace

// One source of OpenAL. Cutting it off would click, so it falls silent first and is deleted later.
class AudioSource::Voice {
 public:
  explicit Voice(const Sound& sound) {
    alGenSources(1, &id_);
    alSourcei(id_, AL_BUFFER, static_cast<ALint>(sound.Buffer()));
    alSourcei(id_, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(id_, AL_DIRECT_CHANNELS_SOFT, sound.IsStereo());
    alSourcef(id_, AL_MAX_GAIN, kMaxGain);
  }
  ~Voice() { alDeleteSources(1, &id_); }
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  void Set(const Sounding& s, bool repeats) const {
    alSourcef(id_, AL_GAIN, s.gain);
    alSourcef(id_, AL_PITCH, std::max(s.pitch, kMinPitch));
    alSource3f(id_, AL_POSITION, s.pan, 0, -std::sqrt(1 - s.pan * s.pan));
    alSourcei(id_, AL_LOOPING, repeats);
  }
  void Play() const { alSourcePlay(id_); }
  void Pause() const { alSourcePause(id_); }
  bool IsOver() const {
    ALint state = AL_STOPPED;
    alGetSourcei(id_, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED;
  }
  float Time() const {
    float seconds = 0;
    alGetSourcef(id_, AL_SEC_OFFSET, &seconds);
    return seconds;
  }

  static void FadeOut(std::unique_ptr<Voice> voice) {
    if (fading_.size() >= kMaxVoices) fading_.erase(fading_.begin());  // OpenAL's sources are limited
    alSourcef(voice->id_, AL_GAIN, 0);
    fading_.push_back({std::move(voice), kStepsToFade});
  }
  static void DeleteFaded() {
    for (auto& fading : fading_) --fading.steps;
    std::erase_if(fading_, [](const Fading& fading) { return fading.steps <= 0; });
  }

 private:
  static constexpr int kStepsToFade = 4;  // longer than a sound card's buffer
  struct Fading {
    std::unique_ptr<Voice> voice;
    int steps;
  };
  static inline std::vector<Fading> fading_;
  ALuint id_ = 0;
};

std::vector<Ref<AudioSource>> AudioSource::active_;

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::Play() {
  Stop();
  if (!clip) return;
  clip->Prepare();
  static std::uint64_t starts = 0;
  started_ = ++starts;
  state_ = State::Playing;
  active_.emplace_back(this);
}
void AudioSource::Stop() {
  if (voice_) Voice::FadeOut(std::move(voice_));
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
  if (sounding.size() < kMaxVoices) return true;
  // What repeats would be missed longest.
  const auto importance = [](const AudioSource* s) {
    return std::tuple(-s->priority, s->loop, s->muted ? 0 : s->volume * Mixer::Gain(s->outputGroup), s->started_);
  };
  AudioSource& least = *std::ranges::min(sounding, {}, importance);
  if (least.priority < priority) return false;
  least.End();
  return true;
}

AudioSource::Sounding AudioSource::Placed() {
  Sounding sounding{muted ? 0 : volume * Mixer::Gain(outputGroup), pitch, stereoPan};
  if (spatialBlend > 0) {
    const Vec2 offset = GetNode().WorldPosition() - ListenerPosition();
    const float distance = offset.Length(), range = std::max(maxDistance - minDistance, 1.f);
    const float near = std::clamp(distance, minDistance, minDistance + range);
    const float heard = rolloffMode == RolloffMode::Linear ? 1 - (near - minDistance) / range : minDistance / near;
    const float side = offset.x / std::max(distance, 1.f) * (1 - spread / 180);
    const float speed = (distance - distance_.value_or(distance)) / static_cast<float>(Clock::kStep);
    distance_ = distance;
    sounding.gain *= Lerp(1.f, heard, spatialBlend);
    sounding.pan = Lerp(stereoPan, side, spatialBlend);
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
  if (!AudioOutput::IsUsed()) return;
  std::erase_if(active_, [](const auto& source) { return !source; });
  const auto forEachActive = [](auto call) {
    for (const auto& source : std::vector(active_))
      if (source) call(*source);
  };
  forEachActive([](AudioSource& source) { source.Advance(); });
  AudioOutput::Main().Step();
  Voice::DeleteFaded();
  forEachActive([](AudioSource& source) {
    if (source.voice_ && source.voice_->IsOver()) source.End();
  });
}
