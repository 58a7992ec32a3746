#include "engine/animation/skeleton_animation.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<SkeletonAnimation>;
template struct Registered<BoneFollower>;

SkeletonPlayer& SkeletonAnimation::Player() {
  if (!player_) {
    player_ = std::make_unique<SkeletonPlayer>(*skeleton);
    player_->SetSkin(skin);
  }
  return *player_;
}

void SkeletonAnimation::OnCreate() {
  if (!clip.empty() && !Player().Current()) Play(clip, true);
}
bool SkeletonAnimation::Play(std::string_view clipName, bool loop) {
  const Clip* found = skeleton->FindClip(clipName);
  if (found) Player().Set(*found, loop);
  return found;
}
bool SkeletonAnimation::Queue(std::string_view clipName, bool loop, float delay) {
  const Clip* found = skeleton->FindClip(clipName);
  if (found) Player().Add(*found, loop, delay);
  return found;
}
void SkeletonAnimation::Animate(float dt) { Player().Advance(isUnscaled ? Clock::Main().UnscaledStep() : dt); }

Affine SkeletonAnimation::Place() {
  const Affine mirror = Affine::Stretch({isMirrored ? -1.f : 1.f, 1});
  if (!host) return Affine::Of(GetNode().WorldPose()) * mirror;
  auto& wearer = host->Player();
  return host->Place() * wearer.BoneMatrix(wearer.GetSkeleton().FindBone(skeleton->hangsOn)) *
         Affine::Move(skeleton->origin);
}
void SkeletonAnimation::Draw(Painter& painter) { Player().Draw(painter, Place(), color); }

Rect SkeletonAnimation::Bounds() const {
  // Limbs and props reach beyond the drawing; twice its size has been enough.
  const Pose& pose = GetNode().WorldPose();
  const float reach = 2 * skeleton->reach.Size().Length() * std::max(std::abs(pose.scale.x), std::abs(pose.scale.y));
  return Rect::At(pose.position, {reach, reach});
}
Vec2 SkeletonAnimation::BoneWorldPosition(std::string_view bone) {
  return Place() * Player().BonePosition(skeleton->FindBone(bone));
}
std::string SkeletonAnimation::Problem() const {
  if (!skeleton) return "";
  if (!clip.empty() && !skeleton->FindClip(clip)) return "the skeleton has no clip \"" + clip + "\"";
  return skin.empty() || skeleton->HasSkin(skin) ? "" : "the skeleton has no skin \"" + skin + "\"";
}

void BoneFollower::LateTick() {
  if (skeleton) GetNode().SetWorldPosition(skeleton->BoneWorldPosition(bone));
}
