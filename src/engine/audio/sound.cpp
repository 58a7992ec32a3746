#include "engine/audio/sound.h"

#include <AL/al.h>

#include <sndfile.hh>

#include "engine/audio/audio_output.h"
#include "engine/log.h"
#include "engine/platform/files.h"
#include "engine/time/workers.h"

// Opening an Ogg file means reading all of it, so a wrong one shows only when it is decoded.
Sound::Sound(const std::string& path) : path_(path) {
  if (!std::filesystem::is_regular_file(Files::AssetFolder() / path))
    throw std::runtime_error("no sound \"" + path + "\"");
}
Sound::~Sound() {
  if (buffer_) alDeleteBuffers(1, &buffer_);
}

void Sound::Prepare() {
  if (state_ != State::Asleep) return;
  AudioOutput::Main();  // it must be there before the first buffer
  state_ = State::Decoding;
  Workers::Run([self = shared_from_this()] { self->Decode(); });
}

void Sound::Decode() {
  SndfileHandle file((Files::AssetFolder() / path_).string());
  const auto channels = file.channels();
  if (file.error() || file.frames() <= 0 || channels < 1 || channels > 2) {
    LogError("can't play \"{}\": {}", path_,
             file.error() ? file.strError() : "it is neither mono nor stereo, or empty");
    state_ = State::Broken;
    return;
  }
  std::vector<float> samples(static_cast<std::size_t>(file.frames() * channels));
  samples.resize(static_cast<std::size_t>(file.readf(samples.data(), file.frames()) * channels));
  // Sixteen bits take half the room. Compressed sound may overshoot, and would wrap around.
  std::vector<std::int16_t> rounded(samples.size());
  std::ranges::transform(samples, rounded.begin(), [](float sample) {
    return static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.f, 1.f) * 32767));
  });

  alGenBuffers(1, &buffer_);
  alBufferData(buffer_, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, rounded.data(),
               static_cast<ALsizei>(rounded.size() * sizeof(std::int16_t)), file.samplerate());
  stereo_ = channels == 2;
  state_ = State::Ready;
}
