#include "engine/audio/sound.h"

#include <AL/al.h>

#include "engine/audio/audio_output.h"
#include "engine/audio/sound_file.h"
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
  constexpr float kLongest = 15;  // seconds of which all may stay in memory
  try {
    SoundFile file(path_);
    stereo_ = file.IsStereo();
    if (file.Seconds() <= kLongest) {
      alGenBuffers(1, &buffer_);
      file.Put(file.Read(file.Length()), buffer_);
    }
    state_ = State::Ready;
  } catch (const std::exception& e) {
    LogError("can't play \"{}\": {}", path_, e.what());
    state_ = State::Broken;
  }
}
