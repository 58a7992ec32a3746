/*
 * Ties a SkeletonPlayer to a scene node: Animate feeds it time, Draw and Bounds give it the matrix
 * from Place, and a follower reads bone matrices back to move its own node. Player() makes the
 * player at the first call that needs it, so neighbours may ask before OnCreate. What is worn
 * takes its place from its host's bone, not from its own node.
 */
#include "engine/animation/skeleton_animation.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<SkeletonAnimation>;
template struct Registered<BoneFollower>;

SkeletonPlayer& SkeletonAnimation::Player() const {
  if (!player_) {
    player_ = std::make_unique<SkeletonPlayer>(*skeleton);
    player_->SetSkin(skin);
  }
  return *player_;
}

void SkeletonAnimation::OnCreate() {
  // A clip that a neighbour has already begun is kept.
  if (!clip.empty() && !Player().Current()) Play(clip, true);
  if (host && host->skeleton->FindBone(skeleton->hangsOn) == Skeleton::kRoot)
    throw std::runtime_error(host->skeleton.Path() + " has no bone \"" + skeleton->hangsOn + "\" to hang on");
}
void SkeletonAnimation::OnDisable() {
  Drawable::OnDisable();
  if (player_) player_->Leave();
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

Affine SkeletonAnimation::Place() const {
  if (host) {
    const SkeletonPlayer& wearer = host->Player();
    // The player's matrices begin with a move by minus the origin. Moving by the origin here
    // cancels that, so worn parts are drawn in the host's drawing coordinates.
    return host->Place() * wearer.BoneMatrix(wearer.GetSkeleton().FindBone(skeleton->hangsOn)) *
           Affine::Move(skeleton->origin);
  }
  const Pose& pose = GetNode().WorldPose();
  const Affine mirror = Affine::Stretch({isMirrored ? -1.f : 1.f, 1});
  Affine place = Affine::Of(pose) * mirror;
  if (turnsAboutPivot) {
    const Vec2 pivot = Player().TurningPoint();
    const Affine upright = Affine::Move(pose.position) * Affine::Stretch(pose.scale) * mirror;
    // Shifts the whole so that the pivot lands where it would without the node's angle. For a node
    // at zero, half a turn takes a pivot (0, 10) to (0, -10); the offset grows by (0, 20) and
    // brings it back.
    place.offset += upright * pivot - place * pivot;
  }
  return place;
}
Vec2 SkeletonAnimation::BoneWorldPosition(std::string_view bone) const {
  return Place() * Player().BonePosition(skeleton->FindBone(bone));
}
void SkeletonAnimation::Draw(Painter& painter) {
  if (isShown) Player().Draw(painter, Place(), color);
}
Rect SkeletonAnimation::Bounds() const { return Player().Bounds(Place()); }

std::string SkeletonAnimation::Problem() const {
  if (!skeleton) return "";
  if (!clip.empty() && !skeleton->FindClip(clip)) return "the skeleton has no clip \"" + clip + "\"";
  return skeleton->skins.contains(skin) ? "" : "the skeleton has no skin \"" + skin + "\"";
}

void BoneFollower::OnCreate() {
  // FindBone answers kRoot for unknown names, so "root" has to be let through by name.
  if (skeleton && bone != "root" && skeleton->skeleton->FindBone(bone) == Skeleton::kRoot)
    throw std::runtime_error(skeleton->skeleton.Path() + " has no bone \"" + bone + "\"");
}
void BoneFollower::LateTick() {
  if (!skeleton) return;
  const SkeletonPlayer& player = skeleton->Player();
  const int index = player.GetSkeleton().FindBone(bone);
  const Affine matrix = skeleton->Place() * player.BoneMatrix(index);
  Pose pose = GetNode().WorldPose();
  pose.position = matrix * at.value_or(player.GetSkeleton().PivotOf(index));
  if (!staysUpright) {  // a pose has no shear: the bone's own x axis counts
    // A mirrored matrix has its x axis flipped back before the angle is read, and the sign goes
    // into the scale: axis (-1, 0) gives angle 0 and scale -1, not half a turn.
    const float hand = matrix.Determinant() < 0 ? -1.f : 1.f;
    const float width = matrix.x.Length();
    pose.angle = (matrix.x * hand).Angle();
    pose.scale = {hand * width, width > 0 ? std::abs(matrix.Determinant()) / width : 0};
  }
  GetNode().SetWorldPose(pose);
}
