/*
 * Averages the latest progress of the loaders still under way, keyed by address.
 */
#include "app/loader/loadings_manager.h"

#include <numeric>

void LoadingsManager::OnLoadProgress(float progress, const void* loader) {
  loadings_[loader] = progress;
  const float sum = std::accumulate(loadings_.begin(), loadings_.end(), 0.f,
                                    [](float total, const auto& loading) { return total + loading.second; });
  const float average = sum / static_cast<float>(loadings_.size());
  // Erased after averaging: a lone loader at 1 raises 1, not 0/0.
  if (progress > 1 - 1e-6f) loadings_.erase(loader);
  OnChangeProgress.Raise(average);
}
