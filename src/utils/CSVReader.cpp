#include "utils/CSVReader.h"

#include <algorithm>

#include "engine/core/Text.h"

std::vector<std::string> CSVReader::SplitCsvGridByRows(std::string_view csvText) {
    std::vector<std::string> rows = Split(csvText, '\n');
    std::erase_if(rows, [](const std::string& row) { return row.find(COMMENT_KEY) != row.npos; });
    return rows;
}

std::vector<std::string> CSVReader::SplitCsvLine(std::string_view row) {
    const std::string line = Replaced(row, "\"\"", "\"");
    std::vector<std::string> cells;
    for (std::size_t start = 0, i = 0; i < line.size(); ++i) {
        const bool isLast = i + 1 == line.size();
        const bool isSeparator = line[i] == ',' && (i == 0 || line[i - 1] != '"');
        if (!isLast && !isSeparator) continue;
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
    Grid grid(width + 1, std::vector<std::optional<std::string>>(rows.size() + 1));
    for (std::size_t row = 0; row < cells.size(); ++row)
        for (std::size_t column = 0; column < cells[row].size(); ++column)
            grid[column][row] = cells[row][column];
    return grid;
}
