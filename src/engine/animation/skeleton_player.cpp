#include "engine/animation/skeleton_player.h"

#include "engine/render/painter.h"

namespace {
constexpr float kTolerance = 1e-5f;  // six steps of 1/60 are 0.1 s

Affine MatrixOf(const BonePose& pose, Vec2 pivot) {
  return Affine::Move(pivot + pose.move) * Affine::Turn(pose.angle) * Affine::Stretch(pose.scale) *
         Affine::Move(-pivot);
}
BonePose Mix(const BonePose& from, const BonePose& to, float t) {
  const float turn = std::remainder(to.angle - from.angle, 360.f);  // the short way round
  return {from.angle + turn * t, Lerp(from.move, to.move, t), Lerp(from.scale, to.scale, t),
          Lerp(from.alpha, to.alpha, t)};
}
}  // namespace

void SkeletonPlayer::ResetPoses() {
  bones_.assign(skeleton_.bones.size(), {});
  for (std::size_t i = 0; i < bones_.size(); ++i) bones_[i].pose = bones_[i].old = skeleton_.bones[i].pose;
  root_ = oldRoot_ = {};
  isCurrent_ = false;
}

void SkeletonPlayer::Begin(const Entry& entry) {
  const std::weak_ptr life = life_;
  Refresh();
  const Clip* before = current_.clip;
  for (auto& bone : bones_) bone.old = bone.pose;
  oldRoot_ = root_;
  fade_ = before && entry.clip && !entry.clip->cut ? 0.f : 1.f;
  current_ = entry;
  hints_.assign(entry.clip ? entry.clip->bones.size() : 0, {});
  isCurrent_ = false;
  const int change = ++changes_;
  if (before) ended.Raise(*before);
  if (life.expired() || change != changes_) return;
  if (entry.clip) started.Raise(*entry.clip);
}

void SkeletonPlayer::Set(const Clip& clip, bool loop) {
  queue_.clear();
  Begin({&clip, loop});
}
void SkeletonPlayer::Add(const Clip& clip, bool loop, float delay) {
  if (current_.clip) {
    queue_.push_back({&clip, loop, delay});
  } else {
    Begin({&clip, loop});
  }
}
void SkeletonPlayer::Clear() {
  queue_.clear();
  Begin({});
  ResetPoses();
}

// Tells what lies on the way from one time to another within one pass of the clip.
bool SkeletonPlayer::PassTime(float from, float to) {
  const std::weak_ptr life = life_;
  const int change = changes_;
  const Clip& clip = *current_.clip;
  const bool isFresh = std::exchange(current_.isFresh, false);
  current_.time = to;
  for (const auto& [time, name] : clip.events) {
    if (time > to + kTolerance || (isFresh ? time < from - kTolerance : time <= from + kTolerance)) continue;
    event.Raise(clip, name);
    if (life.expired() || change != changes_) return false;
  }
  return true;
}

void SkeletonPlayer::Advance(float dt) {
  dt *= timeScale;
  if (!current_.clip || dt < 0) return;
  const std::weak_ptr life = life_;
  isCurrent_ = false;
  fade_ = std::min(1.f, fade_ + dt / kFade);
  for (bool goesOn = true; goesOn;) {
    const Clip& clip = *current_.clip;
    const int change = changes_;
    if (current_.isOver) {  // rests in its last pose
      if (queue_.empty()) return;
      queue_.front().delay -= dt;
      if (queue_.front().delay > kTolerance) return;
      dt = std::max(0.f, -queue_.front().delay);
      const Entry next = queue_.front();
      queue_.pop_front();
      Begin(next);
      if (life.expired() || changes_ != change + 1) return;
      continue;
    }
    const float end = std::min(current_.time + dt, clip.duration);
    const bool reachesEnd = end > clip.duration - kTolerance;
    dt = std::max(0.f, current_.time + dt - clip.duration);
    if (!PassTime(current_.time, reachesEnd ? clip.duration : end)) return;
    if (!reachesEnd) return;
    const bool stays = !current_.loop || !queue_.empty();  // the queue takes over at the end of a loop
    if (stays) {
      current_.isOver = true;
    } else {
      current_.time = 0;
      current_.isFresh = true;
    }
    completed.Raise(clip);
    if (life.expired() || change != changes_) return;
    goesOn = stays ? !queue_.empty() : dt > kTolerance;
  }
}

