// Blueprints, settings, and the errors that are logged for damaged ones.

#include <fstream>

#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

// Files give a grip by its name, as in "grip": "Bow". A name that isn't listed here, such as
// "Foot", is logged as an error.
ENUM(Grip, None = 0, Hand = 1, Bow = 2)

struct Scar {
    // A scar is no component, but a plain value inside a list. Its link must still be resolved
    // when a file is read, and moved to the new object when its owner is copied.
    float depth = 1;
    Ref<SceneObject> place;
    static void Describe(Class<Scar>& c) {
        c.Field("depth", &Scar::depth);
        c.Field("place", &Scar::place);
    }
};

// The links to other settings and to a blueprint let the tests build circles across both kinds of
// files.
class Balance : public SettingsAsset {
public:
    static void Describe(Class<Balance>& c) {
        c.Extends<SettingsAsset>();
        c.Field("power", &Balance::power);
        c.Field("next", &Balance::next);
        c.Field("thing", &Balance::thing);
    }
    int power = 1;
    Ref<Balance> next;
    Ref<SceneObject> thing;
};
REGISTER(Balance)

class FineBalance : public Balance {
public:
    static void Describe(Class<FineBalance>& c) {
        c.Extends<Balance>();
        c.Field("fineness", &FineBalance::fineness);
    }
    // Exists just in the derived class, so a file must say "class": "FineBalance" to set it where
    // a plain Balance is asked for.
    float fineness = 0;
};
REGISTER(FineBalance)

class Blade : public Component {
public:
    static void Describe(Class<Blade>& c) {
        c.Extends<Component>();
        c.Field("speed", &Blade::speed);
        c.Field("grip", &Blade::grip);
        c.Field("tail", &Blade::tail);
        c.Field("twin", &Blade::twin);
        c.Field("wounds", &Blade::wounds);
        c.Field("balance", &Blade::balance);
    }
    float speed = 10;
    Grip grip = Grip::None;
    Ref<SceneObject> tail;
    Ref<Blade> twin;
    std::vector<Scar> wounds;
    Ref<Balance> balance;
};
REGISTER(Blade)

class Content : public SceneTest {
protected:
    // Resources keeps what it has read, so Clear must come first: several tests use the same
    // names, such as "A", for different files. The layers file is needed because blueprints here
    // name the layer "Weapon", and an unknown layer name is an error.
    Content() {
        Resources::Clear();
        Resources::SetRoot(folder.Path());
        Write("settings/PhysicsLayers.json", R"({"layers": ["Default", "Weapon"]})");
    }
    // This body runs before the member `folder` is destroyed, so the root points elsewhere by the
    // time the folder goes. The loader is replaced by an empty one, as it would otherwise serve
    // later tests.
    ~Content() override {
        Resources::SetLayoutLoader({});
        Resources::Clear();
        Resources::SetRoot("assets");
    }
    // The folders are made first, since a stream doesn't create them. Writing a file again
    // replaces its text. The stream is a temporary that closes at the end of the statement, so the
    // text is complete when the next call reads it.
    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories(std::filesystem::path(folder / file).parent_path());
        std::ofstream(folder / file) << text;
    }
    TemporaryFolder folder;
};

TEST_F(Content, ABlueprintHoldsWhatItsFileSays) {
    // The file gives no name for the root, which is therefore called after the file. Two numbers
    // for a position leave z at 0, and a single number for the scale counts for x, y and z. The
    // link "." means the object itself.
    Write("blueprints/weapons/Axe.json", R"({
        "layer": "Weapon", "tag": "sharp", "position": [1, 2], "angle": 90, "scale": 2,  // with a comment
        "components": [{"component": "Blade", "speed": 5, "grip": "Hand", "tail": "handle/end", "twin": ".",
                        "wounds": [{"place": "end"}, {"depth": 3}]}],
        "children": [{"name": "handle", "active": false, "children": [{"name": "end"}]}]})");
    Ref<Blade> axe = Resources::Blueprint<Blade>("weapons/Axe");
    ASSERT_TRUE(axe);
    SceneObject& object = axe->Object();
    EXPECT_EQ(axe->Name(), "Axe");
    EXPECT_EQ(object.LayerName(), "Weapon");
    EXPECT_EQ(object.Tag(), "sharp");
    EXPECT_EQ(object.LocalPosition(), Vector3(1, 2, 0));
    EXPECT_NEAR(object.Angle(), 90, 0.001);
    EXPECT_EQ(object.LocalScale(), Vector3(2));
    EXPECT_EQ(axe->speed, 5);
    EXPECT_EQ(axe->grip, Grip::Hand);
    EXPECT_EQ(axe->tail->Path(), "Axe/handle/end");
    EXPECT_EQ(axe->twin, axe);
    ASSERT_EQ(axe->wounds.size(), 2u);
    // One link says "handle/end" and the other just "end", yet both lead to the same object: a
    // bare name is also found deeper down, here even below the inactive handle.
    EXPECT_EQ(axe->wounds[0].place, axe->tail);
    EXPECT_EQ(axe->wounds[1].depth, 3);
    EXPECT_FALSE(object.Child(0)->IsActive());
    // Asking again gives the same object, not a second reading of the file.
    EXPECT_EQ(Resources::Blueprint<Blade>("weapons/Axe"), axe);
}

