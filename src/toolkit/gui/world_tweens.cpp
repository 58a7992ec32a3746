/*
 * Writes the value that the tween's factor picks between a begin and an end into a node's pose, a
 * camera, a particle emitter or a layout cell.
 */
#include "toolkit/gui/world_tweens.h"

#include "engine/render/camera.h"
#include "engine/render/particle_emitter.h"
#include "toolkit/layout/layouter.h"

template struct Registered<TweenTransform>;
template struct Registered<TweenCameraSize>;
template struct Registered<TweenParticleSystemStartSize>;
template struct Registered<TweenGUICellSize>;

void TweenTransform::TweenUpdateRuntime(float factor, bool) {
  // Brings an angle into the turn from 0 to 360: -90 / 360 rounds down to -1, so -90 becomes 270.
  const auto turn = [](float angle) { return angle - 360 * std::floor(angle / 360); };
  const Pose &begin = beginTransform->WorldPose(), &end = endTransform->WorldPose();
  Pose pose = GetNode().WorldPose();
  pose.position = Lerp(begin.position, end.position, factor);
  pose.angle = ignoreRotation ? begin.angle : Lerp(turn(begin.angle), turn(end.angle), factor);
  GetNode().SetWorldPose(pose);
}

void TweenCameraSize::TweenUpdateRuntime(float factor, bool) { Get<Camera>()->size = Lerp(beginSize, endSize, factor); }

void TweenParticleSystemStartSize::TweenUpdateRuntime(float factor, bool) {
  Range& size = Get<ParticleEmitter>()->size;
  // Saved before the first write, as later updates find their own result there: 2 to 4 at a share
  // of 0.5 stays 1 to 2 and doesn't shrink again.
  if (!ownSize_) ownSize_ = size;
  const float share = Lerp(beginSize, endSize, factor);
  size = {ownSize_->from * share, ownSize_->to * share};
}

void TweenGUICellSize::TweenUpdateRuntime(float factor, bool) {
  auto* cell = target ? target.Get() : Get<GUILayoutCell>();
  cell->sizeValue = Lerp(beginSize, endSize, factor);
  const Node* parent = cell->GetNode().Parent();
  // After the new size, so that the layout counts with it.
  if (auto* layouter = parent ? parent->Get<GUILayouter>() : nullptr) layouter->UpdateLayout();
}