void SkeletonPlayer::SetSkin(const std::string& name) {
  if (!name.empty() && !skeleton_.HasSkin(name)) throw std::runtime_error("no skin is called \"" + name + "\"");
  skin_ = name;
  isCurrent_ = false;
}

void SkeletonPlayer::Sample() const {
  const auto skin = skeleton_.skins.find(skin_);
  for (std::size_t i = 0; i < bones_.size(); ++i) {
    bones_[i].pose = skeleton_.bones[i].pose;
    bones_[i].part = skeleton_.bones[i].part;
  }
  if (skin != skeleton_.skins.end())
    for (const auto& [bone, part] : skin->second) bones_[static_cast<std::size_t>(bone)].part = part;
  root_ = {};
  if (!current_.clip) return;
  for (std::size_t i = 0; i < current_.clip->bones.size(); ++i) {
    const auto& tracks = current_.clip->bones[i];
    auto& hint = hints_[i];
    const float time = current_.time;
    BonePose pose = tracks.pose;
    if (!tracks.angle.keys.empty()) pose.angle = tracks.angle.At(time, hint.angle);
    if (!tracks.move.keys.empty()) pose.move = tracks.move.At(time, hint.move);
    if (!tracks.scale.keys.empty()) pose.scale = tracks.scale.At(time, hint.scale);
    if (!tracks.alpha.keys.empty()) pose.alpha = tracks.alpha.At(time, hint.alpha);
    if (tracks.bone == Skeleton::kRoot) {
      root_ = pose;
      continue;
    }
    auto& bone = bones_[static_cast<std::size_t>(tracks.bone)];
    bone.pose = pose;
    if (tracks.startPart != Clip::kSkinDecides) bone.part = tracks.startPart;
    if (tracks.part.keys.empty()) continue;
    const int part = tracks.part.At(time, hint.part);
    const bool hasSkinPart = skin != skeleton_.skins.end() && skin->second.contains(tracks.bone);
    if (part != Clip::kOwnPart)
      bone.part = part;
    else
      bone.part =
          hasSkinPart ? skin->second.at(tracks.bone) : skeleton_.bones[static_cast<std::size_t>(tracks.bone)].part;
  }
}

void SkeletonPlayer::Refresh() const {
  if (std::exchange(isCurrent_, true)) return;
  Sample();
  if (fade_ < 1) {
    for (auto& bone : bones_) bone.pose = Mix(bone.old, bone.pose, fade_);
    root_ = Mix(oldRoot_, root_, fade_);
  }
  const Affine root =
      Affine::Move(-skeleton_.origin) * MatrixOf(root_, current_.clip ? current_.clip->pivot : skeleton_.origin);
  for (const int index : skeleton_.parentsFirst) {
    const auto& bone = skeleton_.bones[static_cast<std::size_t>(index)];
    auto& state = bones_[static_cast<std::size_t>(index)];
    const bool hangsOnRoot = bone.parent == Skeleton::kRoot;
    const auto* parent = hangsOnRoot ? nullptr : &bones_[static_cast<std::size_t>(bone.parent)];
    state.matrix = (parent ? parent->matrix : root) * MatrixOf(state.pose, bone.pivot);
    state.alpha = (parent ? parent->alpha : root_.alpha) * state.pose.alpha;
  }
}

Affine SkeletonPlayer::BoneMatrix(int bone) const {
  Refresh();
  if (bone != Skeleton::kRoot) return bones_.at(static_cast<std::size_t>(bone)).matrix;
  return Affine::Move(-skeleton_.origin) * MatrixOf(root_, current_.clip ? current_.clip->pivot : skeleton_.origin);
}
Vec2 SkeletonPlayer::BonePosition(int bone) const {
  return BoneMatrix(bone) *
         (bone == Skeleton::kRoot ? skeleton_.origin : skeleton_.bones[static_cast<std::size_t>(bone)].pivot);
}

void SkeletonPlayer::Draw(Painter& painter, const Affine& place, Color tint) const {
  Refresh();
  for (std::size_t i = 0; i < bones_.size(); ++i) {
    const auto& bone = bones_[i];
    if (bone.part < 0 || bone.alpha <= 0) continue;
    painter.Picture(*skeleton_.parts[static_cast<std::size_t>(bone.part)],
                    place * bone.matrix * Affine::Move(skeleton_.bones[i].shift), tint.WithAlpha(tint.a * bone.alpha));
  }
}
