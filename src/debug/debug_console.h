#pragma once
#include <deque>
#include <mutex>
#include <optional>

#include "engine/log.h"
#include "engine/scene/event.h"

// What the testers' console offers: actions and values by category, and the log. The view shows it.
class DebugConsole {
 public:
  struct Option {
    std::string name, category;
    std::function<void()> action;                 // of a button
    std::function<std::string()> get;             // of a value
    std::function<void(const std::string&)> set;  // of one that may be changed
    bool isSwitch = false;                        // its value is "1" or "0"
  };
  struct Line {
    std::string time, text;
    LogLevel level = LogLevel::Info;
  };

  void AddAction(const std::string& name, std::function<void()> action, const std::string& category);
  void AddNumber(const std::string& name, std::function<float()> get, std::function<void(float)> set,
                 const std::string& category);
  void AddSwitch(const std::string& name, std::function<bool()> get, std::function<void(bool)> set,
                 const std::string& category);
  std::vector<std::string> Categories() const;  // as they came
  std::vector<const Option*> OptionsOf(const std::string& category) const;
  Event<> OptionsChanged;

  std::vector<Line> Log() const;  // what the filter leaves, the oldest first
  void ClearLog();
  std::uint64_t LogVersion() const;  // another one after each line
  std::string Filter;                // a part of the text, whatever its case

  bool IsTriggerEnabled = false;  // the tab at the edge, which opens the panel
  bool IsVisible() const { return isVisible_; }
  void SetVisible(bool isVisible);
  Event<bool> PanelVisibilityChanged;

 private:
  static constexpr std::size_t kMostLines = 500;
  void Add(Option option);
  void Keep(LogLevel level, std::string_view text);  // from any thread

  std::deque<Option> options_;
  mutable std::mutex mutex_;
  std::deque<Line> lines_;
  std::uint64_t logVersion_ = 0;
  bool isVisible_ = false;
  LogListener listener_{[this](LogLevel level, std::string_view text) { Keep(level, text); }};
};
