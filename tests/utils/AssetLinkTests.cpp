/*
 * Checks how AssetLink turns a path or an identifier into a blueprint, a scene object or the text
 * of a streaming asset, and how PathUtils cuts, joins and searches paths. The first test and the
 * path searches read the usual assets. Tests of OwnAssetsTest point the global resource root at a
 * temporary folder, whose "guids" table maps identifiers to paths.
 */
#include "utils/AssetLink.h"

#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"
#include "utils/PathUtils.h"

using AssetLinkTest = SceneTest;

TEST_F(AssetLinkTest, KnowsWhatKindOfAssetItNames) {
    const AssetLink blueprint("Assets/Game/Resources/Weapons/Axe.asset");
    // The resource path is what follows "Resources/", without the extension.
    EXPECT_EQ(blueprint.ResourcePath(), "Weapons/Axe");
    EXPECT_EQ(blueprint.Name(), "Axe");
    EXPECT_FALSE(blueprint.IsStreamingAsset());

    const AssetLink table("Assets/StreamingAssets/texts/English.csv");
    EXPECT_FALSE(table.IsResource());
    EXPECT_EQ(table.StreamingAssetPath(), Resources::PathOf("texts/English.csv"));
    // Asserted, because the next line dereferences the result.
    ASSERT_TRUE(table.GetWWW());
    EXPECT_EQ(*table.GetWWW(), Resources::Text("texts/English.csv"));
    EXPECT_FALSE(table.GetAsset());

    const AssetLink missing("no/such/thing");
    EXPECT_FALSE(missing.IsAssetExists());
    // A link to nothing gives an empty reference.
    EXPECT_FALSE(missing.GetInstance());
    EXPECT_FALSE(AssetLink().IsAssetExists());
}

namespace {

// Base class of tests that need an assets folder of their own.
class OwnAssetsTest : public SceneTest {
protected:
    OwnAssetsTest() {
        Write("blueprints/weapons/Axe.json", "{}");
        Resources::SetRoot(assets.Path());
    }
    // Runs before the members are destroyed, so the root is back in place before the temporary
    // folder goes.
    ~OwnAssetsTest() override { Resources::SetRoot(usual); }
    void Write(const std::string& file, const std::string& content) {
        // A failed assertion leaves this function but not its caller, so the test goes on and is
        // marked as failed.
        ASSERT_TRUE(Files::WriteAtomically(assets / file, content));
    }
    // Initialised before the constructor's body changes the root, so it holds the earlier one.
    const std::string usual = Resources::Root();
    TemporaryFolder assets;
};

}  // namespace

TEST_F(OwnAssetsTest, LinksMakeCopiesOfOneBlueprint) {
    AssetLink link("weapons/Axe");
    Ref<SceneObject> first = link.GetInstance(), second = link.GetInstance();
    ASSERT_TRUE(first && second);
    EXPECT_FALSE(first == second);
    EXPECT_TRUE(link.GetAsset()->IsBlueprint());
    // Unload answers false for a blueprint, although the link then counts as not loaded; for a
    // text that was read, as in the next test, it answers true.
    EXPECT_FALSE(link.Unload());
    EXPECT_FALSE(link.IsLoaded());
}

TEST_F(OwnAssetsTest, ATableNamesAssetsByTheirIdentifiers) {
    // "Resources/" in the table stands for the blueprints folder, and "StreamingAssets/" for the
    // root itself.
    Write("guids", R"({"4f1a": "Resources/weapons/Axe.json", "77b0": "StreamingAssets/notes.txt"})");
    Write("notes.txt", "sharp");
    EXPECT_EQ(AssetLink("4f1a").GetInstance()->Name(), "Axe");
    AssetLink notes("77b0");
    EXPECT_EQ(*notes.GetWWW(), "sharp");
    EXPECT_TRUE(notes.Unload());
}

TEST_F(OwnAssetsTest, ADamagedTableCountsAsEmpty) {
    // The value is a list where a string belongs. Identifiers then lead nowhere, but plain paths
    // still work, and two links cause a single error.
    Write("guids", R"({"4f1a": ["Resources/weapons/Axe.json"]})");
    EXPECT_FALSE(AssetLink("4f1a").IsAssetExists());
    EXPECT_TRUE(AssetLink("weapons/Axe").IsAssetExists());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST(PathUtils, CutsAndJoinsPaths) {
    using namespace PathUtils;
    // A leading dot starts a name, not an extension, and a final slash isn't a component of its
    // own. Joining to an absolute path yields that path, and a prefix that is present isn't added
    // twice. Inside double quotes a shell still expands $ and backquotes, so ShellString escapes
    // them along with quotes and backslashes.
    const std::pair<std::string, std::string> cases[] = {
        {RemovePathExtension("a.b.c"), "a.b"},
        {RemovePathExtension("a.b."), "a"},
        {RemovePathExtension("plain"), "plain"},
        {RemovePathExtension(".hidden"), ".hidden"},
        {RemoveLastPathComponent("a/b/c"), "a/b"},
        {RemoveLastPathComponent("a/b/"), "a"},
        {RemoveLastPathComponent("/a"), ""},
        {AppendPathComponent("a", "b"), "a/b"},
        {AppendPathComponent("a/", "b"), "a/b"},
        {AppendPathComponent("", "b"), "b"},
        {AppendPathComponent("a", "/b"), "/b"},
        {AppendWwwJarPrefix(AppendWwwFilePrefix("/x")), "jar:file:///x"},
        {AppendWwwFilePrefix("jar:file:///x"), "jar:file:///x"},
        {ValidatePathSeparators("\\a//b\\c/"), "a/b/c"},
        {ShellString("my game"), "\"my game\""},
        {ShellString("\"$(rm x)`y`\\"), R"("\"\$(rm x)\`y\`\\")"},
        {GetStreamingAssetsCsv("GameSettings"), Resources::PathOf("GameSettings.csv")},
    };
    for (const auto& [is, should] : cases) EXPECT_EQ(is, should);
}

TEST(PathUtils, FindsFilesByTheirLastNames) {
    using namespace PathUtils;
    EXPECT_EQ(FindPathByPattern("texts/Engl*.csv", PathPatternType::File),
              Resources::PathOf("texts/English.csv"));
    EXPECT_EQ(FindPathByPattern("settings/levels", PathPatternType::Directory),
              Resources::PathOf("settings/levels"));
    // The name exists, but under texts; the folder in the pattern has to match too.
    EXPECT_EQ(FindPathByPattern("levels/English.csv", PathPatternType::File), "");
    EXPECT_EQ(FindPathByPattern("/", PathPatternType::File), "");
}
