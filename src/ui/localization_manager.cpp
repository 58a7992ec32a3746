/*
 * Turns text keys into strings from one English table held in a JSON asset. A lookup that finds
 * nothing gives back the key itself, so a label still has something to show. LocalizedText fills
 * the label on its own node this way when it is created.
 */
#include "ui/localization_manager.h"

#include "engine/log.h"
#include "engine/scene/node.h"

namespace {
struct Texts {
  std::map<std::string, std::string> texts;
  REFLECT(Texts, texts)
};
const std::map<std::string, std::string>& Table() { return Asset<Texts>("texts/en.json")->texts; }

// Each search starts from the beginning again and ends because a line break can't be part of a
// tag. Only the text's letters are lowered, so kTag must stay in lower case: "A%TAG_LINE%B" gives
// A, a line break, B.
void ReplaceLineTags(std::string& text) {
  constexpr std::string_view kTag = "%tag_line%";
  const auto isSame = [](char a, char b) { return std::tolower(static_cast<unsigned char>(a)) == b; };
  for (auto found = std::ranges::search(text, kTag, isSame); !found.empty();
       found = std::ranges::search(text, kTag, isSame)) {
    const auto at = static_cast<std::size_t>(found.begin() - text.begin());
    text.replace(at, kTag.size(), "\n");
  }
}
}  // namespace

template struct Registered<LocalizedText>;
template struct RegisteredSettings<Texts>;

bool LocalizationManager::HasText(const std::string& key) { return Table().contains(key); }
std::string LocalizationManager::GetTextByKey(const std::string& key) {
  const auto found = Table().find(key);
  // An entry with an empty text counts as missing here, although HasText says yes to it.
  if (found == Table().end() || found->second.empty()) {
    // Keys already reported, so that a label refreshed many times logs its missing key once.
    static std::set<std::string> told;
    if (told.insert(key).second) LogWarning("there is no text for \"{}\"", key);
    return key;
  }
  std::string text = found->second;
  ReplaceLineTags(text);
  return text;
}

void LocalizedText::OnCreate() {
  if (auto* label = Get<Label>()) label->SetText(LocalizationManager::GetTextByKey(key));
}
