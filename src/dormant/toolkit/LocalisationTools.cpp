/*
 * Gathers the distinct characters of a table: GetText splits the second cell of rows that have a
 * key into UTF-8 characters, adds defaultSymbols, and writes them to path in order of first
 * appearance.
 */
#include "dormant/toolkit/LocalisationTools.h"

#include "engine/host/Files.h"
#include "utils/CSVReader.h"
#include "utils/Constants.h"

using Constants::LocalizationTags::COMMA, Constants::LocalizationTags::LINE;

REGISTER(ZQLocalizationSettings)
REGISTER(TextGetter)

void TextGetter::GetText() {
    std::string signs;
    std::set<std::string> seen;
    auto collect = [&](std::string_view text) {
        // Moves from character to character, not byte to byte: in "aé", bytes 61 C3 A9, the second
        // step goes from 1 to 3.
        for (std::size_t at = 0, end; at < text.size(); at = end) {
            // Finds the end of the UTF-8 character.
            for (end = at + 1; end < text.size() && (text[end] & 0xC0) == 0x80;) ++end;
            const std::string sign(text.substr(at, end - at));
            if (seen.insert(sign).second) signs += sign;
        }
    };
    for (const std::string& row : CSVReader::SplitCsvGridByRows(Resources::Text(csvFile))) {
        const std::vector<std::string> cells = CSVReader::SplitCsvLine(row);
        if (cells.size() > 1 && !cells[0].empty())
            collect(Replaced(Replaced(cells[1], LINE, ""), COMMA, ","));
    }
    collect(defaultSymbols);
    Files::WriteAtomically(path, signs);
}
