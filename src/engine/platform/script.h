#pragma once
#include <map>
#include <string>
#include <vector>

class Application;

// Plays the player from a file, one line for each thing to do, by step:
//
//   60 tap 640 360        pixels from the upper left corner, as in a screenshot
//   90 tap continue       the middle of the topmost interface node of that name
//   95 down 10 20 | move 30 40 | up 30 40
//   99 key Escape | text Anna | screenshot out.png | quit
class Script {
 public:
  explicit Script(const std::string& file);  // throws with the line that is wrong
  void Play(Application& application, std::uint64_t step) const;

 private:
  struct Line {
    std::string command;
    std::vector<std::string> words;
  };
  static void Run(Application& application, const Line& line);
  std::multimap<std::uint64_t, Line> lines_;
};
