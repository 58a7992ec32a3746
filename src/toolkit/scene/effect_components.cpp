#include "toolkit/scene/effect_components.h"

#include "core/gui/gui_manager.h"

template struct Registered<EffectsCreator>;
template struct Registered<EffectsScale>;
template struct Registered<ParticleSystemColor>;

void EffectsCreator::OnCreate() {
  if (isCreateOnAwake) Create();
}
void EffectsCreator::OnStart() {
  if (!isCreateOnAwake) Create();
}
void EffectsCreator::Create() {
  const auto manager = ParticleSystemManager::Instance();
  effect_ = manager->CreateSystem(effectName, isLooped, &GetNode());
  if (effect_) effect_->GetNode().SetScale(targetLocalScale);
}

void EffectsScale::OnCreate() {
  if (isScaleOnAwake) Scale();
}
void EffectsScale::OnStart() {
  if (!isScaleOnAwake) Scale();
}
void EffectsScale::Scale() {
  const float multiplier = isGUIEffect ? GUIManager::GUIMultiplier : GameMultiplier;
  if (isNeedScaleTransform) GetNode().SetScale(GetNode().Scale() * multiplier);
  for (auto* emitter : GetNode().GetAllInChildren<ParticleEmitter>(Node::Inactive::Include)) {
    emitter->ScaleBy(multiplier, isNeedScaleStartSize);
    Node& node = emitter->GetNode();
    if (isChildrenPositionScale) node.SetPosition(node.Position() * multiplier);
    if (!emitter->IsPlaying()) continue;
    emitter->StopEmitting();
    emitter->Play();
  }
  for (auto* trail : GetNode().GetAllInChildren<Trail>(Node::Inactive::Include)) trail->ScaleBy(multiplier);
}

const std::vector<Ref<ParticleEmitter>>& ParticleSystemColor::ParticleSystems() {
  if (!cached_) {
    cached_ = affectedParticleSystems;
    if (isNeedApplyToAllChildrens) {
      const auto all = GetNode().GetAllInChildren<ParticleEmitter>();
      cached_->assign(all.begin(), all.end());
    }
  }
  return *cached_;
}
::Color ParticleSystemColor::Color() {
  return ParticleSystems().empty() ? ::Color() : ParticleSystems().front()->color;
}
void ParticleSystemColor::SetColor(const ::Color& color) {
  for (const auto& emitter : ParticleSystems()) emitter->color = color;
}
