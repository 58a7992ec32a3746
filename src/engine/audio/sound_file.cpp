/*
 * Decodes clips with libsndfile into 16-bit samples and copies them into OpenAL buffers, whole or
 * in pieces.
 */
#include "engine/audio/sound_file.h"

#include <AL/al.h>

#include "engine/platform/files.h"

SoundFile::SoundFile(const std::string& path) : file_((Files::AssetFolder() / path).string()) {
  if (file_.error()) throw std::runtime_error(file_.strError());
  if (file_.frames() <= 0 || file_.channels() < 1 || file_.channels() > 2)
    throw std::runtime_error("it is neither mono nor stereo, or empty");
}

std::int64_t SoundFile::Frames(unsigned buffer) {
  ALint bytes = 0, channels = 1;
  alGetBufferi(buffer, AL_SIZE, &bytes);
  alGetBufferi(buffer, AL_CHANNELS, &channels);
  // 44,100 bytes of stereo are 44,100 / (2 × 2) = 11,025 frames.
  return bytes / (channels * static_cast<ALint>(sizeof(std::int16_t)));
}

SoundFile::Samples SoundFile::Read(std::int64_t frames) {
  const int channels = file_.channels();
  std::vector<float> samples(static_cast<std::size_t>(frames * channels));
  const auto read = file_.readf(samples.data(), frames);
  // Cut to what was really read. Past the end nothing is left, and Voice::Stream takes that empty
  // result as the end of the clip.
  samples.resize(static_cast<std::size_t>(read * channels));
  // Sixteen bits take half the room. Compressed sound may overshoot, and would wrap around.
  Samples rounded(samples.size());
  std::ranges::transform(samples, rounded.begin(), [](float sample) {
    // 32767 and not 32768, which a sample of 1 would turn into a number too large for sixteen
    // bits.
    return static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.f, 1.f) * 32767));
  });
  return rounded;
}
void SoundFile::Put(const Samples& samples, unsigned buffer) const {
  alBufferData(buffer, IsStereo() ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
               static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), file_.samplerate());
}