TEST_F(Content, LinksOfACopyPointIntoTheCopy) {
    // A link that starts with "@" names another blueprint. It has to keep pointing there in a
    // copy, while links within the object have to move along.
    Write("blueprints/Other.json", R"({"components": [{"component": "Blade"}]})");
    Ref<SceneObject> blueprint = Resources::MakeBlueprint(ParseJson(R"({"name": "a", "components": [
        {"component": "Blade", "tail": "end", "twin": "@Other", "wounds": [{"place": "end"}]}],
        "children": [{"name": "end", "components": [{"component": "Blade", "twin": "."}]}]})"));
    // Given a component, Instantiate copies its whole object with the children and returns the
    // matching component of the copy.
    Ref<Blade> copy = Scene::Instantiate(blueprint->Get<Blade>());
    // Differs from the blueprint's 10, so that the second copy shows whether values come from the
    // object in the scene.
    copy->speed = 77;
    // Objects in the scene can be copied, too, not only blueprints.
    Ref<Blade> second = Scene::Instantiate(copy, Scene::Create("parent"));
    for (const Ref<Blade>& one : {copy, second}) {
        EXPECT_EQ(one->Name(), "a");
        EXPECT_EQ(one->tail, one->Object().Child(0));
        EXPECT_EQ(one->wounds[0].place, one->tail);
        EXPECT_EQ(one->tail->Get<Blade>()->twin, one);
        EXPECT_EQ(one->twin, Resources::Blueprint<Blade>("Other"));
    }
    EXPECT_EQ(second->speed, 77);
    EXPECT_EQ(second->Object().Parent()->Name(), "parent");

    // The copy may even become a child of a part of the original.
    Ref<SceneObject> inner = Scene::Instantiate(&copy->Object(), copy->tail);
    EXPECT_EQ(inner->Path(), "a/end/a");
    EXPECT_EQ(inner->Children().size(), 1u);
}

TEST_F(Content, ABlueprintCanExtendAnother) {
    Write("blueprints/weapons/Thrown.json", R"({
        "name": "Thrown", "layer": "Weapon", "tag": "old",
        "components": [{"component": "Blade", "speed": 1, "grip": "Bow", "tail": "end", "twin": "Thrown"},
                       {"component": "Blade", "speed": 2, "tail": "gone"}, {"component": "Blade", "speed": 3}],
        "children": [{"name": "end", "tag": "old end"}, {"name": "gone"}]})");
    // Entries are matched with those of the copied blueprint: children by name, components by
    // class and index, where no index means 0. Index 2 is removed, and index 3, one past the three
    // blades of "Thrown", adds a new one. So the speeds 1, 2, 3 become 10, 2, 4.
    Write("blueprints/weapons/Axe.json", R"({
        "copy": "weapons/Thrown", "tag": "new",
        "components": [{"component": "Blade", "speed": 10},
                       {"component": "Blade", "index": 1, "tail": "extra"},
                       {"component": "Blade", "index": 2, "remove": true},
                       {"component": "Blade", "index": 3, "speed": 4}],
        "children": [{"name": "extra"}, {"name": "gone", "remove": true},
                     {"name": "end", "position": [7], "children": [{"copy": "weapons/Thrown", "name": "inner"}]}]})");
    Ref<SceneObject> axe = Resources::Blueprint("weapons/Axe");
    // The name "Thrown" isn't taken over, although the layer is: the root is called after its own
    // file.
    EXPECT_EQ(axe->Name(), "Axe");
    EXPECT_EQ(axe->LayerName(), "Weapon");
    EXPECT_EQ(axe->Tag(), "new");
    std::vector<Ref<Blade>> blades = axe->GetAll<Blade>();
    ASSERT_EQ(blades.size(), 3u);
    EXPECT_EQ(blades[0]->speed, 10);
    EXPECT_EQ(blades[0]->grip, Grip::Bow);
    EXPECT_EQ(blades[0]->twin, blades[0]);  // its link "Thrown" still means its root, now called Axe
    EXPECT_EQ(blades[1]->speed, 2);
    // The copied link went to "gone", which this file removes. The entry for index 1 redirects it
    // to a child that exists just in this file.
    EXPECT_EQ(blades[1]->tail->Name(), "extra");
    EXPECT_EQ(blades[2]->speed, 4);
    ASSERT_EQ(axe->Children().size(), 2u);
    // Children from the copied blueprint keep their place, and new ones follow, so "end" comes
    // before "extra" although the file lists them the other way round.
    EXPECT_EQ(axe->Child(0)->Tag(), "old end");
    EXPECT_EQ(axe->Child(0)->LocalPosition().x, 7);
    EXPECT_EQ(axe->Child(1)->Name(), "extra");
    // The links of a blueprint that is copied into a child stay within that child.
    Ref<SceneObject> inner = axe->Find("end/inner");
    EXPECT_EQ(inner->Get<Blade>()->tail->Path(), "Axe/end/inner/end");
    EXPECT_EQ(inner->Get<Blade>()->twin->Object().Path(), "Axe/end/inner");
}

