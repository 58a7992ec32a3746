#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Tables as texts: a row a line, fields with commas between. A comma within a field stands as ","; a quotation mark is
// doubled. Rows with "[@comment]" are skipped.
namespace CSVReader {
std::vector<std::string> SplitCsvGridByRows(std::string_view text);
std::vector<std::string> SplitCsvLine(std::string_view line);
// By field, then row; one empty column and row more than there are.
std::vector<std::vector<std::string>> SplitCsvGrid(std::string_view text);
void DebugOutputGrid(const std::vector<std::vector<std::string>>& grid);
std::string GetJsonStringWithCsvFormat(std::string json);  // JSON as one field

void SaveCSV(const std::map<std::string, std::string>& map, const std::string& path);
void SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName);  // to assets/texts
}  // namespace CSVReader
