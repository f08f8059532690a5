#pragma once
// Tools for test scenes: reset the player's data, show the frame rate, schedule notifications. Also the names
// of build targets, and settings that are loaded once.

#include <map>
#include <typeindex>

#include "dormant/Chapters.h"
#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"
#include "engine/ui/DebugGui.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/device/NotificationManager.h"
#include "utils/AssetBackedSingleton.h"

// Deletes all of the player's data when the scene starts, and turns off music and sounds.
class SettingsSetter : public Component {
public:
    static void Describe(Class<SettingsSetter>& c) { c.Extends<Component>(); }
    void OnWake() override {
        CustomPlayerPrefs::DeleteAll();
        CustomPlayerPrefs::SetBool("is_vs_comp_tutorial_finished", true);
        CustomPlayerPrefs::SetInt("Music", 0);
        CustomPlayerPrefs::SetInt("Sounds", 0);
    }
};

class SimpleFpsMonitor : public Component {
public:
    static void Describe(Class<SimpleFpsMonitor>& c) { c.Extends<Component>(); }
    void OnStart() override { fpsNextPeriod = Clock::RealTime() + fpsMeasurePeriod; }
    void OnFrame() override {
        ++fpsAccumulator;
        if (Clock::RealTime() <= fpsNextPeriod) return;
        currentFps = int(std::exchange(fpsAccumulator, 0) / fpsMeasurePeriod);
        fpsNextPeriod += fpsMeasurePeriod;
    }
    void OnDebugGui() override { DebugGui::Label(100, 100, Format("{0} FPS", currentFps)); }
    int CurrentFps() const { return currentFps; }

private:
    static constexpr double fpsMeasurePeriod = 0.5;
    double fpsNextPeriod = 0;
    int fpsAccumulator = 0, currentFps = 0;
};

// Buttons that schedule test notifications. The notifications appear only while the game is minimised, and
// only by day.
class DemoNotificationController : public Component {
public:
    static void Describe(Class<DemoNotificationController>& c) { c.Extends<Component>(); }
    void OnDebugGui() override {
        const Ref<NotificationManager> reminders = NotificationManager::Instance();
        float top = 200;
        const auto isPressed = [&](const char* label) {
            return DebugGui::Button(100, top += 110, 300, 100, label);
        };
        const auto add = [&](const char* id, const char* label, double minutes, int days) {
            if (isPressed(label))
                reminders->RegisterLocalNotification(
                    {id, "Test notification text", DateTime::Now() + TimeSpan::FromMinutes(minutes), days});
        };
        add("testId0", "In a minute", 1, 1);
        add("testId1", "In an hour", 60, 1);
        add("testId2", "On seven days", 1, 7);
        if (isPressed("No reminders")) reminders->ClearAllNotifications();
    }
};

class EditorCustomGameplaySettings : public SettingsAsset {
public:
    FIELDS(EditorCustomGameplaySettings, SettingsAsset, muteAudio)
    bool MuteAudio() const { return muteAudio; }

private:
    bool muteAudio = false;
};

struct TargetInfo {
    int targetType = 0;
    std::string appName, bundleID, iconsPath;
    RECORD(TargetInfo, targetType, appName, bundleID, iconsPath)
};
class CustomTargetSettings : public AssetBackedSingleton<CustomTargetSettings> {
public:
    static void Describe(Class<CustomTargetSettings>& c) {
        c.Extends<AssetBackedSingleton<CustomTargetSettings>>();
        c.Field("availableInfo", &CustomTargetSettings::availableInfo);
    }
    static const TargetInfo* InfoByType(int type) {
        for (const TargetInfo& info : Instance()->availableInfo)
            if (info.targetType == type) return &info;
        return nullptr;
    }
    std::vector<TargetInfo> availableInfo;
};

// Caches one settings object per type. Only the path of the first call for a type counts, even if there is no
// such file.
class DataContainer {
public:
    template <class T>
    static Ref<T> GetData(const std::string& path) {
        auto [found, isNew] = Pool().try_emplace(typeid(T));
        if (isNew && Resources::Exists("settings/" + path + ".json"))
            found->second = Resources::Settings<T>(path);
        return found->second.As<T>();
    }

    // The C of "Characters" in the name of the file is a Cyrillic one.
    static Ref<AccessCharactersInfo> AccessCharacters() {
        return GetData<AccessCharactersInfo>("Data/AccessCharacters/Access\u0421haracters_Data");
    }
    static Ref<LevelSequencesData> LevelSequences() {
        return GetData<LevelSequencesData>("Data/LevelSequences/LevelSequences_Data");
    }
    static Ref<::EditorCustomGameplaySettings> EditorCustomGameplaySettings() {
        return GetData<::EditorCustomGameplaySettings>("Data/EditorCustomGameplaySettings");
    }

private:
    static std::map<std::type_index, Ref<SettingsAsset>>& Pool() {
        static std::map<std::type_index, Ref<SettingsAsset>> pool;
        return pool;
    }
};
