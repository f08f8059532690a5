// Collects the elements of the canvas from back to front, for drawing, touches and scripts.

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Clock.h"
#include "engine/host/Screen.h"
#include "engine/input/Input.h"
#include "engine/render/DrawList.h"
#include "engine/ui/CanvasKeeper.h"

namespace {

constexpr float DRAG_FROM = 10;  // pixels that a finger moves before it scrolls instead of pressing

// A finger on the canvas, and the target that gets its touches.
struct Held {
    // Identifies the finger in later touches. `fingers` holds at most one entry for it.
    int finger;
    // Stays at the first position, so that the drag distance is measured from there and not from
    // the last move.
    Vector2 start;
    // Changes to the scroll view when a drag begins. It can become empty while the finger is down,
    // so it is checked before each use.
    Ref<TouchTarget> target;
    Ref<ScrollView> scroll;  // the scroll view around the target, or the target itself
    bool isDragging = false;
};
// Holds only fingers that began on a target. The moves and the release of other fingers are
// ignored.
std::vector<Held> fingers;
Ref<TouchTarget> hovered;
// The last release that wasn't a drag. IsIntentional compares new touches with it.
struct {
    Vector2 place;
    Ref<TouchTarget> target;
    double time = -INFINITE;  // real time
} lastClick;

// Registers the layout with the scene while the program starts. The comma expression yields true,
// only so that the call can initialize a constant.
[[maybe_unused]] const bool isAdded = (Scene::AddWork(Scene::Phase::Layout, 0, Ui::LayOut), true);

}  // namespace

// --------------------------------------------------------------------------------------------- drawing order

void CanvasKeeper::Gather(const SceneObject& object, Item around, std::vector<Item>& items) {
    // `around` is a copy that collects what applies to this object and all below it, so changes
    // made here don't reach its siblings. An object that isn't live hides everything below it.
    if (!object.IsLive()) return;
    around.element = nullptr;
    // The shift for the children, kept apart from that of the object itself: a pressed button can
    // move its image and its content by different distances.
    Vector2 inside = around.shift;
    for (Component* component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (&component->Type() == &ClassOf<Element>()) {
            around.element = static_cast<Element*>(component);
        } else if (auto* group = dynamic_cast<CanvasGroup*>(component)) {
            around.alpha *= group->Alpha();
            // Only the outermost group below full alpha is drawn as a fade. The alpha of groups
            // inside it is just multiplied into `around.alpha`.
            if (!around.fading && group->Alpha() < 1) around.fading = group;
            around.catchesTouches &= group->blocksTouches;
        } else if (auto* canvas = dynamic_cast<Canvas*>(component)) {
            around.order = canvas->Order();
        } else if (auto* follower = dynamic_cast<SkeletonFollower*>(component)) {
            if (!follower->IsShown()) return;
        } else if (auto* aside = dynamic_cast<DrawOffset*>(component)) {
            around.shift += aside->Shift();
            inside += aside->Shift();
        } else if (auto* button = dynamic_cast<Button*>(component)) {
            const Button::Lift lift = button->LiftNow();
            // The object's own y axis, so that the lift follows its rotation and scale.
            const Vector2 up(object.ToWorld()[1]);
            inside += up * lift.content;
            around.shift += up * lift.piece;
            if (Ref<Image> image = object.Get<Image>()) image->isPressed = lift.looksPressed;
        }
    }
    // Added before its children, which puts a parent behind them and earlier siblings behind later
    // ones.
    if (around.element) items.push_back(around);
    around.shift = inside;
    for (const SceneObject* child : object.Children()) Gather(*child, around, items);
}

std::vector<CanvasKeeper::Item> CanvasKeeper::InOrder(std::vector<Item> items) {
    // The sort must be stable: elements with the same order have to keep their places in the
    // hierarchy, or children could end up behind their parents.
    std::stable_sort(items.begin(), items.end(),
                     [](const Item& a, const Item& b) { return a.order < b.order; });
    return items;
}

// Starts with default values at `top`, so the groups, canvases and shifts above it have no effect.
std::vector<CanvasKeeper::Item> CanvasKeeper::Gather(const SceneObject& top) {
    std::vector<Item> items;
    Gather(top, {}, items);
    return InOrder(std::move(items));
}

