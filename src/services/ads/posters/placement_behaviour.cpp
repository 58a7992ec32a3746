/*
 * Shows and hides a billboard by two flags, loading and selected. Showing is unconditional, while
 * Hide leaves the node alone if somebody holds the billboard or it is still filling.
 */
#include "services/ads/posters/placement_behaviour.h"

void GadsmeAdvertisingPlacementBehaviour::Select() {
  isSelected_ = true;
  Show();
}
void GadsmeAdvertisingPlacementBehaviour::Release() {
  // Cleared first, since Hide does nothing while it is set.
  isSelected_ = false;
  Hide();
}
void GadsmeAdvertisingPlacementBehaviour::Load() {
  if (!std::exchange(isLoading_, true)) placementProvider->Load();
  Show();
}
void GadsmeAdvertisingPlacementBehaviour::OnLoaded() {
  isLoading_ = false;
  Hide();
}
bool GadsmeAdvertisingPlacementBehaviour::CheckReady() {
  Show();
  return placementProvider->CheckReady();
}
void GadsmeAdvertisingPlacementBehaviour::Hide() {
  const bool isFilling = isLoading_ && !placementProvider->IsReady();
  if (!isFilling && !isSelected_) targetSceneObject->SetActive(false);
}
