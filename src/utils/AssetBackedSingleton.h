#pragma once

#include "engine/scene/Resources.h"

void WarnOfMissingSettings(const std::string& name);

// Base class of settings that exist only once. They are read from assets/settings/TypeName.json; without that
// file, the type's defaults apply.
template <class T>
class AssetBackedSingleton : public SettingsAsset {
public:
    static void Describe(Class<AssetBackedSingleton<T>>& c) { c.template Extends<SettingsAsset>(); }

    static std::string FileName() { return ClassOf<T>().name; }
    static Ref<T> Instance() {
        if (DoesInstanceExist()) return cachedInstance;
        WarnOfMissingSettings(FileName());
        static T defaults;  // lives as long as the program
        cachedInstance = &defaults;
        return cachedInstance;
    }
    static bool DoesInstanceExist() {
        if (!cachedInstance && Resources::Exists("settings/" + FileName() + ".json"))
            cachedInstance = Resources::Settings<T>();
        return bool(cachedInstance);
    }

private:
    static inline Ref<T> cachedInstance;
};
