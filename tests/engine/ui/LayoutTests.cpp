// Positions of elements, and the fields that a layout fills.

#include "engine/Logged.h"
#include "engine/ui/CanvasTest.h"

namespace {

class ElementTest : public CanvasTest {};

// Positions count from the anchor and sizes are added to the distance between the anchors. With
// the anchors at the left and right edges, a width of -20 gives 1920 - 20 = 1900, from 10 to 1910.
// A height of 640 around 540 + 36 = 576 reaches from 256 to 896. A size of 0 takes that side from
// the piece, so the badge with [0, 80] is 60 wide and 80 high.
TEST_F(ElementTest, HangsOnItsAnchorsAndStretchesBetweenThem) {
    WritePiece("badge", {60, 40});
    const std::pair<const char*, const char*> cases[] = {
        {R"("size": [200, 100])", "860 490 1060 590"},
        {R"("anchor": [0, 1], "position": [98, -90], "size": [100, 60])", "48 960 148 1020"},
        {R"("anchor": [1, 0], "pivot": [1, 0], "size": [100, 60])", "1820 0 1920 60"},
        {R"("anchor": [0, 0, 1, 1])", "0 0 1920 1080"},
        {R"("anchor": [0, 0.5, 1, 0.5], "position": [0, 36], "size": [-20, 640])", "10 256 1910 896"},
        {R"("anchor": [0, 0, 0.5, 1], "pivot": [0, 0.5], "size": [30, 0])", "0 0 990 1080"},
        {R"("piece": "badge")", "930 520 990 560"},
        {R"("piece": "badge", "size": [0, 80])", "930 500 990 580"},
        {R"("size": [200, 100], "pivot": [0, 0], "scale": 0.5)", "960 540 1060 590"},
        {R"("size": [200, 100], "pivot": [0, 0], "scale": [-1, 1])", "760 540 960 640"},
        {R"("size": [200, 100], "angle": 90)", "910 440 1010 640"},
    };
    for (auto [json, place] : cases) {
        // The parent fills the screen, so the anchors of "it" refer to the screen's edges. Doubled
        // braces are literal braces in the format.
        Ref<SceneObject> shown =
            Show(Format("{{\"children\": [{{\"name\": \"it\", {}}}], "
                        "\"anchor\": [0, 0, 1, 1]}}",
                        json));
        EXPECT_EQ(Place("it"), place) << json;
        Scene::DestroyNow(shown);
        // Show uses the same layout name for every case, so the layout loaded before must be
        // forgotten, or the next case would test it again.
        Resources::Clear();
    }
}

// Rows count unscaled sizes and skip inactive children. With a gap of 10 the width is 100 + 10 +
// 50 + 10 + 30 = 200, although b is drawn 100 wide: its slot from 970 to 1020 has its centre at
// 995, so it covers 945 to 1045.
TEST_F(ElementTest, RowsAndColumnsGiveTheirChildrenPlaces) {
    const std::string three = R"("children": [
        {"name": "a", "size": [100, 10]}, {"name": "off", "size": [500, 10], "off": true},
        {"name": "b", "size": [50, 20], "scale": 2}, {"name": "c", "pivot": [0, 0.5], "size": [30, 10]}])";
    struct Case {
        const char *row, *self, *a, *b, *c;
    };
    // Aligned to the right, a row is filled from its right edge, so the first child is the
    // rightmost one. A column is filled from the top: from 590 down, a takes 10, and after a gap
    // of 5 the slot of b reaches from 575 to 555.
    const Case cases[] = {
        {R"("row": 10)", "860 540 1060 540", "860 535 960 545", "945 520 1045 560", "1030 535 1060 545"},
        {R"("row": 10, "pad": 20, "pivot": [0, 0.5])", "960 540 1200 540", "980 535 1080 545",
         "1065 520 1165 560", "1150 535 1180 545"},
        {R"("row": 0, "align": "left", "pad": 5, "size": [400, 0])", "760 540 1160 540", "765 535 865 545",
         "840 520 940 560", "915 535 945 545"},
        {R"("row": 0, "align": "right", "size": [400, 0])", "760 540 1160 540", "1060 535 1160 545",
         "985 520 1085 560", "980 535 1010 545"},
        {R"("column": 5, "size": [0, 100])", "960 490 960 590", "910 580 1010 590", "910 545 1010 585",
         "960 540 990 550"},
    };
    for (const Case& one : cases) {
        Ref<SceneObject> shown = Show(Format("{{\"name\": \"row\", {}, {}}}", one.row, three));
        EXPECT_EQ(Place("row"), one.self) << one.row;
        EXPECT_EQ(Place("row/a"), one.a) << one.row;
        EXPECT_EQ(Place("row/b"), one.b) << one.row;
        EXPECT_EQ(Place("row/c"), one.c) << one.row;
        Scene::DestroyNow(shown);
        Resources::Clear();
    }
}

