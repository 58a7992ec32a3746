#pragma once
#include "engine/animation/skeleton_animation.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/particle_emitter.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// A strip of scenery that repeats without end and drifts behind the camera at its own speed.
class ParallaxStrip : public Drawable {
 public:
  Asset<Texture> texture;
  float speed = 1;  // 1: stands in the world; 0: moves with the camera
  float bottom = 0;
  REFLECT(ParallaxStrip, texture, speed, bottom)
  void Draw(Painter& painter) override;
  Rect Bounds() const override;
};

// The engine at play until the game has a scene of its own: the bear bats the penguin, which flies,
// bounces and slides; a tap sends it off again.
class Playground : public Component {
 public:
  REFLECT(Playground, bear, penguin, camera, snow, obstacle, distance, panel, result, again)
  void OnCreate() override;
  void OnStart() override { Start(Throw()); }
  void Tick(float dt) override;

 private:
  Task<> Throw();
  void PlaceObstacles();
  void Fly(float dt);
  void Bounce(const CastHit& hit);
  void FollowWithCamera(float dt);

  Ref<SkeletonAnimation> bear, penguin;
  Ref<Camera> camera;
  Ref<ParticleEmitter> snow;
  Asset<Template> obstacle;
  Ref<Label> distance, result;
  Ref<Node> panel;
  Ref<Button> again;
  std::vector<Ref<Node>> obstacles_;
  Vec2 velocity_;
  bool isFlying_ = false;
};
