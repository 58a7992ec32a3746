#pragma once
#include <deque>

#include "engine/animation/skeleton.h"
#include "engine/math/color.h"
#include "engine/scene/event.h"

class Painter;

// Plays a skeleton's clips, one at a time, and draws it: in the world or on a canvas.
//
// Notifications come in the order of their times, each exactly once, also when one step jumps over
// several. A handler may change the animation: the rest of the old clip is then not told, and the new
// one moves from the next step on. Only the player itself must outlive its Advance.
class SkeletonPlayer {
 public:
  static constexpr float kFade = 0.08f;  // seconds from one clip to the next, unless that begins with a blow

  Event<const Clip&> started;
  Event<const Clip&> completed;    // at its end; once for each loop
  Event<const Clip&> interrupted;  // replaced or cleared before its end; `ended` follows
  Event<const Clip&> ended;        // another took its place, or it was cleared
  Event<const Clip&, const std::string&> event;

  explicit SkeletonPlayer(const Skeleton& skeleton);
  SkeletonPlayer(const SkeletonPlayer&) = delete;
  SkeletonPlayer& operator=(const SkeletonPlayer&) = delete;

  void Set(const Clip& clip, bool loop);
  void Add(const Clip& clip, bool loop, float delay = 0);  // when the one before has ended, and that much later
  void Clear();                                            // back to the setup pose
  void Advance(float dt);
  // Out of sight: a running Advance stops here, and the next clip begins without a fade.
  void Leave() { isInSight_ = goesOn_ = false; }

  const Clip* Current() const { return current_.clip; }
  float Time() const { return static_cast<float>(current_.time); }  // within the current loop
  bool IsComplete() const { return current_.clip && current_.isOver; }
  float timeScale = 1;

  bool SetSkin(std::string_view name);  // "" is the default one; false when there is none of that name
  const std::string& Skin() const { return skin_->first; }

  // Poses are up to date at any time, also right after Set. All are relative to the character's position.
  Affine BoneMatrix(int bone) const;  // maps the drawing's coordinates as that bone carries them
  Vec2 BonePosition(int bone) const;  // of its pivot
  Vec2 TurningPoint() const;          // what the game turns a flying character about
  Rect Bounds(const Affine& place) const;
  void Draw(Painter& painter, const Affine& place, Color tint) const;
  const Skeleton& GetSkeleton() const { return skeleton_; }

 private:
  struct Entry {
    const Clip* clip = nullptr;
    bool loop = false;
    double delay = 0;
    double time = 0;  // thousands of steps must not add up to an error
    std::size_t nextEvent = 0;
    bool isStarted = false, isOver = false;
  };
  struct BoneState {
    BonePose pose, old;  // old: where a cross-fade began
    int part = Clip::kHidden, oldPart = Clip::kHidden;
    Affine matrix;
    float alpha = 1;
  };
  struct Hints {
    int angle = 0, move = 0, scale = 0, alpha = 0, part = 0;
  };
  void Drop();  // what waits, and what is left of the running step
  void Begin(const Entry& entry);
  bool GoOn();  // to the next thing that happens within the step; false when nothing does
  void StartFade(const Clip& next);
  void Refresh() const;
  void Sample() const;
  Affine RootMatrix() const;
  Vec2 RootPivot() const { return current_.clip ? current_.clip->pivot : skeleton_.origin; }

  const Skeleton& skeleton_;
  Skeleton::Skins::const_iterator skin_;
  Entry current_;
  std::deque<Entry> queue_;
  double left_ = 0;  // of the running step
  float fade_ = 1;   // how far the cross-fade is
  bool isAdvancing_ = false, isInSight_ = false;
  bool goesOn_ = false;           // the running step; whoever sets a clip ends it
  mutable bool isFresh_ = false;  // the pose
  mutable std::vector<BoneState> bones_;
  mutable BonePose root_, oldRoot_;
  mutable std::vector<Hints> hints_;
};
