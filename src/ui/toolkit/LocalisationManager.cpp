/*
 * Looks up texts by key for the current language, and switches texts, fonts, images, effects and
 * labels together. ChangeLanguage picks a LanguageAsset, names its key table, takes its fonts,
 * applies the language and then sends OnLanguageChanged. The table is read when AllTexts is first
 * asked for it, and dropped when SetKeysFile names another file. OnWake starts with the default
 * language and hands the lookup function to UtilityFunctions; ApplyLanguage hands it to the
 * labels.
 */
#include "ui/toolkit/LocalisationManager.h"

#include "engine/render/EffectData.h"
#include "engine/ui/Graphic.h"
#include "utils/CSVReader.h"
#include "utils/Constants.h"
#include "utils/CustomDebug.h"
#include "utils/UtilityFunctions.h"

using Constants::LocalizationTags::COMMA, Constants::LocalizationTags::LINE;

REGISTER(LocalisationManager)

void LocalisationManager::OnWake() {
    // Starts as the default, so that ChangeLanguage finds nothing to change when it ends up at the
    // default asset.
    currentLanguageAsset = defaultLanguageAsset;
    currentLanguageFonts = DefaultLanguageFonts();
    SingletonSceneBehaviour::OnWake();
    UtilityFunctions::localizedText = &LocalizedStringOrSource;
    ApplyLanguage();
}

// ---------------------------------------------------------------------------------------------------- texts

std::string LocalisationManager::GetTextByKey(const std::string& key) {
    const std::string* text = AllTexts().Find(key);
    return text ? *text : key;
}

// Static, so that it can be passed on as a plain function; it looks for the manager anew at each
// call.
std::string LocalisationManager::LocalizedStringOrSource(const std::string& source) {
    Ref<LocalisationManager> manager = InstanceIfExist();
    return manager ? manager->GetTextByKey(source) : source;
}

void LocalisationManager::SetKeysFile(const std::string& file) {
    if (file == keysFile) return;
    keysFile = file;
    // The next AllTexts reads the new file. References that it returned earlier end here.
    internal_allTexts.reset();
}

const Dictionary<std::string, std::string>& LocalisationManager::AllTexts() {
    if (internal_allTexts) return *internal_allTexts;
    // Stored before the check of the file name, so that an empty name also leaves a finished,
    // empty table.
    Dictionary<std::string, std::string>& texts = internal_allTexts.emplace();
    if (keysFile.empty()) return texts;
    for (const std::string& row : CSVReader::SplitCsvGridByRows(Resources::Text(keysFile))) {
        const std::vector<std::string> cells = CSVReader::SplitCsvLine(row);
        if (cells.empty() || cells[0].empty()) continue;
        const std::string& key = cells[0];
        // The first row with a text wins. A row without text isn't stored, so a later row can
        // still supply its key.
        if (texts.Contains(key)) {
            CustomDebug::LogError("KEY ALLREADY EXISTS = " + key);
            continue;
        }
        if (cells.size() < 2 || cells[1].empty()) {
            CustomDebug::LogWarning("Null ref in key : " + key);
            continue;
        }
        // LINE and COMMA are placeholders in the cells for real line breaks and commas.
        texts.Set(key, Replaced(Replaced(cells[1], LINE, "\n"), COMMA, ","));
    }
    return texts;
}

// ------------------------------------------------------------------------------------------------- languages

static bool Supports(const LanguageAsset& asset, DeviceLanguage language) {
    return std::find(asset.languages.begin(), asset.languages.end(), language) != asset.languages.end();
}

void LocalisationManager::ChangeLanguage(DeviceLanguage language) {
    LanguageAsset candidate = defaultLanguageAsset;
    if (!Supports(candidate, language)) {
        auto other = std::find_if(otherLanguagesAssets.begin(), otherLanguagesAssets.end(),
                                  [&](const LanguageAsset& asset) { return Supports(asset, language); });
        if (other != otherLanguagesAssets.end()) candidate = *other;
    }
    // Compares the assets' lists, not the language asked for: two languages that share an asset
    // cause no reload and no event.
    if (candidate.languages == currentLanguageAsset.languages) return;
    currentLanguageAsset = candidate;
    SetKeysFile(candidate.textAsset);
    if (!candidate.fontsAsset.empty()) SetCurrentLanguageFonts(FontsOf(candidate));
    ApplyLanguage();
    // Sent last, so that handlers already find the new texts and fonts.
    OnLanguageChanged();
}

// Translates the labels that have a key, and selects the language of images and effects that contain words.
void LocalisationManager::ApplyLanguage() const {
    const std::vector<DeviceLanguage>& languages = currentLanguageAsset.languages;
    // The first language in the list names the variant for all that share the asset.
    const std::string name = languages.empty() ? "" : ToLower(ToText(languages.front()));
    Image::SetLanguage(name);
    Effects::SetLanguage(name);
    Label::SetTranslator(LocalizedStringOrSource);
}

// ----------------------------------------------------------------------------------------------------- fonts

LocalisationManager::Fonts LocalisationManager::FontsOf(const LanguageAsset& asset) const {
    Fonts fonts;
    for (const std::string& line : CSVReader::SplitCsvGridByRows(Resources::Text(asset.fontsAsset))) {
        // A line "Title" matches the font data named "Title data". A line without a match is left
        // out, which shortens the list.
        const std::string name = Format("{0} data", line);
        auto found = std::find_if(fontsData.begin(), fontsData.end(), [&](const Ref<Flat2DFontData>& font) {
            return font && font->Name() == name;
        });
        if (found != fontsData.end()) fonts.push_back(*found);
    }
    return fonts;
}

// Kept once fonts are found. While the asset is incomplete or no font matches, the list stays
// empty and a later call tries again.
const LocalisationManager::Fonts& LocalisationManager::DefaultLanguageFonts() {
    const LanguageAsset& asset = defaultLanguageAsset;
    const bool isWhole = !asset.languages.empty() && !asset.textAsset.empty() && !asset.fontsAsset.empty();
    if (defaultLanguageFonts.empty() && isWhole) defaultLanguageFonts = FontsOf(asset);
    return defaultLanguageFonts;
}

void LocalisationManager::SetCurrentLanguageFonts(Fonts fonts) {
    currentLanguageFonts = std::move(fonts);
    const std::size_t needed = DefaultLanguageFonts().size();
    // With fonts A, B and 4 needed, the list becomes A, B, B, B. An empty list has no last font to
    // repeat and stays empty.
    while (!currentLanguageFonts.empty() && currentLanguageFonts.size() < needed)
        currentLanguageFonts.push_back(currentLanguageFonts.back());
}
