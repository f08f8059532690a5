/*
 * Parses CSV text into a grid that is addressed by column first, and writes rows of a key and a
 * value. SplitCsvGrid drops the comment rows, splits each remaining row into cells and copies them
 * into a grid with one spare column and row. DebugOutputGrid counts on these spares and leaves
 * them out.
 */
#include "utils/CSVReader.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/host/Files.h"
#include "utils/CustomDebug.h"

std::vector<std::string> CSVReader::SplitCsvGridByRows(std::string_view csvText) {
    // Rows are cut before quotes are looked at, so a cell can't contain a line break.
    std::vector<std::string> rows = Split(csvText, '\n');
    std::erase_if(rows, [](const std::string& row) { return row.find(COMMENT_KEY) != row.npos; });
    return rows;
}

std::vector<std::string> CSVReader::SplitCsvLine(std::string_view row) {
    // Doubled quotes shrink first, so that a"",""b becomes a","b. The comma now follows a quote
    // and doesn't separate, and the replacement below turns the cell into a,b.
    const std::string line = Replaced(row, "\"\"", "\"");
    std::vector<std::string> cells;
    for (std::size_t start = 0, i = 0; i < line.size(); ++i) {
        const bool isLast = i + 1 == line.size();
        const bool isSeparator = line[i] == ',' && (i == 0 || line[i - 1] != '"');
        if (!isLast && !isSeparator) continue;
        // A separator is left out of its cell, but the last character of the line belongs to it.
        // In "ab,c", the cells are the 2 characters from 0 and the 1 from 3.
        cells.push_back(Replaced(line.substr(start, i - start + (isLast ? 1 : 0)), "\",\"", ","));
        start = i + 1;
    }
    return cells;
}

CSVReader::Grid CSVReader::SplitCsvGrid(std::string_view csvText) {
    const std::vector<std::string> rows = SplitCsvGridByRows(csvText);
    std::vector<std::vector<std::string>> cells;
    std::size_t width = 0;
    for (const std::string& row : rows) width = std::max(width, cells.emplace_back(SplitCsvLine(row)).size());
    // Rows of 2 and 3 cells give 4 columns with 3 entries each. Entries that a short row doesn't
    // reach stay unset.
    Grid grid(width + 1, std::vector<std::optional<std::string>>(rows.size() + 1));
    for (std::size_t row = 0; row < cells.size(); ++row)
        for (std::size_t column = 0; column < cells[row].size(); ++column)
            grid[column][row] = cells[row][column];
    return grid;
}

std::string CSVReader::GetJsonStringWithCsvFormat(std::string_view json) {
    // The commas must come first, so that the quotes put around them are doubled too: a,b becomes
    // a","b and then a"",""b, which SplitCsvLine turns back into a,b.
    return Replaced(Replaced(json, ",", "\",\""), "\"", "\"\"");
}

void CSVReader::SaveCSV(const Dictionary<std::string, std::string>& keysData, const std::string& path) {
    std::string text;
    for (const auto& [key, value] : keysData) text += key + "," + value + "\n";
    if (!Files::WriteAtomically(path, text)) throw std::runtime_error("can't write " + path);
}

void CSVReader::SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName) {
    const std::string path = "Assets/Resources/Texts/" + fileName + ".csv";
    if (!Files::Append(path, key + "," + value)) throw std::runtime_error("can't write " + path);
}

void CSVReader::DebugOutputGrid(const Grid& grid) {
    for (std::size_t row = 0; row + 1 < grid.front().size(); ++row) {
        // Rows whose first cell is unset or empty are not logged.
        if (grid[0][row].value_or("").empty()) continue;
        std::string line;
        for (std::size_t column = 0; column + 1 < grid.size(); ++column)
            line += grid[column][row].value_or("") + ", ";
        CustomDebug::Log(line);
    }
}
