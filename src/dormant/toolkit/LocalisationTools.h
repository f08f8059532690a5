#pragma once
// Language data for the tools that make fonts and packages.

#include "ui/toolkit/LocalisationManager.h"
#include "utils/AssetBackedSingleton.h"

struct SystemLocalization {
    RECORD(SystemLocalization, language, languageTwoLetterCode)
    DeviceLanguage language = DeviceLanguage::Unknown;
    std::string languageTwoLetterCode;
};

class ZQLocalizationSettings : public AssetBackedSingleton<ZQLocalizationSettings> {
public:
    FIELDS(ZQLocalizationSettings, AssetBackedSingleton<ZQLocalizationSettings>, localizations)
    static const std::vector<SystemLocalization>& AvailableLocalizations() {
        return Instance()->localizations;
    }

private:
    std::vector<SystemLocalization> localizations;
};

// Writes all characters that a table of localised texts uses into a file, each of them once.
class TextGetter : public Component {
public:
    FIELDS(TextGetter, Component, csvFile, path, defaultSymbols)
    static void DescribeMore(auto& c) { c.Method("GetText", &TextGetter::GetText); }
    std::string csvFile, path, defaultSymbols;
    void GetText();
};
