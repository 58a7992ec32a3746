#pragma once
#include <chrono>
#include <cstdint>
#include <functional>

// Every notion of time the game has. Steps advance it; tests set it.
//
// The time scale has one owner: a base scale that the game eases, and a pause that overlays 0.05.
// Ending a pause therefore never restores a stale scale.
class Clock {
 public:
  using Calendar = std::chrono::system_clock::time_point;
  static constexpr double kStep = 1.0 / 60;
  static constexpr float kPausedScale = 0.05f;
  static Clock& Main();

  void Advance();  // one step further

  float Scale() const { return paused_ ? kPausedScale : baseScale_; }
  float BaseScale() const { return baseScale_; }
  void SetBaseScale(float scale) { baseScale_ = scale; }
  bool IsPaused() const { return paused_; }
  void SetPaused(bool paused) { paused_ = paused; }

  float Step() const { return static_cast<float>(step_); }  // scaled seconds of this step
  float UnscaledStep() const { return static_cast<float>(kStep); }
  double Now() const { return now_; }  // scaled seconds since the start
  double UnscaledNow() const { return static_cast<double>(frame_) * kStep; }
  std::uint64_t Frame() const { return frame_; }

  double RealNow() const { return realNow(); }  // monotonic wall seconds
  Calendar UtcNow() const { return utcNow(); }
  std::chrono::local_seconds LocalNow() const;  // the player's own wall clock

  std::function<double()> realNow;
  std::function<Calendar()> utcNow;
  std::function<std::chrono::seconds(Calendar)> utcOffset;  // of the player's time zone

 private:
  Clock();
  float baseScale_ = 1;
  bool paused_ = false;
  double step_ = 0, now_ = 0;
  std::uint64_t frame_ = 0;
};
