/*
 * Gathers the text of each message, whatever its level, through a listener set on construction and
 * unset on destruction.
 */
#pragma once
// Records everything that is logged during its lifetime.

#include <string>
#include <vector>

#include "engine/core/Log.h"

class Logged {
public:
    Logged() {
        Log::SetListener([this](Log::Level, const std::string& message) { messages.push_back(message); });
    }
    ~Logged() { Log::SetListener(nullptr); }
    // The listener points to this object, and a copy's destructor would unset it too early.
    Logged(const Logged&) = delete;

    bool Has(std::string_view part) const {
        for (const std::string& message : messages)
            if (message.find(part) != std::string::npos) return true;
        return false;
    }

    std::vector<std::string> messages;
};
