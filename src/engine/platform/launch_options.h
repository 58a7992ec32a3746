#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

// What the command line says.
struct LaunchOptions {
  std::string title = "Penguin";
  int width = 1280, height = 720;
  bool headless = false;  // no window; as fast as it goes, and the same each time
  std::optional<std::uint64_t> seed;
  std::optional<std::uint64_t> steps;  // end after so many
  std::string screenshot;              // of the last step, or of the one named next
  std::optional<std::uint64_t> screenshotAt;
  std::string script, data;
  std::optional<std::uint64_t> measureFrom;  // draw every step from this one on and tell how long it takes
  std::vector<std::string> rest;             // switches of the game's own, as written: "--cheats" or "--scene=menu"

  // Ends the program for --help and for what it doesn't know. `gameSwitches`: name → explanation.
  static LaunchOptions Parse(int count, char** arguments, const std::map<std::string, std::string>& gameSwitches = {});
};
