#include "engine/platform/script.h"

#include <sstream>

#include "engine/log.h"
#include "engine/platform/application.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_rect.h"

namespace {
const std::map<std::string, std::size_t> kWords = {  // command → how many words follow at least
    {"tap", 1}, {"down", 2}, {"move", 2}, {"up", 2}, {"key", 1}, {"text", 1}, {"screenshot", 1}, {"quit", 0}};

const Node* FindNamed(const Node& node, const std::string& name) {
  const Node* found = nullptr;  // the topmost: the last in drawing order
  if (!node.IsActiveInTree()) return nullptr;
  if (node.name == name && node.Get<UiRect>()) found = &node;
  for (const Node& child : node.Children())
    if (const Node* below = FindNamed(child, name)) found = below;
  return found;
}
std::optional<Vec2> PlaceOf(const std::string& name) {
  for (const Canvas* canvas : Canvas::TopFirst())
    if (const Node* node = FindNamed(canvas->GetNode(), name))
      return canvas->View() * (Affine::Of(node->WorldPose()) * node->Get<UiRect>()->Local().Centre());
  return std::nullopt;
}
bool IsNumber(const std::string& word) {
  return !word.empty() && word.find_first_not_of("0123456789.-") == std::string::npos;
}
}  // namespace

Script::Script(const std::string& file) {
  std::istringstream in(Files::Read(file));
  int number = 0;
  for (std::string text; std::getline(in, text);) {
    ++number;
    std::istringstream words(text.substr(0, text.find('#')));
    std::uint64_t step = 0;
    Line line;
    if (words >> std::ws; words.eof()) continue;
    const bool isRead = static_cast<bool>(words >> step >> line.command);
    for (std::string word; words >> word;) line.words.push_back(word);
    const auto known = kWords.find(line.command);
    if (!isRead || known == kWords.end() || line.words.size() < known->second)
      throw std::runtime_error(fmt::format("{}: line {}: expected a step and what to do", file, number));
    lines_.emplace(step, std::move(line));
  }
}

void Script::Play(Application& application, std::uint64_t step) const {
  const auto [first, last] = lines_.equal_range(step);
  for (auto line = first; line != last; ++line) Run(application, line->second);
}

void Script::Run(Application& application, const Line& line) {
  const auto& [command, words] = line;
  std::string all;
  for (const auto& word : words) all += (all.empty() ? "" : " ") + word;
  const auto point = [&](PointerPhase phase, Vec2 position) {
    application.Send([=] {
      Input::pointerPosition = position;
      Input::pointerDown = phase == PointerPhase::Down || (phase == PointerPhase::Move && Input::pointerDown);
      Input::pointer.Raise({phase, position});
    });
  };
  if (command == "quit") return application.Quit();
  if (command == "screenshot") return application.SaveScreenshot(all);
  if (command == "text") return application.Send([all] { Input::text.Raise(all); });
  if (command == "key") {
    const auto key = ValueOf<Key>(all);
    if (!key) return LogError("the script names the unknown key \"{}\"", all);
    return application.Send([key = *key] {
      Input::key.Raise({key, true});
      Input::key.Raise({key, false});
    });
  }
  std::optional<Vec2> position;
  if (words.size() >= 2 && IsNumber(words[0]) && IsNumber(words[1]))
    position = {std::stof(words[0]), Screen::size.y - std::stof(words[1])};
  else
    position = PlaceOf(all);
  if (!position) return LogError("the script finds no \"{}\" to tap", all);
  if (command == "tap") {
    point(PointerPhase::Down, *position);
    point(PointerPhase::Up, *position);
  } else {
    point(command == "down" ? PointerPhase::Down : command == "up" ? PointerPhase::Up : PointerPhase::Move, *position);
  }
}
