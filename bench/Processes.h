#pragma once
// Work that is shared out over processes.

#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Text.h"

// Starts this program so many times at once, each with its number and their count behind the arguments, and
// hands on every line that they print.
template <class F>
void ReadFromProcesses(const std::string& arguments, int count, F&& takeLine) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
    std::vector<std::FILE*> running;
    for (int i = 0; i < count; ++i)
        running.push_back(popen(Format("'{}' {} {} {}", program, arguments, i, count).c_str(), "r"));
    for (std::FILE* process : running) {
        for (char line[4096]; process && std::fgets(line, sizeof(line), process);)
            takeLine(std::string(line));
        if (process) pclose(process);
    }
}
