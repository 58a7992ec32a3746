/*
 * Turns steps of time into notifications, and the clip's time into bone matrices. Advance adds the
 * step to left_, and GoOn spends it piece by piece, up to the next event, clip end or waiting
 * clip. Handlers may call back into the player, so its state is settled before each Raise. Poses
 * are worked out on demand: a change of time, fade, clip or skin clears isFresh_, and the next
 * question runs Sample, the cross-fade and the matrices in Refresh.
 */
#include "engine/animation/skeleton_player.h"

#include "engine/busy.h"
#include "engine/render/painter.h"

namespace {
constexpr double kTolerance = 1e-6;  // six float steps are not exactly 0.1 s

Affine MatrixOf(const BonePose& pose, Vec2 pivot) {
  const float c = std::cos(pose.angle / kDegrees), s = std::sin(pose.angle / kDegrees);
  Affine matrix{{c * pose.scale.x, s * pose.scale.x}, {-s * pose.scale.y, c * pose.scale.y}, {}};
  // Solved so that the pivot itself lands on pivot + move, whatever the turn and scale.
  matrix.offset = pivot + pose.move - matrix.Direction(pivot);
  return matrix;
}
BonePose Mix(const BonePose& from, const BonePose& to, float t) {
  // From 350 to 10 the difference of -340 becomes 20, so the bone passes 360 instead of swinging
  // back through 180.
  const float turn = std::remainder(to.angle - from.angle, 360.f);  // the short way round
  return {from.angle + turn * t, Lerp(from.move, to.move, t), Lerp(from.scale, to.scale, t),
          Lerp(from.alpha, to.alpha, t)};
}
}  // namespace

SkeletonPlayer::SkeletonPlayer(const Skeleton& skeleton)
    : skeleton_(skeleton), skin_(skeleton.skins.find("")), bones_(skeleton.bones.size()) {}

// ---- time ----
void SkeletonPlayer::Drop() {
  queue_.clear();
  left_ = 0;
  // Ends the loop in Advance once the handler that led here returns.
  goesOn_ = false;
}
void SkeletonPlayer::Set(const Clip& clip, bool loop) {
  Drop();
  Begin({&clip, loop});
}
void SkeletonPlayer::Add(const Clip& clip, bool loop, float delay) {
  // A clip that is over still counts as current, so the newcomer is queued even then, and GoOn
  // starts it in the next step.
  if (current_.clip || !queue_.empty() || delay > 0) {
    queue_.push_back({&clip, loop, delay});
  } else {
    Begin({&clip, loop});
  }
}
void SkeletonPlayer::Clear() {
  Drop();
  Begin({});
}

void SkeletonPlayer::Begin(const Entry& entry) {
  fade_ = 1;
  // Must come before current_ and hints_ change, because the fade starts from the old clip's pose.
  if (isInSight_ && current_.clip && entry.clip && !entry.clip->cut) StartFade(*entry.clip);
  const Entry before = std::exchange(current_, entry);
  hints_.assign(entry.clip ? entry.clip->bones.size() : 0, {});
  isFresh_ = false;
  // A clip replaced before it told its start tells no end either. If a handler of `ended` sets B
  // while A is beginning, the inner call finds A not started and stays silent about it.
  if (before.isStarted) {
    if (!before.isOver) interrupted.Raise(*before.clip);
    ended.Raise(*before.clip);
  }
  // A handler may have begun another one, and that one has told its start.
  if (current_.clip && !std::exchange(current_.isStarted, true)) started.Raise(*current_.clip);
}

void SkeletonPlayer::Advance(float dt) {
  left_ += std::max(0.f, dt * timeScale);
  if (isAdvancing_) return;  // called by a handler: the loop below goes on
  const Busy busy(isAdvancing_);
  isInSight_ = goesOn_ = true;
  isFresh_ = false;
  // Done before the loop, so that a fade beginning within this step starts at 0. A step of 0.02 s
  // moves it by a quarter.
  fade_ = std::min(1.f, fade_ + static_cast<float>(left_) / kFade);
  while (goesOn_ && GoOn()) {
  }
}

