#pragma once
// Reads and writes text tables, in a CSV dialect of its own: a comma after a double quote doesn't separate
// cells, and "," (with the quotes) stands for a comma inside a cell.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Dictionary.h"

class CSVReader {
public:
    static constexpr std::string_view COMMENT_KEY = "[@comment]";  // rows that contain it are ignored

    // [column][row]. The last column and the last row are always empty.
    using Grid = std::vector<std::vector<std::optional<std::string>>>;

    static std::vector<std::string> SplitCsvGridByRows(std::string_view csvText);
    static std::vector<std::string> SplitCsvLine(std::string_view row);
    static Grid SplitCsvGrid(std::string_view csvText);
    static std::string GetJsonStringWithCsvFormat(std::string_view json);  // escapes a text for use in a cell

    // Write keys and values as two columns, without escaping. Throw if the file can't be written.
    static void SaveCSV(const Dictionary<std::string, std::string>& keysData, const std::string& path);
    static void SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName);
    static void DebugOutputGrid(const Grid& grid);
};
