/*
 * Turns lines of text into a plan of deeds by step and carries out those of the step asked for.
 * Read splits off the step and hands the rest to Add, which lets AddPointer try first and files
 * one or more functions in plan_. Play runs a step's functions in the order they were added. Input
 * goes through Application::Send, and a named node is looked for when its deed runs, not when the
 * script is read.
 */
#include "engine/platform/script.h"

#include <sstream>

#include "engine/log.h"
#include "engine/platform/application.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_rect.h"

namespace {
constexpr std::uint64_t kTapSteps = 3;  // from down to up

// An inactive branch is skipped whole. A later match replaces an earlier one, so a child wins over
// its parent.
const Node* FindNamed(const Node& node, const std::string& name) {
  if (!node.IsActiveInTree()) return nullptr;
  const Node* found = node.name == name && node.Get<UiRect>() ? &node : nullptr;
  for (const Node& child : node.Children())  // the last one drawn is the topmost
    if (const Node* below = FindNamed(child, name)) found = below;
  return found;
}
// The first canvas from the top with a match wins. The result goes to Input::Point as it is,
// without the flip that AddPointer gives to written pixels.
std::optional<Vec2> PlaceOf(const std::string& name) {
  for (const Canvas* canvas : Canvas::TopFirst())
    if (const Node* node = FindNamed(canvas->GetNode(), name))
      return canvas->View() * (Affine::Of(node->WorldPose()) * node->Get<UiRect>()->Local().Centre());
  return std::nullopt;
}

// Numbers, and nothing else.
std::vector<float> NumbersOf(const std::string& text) {
  std::istringstream words(text);
  std::vector<float> numbers;
  for (float number = 0; words >> number;) numbers.push_back(number);
  // "10 20" is read to its end and gives two numbers; "continue" stops the stream early and gives
  // none, so it can be taken for a name.
  return words.eof() ? numbers : std::vector<float>();
}

void PressNamed(const std::string& name) {
  if (const auto place = PlaceOf(name)) return Input::Point({PointerPhase::Down, *place});
  LogError("the script finds no \"{}\" to tap", name);
}

auto Sending(std::function<void()> input) {
  return [input = std::move(input)](Application& application) { application.Send(input); };
}
}  // namespace

void Script::Read(const std::string& file) {
  std::istringstream lines(Files::Read(file));
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    std::istringstream words(line.substr(0, line.find('#')));
    if (words >> std::ws; words.eof()) continue;
    std::int64_t step = 0;
    std::string command;
    try {
      // The step is read with a sign, so that -5 is refused instead of wrapping round to a huge
      // one.
      if (!(words >> step >> std::ws) || step < 0 || !std::getline(words, command))
        throw std::runtime_error("expected a step and what to do");
      command.erase(command.find_last_not_of(" \t\r") + 1);
      Add(static_cast<std::uint64_t>(step), command);
    } catch (const std::exception& e) {
      throw std::runtime_error(fmt::format("{}:{}: {}", file, number, e.what()));
    }
  }
}

void Script::Add(std::uint64_t step, const std::string& command) {
  const auto space = std::min(command.find(' '), command.size());
  // "quit" has no space: both cuts fall at 4 and rest is empty, where substr(5) would throw.
  const auto verb = command.substr(0, space), rest = command.substr(std::min(space + 1, command.size()));
  const auto key = ValueOf<Key>(rest);
  if (AddPointer(step, verb, rest)) return;
  if (verb == "quit" && rest.empty()) {
    plan_.emplace(step, [](Application& application) { application.Quit(); });
  } else if (verb == "screenshot" && !rest.empty()) {
    plan_.emplace(step, [rest](Application& application) { application.SaveScreenshot(rest); });
  } else if (verb == "text" && !rest.empty()) {
    plan_.emplace(step, Sending([rest] { Input::text.Raise(rest); }));
  } else if (verb == "key" && key) {
    // Press and release share a step; a multimap keeps equal keys in order of insertion, so the
    // press comes first.
    plan_.emplace(step, Sending([key] { Input::key.Raise({*key, true}); }));
    plan_.emplace(step, Sending([key] { Input::key.Raise({*key, false}); }));
  } else {
    throw std::runtime_error("a script can't \"" + command + "\"");
  }
}

bool Script::AddPointer(std::uint64_t step, const std::string& verb, const std::string& rest) {
  static const std::map<std::string, PointerPhase> phases = {
      {"down", PointerPhase::Down}, {"move", PointerPhase::Move}, {"up", PointerPhase::Up}};
  const auto numbers = NumbersOf(rest);
  const auto add = [&](std::uint64_t at, PointerPhase phase, Vec2 pixel) {
    // Scripts count y from the top, Input from the bottom. The height is read when the deed runs:
    // at 720, a y of 100 becomes 620.
    plan_.emplace(at, Sending([=] { Input::Point({phase, {pixel.x, Screen::size.y - pixel.y}}); }));
  };
  if (const auto phase = phases.find(verb); phase != phases.end() && numbers.size() == 2) {
    add(step, phase->second, {numbers[0], numbers[1]});
    return true;
  }
  // Fewer than one step would divide by zero below. "95 drag 10 20 30 40 15" goes down at 95,
  // moves from 96 to 110 and goes up at 110, after the last move; at 98 it is at 14, 24.
  if (verb == "drag" && numbers.size() == 5 && numbers[4] >= 1) {
    const Vec2 from{numbers[0], numbers[1]}, to{numbers[2], numbers[3]};
    const int steps = static_cast<int>(numbers[4]);
    add(step, PointerPhase::Down, from);
    for (int i = 1; i <= steps; ++i)
      add(step + static_cast<std::uint64_t>(i), PointerPhase::Move,
          Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
    add(step + static_cast<std::uint64_t>(steps), PointerPhase::Up, to);
    return true;
  }
  if (verb != "tap" || rest.empty()) return false;
  if (numbers.size() == 2)
    add(step, PointerPhase::Down, {numbers[0], numbers[1]});
  else
    plan_.emplace(step, Sending([rest] { PressNamed(rest); }));
  // The place of a named tap isn't known yet, so the release takes the pointer's position of that
  // moment. A tap at 60 ends at 63.
  plan_.emplace(step + kTapSteps, Sending([] { Input::Point({PointerPhase::Up, Input::pointerPosition}); }));
  return true;
}

void Script::Play(Application& application, std::uint64_t step) const {
  const auto [first, last] = plan_.equal_range(step);
  for (auto deed = first; deed != last; ++deed) deed->second(application);
}
