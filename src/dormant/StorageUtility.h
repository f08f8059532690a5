#pragma once
// Stores texts by key in the player's data.

#include "framework/storage/CustomPlayerPrefs.h"

class StorageUtility {
public:
    static StorageUtility& Instance() {
        static StorageUtility instance;
        return instance;
    }
    std::string Load(std::string_view key) const { return CustomPlayerPrefs::GetString(key); }
    void Save(std::string_view key, std::string_view value) { CustomPlayerPrefs::SetString(key, value); }
    void Remove(std::string_view key) { CustomPlayerPrefs::DeleteKey(key); }  // saves at once
};
