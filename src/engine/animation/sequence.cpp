/*
 * Plays tweens and callbacks along a timeline that may loop, swing back and forth or run in
 * reverse. Building calls put items into a shared State, and Run enters that State in a global
 * list. AdvanceAll walks the list once a step: Advance splits the time into passes, Sweep visits
 * the items of a pass in playing order, and Visit decides whether an item is due and applies it.
 * Callbacks may change the sequence while it runs, so the loops check again after them whether it
 * was killed, paused or sent elsewhere.
 */
#include "engine/animation/sequence.h"

#include <list>

#include "engine/log.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

Tween Tween::ToScale(Ref<Node> node, Vec2 target, double duration, std::variant<Ease, Curve> ease) {
  return To<Vec2>([node] { return node->Scale(); }, [node](Vec2 scale) { node->SetScale(scale); }, target, duration,
                  std::move(ease));
}
Tween Tween::ToHeight(Ref<Node> node, float target, double duration, std::variant<Ease, Curve> ease) {
  return To<float>([node] { return node->Position().y; },
                   [node](float y) {
                     // x is read afresh on each call, so a sideways move made by something else
                     // meanwhile is kept.
                     node->SetPosition({node->Position().x, y});
                   },
                   target, duration, std::move(ease));
}

struct Sequence::State {
  struct Item {
    double time;
    Tween tween;  // with a callback: unused
    std::function<void()> callback;
    bool hasBegun = false;
    // A callback's tween has a duration of 0, so it ends where it starts.
    double End() const { return time + tween.duration; }
    void Apply(double progress);
  };
  Ref<const Object> owner;
  std::list<Item> items;  // in order of time, then of adding; a list, as a callback may add to it while it runs
  double lastAppended = 0, duration = 0, speed = 1;
  int loops = 1;
  bool yoyo = false, unscaled = false;
  std::function<void()> onComplete;

  int pass = 0;
  double time = 0;      // how much of this pass has been played, also when it plays the items mirrored
  bool isFresh = true;  // nothing of this pass has been told yet, not even what lies on its edge
  int turns = 0;        // grows when somebody sends it elsewhere
  // `listed` tells that the running list holds this state, so that it is never entered twice.
  bool playing = false, forward = true, killed = false, over = false, listed = false;

  bool IsDead() const { return killed || !owner; }
  void Add(double at, Tween tween, std::function<void()> callback) {
    Item item{at, std::move(tween), std::move(callback)};
    duration = std::max(duration, item.End());
    // upper_bound places an item behind those of the same time, which keeps the order of adding.
    items.insert(std::ranges::upper_bound(items, at, {}, &Item::time), std::move(item));
  }
  void Advance(double dt);

 private:
  void Visit(Item& item, double from, double to, bool rising, bool wasFresh);
  void Sweep(double from, double to, bool rising);
};

void Sequence::State::Item::Apply(double progress) {
  // Marks that the tween may have taken its start value; only such items are put back to 0 when a
  // new pass begins.
  hasBegun = true;
  const float t = Clamp01(static_cast<float>(progress));
  const auto* curve = std::get_if<Curve>(&tween.ease);
  tween.apply(curve ? (*curve)(t) : Eased(std::get<Ease>(tween.ease), t));
}

// Tells an item between two times of the timeline, without `from` itself unless the pass is fresh.
void Sequence::State::Visit(Item& item, double from, double to, bool rising, bool wasFresh) {
  // The edge met first depends on the direction: an item from 1 to 3 is entered at 1 when rising
  // and at 3 when falling.
  const double entry = rising ? item.time : item.End(), exit = rising ? item.End() : item.time;
  const double sign = rising ? 1 : -1;
  const bool isReached = (to - entry) * sign >= -kTimeTolerance;
  // An item whose far edge lies at or before `from` was told in an earlier step. A callback at 2
  // thus runs in the step from 1.5 to 2 and not again from 2 to 2.5.
  const bool wasDone = !wasFresh && (exit - from) * sign <= kTimeTolerance;
  if (!isReached || wasDone) return;
  if (item.callback) return item.callback();
  const bool isDone = (to - exit) * sign >= -kTimeTolerance;
  // A finished tween gets exactly 1, or 0 when falling. This also keeps tweens without duration
  // away from the division, as they are done once reached.
  item.Apply(isDone ? rising : (to - item.time) / item.tween.duration);
}

// Moves one pass from one time to another and tells everything on the way, in order.
void Sequence::State::Sweep(double from, double to, bool rising) {
  const bool wasFresh = std::exchange(isFresh, false);
  if (rising) {
    if (wasFresh)  // a new pass finds the values as the first one did
      for (auto item = items.rbegin(); item != items.rend() && !IsDead(); ++item)
        if (item->hasBegun) item->Apply(0);
    for (auto item = items.begin(); item != items.end() && !IsDead(); ++item) Visit(*item, from, to, true, wasFresh);
  } else {
    for (auto item = items.end(); item != items.begin() && !IsDead();) Visit(*--item, from, to, false, wasFresh);
  }
}

