#pragma once
#include <optional>

#include "core/effects/particle_system_manager.h"

// Puts effects before or behind other things.
namespace ParticleSystemSorting {
// Gives what is drawn on the node and below the orders from `order` on, one each, in the sequence that they had.
void SortSystem(const Node& effect, int order, std::optional<int> sortingLayer = {});
void SortSystem(const ParticleSystemHandler& effect, int order, std::optional<int> sortingLayer = {});
void SetLayer(const Node& effect, int sortingLayer);

void PlaySystemOnce(const std::string& name, Vec2 position, float angle, int sortingLayer, int order, Node* parent,
                    TransformMode transformMode);
}  // namespace ParticleSystemSorting

// Gives what is drawn on its node a place among the rest.
class SortingLayerRenderer : public Component {
 public:
  int sortingLayerID = 0, sortingOrder = 0;
  REFLECT(SortingLayerRenderer, sortingLayerID, sortingOrder)

  void OnCreate() override { Apply(); }
  void SetSortingLayerID(int value);
  void SetSortingOrder(int value);

 private:
  void Apply();
};
