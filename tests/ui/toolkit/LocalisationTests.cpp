/*
 * Runs LocalisationManager against small text tables and font lists that SetUp writes into the
 * fixture's folder. Make builds the manager from a JSON blueprint naming those files. Texts are
 * then looked up through the static LocalizedStringOrSource or read from a label on the canvas, so
 * both routes depend on the one current manager. SetUp and TearDown clear the state that outlives
 * a test.
 */
#include "engine/Logged.h"
#include "engine/host/Files.h"
#include "engine/ui/CanvasTest.h"
#include "ui/toolkit/LocalisationManager.h"

namespace {

class Localisation : public CanvasTest {
protected:
    void SetUp() override {
        CanvasTest::SetUp();
        // Drops a manager left by an earlier test; the first lookup below relies on there being
        // none.
        LoomSingleton<LocalisationManager>::Reset();
        std::filesystem::create_directories(folder / "settings/fonts");
        // The rows cover a tag for a comma and for a line break, a blank line, a row without a
        // key, a repeated key, an empty text and a key with no second cell.
        WriteFile("English.csv",
                  "greeting,Hello%tag_comma% "
                  "you%tag_line%\n\n,lost\ndouble,first\ndouble,second\nempty,,note\nbare\nday,Day {0}\n");
        WriteFile("German.csv", "greeting,Hallo\n");
        WriteFile("fonts.txt", "Wide\nNarrow\nUnknown\nTitle");
        WriteFile("german.txt", "Narrow");
        for (const char* font : {"Title", "Wide", "Narrow"})
            WriteFile(Format("settings/fonts/{} data.json", font), "{}");
    }
    void TearDown() override {
        CanvasTest::TearDown();
        // The translator and the image language are static, so they would otherwise reach the
        // tests that follow.
        Label::SetTranslator({});
        Image::SetLanguage("");
    }
    void WriteFile(const std::string& name, const std::string& text) { std::ofstream(folder / name) << text; }
    static Ref<LocalisationManager> Make() {
        return Scene::Instantiate(Resources::MakeBlueprint(ParseJson(R"({"components": [{
            "component": "LocalisationManager", "keysFile": "English.csv",
            "fontsData": ["fonts/Title data", "fonts/Wide data", "fonts/Narrow data"],
            "defaultLanguageAsset": {"languages": ["English"], "textAsset": "English.csv", "fontsAsset": "fonts.txt", "languageName": "English"},
            "otherLanguagesAssets": [
                {"languages": ["German", "Dutch"], "textAsset": "German.csv", "fontsAsset": "german.txt", "languageName": "Deutsch"}]}]})")))
            ->Get<LocalisationManager>();
    }
};

TEST_F(Localisation, FindsTextsAndReportsErrorsInTheTable) {
    // Without a manager the key itself comes back.
    EXPECT_EQ(LocalisationManager::LocalizedStringOrSource("greeting"), "greeting");
    Ref<LocalisationManager> manager = Make();
    Logged log;
    const std::pair<const char*, const char*> cases[] = {
        {"greeting", "Hello, you\n"}, {"double", "first"},
        {"empty", "empty"},           {"bare", "bare"},
        {"No Key.", "No Key."},       {"", ""},
    };
    for (auto [key, text] : cases) EXPECT_EQ(LocalisationManager::LocalizedStringOrSource(key), text);
    // The first of two equal keys wins. A known key without text is reported and shown as its key,
    // while an absent or empty key passes silently.
    EXPECT_EQ(log.messages, (std::vector<std::string>{"KEY ALLREADY EXISTS = double",
                                                      "Null ref in key : empty", "Null ref in key : bare"}));
    manager->SetKeysFile("English.csv");
    manager->GetTextByKey("double");
    EXPECT_EQ(log.messages.size(), 3u);  // the same table isn't read again
}

TEST_F(Localisation, ChangesTextsFontsAndTheCanvas) {
    Ref<LocalisationManager> manager = Make();
    int changes = 0;
    LocalisationManager::OnLanguageChanged.Connect(manager, [&] { ++changes; });
    auto fonts = [&] {
        std::string names;
        for (const Ref<Flat2DFontData>& font : manager->CurrentLanguageFonts()) names += font->Name() + " ";
        return names;
    };
    WritePiece("won", {10, 10});
    WritePiece("won_german", {30, 10});
    Show(R"({"children": [{"name": "label", "text": "greeting"}]})");
    Ref<Label> label = Ui::FindElement("label")->Get<Label>();
    // The order follows fonts.txt, not fontsData, and the name without matching data is left out.
    EXPECT_EQ(fonts(), "Wide data Narrow data Title data ");

    manager->ChangeLanguage(DeviceLanguage::Swedish);  // not available: keeps the default language
    EXPECT_EQ(changes, 0);
    manager->ChangeLanguage(DeviceLanguage::Dutch);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(label->Text(), "Hallo");
    EXPECT_EQ(manager->CurrentLanguageAssetLanguageName(), "Deutsch");
    // German.txt lists a single font, which fills all three places.
    EXPECT_EQ(fonts(), "Narrow data Narrow data Narrow data ");
    // Dutch and German share one asset, so going from one to the other is no change and raises no
    // event.
    manager->ChangeLanguage(DeviceLanguage::German);
    EXPECT_EQ(changes, 1);
    manager->ChangeLanguage(DeviceLanguage::English);
    EXPECT_EQ(label->Text(), "Hello, you\n");
}

}  // namespace