TEST_F(Content, BlueprintsMayNameEachOther) {
    // Reading A meets the link to B, and B is itself built from A. Both must end up complete: B
    // takes the speed 1 from A but has its own twin.
    Write("blueprints/A.json", R"({"components": [{"component": "Blade", "twin": "@B", "speed": 1}]})");
    Write("blueprints/B.json", R"({"copy": "A", "components": [{"component": "Blade", "twin": "@A"}]})");
    Ref<Blade> a = Resources::Blueprint<Blade>("A"), b = Resources::Blueprint<Blade>("B");
    EXPECT_EQ(a->twin, b);
    EXPECT_EQ(b->twin, a);
    EXPECT_EQ(b->speed, 1);

    // C needs D, and D needs C while C is still being read. The error is logged once, for D, where
    // the circle closes, and C still gets its own tag.
    Write("blueprints/C.json", R"({"copy": "D", "tag": "c"})");
    Write("blueprints/D.json", R"({"copy": "C", "tag": "d"})");
    EXPECT_EQ(Resources::Blueprint("C")->Tag(), "c");
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("blueprints/D.json"), HasSubstr("copy itself"))));
}

TEST_F(Content, ComplaintsNameFileAndPlace) {
    struct Case {
        // `place` is a piece of text that must occur in a message: a line number, a key or value,
        // or the path to the damaged entry.
        const char *text, *place;
    };
    // Indices in a path count from 0, so "wounds/1/place" is the second wound; the empty first one
    // is valid and keeps its defaults. "Balance" is registered but no component, and the twin
    // "end" is an object that exists but has no Blade.
    for (const Case& c : std::initializer_list<Case>{
             {R"({"name": )", "line 1"},
             {"", "line 1"},
             {"null", "only null"},
             {"[]", "an object"},
             {R"({"nam": "a"})", "\"nam\""},
             {R"({"name": 3})", "name"},
             {R"({"layer": "Wepon"})", "Wepon"},
             {R"({"position": ["a"]})", "position"},
             {R"({"scale": [1, 2, 3, 4]})", "scale"},
             {R"({"components": {}})", "components"},
             {R"({"components": [{"speed": 3}]})", "components"},
             {R"({"components": [{"component": "Blad"}]})", "components/Blad"},
             {R"({"components": [{"component": "Balance"}]})", "components/Balance"},
             {R"({"components": [{"component": "Blade", "remove": true}]})", "components/Blade"},
             {R"({"components": [{"component": "Blade", "sped": 3}]})", "X/Blade/sped"},
             {R"({"components": [{"component": "Blade", "speed": "fast"}]})", "X/Blade/speed"},
             {R"({"components": [{"component": "Blade", "grip": "Foot"}]})", "X/Blade/grip"},
             {R"({"components": [{"component": "Blade", "wounds": [{}, {"place": "end"}]}]})",
              "wounds/1/place"},
             {R"({"components": [{"component": "Blade", "twin": "end"}], "children": [{"name": "end"}]})",
              "twin"},
             {R"({"components": [{"component": "Blade", "balance": "Nothing"}]})", "Nothing.json"},
             {R"({"children": [3]})", "children/0"},
             {R"({"children": [{"name": "a", "remove": true}]})", "children/a"},
             {R"({"copy": 3})", "copy"},
             {R"({"copy": "Nobody"})", "Nobody"},
         }) {
        SCOPED_TRACE(c.text);
        Write("blueprints/X.json", c.text);
        // Without this, the blueprint X of the round before would be returned and the new text not
        // read.
        Resources::Clear();
        Resources::Blueprint("X");
        Resources::Blueprint("X");  // must not log the errors again
        std::vector<std::string> errors = TakeErrors();
        ASSERT_GE(errors.size(), 1u);
        // One mistake may give two messages, and file and place may stand in different ones. That
        // is why the two checks below look through the whole list separately.
        EXPECT_LE(errors.size(), 2u);
        EXPECT_THAT(errors, testing::Contains(HasSubstr(folder / "blueprints/X.json")));
        EXPECT_THAT(errors, testing::Contains(HasSubstr(c.place)));
    }
    EXPECT_FALSE(Resources::Blueprint("Missing"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(folder / "blueprints/Missing.json")));
}

