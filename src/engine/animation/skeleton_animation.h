#pragma once
#include <memory>

#include "engine/animation/skeleton_player.h"
#include "engine/render/drawable.h"

// A skeleton in the world. Its origin lies on the node's position.
class SkeletonAnimation : public Drawable {
 public:
  Asset<Skeleton> skeleton;
  std::string clip;  // plays from the start, in a loop
  std::string skin;
  Color color;
  bool isMirrored = false;
  bool isUnscaled = false;      // runs on while the game is slow
  Ref<SkeletonAnimation> host;  // for what is worn: it hangs on that one's bone
  REFLECT(SkeletonAnimation, skeleton, clip, skin, color, isMirrored, isUnscaled, (host, .optional = true))

  SkeletonPlayer& Player();
  // By name; false when the skeleton has no such clip.
  bool Play(std::string_view clipName, bool loop);
  bool Queue(std::string_view clipName, bool loop, float delay = 0);

  Vec2 BoneWorldPosition(std::string_view bone);

  void OnCreate() override;
  void Animate(float dt) override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;
  std::string Problem() const;

 private:
  Affine Place();
  std::unique_ptr<SkeletonPlayer> player_;
};

// Keeps its node on a bone of a skeleton.
class BoneFollower : public Component {
 public:
  Ref<SkeletonAnimation> skeleton;
  std::string bone;
  REFLECT(BoneFollower, skeleton, bone)
  void LateTick() override;
};
