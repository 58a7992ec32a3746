/*
 * Walks the subtree of a node once for emitters and once for skeletons and applies the same action
 * to what it finds. Starting, resetting and freezing share one helper for skeletons, so a restart
 * means the same in the three of them.
 */
#include "toolkit/scene/node_animation.h"

#include "engine/animation/skeleton_animation.h"
#include "engine/render/particle_emitter.h"

namespace {
template <class T, class F>
void ForAll(const Node& node, F call) {
  for (T* component : node.GetAllInChildren<T>()) call(*component);
}
void PlayFromStart(SkeletonAnimation& animation) {
  // A skeleton without a clip is skipped here, so its player is neither cleared nor sped up.
  if (animation.clip.empty()) return;
  animation.Player().Clear();
  animation.Play(animation.clip, true);
  // A speed of 0, as ResetAnimationToStart leaves it, would keep the skeleton frozen; another
  // speed, such as 2 from SpeedFX, is kept.
  if (animation.Player().timeScale == 0) animation.Player().timeScale = 1;
}
}  // namespace

void PlayFX(const Node& node) {
  ForAll<ParticleEmitter>(node, [](auto& emitter) { emitter.Play(); });
  ForAll<SkeletonAnimation>(node, PlayFromStart);
}
void StopFX(const Node& node, bool cleanup) {
  ForAll<ParticleEmitter>(node, [&](auto& emitter) {
    emitter.StopEmitting();
    if (cleanup) emitter.Clear();
  });
  ForAll<SkeletonAnimation>(node, [](auto& animation) { animation.Player().Clear(); });
}
void ResetFX(const Node& node) {
  ForAll<ParticleEmitter>(node, [](auto& emitter) {
    emitter.Clear();
    emitter.Play();
  });
  ForAll<SkeletonAnimation>(node, PlayFromStart);
}
void SpeedFX(const Node& node, float speed) {
  ForAll<ParticleEmitter>(node, [&](auto& emitter) { emitter.timeScale = speed; });
  ForAll<SkeletonAnimation>(node, [&](auto& animation) { animation.Player().timeScale = speed; });
}
void ResetAnimationToStart(const Node& node) {
  ForAll<SkeletonAnimation>(node, [](auto& animation) {
    PlayFromStart(animation);
    // This has to follow PlayFromStart, which would turn a speed of 0 back into 1.
    animation.Player().timeScale = 0;
  });
}
