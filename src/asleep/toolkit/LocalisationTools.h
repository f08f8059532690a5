#pragma once
// What the making of fonts and of packages needs to know of the languages.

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

// Writes every sign that a key table uses, each once, into a file.
class TextGetter : public Component {
public:
    FIELDS(TextGetter, Component, csvFile, path, defaultSymbols)
    static void DescribeMore(auto& c) { c.Method("GetText", &TextGetter::GetText); }
    std::string csvFile, path, defaultSymbols;
    void GetText();
};
