#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>

class Application;

// Plays the player, one line for each thing to do, by the steps gone before:
//
//   60 tap 640 360              pixels from the upper left corner, as in a screenshot
//   90 tap continue             the middle of the topmost interface node of that name
//   95 drag 10 20 30 40 15      within 15 steps
//   95 down 10 20 | move 30 40 | up 30 40
//   99 key Escape | text Anna | screenshot out.png | quit
class Script {
 public:
  void Read(const std::string& file);  // throws with the line that is wrong
  void Add(std::uint64_t step, const std::string& command);
  void Play(Application& application, std::uint64_t step) const;
  std::uint64_t LastStep() const { return plan_.empty() ? 0 : plan_.rbegin()->first; }

 private:
  bool AddPointer(std::uint64_t step, const std::string& verb, const std::string& rest);
  std::multimap<std::uint64_t, std::function<void(Application&)>> plan_;
};