void Sequence::State::Advance(double dt) {
  if (dt <= 0) return;
  // A callback that restarts or reverses the sequence changes this count, and the rest of the step
  // is then dropped.
  const int turnsBefore = turns;
  for (double left = dt;;) {  // one pass at a time; a step may jump over several
    const double from = time, end = forward ? duration : 0, room = std::abs(end - from);
    // With a duration of 2 a step of 5 takes 2 from the first pass and 2 from the second, and
    // leaves the third at 1.
    const bool arrives = room - left < kTimeTolerance;
    time = arrives ? end : from + (forward ? left : -left);
    left -= room;
    if (yoyo && pass % 2 == 1) {
      // Odd passes of a yoyo run mirrored: with a duration of 2, going from 0.5 to 0.8 sweeps the
      // items from 1.5 down to 1.2.
      Sweep(duration - from, duration - time, !forward);
    } else {
      Sweep(from, time, forward);
    }
    if (!arrives || !playing || IsDead() || turns != turnsBefore) return;
    // The last pass is loops - 1 going forward and 0 going back. With kForever the former is -2,
    // which no pass ever equals.
    if (pass == (forward ? loops - 1 : 0)) break;
    pass += forward ? 1 : -1;
    time = forward ? 0 : duration;
    isFresh = true;
    // Taking the duration into account ends the step for a sequence without length, which would
    // otherwise loop here for ever if endless.
    if (std::min(left, duration) < kTimeTolerance) return;
  }
  // Both flags are set before the callback, so that it can start the sequence again. The callback
  // is copied, as it may replace onComplete while it runs.
  playing = false;
  over = true;
  if (const auto complete = onComplete) complete();
}

namespace {
// A template, because State is private to Sequence and cannot be named out here; AdvanceAll and
// Run pass it in.
template <class State>
std::vector<std::shared_ptr<State>>& Running() {
  static std::vector<std::shared_ptr<State>> running;
  return running;
}
}  // namespace

void Sequence::AdvanceAll() {
  const auto& clock = Clock::Main();
  auto& running = Running<State>();
  for (std::size_t i = 0, end = running.size(); i < end; ++i) {  // new ones wait for the next step
    // The copy keeps the state alive and stays valid when a callback starts another sequence and
    // the vector grows.
    const auto state = running[i];
    if (state->IsDead() || !state->playing) continue;
    try {
      state->Advance(state->speed * (state->unscaled ? clock.UnscaledStep() : clock.Step()));
    } catch (const std::exception& e) {
      LogError("a sequence failed and ends: {}", e.what());
      state->killed = true;
    }
  }
  std::erase_if(running, [](const auto& state) {
    const bool done = state->IsDead() || !state->playing;
    // Paused sequences leave the list as well; clearing the mark lets Run enter them again.
    if (done) state->listed = false;
    return done;
  });
}

Sequence::Sequence(const Object& owner) : state_(std::make_shared<State>()) { state_->owner = &owner; }

Sequence& Sequence::Append(Tween tween) {
  // The old end becomes the start of this tween and of those joined to it: after tweens of 1 and 2
  // seconds, Join starts at 1.
  state_->lastAppended = state_->duration;
  return Join(std::move(tween));
}
Sequence& Sequence::Join(Tween tween) { return Insert(state_->lastAppended, std::move(tween)); }
Sequence& Sequence::Insert(double time, Tween tween) {
  state_->Add(time, std::move(tween), {});
  return *this;
}
Sequence& Sequence::AppendCallback(std::function<void()> callback) {
  return InsertCallback(state_->duration, std::move(callback));
}
Sequence& Sequence::InsertCallback(double time, std::function<void()> callback) {
  state_->Add(time, {}, std::move(callback));
  return *this;
}
Sequence& Sequence::AppendInterval(double seconds) {
  // Only the end moves, so the next appended item starts later, and a pause at the very end delays
  // completion.
  state_->duration += seconds;
  return *this;
}
Sequence& Sequence::SetLoops(int count, bool yoyo) {
  state_->loops = count;
  state_->yoyo = yoyo;
  return *this;
}
Sequence& Sequence::SetUnscaled(bool unscaled) {
  state_->unscaled = unscaled;
  return *this;
}
Sequence& Sequence::SetSpeed(double factor) {
  state_->speed = factor;
  return *this;
}
Sequence& Sequence::OnComplete(std::function<void()> callback) {
  state_->onComplete = std::move(callback);
  return *this;
}

void Sequence::Run(bool forward) {
  if (!state_ || state_->IsDead()) return;
  const bool turns = std::exchange(state_->forward, forward) != forward, wasOver = std::exchange(state_->over, false);
  if (turns) ++state_->turns;
  // Coming from a finished run, the pass is fresh only if it stands at the edge where the new
  // direction starts; then the items on that edge are told again. Turning round midway tells
  // nothing twice.
  if (turns || wasOver) state_->isFresh = wasOver && state_->time == (forward ? 0 : state_->duration);
  state_->playing = true;
  if (!std::exchange(state_->listed, true)) Running<State>().push_back(state_);
}
void Sequence::Restart() {
  if (!state_) return;
  state_->pass = 0;
  state_->time = 0;
  ++state_->turns;
  Play();
  // Set after Play, since Run may have cleared it.
  state_->isFresh = true;
}
void Sequence::Complete() {
  if (IsOver()) return;
  Play();
  const auto state = state_;  // a callback may drop this handle
  const int loops = state->loops;
  // For an endless sequence the current pass becomes the last one; the old count is put back
  // afterwards.
  if (loops == kForever) state->loops = state->pass + 1;
  state->Advance(std::numeric_limits<double>::infinity());
  state->loops = loops;
}
void Sequence::Pause() {
  if (state_) state_->playing = false;
}
void Sequence::Kill() {
  if (state_) state_->killed = true;
}
bool Sequence::IsPlaying() const { return state_ && state_->playing && !state_->IsDead(); }
bool Sequence::IsOver() const { return !state_ || state_->over || state_->IsDead(); }
double Sequence::Position() const { return state_ ? state_->pass * state_->duration + state_->time : 0; }
double Sequence::Duration() const { return state_ ? state_->duration : 0; }