// A looping clip of 1 s at 0.9, with an event at 0.95 and a step of 0.3, takes three calls: the
// event is told with 0.25 left, then the end with 0.2 left, and the last call moves the new loop
// to 0.2 and returns false.
bool SkeletonPlayer::GoOn() {
  if (!current_.clip || current_.isOver) {  // rests in its last pose
    const double wait = queue_.empty() ? 0 : queue_.front().delay;
    if (queue_.empty() || wait > left_ + kTolerance) {
      // The delay is paid off over several steps: 0.5 s with 0.2 s left becomes 0.3 s.
      if (!queue_.empty()) queue_.front().delay -= left_;
      left_ = 0;
      return false;
    }
    left_ = std::max(0., left_ - wait);
    // Copied out first, since Begin reads the entry after it has left the queue.
    const Entry next = queue_.front();
    queue_.pop_front();
    Begin(next);
    return true;
  }

  const Clip& clip = *current_.clip;
  const double reached = std::min<double>(current_.time + left_, clip.duration);
  const auto moveTo = [&](double time) {
    left_ = std::max(0., left_ - (time - current_.time));
    current_.time = time;
    isFresh_ = false;
  };
  if (current_.nextEvent < clip.events.size() && clip.events[current_.nextEvent].time <= reached + kTolerance) {
    const auto& [time, name] = clip.events[current_.nextEvent++];
    moveTo(std::clamp<double>(time, current_.time, reached));
    event.Raise(clip, name);
    return true;
  }
  moveTo(reached);
  if (reached < clip.duration - kTolerance) return false;
  if (current_.loop && queue_.empty()) {
    current_.time = 0;
    current_.nextEvent = 0;
  } else {  // what waits takes over at the end of a loop
    current_.isOver = true;
  }
  // A handler that replaces a finished clip here causes only `ended`, because isOver is already
  // set. One that is about to loop is told as `interrupted` too.
  completed.Raise(clip);
  return true;
}

// ---- pose ----
bool SkeletonPlayer::SetSkin(std::string_view name) {
  const auto found = skeleton_.skins.find(name);
  if (found == skeleton_.skins.end()) return false;
  skin_ = found;
  isFresh_ = false;
  return true;
}

void SkeletonPlayer::StartFade(const Clip& next) {
  // Brings in the mix of a fade still under way, so a second change goes on from there without a
  // jump.
  Refresh();
  for (auto& bone : bones_) {
    bone.old = bone.pose;
    bone.oldPart = bone.part;
  }
  // The same place, told about the next clip's pivot.
  const Vec2 shift = RootPivot() - next.pivot;
  oldRoot_ = root_;
  // A turned root needs another move about another pivot. With a quarter turn about (0, 10) and
  // the next pivot at (0, 0), shift is (0, 10), turned it is (-10, 0), and the move grows by (10,
  // 10).
  oldRoot_.move += shift - MatrixOf(root_, {}).Direction(shift);
  fade_ = 0;
}

void SkeletonPlayer::Sample() const {
  const auto& shown = skin_->second;
  for (std::size_t i = 0; i < bones_.size(); ++i) {
    bones_[i].pose = skeleton_.bones[i].pose;
    bones_[i].part = shown[i];
  }
  root_ = {};
  if (!current_.clip) return;
  const float time = Time();
  for (std::size_t i = 0; i < current_.clip->bones.size(); ++i) {
    const auto& tracks = current_.clip->bones[i];
    auto& hint = hints_[i];
    BonePose& pose = tracks.bone == Skeleton::kRoot ? root_ : bones_[static_cast<std::size_t>(tracks.bone)].pose;
    // Replaces the bone's own pose as a whole; the keyed values then overwrite theirs one by one.
    // Bones the clip doesn't mention keep the setup pose from above.
    pose = tracks.pose;
    if (!tracks.angle.keys.empty()) pose.angle = tracks.angle.At(time, hint.angle);
    if (!tracks.move.keys.empty()) pose.move = tracks.move.At(time, hint.move);
    if (!tracks.scale.keys.empty()) pose.scale = tracks.scale.At(time, hint.scale);
    if (!tracks.alpha.keys.empty()) pose.alpha = tracks.alpha.At(time, hint.alpha);
    if (tracks.bone == Skeleton::kRoot) continue;
    const auto bone = static_cast<std::size_t>(tracks.bone);
    const int part = tracks.part.keys.empty() ? tracks.startPart : tracks.part.At(time, hint.part);
    bones_[bone].part = part == Clip::kBySkin ? shown[bone] : part;
  }
}

