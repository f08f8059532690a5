#pragma once
// Reads the text tables. Their dialect is their own: a comma right after a double quote parts nothing, and
// "," inside a cell (with its quotes) stands for a comma.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Dictionary.h"

class CSVReader {
public:
    static constexpr std::string_view COMMENT_KEY = "[@comment]";  // rows that hold it are dropped

    using Grid = std::vector<std::vector<std::optional<std::string>>>;  // [column][row], one more of each

    static std::vector<std::string> SplitCsvGridByRows(std::string_view csvText);
    static std::vector<std::string> SplitCsvLine(std::string_view row);
    static Grid SplitCsvGrid(std::string_view csvText);
    static std::string GetJsonStringWithCsvFormat(std::string_view json);  // any text, made fit for a cell

    // Two columns, written as they are. Errors of the disk are raised.
    static void SaveCSV(const Dictionary<std::string, std::string>& keysData, const std::string& path);
    static void SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName);
    static void DebugOutputGrid(const Grid& grid);
};
