#pragma once
#include <memory>
#include <vector>

class Sound;

// One clip that sounds: a source of OpenAL. What is long is decoded as it plays.
class Voice {
 public:
  static constexpr std::size_t kMost = 32;  // OpenAL's sources are limited; as many again may be fading

  explicit Voice(const Sound& sound);
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  struct Settings {
    float gain, pitch, pan;
  };
  void Set(const Settings& settings, bool repeats);
  void Play();
  void Pause();
  bool IsOver() const;
  float Time() const;  // seconds into the clip

  // Cutting it off would click, so it falls silent first, in so many seconds, and is deleted later.
  static void FadeOut(std::unique_ptr<Voice> voice, float seconds);
  static void AdvanceFading();

 private:
  class Stream;
  struct Fading {
    std::unique_ptr<Voice> voice;
    float gain;
    int steps, left;
  };
  static inline std::vector<Fading> fading_;

  unsigned id_ = 0;
  std::unique_ptr<Stream> stream_;
};