std::vector<CanvasKeeper::Item> CanvasKeeper::Gather() {
    std::vector<Item> items;
    // Objects with a WorldCanvas aren't part of the screen's canvas, so they get neither its
    // drawing nor its touches.
    for (const SceneObject* root : Scene::Roots())
        if (Element::Of(*root) && !root->Get<WorldCanvas>()) Gather(*root, {}, items);
    return InOrder(std::move(items));
}

// --------------------------------------------------------------------------------------------------- drawing

void CanvasKeeper::Draw(DrawList& list, const std::vector<Item>& items, const Matrix4* view) {
    Vector2 shift(0);
    if (view) list.View(*view);
    const CanvasGroup* fading = nullptr;
    // Fades don't nest: the open one is closed before the next begins. If the sorting puts other
    // elements between those of a group, the group fades in several parts.
    auto fade = [&](const CanvasGroup* group) {
        if (group == fading) return;
        if (fading) list.EndFade();
        if (group) list.BeginFade(group->Alpha());
        fading = group;
    };
    for (const Item& item : items) {
        // Also keeps the division below from dividing by 0, since the item's alpha includes that
        // of its fading group.
        if (item.alpha <= 0) continue;
        fade(item.fading);
        // The fade already applies the alpha of its group, so it is taken out here. With an outer
        // group at 0.5 and an inner one at 0.4, the item has 0.2 and is drawn with 0.4 inside a
        // fade of 0.5.
        const float alpha = fading ? item.alpha / fading->Alpha() : item.alpha;
        for (Component* component : item.element->Object().Components()) {
            auto* graphic = dynamic_cast<Graphic*>(component);
            if (!graphic || !graphic->IsRunning()) continue;
            if (view && item.shift != shift) {
                shift = item.shift;
                list.View(glm::translate(*view, Vector3(shift, 0)));
            }
            TryRun("an element", [&] { graphic->Draw(list, *item.element, alpha); });
        }
    }
    fade(nullptr);
}

void Ui::Draw(DrawList& list) {
    // The canvas has its origin in the middle of the screen: at 1920 x 1080, everything moves by
    // (960, 540).
    const Matrix4 view = glm::translate(Matrix4(1), Vector3(Host::ScreenSize() * 0.5f, 0));
    CanvasKeeper::Draw(list, CanvasKeeper::Gather(), &view);
}

// Runs in the layout phase, and also before touches, Press and Dump, which need current positions.
// The remembered size starts at 0, so the first call with a real size marks all canvases.
void Ui::LayOut() {
    static Vector2 screen(0);
    if (screen != Host::ScreenSize())
        for (const SceneObject* root : Scene::Roots())
            if (Element* element = Element::Of(*root)) element->MarkForLayout();
    screen = Host::ScreenSize();
    CanvasKeeper::UpdateAllLayouts();
}

// --------------------------------------------------------------------------------------------------- touches

Ref<TouchTarget> CanvasKeeper::TargetAt(const std::vector<Item>& items, Vector2 screen) {
    // Goes from front to back, so the first hit is the topmost target. Elements without a target
    // let touches through to what is below them.
    for (auto item = items.rbegin(); item != items.rend(); ++item) {
        if (!item->catchesTouches) continue;
        for (Component* component : item->element->Object().Components()) {
            auto* target = dynamic_cast<TouchTarget*>(component);
            // A disabled button still blocks touches for what is below it.
            bool isThere = target && (target->IsRunning() || dynamic_cast<Button*>(target));
            if (isThere && target->HitTest(screen)) return target;
        }
    }
    return {};
}

Ref<TouchTarget> CanvasKeeper::Hovered() {
    return hovered;
}

// Gathers the whole canvas on each call. To test many points, gather once and use
// CanvasKeeper::TargetAt, as Dump does.
Ref<TouchTarget> Ui::TargetAt(Vector2 screen) {
    return CanvasKeeper::TargetAt(CanvasKeeper::Gather(), screen);
}

bool Ui::IsOverUi(Vector2 screen) {
    return bool(TargetAt(screen));
}

