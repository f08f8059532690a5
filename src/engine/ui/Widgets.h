#pragma once
// Elements that react to touches. Only these catch touches: images and texts let them pass through.

#include "engine/ui/Graphic.h"

class ScrollView;

// Catches touches on its rectangle, except for a hole of the given size in the middle. This base class only
// keeps touches from what is below.
class TouchTarget : public Component {
public:
    FIELDS(TouchTarget, Component, hole)
    Vector2 hole{0};
    bool HitTest(Vector2 screen) const;

    virtual void TouchBegan(int /*finger*/, Vector2 /*screen*/) {}
    virtual void TouchMoved(int /*finger*/, Vector2 /*screen*/) {}
    virtual void TouchEnded(int /*finger*/, Vector2 /*screen*/, bool /*inside*/) {}
    virtual void TouchCancelled(int /*finger*/) {}  // a drag took over, or the touch was cancelled
};

// While the button is held, its image shows the pressed piece, and everything on it sinks with it.
class Button : public TouchTarget {
public:
    FIELDS(Button, TouchTarget, interactable, sound, call)
    Event<> OnClick;  // pressed and released on it, without a drag taking over
    Event<> OnPress, OnRelease;
    bool IsInteractable() const;  // false also if a CanvasGroup around it disables its buttons
    void SetInteractable(bool value) { interactable = value; }
    bool IsPressed() const { return isPressed; }
    void SetPressed(bool pressed);  // as if a finger did it; no click follows
    void Click();                   // as if the player clicked it; does nothing unless IsInteractable()
    std::string sound = "button";   // played on a click; "": none
    std::string call;               // method that a click calls, on this object or the nearest parent
    bool ignoresDrags = false;      // true: no click if the finger is lifted far from where it touched

    void TouchBegan(int finger, Vector2 screen) override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;
    void TouchCancelled(int finger) override;
    void OnDisable() override;

    static inline Event<const Button&> OnAnyClick;  // raised before the button's own handlers
    // Raised with the key of a sound that should be played: the game's audio code subscribes to it.
    static inline Event<const std::string&> OnSound;

protected:
    virtual void Clicked() {}

private:
    friend class CanvasKeeper;
    // How far the button's image and the elements on it are drawn above their places, in unscaled pixels.
    struct Lift {
        float piece = 0, content = 0;
        bool looksPressed = false;
    };
    Lift LiftNow() const;

    bool interactable = true, isPressed = false;
    double releasedAt = -1;  // real time
    Vector2 pressedAt{0};    // where the touch began, on the screen
};

// Lists the methods of a class that a button's `call` may name in layouts. Stands in the class, below FIELDS:
//     CALLS(KestrevPauseScreen, Resume, Leave)
#define CALLS(TYPE, ...)                           \
    static void DescribeMore(auto& c) {            \
        CALLS_EXPAND(CALLS_ONE(TYPE, __VA_ARGS__)) \
    }
#define CALLS_ONE(TYPE, METHOD, ...)  \
    c.Method(#METHOD, &TYPE::METHOD); \
    __VA_OPT__(CALLS_NEXT CALLS_NOTHING(TYPE, __VA_ARGS__))
#define CALLS_NEXT() CALLS_ONE
#define CALLS_NOTHING ()
#define CALLS_EXPAND(...) CALLS_EXPAND3(CALLS_EXPAND3(CALLS_EXPAND3(__VA_ARGS__)))
#define CALLS_EXPAND3(...) CALLS_EXPAND2(CALLS_EXPAND2(CALLS_EXPAND2(__VA_ARGS__)))
#define CALLS_EXPAND2(...) __VA_ARGS__

class Toggle : public Button {
public:
    FIELDS(Toggle, Button, isOn)
    bool IsOn() const { return isOn; }
    void SetOn(bool on);  // raises OnChanged on a real change
    void SetWithoutEvent(bool on) { isOn = on; }
    Event<bool> OnChanged;

protected:
    void Clicked() override { SetOn(!isOn); }

private:
    bool isOn = false;
};

// Shows a value by moving the right edge of `fillRect` and all of `handleRect`.
class Slider : public Component {
public:
    FIELDS(Slider, Component, value, fillRect, handleRect)
    float Value() const { return value; }
    void SetValue(float newValue);  // 0 to 1

private:
    float value = 1;
    Ref<Element> fillRect, handleRect;
};

// Scrolls its first child. The content isn't clipped at the edges.
class ScrollView : public TouchTarget {
public:
    FIELDS(ScrollView, TouchTarget, horizontal, vertical, isBound, decelerationRate)
    Ref<Element> Content() const;
    Ref<Element> Viewport() const { return Get<Element>(); }
    bool horizontal = true, vertical = false;
    bool isBound = true;                 // springs back when it is dragged beyond its ends
    float decelerationRate = 0.135f;     // fraction of the speed that is left after a second
    Vector2 NormalizedPosition() const;  // 0 left and bottom; 0 when there is nothing to scroll
    void SetNormalizedPosition(Vector2 position);
    Vector2 Velocity() const { return velocity; }
    void SetVelocity(Vector2 newVelocity) { velocity = newVelocity; }
    void StopMovement() { velocity = Vector2(0); }
    bool IsDragging() const { return isDragging; }
    Event<> OnDragBegin, OnDragEnd;
    Event<Vector2> OnTap;  // a tap on the view, but on no element in it; screen position

    void OnFrame() override;
    void OnDisable() override;
    void TouchMoved(int finger, Vector2 screen) override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;
    void TouchCancelled(int finger) override;
    // Called when a touch on the view, or on an element in it, has moved far enough to scroll.
    virtual void DragBegan(Vector2 screen);
    virtual void DragEnded();

private:
    struct Overflow {
        Vector2 low, high;  // how far the content extends beyond the view at each end
    };
    Overflow MeasureOverflow() const;
    Vector2 WayBack() const;
    void MoveBy(Vector2 way);
    bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }

    Vector2 velocity{0}, fingerStart{0}, contentStart{0}, last{0};
    bool isDragging = false;
};

namespace Ui {
// True if an element catches touches at this point of the screen, so that no aiming starts there.
bool IsOverUi(Vector2 screen);
// The topmost target that catches touches at a point of the screen, or null.
Ref<TouchTarget> TargetAt(Vector2 screen);
void DispatchTouches();  // called every frame, before the game sees the touches
void LayOut();
void Draw(DrawList& list);

// Finds an element by a path of names, such as "Game/pauseButton". Parents may be left out. If several live
// elements match, returns the topmost.
Ref<Element> FindElement(std::string_view path);
// Taps the middle of an element. If a player couldn't press it, returns false and sets `why`.
bool Press(std::string_view path, std::string& why);
Json Dump();  // buttons and texts: [{"path", "text", "x", "y", "width", "height", "touchable"}]
}  // namespace Ui
