/*
 * Looks up texts by key in one JSON table and fills in their tags. The other functions get their
 * text through GetTextByKey, so a missing one falls back to its key everywhere, and line tags
 * become line breaks before a number is put in. LocalizedText does the same lookup when its
 * component is created.
 */
#include "core/util/localization_manager.h"

#include "core/keys/localization_keys.h"
#include "core/keys/text_tags.h"
#include "engine/log.h"
#include "engine/scene/node.h"

namespace {
struct Texts {
  std::map<std::string, std::string> texts;
  REFLECT(Texts, texts)
};
const std::map<std::string, std::string>& Table() { return Asset<Texts>("texts/en.json")->texts; }

// Only the text is lowered for comparing, so the tag must be in lower case. The search goes on
// after the inserted part, which is never searched itself.
void ReplaceTags(std::string& text, std::string_view tag, std::string_view by) {
  const auto isSame = [](char a, char b) { return std::tolower(static_cast<unsigned char>(a)) == b; };
  for (std::size_t from = 0;;) {
    const auto found = std::ranges::search(text.begin() + static_cast<std::ptrdiff_t>(from), text.end(), tag.begin(),
                                           tag.end(), isSame);
    if (found.empty()) return;
    const auto at = static_cast<std::size_t>(found.begin() - text.begin());
    text.replace(at, tag.size(), by);
    from = at + by.size();
  }
}
}  // namespace

template struct Registered<LocalizedText>;
template struct RegisteredSettings<Texts>;

bool LocalizationManager::HasText(const std::string& key) { return Table().contains(key); }
std::string LocalizationManager::GetTextByKey(const std::string& key) {
  const auto found = Table().find(key);
  // An empty text counts as missing here, though HasText finds its key.
  if (found == Table().end() || found->second.empty()) {
    static std::set<std::string> told;
    if (told.insert(key).second) LogWarning("there is no text for \"{}\"", key);
    return key;
  }
  std::string text = found->second;
  ReplaceTags(text, Constants::LocalizationTags::LINE, "\n");
  return text;
}

std::string LocalizationManager::FormatNumber(double number) {
  constexpr double kMost = 1e15;
  // llround is not defined beyond the range of long long, hence the clamp; NaN has no nearest
  // whole number and gives 0.
  const long long whole = std::isnan(number) ? 0 : std::llround(std::clamp(number, -kMost, kMost));
  std::string digits = std::to_string(std::abs(whole));
  // Works from the right, so positions further left stay valid: 1234567 becomes 1234 567, then 1
  // 234 567.
  for (auto i = static_cast<std::ptrdiff_t>(digits.size()) - 3; i > 0; i -= 3)
    digits.insert(static_cast<std::size_t>(i), " ");
  return whole < 0 ? "-" + digits : digits;
}
std::string LocalizationManager::GetTextWithNumber(const std::string& key, double number) {
  std::string text = GetTextByKey(key);
  ReplaceTags(text, Constants::LocalizationTags::NUMBER, FormatNumber(number));
  return text;
}
std::string LocalizationManager::GetToggleText(const std::string& key, bool isOn) {
  return GetTextByKey(key) + " " +
         GetTextByKey(isOn ? LocalizationKeys::BUTTON_POSTFIX_ON : LocalizationKeys::BUTTON_POSTFIX_OFF);
}

void LocalizedText::OnCreate() {
  if (auto* label = Get<Label>()) label->SetText(LocalizationManager::GetTextByKey(key));
}
