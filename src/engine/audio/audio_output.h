#pragma once
#include <AL/alc.h>
#include <SDL_audio.h>

#include <span>
#include <vector>

// Where all sound is mixed, by OpenAL into memory. A sound card fetches it from there as it plays.
// Without one, as in headless mode, each step mixes its 1/60 s, so that sounds end in game time. A
// card may go and come back; the sounds carry on.
class AudioOutput {
 public:
  static constexpr int kRate = 44100, kSamplesPerStep = kRate / 60;
  static AudioOutput& Main();  // made on first use
  static bool IsUsed() { return isUsed_; }
  ~AudioOutput();
  AudioOutput(const AudioOutput&) = delete;
  AudioOutput& operator=(const AudioOutput&) = delete;

  bool OpenCard();  // to be heard; false without a card
  void Step();
  // What the latest step mixed, left and right in turns; old when a card plays.
  std::span<const float> Mixed() const { return mixed_; }

 private:
  AudioOutput();
  void Mix(std::span<float> samples);
  void CloseCard();
  bool CardPlays();

  static inline bool isUsed_ = false;
  ALCdevice* device_;
  ALCcontext* context_;
  std::vector<float> mixed_;
  SDL_AudioDeviceID card_ = 0;
  bool cardLost_ = false;
  double nextTry_ = 0;
};
