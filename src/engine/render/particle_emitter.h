#pragma once
#include "engine/animation/curve.h"
#include "engine/animation/gradient.h"
#include "engine/math/range.h"
#include "engine/render/drawable.h"
#include "engine/render/texture.h"

ENUM(EmitterShape, Point, Circle, Box, Line)

// Throws small pictures about. An effect is a node with one or more of these on it and below it. It
// starts when told to, or by itself with `playOnEnable`.
class ParticleEmitter : public Drawable {
 public:
  struct Burst {
    float time = 0;
    int count = 10;
    REFLECT(Burst, time, count)
  };
  // when
  bool loop = false;
  float duration = 1, delay = 0, rate = 0;  // rate: particles a second
  std::vector<Burst> bursts;
  bool playOnEnable = false, isUnscaled = false;
  int maxCount = 200;
  // where; a circle's and a line's size is their width
  EmitterShape shape = EmitterShape::Point;
  Vec2 shapeSize;
  bool isLocal = false;  // particles move with the node
  // how each one looks and moves
  std::vector<Asset<Texture>> textures;
  Range life{1, 1}, speed, direction{0, 360};  // degrees; a circle throws outward instead when it is full
  Range size{1, 1}, angle, spin;               // size 1: the picture's own
  float gravity = 0, drag = 0;                 // units a second squared, downward; share of speed lost a second
  bool alignToMotion = false;
  Curve sizeOverLife;
  Gradient colorOverLife;
  Color color;
  REFLECT(ParticleEmitter, loop, duration, delay, rate, bursts, playOnEnable, isUnscaled, maxCount, shape, shapeSize,
          isLocal, textures, life, speed, direction, size, angle, spin, gravity, drag, alignToMotion, sizeOverLife,
          colorOverLife, color)

  void Play();          // from the start
  void StopEmitting();  // what flies may finish
  void Clear();         // what flies is gone
  void SetPaused(bool isPaused) { isPaused_ = isPaused; }
  void Simulate(float seconds);
  bool IsPlaying() const { return isEmitting_; }
  bool IsAlive() const { return isEmitting_ || !particles_.empty(); }
  int Count() const { return static_cast<int>(particles_.size()); }

  void OnEnable() override;
  void OnDisable() override;
  void Animate(float dt) override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  struct Particle {
    Vec2 position, velocity;
    float age, life, size, angle, spin;
    std::size_t texture;
  };
  void Emit(int count);
  void EmitUntil(float time);
  void Move(float dt);

  std::vector<Particle> particles_;
  bool isEmitting_ = false, isPaused_ = false;
  float time_ = 0, owed_ = 0;  // owed: the part of a particle that the rate has not thrown yet
};

// A ribbon behind a moving node.
class Trail : public Drawable {
 public:
  float life = 0.4f, width = 40, minDistance = 12;
  Curve widthOverLength;  // 0: at the node, 1: at the end
  Gradient colorOverLength;
  REFLECT(Trail, life, width, minDistance, widthOverLength, colorOverLength)

  void Clear() { points_.clear(); }
  void OnEnable() override;
  void Animate(float dt) override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  struct Point {
    Vec2 position;
    float age;
  };
  std::vector<Point> points_;  // the newest last
};