// Returns false for a tap that the player didn't mean: the second one of a double click, if the first has
// brought a new element under the finger. Taps in the same scroll view always count, as the player may be
// paging through its items.
static bool IsIntentional(const Touch& touch, const Ref<TouchTarget>& target) {
    constexpr double SECONDS = 0.4;
    constexpr float APART = 20;                              // pixels
    if (Clock::RealTime() < lastClick.time) lastClick = {};  // the clock was reset for another game
    const Ref<ScrollView> strip = target->Object().GetAbove<ScrollView>();
    // True if both taps were in the same scroll view, even on different items.
    const bool isNext =
        strip && lastClick.target && lastClick.target->Object().GetAbove<ScrollView>() == strip;
    // If a tap opens a popup and another follows 0.2 s later and 5 pixels away on a button of the
    // popup, no condition holds and the tap is dropped. The time counts from the last release to
    // this press.
    return target == lastClick.target || isNext || Clock::RealTime() - lastClick.time >= SECONDS ||
           Distance(touch.position, lastClick.place) >= APART;
}

static void Begin(const Touch& touch) {
    Ref<TouchTarget> target = Ui::TargetAt(touch.position);
    if (!target || !IsIntentional(touch, target)) return;
    for (const Held& other : fingers)
        if (other.target == target) return;  // each target follows only one finger
    // If the target is a scroll view itself, it is used for scrolling. Otherwise the loop below
    // takes the first running one above it, if any.
    Held held{touch.finger, touch.position, target, target.As<ScrollView>()};
    for (const Ref<ScrollView>& above : target->Object().GetAllAbove<ScrollView>())
        if (!held.scroll && above->IsRunning()) held.scroll = above;
    if (held.scroll) held.scroll->StopMovement();
    // Must come before the new entry is added: the search in DispatchTouches takes the first match
    // and would find the old one.
    std::erase_if(fingers,
                  [&touch](const Held& old) { return old.finger == touch.finger; });  // its release was lost
    fingers.push_back(held);
    target->TouchBegan(touch.finger, touch.position);
}

static void Move(Held& held, Vector2 position) {
    const Vector2 way = glm::abs(position - held.start);
    // Only directions in which the view scrolls count. In a vertical list, a move by (30, 5)
    // remains a press, while one by (0, 12) starts a drag.
    const bool isFar = held.scroll && ((held.scroll->horizontal && way.x > DRAG_FROM) ||
                                       (held.scroll->vertical && way.y > DRAG_FROM));
    if (isFar && !held.isDragging) {
        held.isDragging = true;
        Ref<ScrollView> scroll = held.scroll;
        if (held.target != scroll.Get()) held.target->TouchCancelled(held.finger);
        // Cancelling the touch runs code of the target, which may have destroyed the scroll view.
        if (!scroll) return;
        held.target = scroll;
        scroll->DragBegan(position);
    }
    if (held.target) held.target->TouchMoved(held.finger, position);
}

void Ui::DispatchTouches() {
    LayOut();  // screens may have opened at the end of the last frame
    hovered = nullptr;
    if (Input::IsMouse() && !Input::IsPointerHeld()) hovered = TargetAt(Input::PointerPosition());
    // Loops over a copy, because handlers may send new touches.
    for (const Touch& touch : std::vector(Input::Touches())) {
        if (touch.phase == TouchPhase::Began) {
            TryRun("a touch", [&] { Begin(touch); });
            continue;
        }
        auto held = std::find_if(fingers.begin(), fingers.end(),
                                 [&](const Held& one) { return one.finger == touch.finger; });
        if (held == fingers.end()) continue;
        if (touch.phase == TouchPhase::Moved && held->target) {
            TryRun("a touch", [&] { Move(*held, touch.position); });
        } else if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            // Copied and removed before the target is told, so its handler finds the finger
            // released and can't invalidate an entry that is still in use.
            const Held over = *held;
            fingers.erase(held);
            if (!over.target) continue;
            // Drags aren't remembered, so a tap right after scrolling isn't taken for a double
            // click.
            if (!over.isDragging) lastClick = {touch.position, over.target, Clock::RealTime()};
            TryRun("a touch", [&] {
                if (touch.phase == TouchPhase::Cancelled)
                    over.target->TouchCancelled(touch.finger);
                else
                    over.target->TouchEnded(touch.finger, touch.position,
                                            TargetAt(touch.position) == over.target);
            });
        }
    }
}

// --------------------------------------------------------------------------------------------------- scripts

static bool MatchesName(const SceneObject& object, std::string_view name) {
    if (object.Name() == name) return true;
    const Element* element = Element::Of(object);
    if (!element) return false;
    const std::vector<std::string> names = Split(element->Names(), ' ');
    return std::find(names.begin(), names.end(), name) != names.end();
}

