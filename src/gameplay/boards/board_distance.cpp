/*
 * Joins the number, formatted by LocalizationManager, and the localized distance label with a
 * space.
 */
#include "gameplay/boards/board_distance.h"

#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"

std::string BoardDistanceText(float distance) {
  return LocalizationManager::FormatNumber(distance) + " " +
         LocalizationManager::GetTextByKey(LocalizationKeys::DistanceLabel);
}
