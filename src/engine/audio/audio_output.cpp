/*
 * Mixes all sound through an OpenAL loopback device, which renders only when asked. SDL's audio
 * callback asks while a card plays; otherwise Step does, into mixed_. Step also finds out through
 * CardPlays that a card is gone and tries to open one again. Device and context belong to the
 * object and not to the card, so a change of card leaves sources and buffers alone.
 */
#include "engine/audio/audio_output.h"

#include <AL/alext.h>
#include <SDL.h>

#include "engine/log.h"
#include "engine/time/clock.h"

namespace {
constexpr int kChannels = 2;
constexpr Uint16 kLatency = 1024;           // samples: 23 ms
constexpr double kSecondsBetweenTries = 5;  // to open a lost card again

template <class F>
F Extension(const char* name) {
  return reinterpret_cast<F>(alcGetProcAddress(nullptr, name));
}

// The limiter keeps many sounds at once from clipping. It takes a third of the mixing, for nothing when nobody hears
// it.
auto Format(bool isHeard) {
  // Keys and values in a flat run that ends with zeros. Callers pass a pointer into the temporary
  // array, which lives until their OpenAL call returns.
  return std::to_array<std::array<ALCint, 2>>({{ALC_FREQUENCY, AudioOutput::kRate},
                                               {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT},
                                               {ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT},
                                               {ALC_HRTF_SOFT, ALC_FALSE},
                                               {ALC_OUTPUT_LIMITER_SOFT, isHeard},
                                               {0, 0}});
}
}  // namespace

AudioOutput& AudioOutput::Main() {
  static AudioOutput output;
  return output;
}

// One step is 44100 / 60 = 735 frames, so mixed_ holds 735 × 2 = 1470 floats.
AudioOutput::AudioOutput()
    : device_(Extension<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr)),
      mixed_(std::size_t{kSamplesPerStep} * kChannels) {
  context_ = alcCreateContext(device_, Format(false).front().data());
  if (!alcMakeContextCurrent(context_)) LogError("OpenAL does not work: there will be no sound");
  isUsed_ = true;
}
AudioOutput::~AudioOutput() {
  // The card goes first, because its callback renders from device_ on SDL's thread.
  CloseCard();
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context_);
  alcCloseDevice(device_);
}

void AudioOutput::Mix(std::span<float> samples) {
  static const auto render = Extension<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
  render(device_, samples.data(), static_cast<ALCsizei>(samples.size() / kChannels));
}

bool AudioOutput::OpenCard() {
  CloseCard();
  SDL_AudioSpec wanted{};
  wanted.freq = kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = kChannels;
  wanted.samples = kLatency;
  wanted.userdata = this;
  wanted.callback = [](void* self, Uint8* bytes, int size) {
    static_cast<AudioOutput*>(self)->Mix(
        {reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
  };
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) card_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (!card_) {
    LogWarning("no sound card: {}", SDL_GetError());
    return false;
  }
  // SDL opens a card paused, so no callback renders during this reset, which turns the limiter on.
  // Only then may the card start.
  Extension<LPALCRESETDEVICESOFT>("alcResetDeviceSOFT")(device_, Format(true).front().data());
  SDL_PauseAudioDevice(card_, 0);
  return true;
}
void AudioOutput::CloseCard() {
  if (card_) SDL_CloseAudioDevice(std::exchange(card_, 0));
}

bool AudioOutput::CardPlays() {
  if (card_ && SDL_GetAudioDeviceStatus(card_) != SDL_AUDIO_STOPPED) return true;
  if (card_) {
    LogWarning("the sound card is gone");
    CloseCard();
    cardLost_ = true;
  }
  // cardLost_ is set only when an open card went away. Without that, as in headless mode, no card
  // is ever tried here.
  if (!cardLost_ || Clock::Main().RealNow() < nextTry_) return false;
  nextTry_ = Clock::Main().RealNow() + kSecondsBetweenTries;
  cardLost_ = !OpenCard();
  return !cardLost_;
}
void AudioOutput::Step() {
  if (!CardPlays()) Mix(mixed_);
}
