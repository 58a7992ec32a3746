#pragma once
#include "engine/audio/mixer.h"
#include "engine/audio/sound.h"
#include "engine/audio/voice.h"
#include "engine/scene/component.h"

// How a sound fades with the distance from the camera: to half at twice the least distance, and so
// on; or evenly, to silence at the greatest.
ENUM(RolloffMode, Logarithmic, Linear)

// Plays one clip at a time. Its fields may change while it sounds. When more sources play than can
// be heard, the least important one ends: of those with the highest `priority` number the quietest,
// then the oldest; one that repeats goes last.
class AudioSource : public Component {
 public:
  Asset<Sound> clip;
  MixerGroup outputGroup = MixerGroup::Master;
  float volume = 1, pitch = 1;
  float stereoPan = 0;  // -1 left, 1 right; a stereo clip is not moved
  int priority = 128;
  bool loop = false, muted = false;

  // How much it sounds from the node's place in the world: 0 not at all, 1 fully.
  float spatialBlend = 0;
  RolloffMode rolloffMode = RolloffMode::Logarithmic;
  float minDistance = 1, maxDistance = 500;
  float dopplerLevel = 1;
  float spread = 0;  // degrees: 0 is a point, 180 comes from both sides alike

  REFLECT(AudioSource, (clip, .optional = true), outputGroup, volume, pitch, stereoPan, priority, loop, muted,
          spatialBlend, rolloffMode, minDistance, maxDistance, dopplerLevel, spread)

  void Play();                // from the beginning; a clip that is still being decoded starts when it is ready
  void Stop(float fade = 0);  // seconds in which it dies away
  void Pause();
  void Resume();
  bool IsPlaying() const { return state_ == State::Playing; }  // also while the clip is being decoded
  float Time() const;                                          // seconds into the clip; 0 when it is over

  Event<> ended;  // by itself, not by Stop

  void OnDisable() override { Stop(); }
  static void AdvanceAll();  // the world does, once a step

 private:
  enum class State { Stopped, Playing, Paused };
  Voice::Settings Placed();
  void Advance();
  void End();
  bool MakeRoom() const;

  State state_ = State::Stopped;
  std::unique_ptr<Voice> voice_;
  std::uint64_t started_ = 0;      // order among all starts
  std::optional<float> distance_;  // from the camera, a step ago

  static std::vector<Ref<AudioSource>> active_;  // playing or paused
};