void SkeletonPlayer::Refresh() const {
  if (std::exchange(isFresh_, true)) return;
  Sample();
  if (fade_ < 1) {
    root_ = Mix(oldRoot_, root_, fade_);
    for (auto& bone : bones_) {
      const bool appears = bone.oldPart == Clip::kHidden && bone.part != Clip::kHidden;  // must not come flying in
      if (!appears) bone.pose = Mix(bone.old, bone.pose, fade_);
    }
  }
  const Affine root = RootMatrix();
  // A parent's matrix and alpha must be of this pass before a child multiplies them, which the
  // drawing order does not promise.
  for (const int index : skeleton_.parentsFirst) {
    const auto& bone = skeleton_.bones[static_cast<std::size_t>(index)];
    auto& state = bones_[static_cast<std::size_t>(index)];
    const auto* parent = bone.parent == Skeleton::kRoot ? nullptr : &bones_[static_cast<std::size_t>(bone.parent)];
    state.matrix = (parent ? parent->matrix : root) * MatrixOf(state.pose, bone.pivot);
    state.alpha = (parent ? parent->alpha : root_.alpha) * state.pose.alpha;
  }
}
Affine SkeletonPlayer::RootMatrix() const { return Affine::Move(-skeleton_.origin) * MatrixOf(root_, RootPivot()); }

Affine SkeletonPlayer::BoneMatrix(int bone) const {
  Refresh();
  return bone == Skeleton::kRoot ? RootMatrix() : bones_.at(static_cast<std::size_t>(bone)).matrix;
}
Vec2 SkeletonPlayer::BonePosition(int bone) const { return BoneMatrix(bone) * skeleton_.PivotOf(bone); }
Vec2 SkeletonPlayer::TurningPoint() const { return RootPivot() - skeleton_.origin; }

Rect SkeletonPlayer::Bounds(const Affine& place) const {
  Refresh();
  // Begins as a point at the character's position, which is all that remains when every bone is
  // hidden.
  Rect bounds{place.offset, place.offset};
  for (std::size_t i = 0; i < bones_.size(); ++i) {
    if (bones_[i].part == Clip::kHidden) continue;
    const Affine matrix = place * bones_[i].matrix * Affine::Move(skeleton_.bones[i].shift);
    const Rect& area = skeleton_.parts[static_cast<std::size_t>(bones_[i].part)]->Area();
    for (const Vec2 corner : {area.min, area.max, Vec2{area.min.x, area.max.y}, Vec2{area.max.x, area.min.y}})
      bounds = bounds.Including(matrix * corner);
  }
  return bounds;
}

void SkeletonPlayer::Draw(Painter& painter, const Affine& place, Color tint) const {
  Refresh();
  for (std::size_t i = 0; i < bones_.size(); ++i) {
    const auto& bone = bones_[i];
    if (bone.part == Clip::kHidden || bone.alpha <= 0) continue;
    painter.Picture(*skeleton_.parts[static_cast<std::size_t>(bone.part)],
                    place * bone.matrix * Affine::Move(skeleton_.bones[i].shift), tint.WithAlpha(tint.a * bone.alpha));
  }
}