// The last name must fit the element, and the others must fit objects above it in the same order,
// with gaps allowed: "Shop/Buy" finds Shop/Panel/Buy. If several elements fit, the frontmost one
// wins.
Ref<Element> Ui::FindElement(std::string_view path) {
    const std::vector<std::string> names = Split(path, '/', false);
    const std::vector<CanvasKeeper::Item> items = CanvasKeeper::Gather();
    for (auto item = items.rbegin(); item != items.rend() && !names.empty(); ++item) {
        if (!MatchesName(item->element->Object(), names.back())) continue;
        std::size_t left = names.size() - 1;
        for (Ref<SceneObject> at = item->element->Object().Parent(); at && left > 0; at = at->Parent())
            if (MatchesName(*at, names[left - 1])) --left;
        if (left == 0) return const_cast<Element*>(item->element);
    }
    return {};
}

bool Ui::Press(std::string_view path, std::string& why) {
    LayOut();
    Ref<Element> element = FindElement(path);
    if (!element) return why = Format("there is no element {}", path), false;
    const Vector2 middle = element->ToScreen(element->LocalRect().Center());
    if (!Rect{Vector2(0), Host::ScreenSize()}.Contains(middle))
        return why = Format("{} isn't on the screen", path), false;
    Ref<TouchTarget> target = TargetAt(middle);
    if (!target) return why = Format("{} doesn't react to touches", path), false;
    // The path may name a part of the button, such as its label, or a panel that has the button at
    // its center. Both count as the button.
    const bool isIt =
        target->Object().IsBelow(element->Object()) || element->Object().IsBelow(target->Object());
    if (!isIt) return why = Format("{} is covered by {}", path, target->Object().Path()), false;
    Ref<Button> button = target.As<Button>();
    if (!button) return why = Format("{} isn't a button", path), false;
    if (!button->IsInteractable()) return why = Format("{} is disabled", path), false;
    // Otherwise IsIntentional could drop the press when a script presses two buttons in quick
    // succession.
    lastClick = {};  // so that this press isn't taken for a double click
    Input::SendTouch(0, TouchPhase::Began, middle);
    Input::SendTouch(0, TouchPhase::Ended, middle);
    return true;
}

// The path of an object. Leaves out the canvas and its areas, which contain all screens and popups.
static std::string NamedPath(const SceneObject& object) {
    Ref<SceneObject> parent = object.Parent();
    if (!parent || !parent->Parent()) return "";
    // For Canvas/Screens/Shop/(unnamed)/Buy the result is "Shop/Buy": the top two levels return
    // "", and the unnamed object passes on the path above it. FindElement accepts such paths, as
    // it allows gaps.
    std::string above = NamedPath(*parent);
    if (object.Name().empty()) return above;
    return above.empty() ? object.Name() : above + "/" + object.Name();
}

Json Ui::Dump() {
    LayOut();
    Json all = Json::array();
    const Rect screen{Vector2(0), Host::ScreenSize()};
    const std::vector<CanvasKeeper::Item> items = CanvasKeeper::Gather();
    for (const CanvasKeeper::Item& item : items) {
        const SceneObject& object = item.element->Object();
        Ref<Button> button = object.Get<Button>();
        // The text of a button comes from a label below it. Such labels get no entry of their own,
        // so each button appears once with its text.
        Ref<Label> label = button ? object.GetBelow<Label>() : object.Get<Label>();
        const bool isPartOfButton = !button && object.GetAbove<Button>();
        // Leaves out what is invisible, and anything that is neither a button nor a label with
        // text.
        if (item.alpha <= 0 || isPartOfButton || (!button && (!label || label->Text().empty()))) continue;
        const Vector2 middle = item.element->ToScreen(item.element->LocalRect().Center());
        const std::array<Vector2, 4> corners = item.element->WorldCorners();
        all.push_back({{"path", NamedPath(object)},
                       {"text", label ? label->Text() : ""},
                       {"x", std::round(middle.x)},
                       {"y", std::round(middle.y)},
                       {"width", std::round(Distance(corners[0], corners[3]))},
                       {"height", std::round(Distance(corners[0], corners[1]))},
                       {"touchable", button && button->IsInteractable() && screen.Contains(middle) &&
                                         CanvasKeeper::TargetAt(items, middle) == button.Get()}});
    }
    return all;
}
