#include "gameplay/boards/board_distance.h"

#include "core/util/localization_manager.h"

std::string BoardDistanceText(float distance) {
  return LocalizationManager::FormatNumber(distance) + " " +
         LocalizationManager::GetTextByKey("ui.board.distance.label");
}
