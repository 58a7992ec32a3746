#pragma once
#include <string>

#include "engine/ui/label.h"

// The game's texts by key, from assets/texts/. A missing one shows its key and is logged once.
namespace LocalizationManager {
std::string GetTextByKey(const std::string& key);
std::string FormatNumber(double number);                               // the nearest whole one: "12 480"
std::string GetTextWithNumber(const std::string& key, double number);  // so, in place of its "%tag_number%"
std::string GetToggleText(const std::string& key, bool isOn);          // "Music on"
bool HasText(const std::string& key);
}  // namespace LocalizationManager

// Gives the label on its node the text of a key.
class LocalizedText : public Component {
 public:
  std::string key;
  REFLECT(LocalizedText, key)
  void OnCreate() override;
};
