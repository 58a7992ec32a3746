#pragma once
#include <functional>
#include <memory>
#include <variant>

#include "engine/animation/curve.h"
#include "engine/animation/ease.h"
#include "engine/math/vec2.h"
#include "engine/scene/object.h"
#include "engine/time/waits.h"

class Node;

// One value on its way: `apply` gets the eased progress, 0 at the start and 1 at the end.
struct Tween {
  double duration = 0;
  std::function<void(float)> apply;
  std::variant<Ease, Curve> ease = Ease::linear;

  // From whatever `get` says when its turn comes.
  template <class T>
  static Tween To(std::function<T()> get, std::function<void(T)> set, T target, double duration,
                  std::variant<Ease, Curve> ease = Ease::linear) {
    return {duration,
            [get = std::move(get), set = std::move(set), target, from = std::optional<T>()](float t) mutable {
              if (!from) from = get();
              set(Lerp(*from, target, t));
            },
            std::move(ease)};
  }
  static Tween ToScale(Ref<Node> node, Vec2 target, double duration, std::variant<Ease, Curve> ease = Ease::linear);
  static Tween ToHeight(Ref<Node> node, float target, double duration, std::variant<Ease, Curve> ease = Ease::linear);
};

// Tweens and callbacks on one timeline. Copies are handles to the same sequence.
//
//   Sequence show(GetNode());
//   show.Append(Tween::To<float>(…)).Join(…).AppendInterval(0.5).AppendCallback([this] { … });
//   show.Play();
//   co_await show.Ended();
//
// It ends with its owner. A step advances it after the tasks, so one started before that advances in
// the same step. Build it, then play it, as often as needed. A callback that holds a copy of its own
// sequence keeps both alive for good: it captures what holds the sequence instead.
class Sequence {
 public:
  Sequence() = default;  // empty: every call is harmless
  explicit Sequence(const Object& owner);

  Sequence& Append(Tween tween);  // after all that is there
  Sequence& Join(Tween tween);    // together with the latest appended
  Sequence& Insert(double time, Tween tween);
  Sequence& AppendCallback(std::function<void()> callback);
  Sequence& InsertCallback(double time, std::function<void()> callback);
  Sequence& AppendInterval(double seconds);
  static constexpr int kForever = -1;
  Sequence& SetLoops(int count, bool yoyo = false);
  Sequence& SetUnscaled(bool unscaled = true);
  Sequence& SetSpeed(double factor);                     // also while it plays
  Sequence& OnComplete(std::function<void()> callback);  // at either end of a run; not when killed

  void Play() { Run(true); }  // forward from where it stands
  void PlayBackwards() { Run(false); }
  void Restart();   // from the very start, with all values as they were there
  void Complete();  // jumps to the end and tells all on the way; an endless one ends its loop
  void Pause();
  void Kill();  // stops for good where it stands; no callback

  bool IsPlaying() const;
  bool IsOver() const;      // it arrived at an end, was killed or lost its owner; a paused one is not over
  double Position() const;  // seconds from the start, loops included
  double Duration() const;  // of one loop
  auto Ended() const {
    return Until([sequence = *this] { return sequence.IsOver(); });
  }

  static void AdvanceAll();  // the world does, once a step

 private:
  struct State;
  void Run(bool forward);
  std::shared_ptr<State> state_;
};
