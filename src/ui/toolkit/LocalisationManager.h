#pragma once
// Texts by key, in the player's language.

#include "ui/toolkit/Flat2DFontData.h"
#include "utils/DeviceLanguage.h"
#include "utils/SingletonSceneBehaviour.h"

struct LanguageAsset {
    RECORD(LanguageAsset, languages, fontsAsset, textAsset, languageName)
    std::vector<DeviceLanguage> languages;  // that it serves
    std::string fontsAsset;                 // a file with a font on each line, or none
    std::string textAsset;                  // its key table: "texts/English.csv"
    std::string languageName;               // as it calls itself
};

class LocalisationManager : public SingletonSceneBehaviour<LocalisationManager> {
public:
    FIELDS(LocalisationManager, SingletonSceneBehaviour<LocalisationManager>, keysFile, defaultLanguageAsset,
           otherLanguagesAssets, fontsData)

    static inline Event<> OnLanguageChanged;

    std::string GetTextByKey(const std::string& key);  // the key itself when there is none
    // The text of a key, or what is no key as it stands; also while there is no manager.
    static std::string LocalizedStringOrSource(const std::string& source);
    void ChangeLanguage(DeviceLanguage language);  // the default one where nobody serves it

    const std::string& KeysFile() const { return keysFile; }
    void SetKeysFile(const std::string& file);
    const Dictionary<std::string, std::string>& AllTexts();
    using Fonts = std::vector<Ref<Flat2DFontData>>;
    const Fonts& DefaultLanguageFonts();
    const Fonts& CurrentLanguageFonts() const { return currentLanguageFonts; }
    // Never fewer than the default language has: the last one stands for those that are missing.
    void SetCurrentLanguageFonts(Fonts fonts);
    const std::string& CurrentLanguageAssetLanguageName() const { return currentLanguageAsset.languageName; }
    const std::vector<DeviceLanguage>& CurrentLanguageAssetLanguages() const {
        return currentLanguageAsset.languages;
    }

    void OnWake() override;

private:
    Fonts FontsOf(const LanguageAsset& asset) const;
    void ShowOnCanvas() const;

    std::string keysFile;
    LanguageAsset defaultLanguageAsset;
    std::vector<LanguageAsset> otherLanguagesAssets;
    Fonts fontsData;
    std::optional<Dictionary<std::string, std::string>> internal_allTexts;
    LanguageAsset currentLanguageAsset;
    Fonts defaultLanguageFonts, currentLanguageFonts;
};
