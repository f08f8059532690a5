/*
 * Reads the developer switches from a CSV file when the object wakes, and turns on the debug GUI
 * if the table asks for it in a debug build. Without the file, the switches keep their values.
 */
#include "flow/backstage/GameSettings.h"

#include <limits>

#include "engine/host/Files.h"
#include "engine/ui/DebugGui.h"
#include "utils/BuildInfo.h"
#include "utils/CSVReader.h"
#include "utils/CustomDebug.h"
#include "utils/PathUtils.h"

REGISTER(GameSettings)

void GameSettings::OnWake() {
    SingletonSceneBehaviour::OnWake();
    const std::string file = PathUtils::GetStreamingAssetsCsv(FILE_NAME);
    if (Files::Exists(file)) Read(Files::Read(file).value_or(""));
    if (needShowDebug && BuildInfo::IsDebugBuild()) DebugGui::SwitchOn();
}

void GameSettings::Read(std::string_view table) {
    // All switches are cleared first, so a key that is no longer in the table goes off when it is
    // read again.
    isAllWeaponsUnlocked = needSkipIntroScene = needShowDebug = false;
    const std::pair<std::string_view, bool&> known[] = {{"unlockWeapons", isAllWeaponsUnlocked},
                                                        {"skipIntro", needSkipIntroScene},
                                                        {"needshowdebug", needShowDebug}};
    const CSVReader::Grid grid = CSVReader::SplitCsvGrid(table);
    if (grid.size() < 2) return;
    // The grid is indexed by column first: keys are in column 0 and values in column 1.
    for (std::size_t row = 0; row < grid[0].size(); ++row) {
        const std::string key = grid[0][row].value_or(""), value = grid[1][row].value_or("");
        for (auto& [name, setting] : known) {
            if (key != name || value.empty()) continue;
            // Marks text that isn't a number. A value such as -1 still counts as a number and
            // means off.
            constexpr long long NONE = std::numeric_limits<long long>::min();
            const long long number = ParseInteger(Trim(value), NONE);
            if (number == NONE)
                return CustomDebug::LogWarning(
                    Format("{}.csv: {} must be a number, not \"{}\"", FILE_NAME, key, value));
            setting = number > 0;
        }
    }
}