TEST_F(Content, SettingsAreSharedAndTyped) {
    // Settings may form circles: Balance leads to One and back, and One leads to Thing, whose
    // Blade leads to One again. Each link must reach the one shared object.
    Write("settings/Balance.json", R"({"power": 3, "next": "levels/One"})");
    Write("settings/levels/One.json", R"({"class": "FineBalance", "fineness": 0.5, "next": "Balance",
                                          "thing": "@Thing"})");
    Write("blueprints/Thing.json", R"({"components": [{"component": "Blade", "balance": "levels/One"}]})");
    // Without a name, the file is the one called after the class, settings/Balance.json.
    Ref<Balance> balance = Resources::Settings<Balance>();
    ASSERT_TRUE(balance);
    EXPECT_EQ(balance->power, 3);
    EXPECT_EQ(balance->next->Name(), "One");
    EXPECT_EQ(balance->next->Path(), "levels/One");
    EXPECT_EQ(balance->next->next, balance);
    EXPECT_EQ(Resources::Settings<FineBalance>("levels/One")->fineness, 0.5f);
    EXPECT_EQ(balance->next->thing->Get<Blade>()->balance, balance->next);
    // A copy of an object shares its settings with the original; they aren't copied along.
    EXPECT_EQ(Scene::Instantiate(balance->next->thing)->Get<Blade>()->balance, balance->next);

    // The file exists and holds a Balance, which is no FineBalance: the result is empty, and the
    // error names both the file and the wanted class.
    EXPECT_FALSE(Resources::Settings<FineBalance>("Balance"));
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("Balance.json"), HasSubstr("FineBalance"))));
    EXPECT_FALSE(Resources::Settings<Balance>("levels/Two"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("settings/levels/Two.json")));
}

TEST_F(Content, LayoutsAreBlueprintsToo) {
    // The map keeps each layout under its name, so that asking twice gives the same blueprint.
    Resources::SetLayoutLoader([](const std::string& name) {
        static std::map<std::string, Ref<SceneObject>> made;
        Ref<SceneObject>& layout = made[name];
        if (!layout) {
            layout = Resources::NewBlueprint(name);
            // A child created below a blueprint belongs to the blueprint. So its Blade doesn't run
            // here, but does in a copy in the scene.
            Scene::Create("button", layout)->Add<Blade>();
        }
        return layout;
    });
    Write("blueprints/A.json", R"({"components": [{"component": "Blade", "tail": "@ui/Game"}]})");
    Ref<SceneObject> game = Resources::Blueprint<Blade>("A")->tail;
    EXPECT_EQ(game->Child(0)->Name(), "button");
    EXPECT_TRUE(game->Child(0)->IsBlueprint());
    EXPECT_FALSE(game->Child(0)->IsLive());
    EXPECT_FALSE(game->Child(0)->Get<Blade>()->IsRunning());
    EXPECT_TRUE(Scene::Instantiate(game)->Child(0)->Get<Blade>()->IsRunning());
}

TEST_F(Content, CheckingReadsEverything) {
    Write("blueprints/a/Good.json", "{}");
    Write("settings/Balance.json", "{}");
    // A list instead of an object is accepted in the settings folder, while a blueprint that is a
    // list is an error.
    Write("settings/Table.json", "[1, 2]");
    EXPECT_EQ(Resources::CheckAll(), 0);
    Write("blueprints/a/Bad.json", R"({"tag": 1, "layer": "x"})");
    Write("settings/levels/Bad.json", R"({"class": "FineBalance", "power": "much"})");
    Write("settings/levels/Worse.json", "{");
    // Two errors in the blueprint (tag and layer), one for the power that is no number, and one
    // for the file that breaks off: 2 + 1 + 1 = 4. So reading goes on after an error, in the same
    // file and in the next.
    EXPECT_EQ(Resources::CheckAll(), 4);
    EXPECT_EQ(TakeErrors().size(), 4u);
}

}  // namespace
