#pragma once
#include "core/effects/particle_system_manager.h"
#include "core/gui/tweens.h"

// Components that authored scenes use for their effects.

// Puts an effect below its node, ready to be played.
class EffectsCreator : public Component {
 public:
  std::string effectName;
  bool isLooped = false, isCreateOnAwake = true;
  Vec2 targetLocalScale{1, 1};
  REFLECT(EffectsCreator, effectName, isLooped, isCreateOnAwake, targetLocalScale)

  void OnCreate() override;
  void OnStart() override;
  const Ref<ParticleSystemHandler>& Effect() const { return effect_; }

 private:
  void Create();
  Ref<ParticleSystemHandler> effect_;
};

// Grows the effects on its node and below to the scale of the game or, on a screen, of the interface.
class EffectsScale : public Component {
 public:
  static constexpr float GameMultiplier = 2;
  bool isChildrenPositionScale = true, isScaleOnAwake = true, isNeedScaleTransform = true, isNeedScaleStartSize = true;
  bool isGUIEffect = false;
  REFLECT(EffectsScale, isChildrenPositionScale, isScaleOnAwake, isNeedScaleTransform, isNeedScaleStartSize,
          isGUIEffect)

  void OnCreate() override;
  void OnStart() override;

 private:
  void Scale();
};

// Tints the effects on its node and below, or only those listed.
class ParticleSystemColor : public Component, public ITweenColor {
 public:
  bool isNeedApplyToAllChildrens = true;
  std::vector<Ref<ParticleEmitter>> affectedParticleSystems;
  REFLECT(ParticleSystemColor, isNeedApplyToAllChildrens, affectedParticleSystems)

  Color GetColor() const override;  // white when there is none
  void SetColor(Color color) override;

 private:
  std::vector<Ref<ParticleEmitter>> ParticleSystems() const;
};

// Tints the skeleton beside it.
class SkeletonColor : public Component, public ITweenColor {
 public:
  REFLECT(SkeletonColor)
  Color GetColor() const override;  // white when there is none
  void SetColor(Color color) override;
};
