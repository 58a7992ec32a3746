/*
 * Reads tables by cutting a text into rows, each row into fields, and turning the result so that
 * the column comes first. The two writers put keys and values down as they are, so a text with
 * commas or quotation marks has to go through GetJsonStringWithCsvFormat before.
 */
#include "toolkit/files/csv_reader.h"

#include <fmt/ranges.h>

#include <fstream>

#include "core/logging/custom_debug.h"
#include "core/util/strings.h"
#include "engine/platform/files.h"
#include "toolkit/files/file_search.h"

namespace {
std::string LineOf(const std::string& key, const std::string& value) { return key + "," + value + "\n"; }
}  // namespace

std::vector<std::string> CSVReader::SplitCsvGridByRows(std::string_view text) {
  std::vector<std::string> rows;
  // A text that ends in a line break yields an empty last row.
  for (const auto row : std::views::split(text, '\n')) rows.emplace_back(row.begin(), row.end());
  std::erase_if(rows, [](const std::string& row) { return row.find("[@comment]") != row.npos; });
  return rows;
}
std::vector<std::string> CSVReader::SplitCsvLine(std::string_view given) {
  const std::string line = Replaced(std::string(given), "\"\"", "\"");
  std::vector<std::string> fields(1);
  char before = 0;
  for (const char c : line) {
    // A comma right after a quotation mark belongs to the field. The line a,b","c gives two
    // fields, a and b,c, because the loop below turns the wrapped comma back into a plain one.
    if (c == ',' && before != '"')
      fields.emplace_back();
    else
      fields.back() += c;
    before = c;
  }
  for (auto& field : fields) field = Replaced(std::move(field), "\",\"", ",");
  return fields;
}
std::vector<std::vector<std::string>> CSVReader::SplitCsvGrid(std::string_view text) {
  std::vector<std::vector<std::string>> rows;
  std::size_t width = 0;
  for (const auto& row : SplitCsvGridByRows(text)) width = std::max(width, rows.emplace_back(SplitCsvLine(row)).size());
  // Cells that a short row doesn't fill stay empty. Two rows of at most three fields make four
  // columns of three cells.
  std::vector grid(width + 1, std::vector<std::string>(rows.size() + 1));
  for (std::size_t y = 0; y < rows.size(); ++y)
    for (std::size_t x = 0; x < rows[y].size(); ++x) grid[x][y] = rows[y][x];
  return grid;
}
void CSVReader::DebugOutputGrid(const std::vector<std::vector<std::string>>& grid) {
  for (std::size_t y = 0; !grid.empty() && y < grid.front().size(); ++y) {
    // Passes over the extra last row too, as its cells are empty.
    if (grid.front()[y].empty()) continue;
    const auto cells = grid | std::views::transform([y](const auto& column) { return column[y]; });
    CustomDebug::Log("{}", fmt::join(cells.begin(), cells.end(), ", "));
  }
}
std::string CSVReader::GetJsonStringWithCsvFormat(std::string json) {
  // Marks are doubled first; the other way round, those put around the commas would be doubled as
  // well.
  return Replaced(Replaced(std::move(json), "\"", "\"\""), ",", "\",\"");
}

void CSVReader::SaveCSV(const std::map<std::string, std::string>& map, const std::string& path) {
  std::string text;
  for (const auto& [key, value] : map) text += LineOf(key, value);
  FileSearch::WriteAllText(path, text);
}
void CSVReader::SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName) {
  std::ofstream file(Files::AssetFolder() / "texts" / (fileName + ".csv"), std::ios::app);
  // The flush brings a failed write to light before the check.
  if (!(file << LineOf(key, value) << std::flush)) throw std::runtime_error("can't write " + fileName + ".csv");
}
