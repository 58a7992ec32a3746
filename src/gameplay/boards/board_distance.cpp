#include "gameplay/boards/board_distance.h"

#include <cmath>

#include "core/util/localization_manager.h"

std::string BoardDistanceText(float distance) {
  std::string digits = std::to_string(std::lround(distance));
  for (int i = static_cast<int>(digits.size()) - 3; i > 0; i -= 3) digits.insert(static_cast<std::size_t>(i), " ");
  return digits + " " + LocalizationManager::GetTextByKey("ui.board.distance.label");
}
