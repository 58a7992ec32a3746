/*
 * Keeps the console's options and a bounded log, and tells the view when to look again. Every
 * option becomes an Option whose value travels as text, whatever its type, so the view needs no
 * knowledge of numbers or switches. Log lines arrive through the listener under mutex_, and
 * readers get copies. A change of options or visibility raises an event, while the log only counts
 * up a version that the view compares.
 */
#include "debug/debug_console.h"

#include <charconv>

#include "core/util/collections.h"
#include "core/util/strings.h"
#include "core/util/time_texts.h"

namespace {
std::string TimeText() {
  const DateTime now = DateTime::Now();
  return ToHHMMSS(now - now.Date());
}
}  // namespace

// ---- options ----
void DebugConsole::Add(Option option) {
  options_.push_back(std::move(option));
  OptionsChanged.Raise();
}
void DebugConsole::AddAction(const std::string& name, std::function<void()> action, const std::string& category) {
  Add({.name = name, .category = category, .action = std::move(action)});
}
void DebugConsole::AddNumber(const std::string& name, std::function<float()> get, std::function<void(float)> set,
                             const std::string& category) {
  Add({.name = name,
       .category = category,
       .get = [get = std::move(get)] { return fmt::format("{}", get()); },
       .set =
           [set = std::move(set)](const std::string& text) {
             float value = 0;
             const auto end = text.data() + text.size();
             // The number must reach the end of the text: "2.5x" stops at the x and is dropped.
             // Empty text needs its own check, since there the start is already the end.
             if (std::from_chars(text.data(), end, value).ptr == end && !text.empty()) set(value);
           }});
}
void DebugConsole::AddSwitch(const std::string& name, std::function<bool()> get, std::function<void(bool)> set,
                             const std::string& category) {
  Add({.name = name,
       .category = category,
       .get = [get = std::move(get)] { return std::string(get() ? "1" : "0"); },
       .set = [set = std::move(set)](const std::string& text) { set(text == "1"); },
       .isSwitch = true});
}
std::vector<std::string> DebugConsole::Categories() const {
  std::vector<std::string> categories;
  for (const Option& option : options_) AddExclusive(categories, option.category);
  return categories;
}
// The pointers stay valid when options are added later: a deque does not move its elements on
// push_back, and nothing is removed from it.
std::vector<const DebugConsole::Option*> DebugConsole::OptionsOf(const std::string& category) const {
  std::vector<const Option*> found;
  for (const Option& option : options_)
    if (option.category == category) found.push_back(&option);
  return found;
}

// ---- the log ----
void DebugConsole::Keep(LogLevel level, std::string_view text) {
  const std::lock_guard lock(mutex_);
  lines_.push_back({TimeText(), std::string(text), level});
  // One line comes in per call, so dropping one is enough to hold the limit: the 501st pushes out
  // the first.
  if (lines_.size() > kMostLines) lines_.pop_front();
  ++logVersion_;
}
std::vector<DebugConsole::Line> DebugConsole::Log() const {
  // An empty filter is found in every text and so leaves all lines.
  const std::string wanted = Lowered(Filter);
  const std::lock_guard lock(mutex_);
  std::vector<Line> left;
  std::ranges::copy_if(lines_, std::back_inserter(left),
                       [&](const Line& line) { return Lowered(line.text).find(wanted) != std::string::npos; });
  return left;
}
void DebugConsole::ClearLog() {
  const std::lock_guard lock(mutex_);
  lines_.clear();
  // Counted on, not reset, so that a view holding the former version notices the emptied log.
  ++logVersion_;
}
std::uint64_t DebugConsole::LogVersion() const {
  const std::lock_guard lock(mutex_);
  return logVersion_;
}

void DebugConsole::SetVisible(bool isVisible) {
  // The new state is stored before the event, so listeners that ask IsVisible get it. Setting the
  // same state again raises nothing.
  if (std::exchange(isVisible_, isVisible) != isVisible) PanelVisibilityChanged.Raise(isVisible);
}
