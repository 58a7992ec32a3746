/*
 * Creates, scales and colours effects on a node. EffectsCreator and EffectsScale test their flag
 * in opposite ways in OnCreate and OnStart, so the work is done in just one of the two. The colour
 * components keep no colour themselves but read and write that of the emitters or the skeleton.
 */
#include "toolkit/scene/effect_components.h"

#include "core/gui/gui_manager.h"
#include "engine/animation/skeleton_animation.h"

template struct Registered<EffectsCreator>;
template struct Registered<EffectsScale>;
template struct Registered<ParticleSystemColor>;
template struct Registered<SkeletonColor>;

void EffectsCreator::OnCreate() {
  if (isCreateOnAwake) Create();
}
void EffectsCreator::OnStart() {
  if (!isCreateOnAwake) Create();
}
void EffectsCreator::Create() {
  const auto manager = ParticleSystemManager::Instance();
  effect_ = manager->CreateSystem(effectName, isLooped, &GetNode());
  // Without a created system there is nothing to scale.
  if (effect_) effect_->GetNode().SetScale(targetLocalScale);
}

void EffectsScale::OnCreate() {
  if (isScaleOnAwake) Scale();
}
void EffectsScale::OnStart() {
  if (!isScaleOnAwake) Scale();
}
// Multiplies the present values, so calls add up: a multiplier of 2 applied twice makes the scale
// four times as large. Inactive children are included, so that they have the right size when they
// are switched on later.
void EffectsScale::Scale() {
  const float multiplier = isGUIEffect ? GUIManager::GUIMultiplier : GameMultiplier;
  if (isNeedScaleTransform) GetNode().SetScale(GetNode().Scale() * multiplier);
  for (auto* emitter : GetNode().GetAllInChildren<ParticleEmitter>(Node::Inactive::Include)) {
    emitter->ScaleBy(multiplier, isNeedScaleStartSize);
    Node& node = emitter->GetNode();
    if (isChildrenPositionScale) node.SetPosition(node.Position() * multiplier);
    // Only an emitter that is playing gets restarted; scaling must not set off one at rest.
    if (!emitter->IsPlaying()) continue;
    emitter->StopEmitting();
    emitter->Play();
  }
  for (auto* trail : GetNode().GetAllInChildren<Trail>(Node::Inactive::Include)) trail->ScaleBy(multiplier);
}

std::vector<Ref<ParticleEmitter>> ParticleSystemColor::ParticleSystems() const {
  if (!isNeedApplyToAllChildrens) return affectedParticleSystems;
  const auto all = GetNode().GetAllInChildren<ParticleEmitter>();
  return {all.begin(), all.end()};
}
// Speaks for the whole group through its first emitter, though SetColor writes to all of them.
// With no emitters the result is a default Color.
Color ParticleSystemColor::GetColor() const {
  const auto emitters = ParticleSystems();
  return emitters.empty() ? Color() : emitters.front()->color;
}
void ParticleSystemColor::SetColor(Color color) {
  for (const auto& emitter : ParticleSystems()) emitter->color = color;
}

// Falls back to a default Color when the node has no skeleton; SetColor then does nothing.
Color SkeletonColor::GetColor() const {
  const auto* skeleton = Get<SkeletonAnimation>();
  return skeleton ? skeleton->color : Color();
}
void SkeletonColor::SetColor(Color color) {
  if (auto* skeleton = Get<SkeletonAnimation>()) skeleton->color = color;
}
