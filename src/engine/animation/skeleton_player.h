#pragma once
#include <deque>

#include "engine/animation/skeleton.h"
#include "engine/math/color.h"
#include "engine/scene/event.h"

class Painter;

// Plays a skeleton's clips, one at a time, and draws it: in the world or on a canvas.
//
// Notifications come in order, each exactly once, also when one step jumps over several. A handler
// may change the animation or destroy the player: what is left of the old clip is then not told.
class SkeletonPlayer {
 public:
  static constexpr float kFade = 0.08f;  // seconds from one clip to the next, unless that begins with a blow

  Event<const Clip&> started, ended;  // ended: another took its place, or it was cleared
  Event<const Clip&> completed;       // at its end; once for each loop
  Event<const Clip&, const std::string&> event;

  explicit SkeletonPlayer(const Skeleton& skeleton) : skeleton_(skeleton) { ResetPoses(); }
  SkeletonPlayer(const SkeletonPlayer&) = delete;
  SkeletonPlayer& operator=(const SkeletonPlayer&) = delete;

  void Set(const Clip& clip, bool loop);
  void Add(const Clip& clip, bool loop, float delay = 0);  // when the one before has ended, and that much later
  void Clear();                                            // back to the setup pose
  void Advance(float dt);

  const Clip* Current() const { return current_.clip; }
  float Time() const { return current_.time; }  // within the current loop
  bool IsComplete() const { return current_.clip && current_.isOver; }

  void SetSkin(const std::string& name);  // "" is the default one
  const std::string& Skin() const { return skin_; }
  float timeScale = 1;

  // Maps the drawing's coordinates, as that bone carries them, to the character's position.
  Affine BoneMatrix(int bone) const;
  Vec2 BonePosition(int bone) const;  // of its pivot
  void Draw(Painter& painter, const Affine& place, Color tint) const;
  const Skeleton& GetSkeleton() const { return skeleton_; }

 private:
  struct Entry {
    const Clip* clip = nullptr;
    bool loop = false;
    float delay = 0, time = 0;
    bool isFresh = true, isOver = false;
  };
  struct BoneState {
    BonePose pose, old;  // old: where a cross-fade began
    int part = Clip::kHidden;
    Affine matrix;
    float alpha = 1;
  };
  struct Hints {
    int angle = 0, move = 0, scale = 0, alpha = 0, part = 0;
  };
  void Begin(const Entry& entry);
  bool PassTime(float from, float to);  // false when a handler changed the animation
  void ResetPoses();
  void Refresh() const;
  void Sample() const;

  const Skeleton& skeleton_;
  Entry current_;
  std::deque<Entry> queue_;
  std::string skin_;
  int changes_ = 0;                                       // grows whenever the current clip is replaced
  float fade_ = 1;                                        // how far the cross-fade is
  std::shared_ptr<int> life_ = std::make_shared<int>(0);  // gone when a handler destroyed the player
  mutable bool isCurrent_ = false;
  mutable std::vector<BoneState> bones_;
  mutable BonePose root_, oldRoot_;
  mutable std::vector<Hints> hints_;
};
