// Tables that ship as comma-separated text. The first line names the columns, the first of which is always
// "id"; all values are texts. A row ends with its line, even inside quotes.
#pragma once

#include <map>
#include <string>
#include <string_view>

class SearchPath;

using CsvRow = std::map<std::string, std::string, std::less<>>; // a short row lacks its last columns
using CsvTable = std::map<std::string, CsvRow, std::less<>>;    // by id; of two rows the later one holds

// Lines with an unclosed quote and fields without a column are left out.
[[nodiscard]] CsvTable parseCsv(std::string_view text);
// A missing file is an empty table.
[[nodiscard]] CsvTable LoadCsv(const SearchPath& files, std::string_view name);
