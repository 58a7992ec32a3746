/*
 * Assigns layers and orders to drawables, either across an effect's subtree or for the single
 * drawable beside a component. A one-time effect is created, sorted and then played, in that
 * order.
 */
#include "toolkit/scene/sorting.h"

template struct Registered<SortingLayerRenderer>;

void ParticleSystemSorting::SortSystem(const Node& effect, int order, std::optional<int> sortingLayer) {
  auto drawn = effect.GetAllInChildren<Drawable>();
  // Disabled drawables use up no number and keep their old order.
  std::erase_if(drawn, [](const Drawable* d) { return !d->IsEnabled(); });
  // The sort is stable, so drawables with equal orders stay in the sequence in which they were
  // found. Orders 5, 2, 5 with `order` 10 become 11, 10, 12.
  std::ranges::stable_sort(drawn, {}, &Drawable::order);
  for (Drawable* drawable : drawn) drawable->order = order++;
  if (sortingLayer) SetLayer(effect, *sortingLayer);
}
void ParticleSystemSorting::SortSystem(const ParticleSystemHandler& effect, int order,
                                       std::optional<int> sortingLayer) {
  SortSystem(effect.GetNode(), order, sortingLayer);
}
void ParticleSystemSorting::SetLayer(const Node& effect, int sortingLayer) {
  for (Drawable* drawable : effect.GetAllInChildren<Drawable>())
    if (drawable->IsEnabled()) drawable->sortingLayer = sortingLayer;
}

void ParticleSystemSorting::PlaySystemOnce(const std::string& name, Vec2 position, float angle, int sortingLayer,
                                           int order, Node* parent, TransformMode transformMode) {
  const auto effect =
      ParticleSystemManager::Instance()->CreateSystem(name, false, position, angle, parent, transformMode);
  // Without an effect there is nothing to sort or play, and the call ends silently.
  if (!effect) return;
  SortSystem(*effect, order, sortingLayer);
  effect->GetNode().Add<PoolableParticle>();
  effect->Play();
}

void SortingLayerRenderer::SetSortingLayerID(int value) {
  sortingLayerID = value;
  Apply();
}
void SortingLayerRenderer::SetSortingOrder(int value) {
  sortingOrder = value;
  Apply();
}
void SortingLayerRenderer::Apply() {
  auto* drawable = Get<Drawable>();
  // Without a drawable the values just stay in the fields; a later call of either setter applies
  // both.
  if (!drawable) return;
  drawable->sortingLayer = sortingLayerID;
  drawable->order = sortingOrder;
}
