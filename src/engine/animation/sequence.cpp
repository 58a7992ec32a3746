#include "engine/animation/sequence.h"

#include "engine/log.h"
#include "engine/time/clock.h"

struct Sequence::State {
  struct Item {
    double time;
    Tween tween;  // with a callback: unused
    std::function<void()> callback;
    double End() const { return time + tween.duration; }
  };
  Ref<const Object> owner;
  std::vector<Item> items;  // in order of time, then of adding
  double lastAppended = 0, duration = 0;
  int loops = 1;
  bool yoyo = false, unscaled = false;
  std::function<void()> onComplete;

  double position = 0;  // loops included
  bool playing = false, forward = true, killed = false, listed = false;

  void Add(double time, Tween tween, std::function<void()> callback) {
    Item item{time, std::move(tween), std::move(callback)};
    duration = std::max(duration, item.End());
    items.insert(std::ranges::upper_bound(items, time, {}, &Item::time), std::move(item));
  }
  double Total() const { return loops == kForever ? std::numeric_limits<double>::infinity() : duration * loops; }

  void Advance(double dt);
  void Sweep(double from, double to, bool isStart);
};

namespace {
float Progress(const std::variant<Ease, Curve>& ease, float t) {
  if (const auto* curve = std::get_if<Curve>(&ease)) return (*curve)(t);
  return Eased(std::get<Ease>(ease), t);
}
}  // namespace

// Moves one pass of the timeline from one time to another and tells everything on the way, in order.
// `isStart`: what lies exactly on `from` has not been told yet.
void Sequence::State::Sweep(double from, double to, bool isStart) {
  const bool rising = to >= from;
  const auto visit = [&](Item& item) {
    if (killed) return;
    if (item.callback) {
      const bool passed = rising
                              ? item.time > from + (isStart ? -1 : kTimeTolerance) && item.time <= to + kTimeTolerance
                              : item.time < from - (isStart ? -1 : kTimeTolerance) && item.time >= to - kTimeTolerance;
      if (passed) item.callback();
      return;
    }
    const bool touched = rising ? item.time <= to + kTimeTolerance && (isStart || item.End() > from - kTimeTolerance)
                                : item.End() >= to - kTimeTolerance && (isStart || item.time < from + kTimeTolerance);
    if (!touched) return;
    const double t = item.tween.duration > 0 ? (to - item.time) / item.tween.duration : (rising ? 1 : 0);
    const bool atEnd = t > 1 - kTimeTolerance;
    item.tween.apply(Progress(item.tween.ease, atEnd ? 1.f : Clamp01(static_cast<float>(t))));
  };
  // A callback may add to the sequence: index loops.
  if (rising) {
    for (std::size_t i = 0; i < items.size(); ++i) visit(items[i]);
  } else {
    for (std::size_t i = items.size(); i-- > 0;) visit(items[i]);
  }
}

void Sequence::State::Advance(double dt) {
  const double total = Total();
  double target = std::clamp(position + (forward ? dt : -dt), 0.0, total);
  if (total - target < kTimeTolerance) target = total;
  if (target < kTimeTolerance) target = 0;
  while (playing && !killed) {
    // One pass at a time; a step may jump over several.
    const double pass = duration > 0 ? (forward ? std::floor(position / duration + kTimeTolerance)
                                                : std::ceil(position / duration - kTimeTolerance) - 1)
                                     : 0;
    const double start = std::max(0.0, pass) * duration;
    const double stop = forward ? std::min(target, start + duration) : std::max(target, start);
    const bool mirrored = yoyo && static_cast<long long>(std::max(0.0, pass)) % 2 == 1;
    const auto local = [&](double at) { return mirrored ? start + duration - at : at - start; };
    const bool isStart = forward ? position - start < kTimeTolerance : start + duration - position < kTimeTolerance;
    const double from = local(position), to = local(stop);
    position = stop;
    Sweep(from, to, isStart);
    if (std::abs(position - target) < kTimeTolerance || duration <= 0) break;
  }
  if (killed || !playing || position != (forward ? total : 0)) return;
  playing = false;
  if (const auto complete = onComplete) complete();
}

namespace {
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
    const auto state = running[i];
    if (!state->owner) state->killed = true;
    if (state->killed || !state->playing) continue;
    try {
      state->Advance(state->unscaled ? clock.UnscaledStep() : clock.Step());
    } catch (const std::exception& e) {
      LogError("a sequence failed and ends: {}", e.what());
      state->killed = true;
    }
  }
  std::erase_if(running, [](const auto& state) {
    const bool done = state->killed || !state->playing;
    if (done) state->listed = false;
    return done;
  });
}

Sequence::Sequence(const Object& owner) : state_(std::make_shared<State>()) { state_->owner = &owner; }

Sequence& Sequence::Append(Tween tween) {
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
Sequence& Sequence::OnComplete(std::function<void()> callback) {
  state_->onComplete = std::move(callback);
  return *this;
}

void Sequence::Run(bool forward) {
  if (!state_ || state_->killed) return;
  state_->forward = forward;
  state_->playing = true;
  if (!std::exchange(state_->listed, true)) Running<State>().push_back(state_);
}
void Sequence::Restart() {
  if (state_) state_->position = 0;
  Play();
}
void Sequence::Pause() {
  if (state_) state_->playing = false;
}
void Sequence::Kill() {
  if (state_) state_->killed = true;
}
bool Sequence::IsPlaying() const { return state_ && state_->playing && !state_->killed && state_->owner; }
double Sequence::Position() const { return state_ ? state_->position : 0; }
double Sequence::Duration() const { return state_ ? state_->duration : 0; }
