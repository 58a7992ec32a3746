#pragma once
#include "engine/animation/curve.h"
#include "engine/animation/gradient.h"
#include "engine/math/affine.h"
#include "engine/math/range.h"
#include "engine/render/drawable.h"
#include "engine/render/texture.h"

ENUM(EmitterShape, Point, Circle, Box, Line)

// Throws small pictures about. An effect is a template with one or more of these, and perhaps trails;
// it starts by itself unless `playOnEnable` is off. Angles are degrees counter-clockwise; "over life"
// goes from 0 at birth to 1 at the end.
class ParticleEmitter : public Drawable {
 public:
  struct Burst {
    float time = 0;  // in each round
    int count = 10;
    REFLECT(Burst, (time, .min = 0), count)
  };
  // when
  bool playOnEnable = true, isUnscaled = false;
  bool loop = false;
  float duration = 1, delay = 0;  // of a round; before the first one
  float warmUp = 0;               // seconds that seem to have passed already: snow that fills the sky at once
  float rate = 0;                 // particles a second
  std::vector<Burst> bursts;
  int maxCount = 100;  // no more are born while so many live
  // where; a circle may be oval; along a line, directions fan out from right to left
  EmitterShape shape = EmitterShape::Point;
  Vec2 shapeSize;
  bool fromRim = false;  // only from the edge of the circle
  bool isLocal = true;   // they move, turn and grow with the node; else they stay behind in the world
  float follow = 0;      // the part of the node's way that those in the world go along
  // how they move
  float inherit = 0;  // the part of the node's speed they are born with
  Range life{1, 1}, speed, direction{0, 360};
  bool isOutward = false;       // `direction` counts from the way out of the middle
  float gravity = 0, drag = 0;  // units a second squared, downward; share of speed lost a second
  Range sway;                   // units to either side, like a falling flake
  float swayTime = 2;           // seconds of one swing
  // how they look; the pictures look to the right
  std::vector<Asset<Texture>> textures;  // one of them, at random
  Range size{1, 1}, angle, spin;         // size 1: the picture's own
  Range tumble;                          // turns a second about its own length, like paper
  bool alignToMotion = false;            // `angle` counts from where it flies
  Curve sizeOverLife;
  std::vector<Color> colors;  // one of them, at random
  Gradient colorOverLife;
  Color color;  // of all, the living ones too
  REFLECT(ParticleEmitter, playOnEnable, isUnscaled, loop, (duration, .min = 0.01), (delay, .min = 0), warmUp,
          (rate, .min = 0), bursts, (maxCount, .min = 1, .max = 5000), shape, shapeSize, fromRim, isLocal, follow,
          inherit, life, speed, direction, isOutward, gravity, drag, sway, (swayTime, .min = 0.01), textures, size,
          angle, spin, tumble, alignToMotion, sizeOverLife, colors, colorOverLife, color)
  Ref<Node> attractor;  // where they fly in the end, from wherever they are
  std::string Problem() const;

  void Play();          // goes on after a pause; else from its start, unless it runs in a loop already
  void StopEmitting();  // those that fly may finish
  void Clear();         // those that fly are gone
  void SetPaused(bool isPaused) { isPaused_ = isPaused; }
  void Simulate(float seconds);                     // moves ahead at once, also when paused
  void ScaleBy(float factor, bool sizeToo = true);  // its distances and speeds

  float timeScale = 1;

  bool IsPlaying() const { return isEmitting_ && !isPaused_; }
  bool IsPaused() const { return isPaused_; }
  bool IsStopped() const { return !isEmitting_ && !isPaused_; }
  bool IsAlive() const { return isEmitting_ || !particles_.empty(); }
  int Count() const { return static_cast<int>(particles_.size()); }

  void Animate(float dt) override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Particle {
    Vec2 position, velocity;
    float age, life, size, angle, spin;
    float sway, tumble, phase;
    const Texture* texture;
    Color color;
  };
  void Advance(float dt);
  void Move();
  void Emit();
  void EmitWithin(float from, float to, float left);
  void Add(float age, float share);  // share: of the directions, and of the way around a circle
  Vec2 Birthplace(float share) const;
  float Scale() const;   // of what is born
  Affine Place() const;  // from the space of the particles to the world
  Vec2 PositionOf(const Particle& p) const;
  float SizeOf(const Particle& p) const;  // times its picture's

  std::vector<Particle> particles_;  // the newest last
  bool isEmitting_ = false, isPaused_ = false, isFresh_ = false;
  float time_ = 0, owed_ = 0;  // in the round, below 0 during the delay; owed: part of the next particle
  float step_ = 0;             // seconds of this step
  Affine here_;                // where the node is
  Vec2 last_;                  // and where it was a step ago
};
