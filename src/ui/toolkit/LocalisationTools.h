#pragma once
// What the making of fonts and of packages needs to know of the languages.

#include "ui/toolkit/LocalisationManager.h"

struct SystemLocalization {
    static void Describe(Class<SystemLocalization>& c);
    DeviceLanguage language = DeviceLanguage::Unknown;
    std::string languageTwoLetterCode;
};

class ZQLocalizationSettings : public AssetBackedSingleton<ZQLocalizationSettings> {
public:
    static void Describe(Class<ZQLocalizationSettings>& c);
    static const std::vector<SystemLocalization>& AvailableLocalizations() {
        return Instance()->localizations;
    }

private:
    std::vector<SystemLocalization> localizations;
};

// Writes every sign that a key table uses, each once, into a file.
class TextGetter : public Component {
public:
    static void Describe(Class<TextGetter>& c);
    std::string csvFile, path, defaultSymbols;
    void GetText();
};
