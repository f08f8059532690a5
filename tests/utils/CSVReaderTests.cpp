/*
 * Pins down the CSV dialect of CSVReader, which differs from the common one in its treatment of
 * quotes and final commas. Rows are split into cells, tables into a grid, and texts are escaped so
 * that splitting gives them back.
 */
#include "utils/CSVReader.h"

#include <gmock/gmock.h>

#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"

using testing::ElementsAre;

TEST(CSVReader, PartsRowsByItsOwnRules) {
    // A comma right after a quote or at the end of the row doesn't part cells. Within a cell, ","
    // between quotes becomes a bare comma and a doubled quote becomes one.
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
    // The grid is indexed by column, then row. The commented row leaves no gap, so c follows a
    // directly, and there is one column more than the widest row has.
    EXPECT_THAT(grid[0], ElementsAre("a", "c", std::nullopt));
    EXPECT_THAT(grid[1], ElementsAre("b", std::nullopt, std::nullopt));
    EXPECT_THAT(grid[2], ElementsAre(std::nullopt, std::nullopt, std::nullopt));
    EXPECT_EQ(CSVReader::SplitCsvGrid("").size(), 1u);
    EXPECT_EQ(CSVReader::SplitCsvGridByRows("a\r\n\nb"), (Texts{"a\r", "", "b"}));
}

TEST(CSVReader, ReadsBackWhatItMadeFitForACell) {
    for (std::string text :
         {R"({"a":1,"b":"x, y"})", R"(a",b)", R"(x","y)", ",", ",,", R"(x,",y)", "", R"("")"}) {
        const std::string row = "key," + CSVReader::GetJsonStringWithCsvFormat(text);
        // An empty text leaves the row ending in a comma, which stays in the key's cell, so this
        // one doesn't come back.
        if (text.empty())
            EXPECT_EQ(CSVReader::SplitCsvLine(row), (Texts{"key,"}));
        else
            EXPECT_THAT(CSVReader::SplitCsvLine(row), ElementsAre("key", text)) << row;
    }
}

TEST(CSVReader, WritesTables) {
    TemporaryFolder folder;
    CSVReader::SaveCSV({{"b", "2"}, {"a", "1"}}, folder / "table.csv");
    EXPECT_EQ(Files::Read(folder / "table.csv"), "b,2\na,1\n");
    // The target is a folder, which can't be written as a file.
    EXPECT_THROW(CSVReader::SaveCSV({}, folder.Path()), std::runtime_error);
}
