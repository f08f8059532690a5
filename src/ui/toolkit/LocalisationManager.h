#pragma once
// Texts by key, in the player's language.

#include "ui/toolkit/Flat2DFontData.h"
#include "utils/DeviceLanguage.h"
#include "utils/SingletonSceneBehaviour.h"

struct LanguageAsset {
    RECORD(LanguageAsset, languages, fontsAsset, textAsset, languageName)
    std::vector<DeviceLanguage> languages;  // device languages that use these texts
    std::string fontsAsset;                 // a file with one font name per line, or empty
    std::string textAsset;                  // table of localisation keys: "texts/English.csv"
    std::string languageName;               // in the language itself
};

class LocalisationManager : public SingletonSceneBehaviour<LocalisationManager> {
public:
    FIELDS(LocalisationManager, SingletonSceneBehaviour<LocalisationManager>, keysFile, defaultLanguageAsset,
           otherLanguagesAssets, fontsData)

    static inline Event<> OnLanguageChanged;

    std::string GetTextByKey(const std::string& key);  // returns the key if it has no text
    // Returns the text of a localisation key, or `source` itself if it isn't a key or there is no manager.
    static std::string LocalizedStringOrSource(const std::string& source);
    void ChangeLanguage(DeviceLanguage language);  // if unsupported: the default language

    const std::string& KeysFile() const { return keysFile; }
    void SetKeysFile(const std::string& file);
    const Dictionary<std::string, std::string>& AllTexts();
    using Fonts = std::vector<Ref<Flat2DFontData>>;
    const Fonts& DefaultLanguageFonts();
    const Fonts& CurrentLanguageFonts() const { return currentLanguageFonts; }
    // Keeps at least as many fonts as the default language has: the last one stands in for missing ones.
    void SetCurrentLanguageFonts(Fonts fonts);
    const std::string& CurrentLanguageAssetLanguageName() const { return currentLanguageAsset.languageName; }
    const std::vector<DeviceLanguage>& CurrentLanguageAssetLanguages() const {
        return currentLanguageAsset.languages;
    }

    void OnWake() override;

private:
    Fonts FontsOf(const LanguageAsset& asset) const;
    void ApplyLanguage() const;

    std::string keysFile;
    LanguageAsset defaultLanguageAsset;
    std::vector<LanguageAsset> otherLanguagesAssets;
    Fonts fontsData;
    std::optional<Dictionary<std::string, std::string>> internal_allTexts;
    LanguageAsset currentLanguageAsset;
    Fonts defaultLanguageFonts, currentLanguageFonts;
};
