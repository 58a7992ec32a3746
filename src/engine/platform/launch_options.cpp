/*
 * Turns the command line into LaunchOptions by means of a table of switches, each with a setter
 * that checks and stores its value. Parse walks through the words, looks first among the game's
 * own switches and then in the table, and ends the program at the first word it can't use. The
 * same table prints the help, so a new entry there is both understood and explained.
 */
#include "engine/platform/launch_options.h"

#include <iostream>

namespace {
struct Switch {
  std::string name, value, text;
  std::function<bool(const std::string&)> set;  // false: a bad value
};

// The whole text must be a number: "12x" fails because reading stops before the end, and so does
// an empty text.
bool ReadNumber(const std::string& text, auto& number) {
  const char* end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, number);
  return result.ec == std::errc{} && result.ptr == end;
}

// The setters write through references into `to`, so it must stay in place for as long as the
// table is used.
std::vector<Switch> Switches(LaunchOptions& to) {
  const auto flag = [](bool& value) { return [&](const std::string&) { return value = true; }; };
  const auto text = [](std::string& value) { return [&](const std::string& s) { return !(value = s).empty(); }; };
  const auto number = [](std::optional<std::uint64_t>& value) {
    // The optional is filled before the text is read, so after a failure it holds a value too;
    // Parse then ends the program.
    return [&](const std::string& s) { return ReadNumber(s, value.emplace()); };
  };
  const auto size = [&](const std::string& s) {
    // For "1280x720" the cross is at 4, which gives 1280 and 720. Without a cross the position is
    // the text's length and the value is refused. Both sides must lie between 16 and 8192.
    const auto cross = std::min(s.find('x'), s.size());
    return cross < s.size() && ReadNumber(s.substr(0, cross), to.width) && ReadNumber(s.substr(cross + 1), to.height) &&
           std::min(to.width, to.height) >= 16 && std::max(to.width, to.height) <= 8192;
  };
  return {
      {"--headless", "", "no window, no sound card: runs as fast as it can, the same each time", flag(to.headless)},
      {"--steps", "N", "end after N steps of 1/60 s; without a window also after the last thing planned",
       number(to.steps)},
      {"--screenshot", "FILE", "a PNG of the end", text(to.screenshot)},
      {"--at", "N", "take the screenshot after N steps instead", number(to.screenshotAt)},
      {"--script", "FILE", "play taps and keys from a file", text(to.script)},
      {"--seed", "N", "fix every random draw", number(to.seed)},
      {"--size", "WxH", "pixels of the window or the picture", size},
      {"--data", "FOLDER", "keep the player's records there; without a window they are else dropped", text(to.data)},
      {"--measure", "N", "draw every step from N on and tell how long it takes", number(to.measureFrom)}};
}

void PrintHelp(const std::vector<Switch>& switches, const std::map<std::string, std::string>& gameSwitches) {
  const auto line = [](const std::string& name, const std::string& text) {
    std::cout << fmt::format("  {:<18} {}\n", name, text);
  };
  std::cout << "Switches:\n";
  for (const auto& s : switches) line(s.name + " " + s.value, s.text);
  for (const auto& [name, text] : gameSwitches) line(name, text);
}
[[noreturn]] void Refuse(const std::string& why) {
  std::cerr << why << "; --help lists the switches\n";
  std::exit(2);
}
}  // namespace

LaunchOptions LaunchOptions::Parse(int count, char** arguments,
                                   const std::map<std::string, std::string>& gameSwitches) {
  LaunchOptions options;
  const auto switches = Switches(options);
  // Skips the program's name, so `count` must be at least 1.
  const std::vector<std::string> words(arguments + 1, arguments + count);
  for (auto word = words.begin(); word != words.end(); ++word) {
    if (*word == "--help") {
      PrintHelp(switches, gameSwitches);
      std::exit(0);
    }
    // Compares what stands before "=", so "--scene=menu" is found as "--scene"; the word is kept
    // whole. The game's switches come first and win over one of the same name in the table.
    if (gameSwitches.contains(word->substr(0, word->find('=')))) {
      options.rest.push_back(*word);
      continue;
    }
    const auto found = std::ranges::find(switches, *word, &Switch::name);
    if (found == switches.end()) Refuse("unknown switch " + *word);
    const bool takesValue = !found->value.empty();
    // Moves on to the value, which is taken as it is, even when it looks like a switch.
    if (takesValue && ++word == words.end()) Refuse(found->name + " needs a value");
    // A switch without a value gets its own name here, which its setter ignores.
    if (!found->set(*word)) Refuse(fmt::format("{} can't be \"{}\"", found->name, *word));
  }
  // Checked after the loop, so the two switches may come in either order.
  if (options.screenshotAt && options.screenshot.empty()) Refuse("--at needs --screenshot");
  return options;
}