// No frame runs between a change and the check, so positions must be worked out on demand. The
// panel covers 760 to 1160 and 440 to 640, which puts the centre of the corner element at (1160,
// 640).
TEST_F(ElementTest, PositionsAreUpToDateAfterEveryChange) {
    WritePiece("small", {20, 20});
    WritePiece("large", {60, 60});
    Show(R"({"name": "panel", "size": [400, 200], "children": [
        {"name": "corner", "anchor": [1, 1], "size": [20, 20]},
        {"name": "row", "row": 10, "children": [{"name": "first", "piece": "small"}, {"name": "second", "size": [20, 20]}]}]})");
    Ref<Element> panel = Ui::FindElement("panel"), corner = Ui::FindElement("corner");
    EXPECT_EQ(Place("corner"), "1150 630 1170 650");
    panel->SetSizeDelta({600, 200});
    EXPECT_EQ(Place("corner"), "1250 630 1270 650");
    corner->SetAnchor({0, 0});
    EXPECT_EQ(Place("corner"), "650 430 670 450");
    // The offsets are the lower left and upper right corners, counted from the anchor at (660,
    // 440). They set position and size together: 665 to 695 is 30 wide.
    corner->SetOffsets({5, 5}, {35, 25});
    EXPECT_EQ(Place("corner"), "665 445 695 465");

    // Moving the object moves its element, which then keeps its distance from the anchor.
    corner->Object().SetPosition({0, 0, 0});
    EXPECT_EQ(corner->AnchoredPosition(), Vector2(300, 100));
    // The panel's left edge moves to 560, and the kept distance of 300 puts the element's centre
    // at 860.
    panel->SetSizeDelta({800, 200});
    EXPECT_EQ(Place("corner"), "845 530 875 550");

    // The row grows from 20 + 10 + 20 = 50 to 60 + 10 + 20 = 90. It stays centred, so it starts at
    // 915, and the second child at 985.
    Ui::FindElement("first")->Get<Image>()->SetPiece("large");
    EXPECT_EQ(Place("second"), "985 530 1005 550");
    Ref<SceneObject> first = &Ui::FindElement("first")->Object();
    // An inactive child gives up its slot and its gap, which leaves the second child alone in the
    // centre. Below, moving the child to another parent must have the same effect.
    first->SetActive(false);
    EXPECT_EQ(Place("second"), "950 530 970 550");
    first->SetActive(true);
    first->SetParent(&panel->Object(), false);
    EXPECT_EQ(Place("second"), "950 530 970 550");
    EXPECT_EQ(Place("first"), "930 510 990 570");
}

// ------------------------------------------------------------------------------ fields that a layout fills

class Card : public Component {
public:
    // Connects the names used in layouts with the members. A layout can fill only what is listed
    // here.
    static void Describe(Class<Card>& c) {
        c.Extends<Component>();
        c.Field("button", &Card::button);
        c.Field("title", &Card::title);
    }
    Ref<Button> button;
    Ref<Label> title;
};
REGISTER(Card)

class BaseBoard : public Component {
public:
    // This class isn't registered itself. Its fields and OnDeal reach layouts through Board, which
    // extends it.
    static void Describe(Class<BaseBoard>& c) {
        c.Extends<Component>();
        c.Field("title", &BaseBoard::title);
        c.Field("cards", &BaseBoard::cards);
        c.Field("cardBlueprint", &BaseBoard::cardBlueprint);
        c.Field("color", &BaseBoard::color);
        c.Field("looks", &BaseBoard::looks);
        c.Method("OnDeal", &BaseBoard::OnDeal);
    }
    void OnDeal() { ++deals; }
    Ref<Label> title;
    std::vector<Ref<Card>> cards;
    Ref<Card> cardBlueprint;
    Color color;
    std::vector<TextStyle> looks;
    int deals = 0;
};
class Board : public BaseBoard {
public:
    static void Describe(Class<Board>& c) {
        c.Extends<BaseBoard>();
        c.Field("marker", &Board::marker);
        c.Field("step", &Board::step);
    }
    Ref<Element> marker;
    Vector3 step{0};
};
REGISTER(Board)

class LayoutTest : public CanvasTest {
protected:
    // The root of this layout is named after the field `button` and carries both Card and Button,
    // so a card finds its button on its own object.
    void SetUp() override {
        CanvasTest::SetUp();
        Write("Card",
              R"({"name": "button", "class": "Card", "touch": "button", "size": [50, 50], "children": [
            {"name": "title", "text": "Ace"}]})");
    }
};

