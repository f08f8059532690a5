// Data that once broke one of the readers must not break it again.

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "fuzz/Readers.h"

TEST(FoundCases, AreReadOrRefused) {
    int count = 0;
    Log::SetListener([](Log::Level, const std::string&) {});
    for (const auto& [name, read] : DataReaders()) {
        const std::string folder = "tests/fuzz/cases/" + name;
        if (!std::filesystem::exists(folder)) continue;
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            SCOPED_TRACE(file.path().string());
            ++count;
            try {
                read(*Files::Read(file.path()));
            } catch (const std::exception&) {
                // Readers may refuse damaged data.
            }
        }
    }
    Log::SetListener(nullptr);
    EXPECT_GT(count, 0);
}
