#include "utils/CSVReader.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(CSVReader, PartsRowsByItsOwnRules) {
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"", {}},
        {"a", {"a"}},
        {"key,value,", {"key", "value,"}},
        {",x", {"", "x"}},
        {"a,,b", {"a", "", "b"}},
        {R"(x,"y",z)", {"x", R"("y",z)"}},
        {R"(k,a","b)", {"k", "a,b"}},
        {R"(k,say ""hi"")", {"k", R"(say "hi")"}},
    };
    for (const auto& [row, cells] : cases) EXPECT_EQ(CSVReader::SplitCsvLine(row), cells) << row;
}

TEST(CSVReader, TheGridLeavesOutCommentsAndKeepsGaps) {
    const CSVReader::Grid grid = CSVReader::SplitCsvGrid("a,b\nx [@comment] y\nc");
    ASSERT_EQ(grid.size(), 3u);
    EXPECT_THAT(grid[0], ElementsAre("a", "c", std::nullopt));
    EXPECT_THAT(grid[1], ElementsAre("b", std::nullopt, std::nullopt));
    EXPECT_THAT(grid[2], ElementsAre(std::nullopt, std::nullopt, std::nullopt));
    EXPECT_EQ(CSVReader::SplitCsvGrid("").size(), 1u);
    EXPECT_THAT(CSVReader::SplitCsvGridByRows("a\r\n\nb"), ElementsAre("a\r", "", "b"));
}