TEST_F(LayoutTest, PutsElementsIntoTheFieldsThatTheyAreNamedAfter) {
    // The unregistered class "Missing" and the field "unknown" must not keep the rest from being
    // filled. The cards are listed in reverse, so that only the index in the name can put them in
    // order. "title marker" is one element with two names.
    Ref<Board> board = Show(R"({"class": "Board Missing", "children": [
        {"name": "holder", "children": [{"copy": "Card", "name": "cards[1]"}, {"copy": "Card", "name": "cards[0]"}]},
        {"name": "title marker", "text": "Whist"}, {"name": "title", "text": "never"},
        {"touch": "button", "call": "OnDeal", "name": "deal", "size": [9, 9], "position": [500, 0]}],
        "set": {"cardBlueprint": "Card", "color": "fire", "step": [1, 2], "looks": [{"ink": "paper", "shade": "fire_dark"}],
                "unknown": 3}})")
                           ->Get<Board>();
    // The field `title` gets the first element of that name, although this one is part of a card and the
    // board has a title of its own.
    ASSERT_TRUE(board && board->title);
    EXPECT_EQ(board->title->Text(), "Ace");
    ASSERT_EQ(board->cards.size(), 2u);
    EXPECT_EQ(board->cards[0]->Name(), "cards[0]");
    EXPECT_EQ(board->cards[1]->button, &*board->cards[1]->Get<Button>());
    EXPECT_EQ(board->marker->Get<Label>()->Text(), "Whist");
    // The value names a layout here, so the field gets a blueprint instead of an element on the
    // screen.
    ASSERT_TRUE(board->cardBlueprint);
    EXPECT_TRUE(board->cardBlueprint->Object().IsBlueprint());
    EXPECT_EQ(board->color, Layouts::Ink("fire"));
    // Two numbers fill x and y, and z becomes 0.
    EXPECT_EQ(board->step, Vector3(1, 2, 0));
    EXPECT_EQ(board->looks.at(0).shade, Layouts::Ink("fire_dark"));
    // The button lies 500 to the right of the centre: 960 + 500 = 1460.
    Tap({1460, 540});
    EXPECT_EQ(board->deals, 1);

    // The fields of a copy refer to the copy's own elements.
    Ref<Card> made = Scene::Instantiate(board->cardBlueprint, &board->Object());
    // If the references were taken over unchanged, the copy's button would still be the one of the
    // blueprint.
    EXPECT_EQ(&made->button->Object(), &made->Object());
    EXPECT_NE(made->title, board->title);
}

TEST_F(LayoutTest, CopiesOtherLayoutsAndLogsErrors) {
    Write("Base",
          R"({"name": "inner", "size": [10, 10], "class": "Board", "set": {"step": 1, "color": "fire"},
        "children": [{"name": "own"}]})");
    Ref<SceneObject> copy =
        Show(R"({"copy": "Base", "name": "outer", "size": [30, 10], "set": {"color": "slate"},
        "children": [{"name": "added"}]})");
    // The copied element keeps its old name behind the new one, so fields named after either can
    // find it.
    EXPECT_EQ(Element::Of(*copy)->Names(), "outer inner");
    EXPECT_EQ(Element::Of(*copy)->Size(), Vector2(30, 10));
    EXPECT_EQ(copy->Get<Board>()->color, Layouts::Ink("slate"));
    // The copy sets only the colour, so the step comes from the base, where the single number 1
    // fills x, y and z.
    EXPECT_EQ(copy->Get<Board>()->step, Vector3(1));
    EXPECT_EQ(copy->Child(1)->Name(), "added");

    // Each fault must be logged with the file's name and a telling word, and still yield an
    // object. The third one names an element after a Label field, although the element has no
    // text.
    const std::pair<const char*, const char*> faults[] = {
        {R"({"colour": 1})", "colour"},
        {R"({"class": "Board", "set": {"wrong": 1}})", "wrong"},
        {R"({"class": "Card", "children": [{"name": "title", "size": [1, 1]}]})", "title"},
        {R"({"class": "Card", "size": "large"})", "size"},
        {R"({"copy": "Faulty"})", "copy itself"},
    };
    for (auto [json, complaint] : faults) {
        // A new log for each case, so that a complaint about an earlier layout can't count for
        // this one.
        Logged log;
        Resources::Clear();
        EXPECT_TRUE(Show(json, "Faulty")) << json;
        EXPECT_TRUE(log.Has("Faulty.json") && log.Has(complaint)) << json;
    }
}

// What follows the bar in a text is an argument for {0}. Both the key and the argument go through
// the translator, which is why "number.3" becomes "Drei".
TEST_F(LayoutTest, TextsFollowTheLanguage) {
    Show(
        R"({"row": 0, "children": [{"name": "day", "text": "Day {0}|number.3"}, {"name": "plain", "text": "Day {0}"}]})");
    Ref<Label> day = Ui::FindElement("day")->Get<Label>(), plain = Ui::FindElement("plain")->Get<Label>();
    // SetText makes this a fixed text, which the translator must leave alone even though it equals
    // a known key.
    plain->SetText("Day {0}");
    EXPECT_EQ(day->Text(), "Day number.3");
    const float width = Ui::FindElement("day")->Size().x;
    Label::SetTranslator([](const std::string& key) {
        return key == "Day {0}" ? "{0}. Tag der langen Reise" : key == "number.3" ? "Drei" : key;
    });
    EXPECT_EQ(day->Text(), "Drei. Tag der langen Reise");
    EXPECT_EQ(plain->Text(), "Day {0}");
    EXPECT_GT(Ui::FindElement("day")->Size().x, width);
    day->SetKey("");
    EXPECT_EQ(day->Text(), "") << "an empty key must clear the text";
    // The translator belongs to all labels, so it would otherwise still be there in the next test.
    Label::SetTranslator({});
}

}  // namespace
