#pragma once
#include <memory>
#include <optional>

#include "engine/animation/skeleton_player.h"
#include "engine/render/drawable.h"

// A skeleton on a node, in the world or below a canvas. Its origin lies on the node's position.
class SkeletonAnimation : public Drawable {
 public:
  Asset<Skeleton> skeleton;
  std::string clip;  // plays from the start, in a loop
  std::string skin;
  Color color;
  bool isShown = true;  // the clip runs on while it is not
  bool isMirrored = false;
  bool isUnscaled = false;       // runs on while the game is slow
  bool turnsAboutPivot = false;  // the node's angle turns it about the clip's pivot, as in flight
  Ref<SkeletonAnimation> host;   // for what is worn: it hangs on that one's bone
  REFLECT(SkeletonAnimation, skeleton, clip, skin, color, isShown, isMirrored, isUnscaled, turnsAboutPivot,
          (host, .optional = true))

  SkeletonPlayer& Player() const;
  // By name; false when the skeleton has no such clip.
  bool Play(std::string_view clipName, bool loop);
  bool Queue(std::string_view clipName, bool loop, float delay = 0);

  Affine Place() const;  // from the character's position to the world
  Vec2 BoneWorldPosition(std::string_view bone) const;

  void OnCreate() override;
  void OnDisable() override;
  void Animate(float dt) override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;
  std::string Problem() const;

 private:
  mutable std::unique_ptr<SkeletonPlayer> player_;  // made on first use: neighbours may come first
};

// Keeps its node on a bone of a skeleton, turned and scaled with it.
class BoneFollower : public Component {
 public:
  Ref<SkeletonAnimation> skeleton;
  std::string bone;
  std::optional<Vec2> at;  // a point of the drawing that the bone carries; the bone's pivot when left out
  bool staysUpright = false;
  REFLECT(BoneFollower, skeleton, bone, at, staysUpright)

  void OnCreate() override;
  void OnEnable() override { LateTick(); }
  void LateTick() override;
};
