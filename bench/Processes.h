#pragma once
// Shares work among several processes.

#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Text.h"

// Starts this program `count` times at once, adding the number of the process and `count` to the arguments.
// Calls takeLine for every line that the processes print.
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
