/*
 * Shows the end of the log as one marked-up text, a row per entry, and opens the entry under a
 * tap. Show keeps the lines it drew in shown_, so a tap is matched with what is on the screen even
 * if the log has grown since. OnPointerUp stores the point that OnClick then turns into a row, so
 * it has to come first.
 */
#include "debug/debug_log_view.h"

#include <regex>

#include "engine/scene/node.h"
#include "engine/ui/markup.h"

template struct Registered<DebugLogView>;

namespace {
constexpr std::size_t kRows = 28, kLettersShown = 33;

const char* ColorOf(LogLevel level) {
  if (level == LogLevel::Info) return "#B9C8F5";
  return level == LogLevel::Warning ? "#FFD873" : "#FF9C9C";
}
// As letters only.
std::string Unmarked(const std::string& entry) {
  // Takes out only these three marks, opening or closing, with a value of up to 32 characters:
  // "<color=#fff>Hi</color>" becomes "Hi".
  static const std::regex kMarks("</?(b|color|size)(=[^<>]{0,32})?>");
  return std::regex_replace(entry, kMarks, "");
}
std::string Row(const std::string& entry) {
  const std::string text = PlainText(Unmarked(entry.substr(0, entry.find('\n'))));
  // Counts bytes, not letters. In UTF-8 the later bytes of a letter begin with the bits 10, so if
  // one starts at byte 32 and goes on at 33, the cut moves back to 32 and the letter is left out
  // whole.
  std::size_t end = std::min(text.size(), kLettersShown);
  while (end < text.size() && end > 0 && (text[end] & 0xC0) == 0x80) --end;  // not within a letter
  return text.substr(0, end) + (end < text.size() || entry.find('\n') != std::string::npos ? "..." : "");
}
std::string Whole(const DebugConsole::Line& line) {
  const std::string entry = Unmarked(line.text);
  std::string text = line.time;
  for (const auto part : std::views::split(entry, '\n')) text += "\n" + PlainText({part.begin(), part.end()});
  return text;
}
}  // namespace

void DebugLogView::Show(std::vector<DebugConsole::Line> lines) {
  // Of 40 lines the first 12 go; with 28 or fewer the range is empty and nothing is erased.
  lines.erase(lines.begin(), lines.end() - static_cast<std::ptrdiff_t>(std::min(lines.size(), kRows)));
  shown_ = std::move(lines);
  std::string text;
  for (const auto& line : shown_)
    text += fmt::format("{}<color=#8FA6E8>{}</color> <color={}>{}</color>", text.empty() ? "" : "\n", line.time,
                        ColorOf(line.level), Row(line.text));
  Get<Label>()->SetText(text);
}
void DebugLogView::OnClick() {
  const auto& rows = *Get<Label>();
  // Distance from the upper edge, with y measured upwards from the middle. At height 280 with 28
  // rows, y = 95 gives 140 - 95 = 45, and 45 / 280 * 28 = 4.5 is row 4, counted from zero.
  const float height = rows.Layout().Size().y, below = height / 2 - (rows.TextPlace().Inverse() * point_).y;
  const auto row = static_cast<std::size_t>(std::max(0.f, below / height * static_cast<float>(shown_.size())));
  // Also ends a tap on an empty log.
  if (row >= shown_.size()) return;
  entryText->SetText(Whole(shown_[row]));
  entry->GetNode().SetActive(true);
}
void DebugLogView::OnEnable() {
  Listen(entry->clicked, [this] { entry->GetNode().SetActive(false); });
}
void DebugLogView::OnDisable() { entry->GetNode().SetActive(false); }
