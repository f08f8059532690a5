#pragma once
// What answers touches. Only these catch them; pictures and texts let them pass.

#include "engine/ui/Graphic.h"

class ScrollView;

// Catches touches on its rectangle, but for a hole in its middle. By itself it only keeps them from what is
// below.
class TouchTarget : public Component {
public:
    FIELDS(TouchTarget, Component, hole)
    Vector2 hole{0};
    bool Catches(Vector2 screen) const;

    virtual void TouchBegan(int /*finger*/, Vector2 /*screen*/) {}
    virtual void TouchMoved(int /*finger*/, Vector2 /*screen*/) {}
    virtual void TouchEnded(int /*finger*/, Vector2 /*screen*/, bool /*inside*/) {}
    virtual void TouchCancelled(int /*finger*/) {}  // a drag took over, or it went away
};

// While it is held, the piece on its object shows its pressed look, and all that lies on it sinks along.
class Button : public TouchTarget {
public:
    FIELDS(Button, TouchTarget, interactable, sound, call)
    Event<> OnClick;  // pressed and released on it, without a drag taking over
    Event<> OnPress, OnRelease;
    bool IsInteractable() const;  // also as the groups around it have it
    void SetInteractable(bool value) { interactable = value; }
    bool IsPressed() const { return isPressed; }
    void SetPressed(bool pressed);  // as if a finger did it; no click follows
    void Click();                   // as a player would; nothing when it can't be pressed
    std::string sound = "button";   // "" is silence
    std::string call;               // a method of the nearest component above that has it

    void TouchBegan(int finger, Vector2 screen) override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;
    void TouchCancelled(int finger) override;
    void OnDisable() override;

    static inline Event<const Button&> OnAnyClick;  // before the button's own work
    // The sound front end takes the keys of pressed buttons here.
    static inline Event<const std::string&> OnSound;

protected:
    virtual void Clicked() {}

private:
    friend class CanvasKeeper;
    // How far the cardboard and what lies on it stand above their places, in its own pixels.
    struct Lift {
        float piece = 0, content = 0;
        bool looksPressed = false;
    };
    Lift LiftNow() const;

    bool interactable = true, isPressed = false;
    double releasedAt = -1;  // real time
};

// Inside a class, below FIELDS: its methods that buttons may name in the `call` of a layout.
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
    void SetSilently(bool on) { isOn = on; }
    Event<bool> OnChanged;

protected:
    void Clicked() override { SetOn(!isOn); }

private:
    bool isOn = false;
};

// Moves the right end of one element and the place of another to its value.
class Slider : public Component {
public:
    FIELDS(Slider, Component, value, fillRect, handleRect)
    float Value() const { return value; }
    void SetValue(float newValue);  // 0 to 1

private:
    float value = 1;
    Ref<Element> fillRect, handleRect;
};

// Its first child is what moves. Nothing is cut off at its edge.
class ScrollView : public TouchTarget {
public:
    FIELDS(ScrollView, TouchTarget, horizontal, vertical, isBound, decelerationRate)
    Ref<Element> Content() const;
    Ref<Element> Viewport() const { return Get<Element>(); }
    bool horizontal = true, vertical = false;
    bool isBound = true;                 // comes back when it is drawn beyond its ends
    float decelerationRate = 0.135f;     // of its speed that is left after a second
    Vector2 NormalizedPosition() const;  // 0 left and bottom; 0 when there is nothing to scroll
    void SetNormalizedPosition(Vector2 position);
    Vector2 Velocity() const { return velocity; }
    void SetVelocity(Vector2 newVelocity) { velocity = newVelocity; }
    void StopMovement() { velocity = Vector2(0); }
    bool IsDragging() const { return isDragging; }
    Event<> OnDragBegin, OnDragEnd;
    Event<Vector2> OnTap;  // on nothing inside; where on the screen

    void OnFrame() override;
    void OnDisable() override;
    void TouchMoved(int finger, Vector2 screen) override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;
    void TouchCancelled(int finger) override;
    // A finger that began here or on something inside has moved far enough.
    virtual void DragBegan(Vector2 screen);
    virtual void DragEnded();

private:
    struct Ends {
        Vector2 low, high;  // how far the content's ends stand out beyond those of the view
    };
    Ends EndsNow() const;
    Vector2 WayBack() const;
    void MoveBy(Vector2 way);
    bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }

    Vector2 velocity{0}, fingerStart{0}, contentStart{0}, last{0};
    bool isDragging = false;
};

namespace Ui {
// Whether a canvas element catches touches at this point of the screen: no aiming starts there.
bool IsOverUi(Vector2 screen);
// The element that would catch it.
Ref<TouchTarget> TargetAt(Vector2 screen);
void DispatchTouches();  // the frame calls it, before anything else sees them
void LayOut();
void Draw(DrawList& list);

// "Game/pauseButton": by the names of live elements, the topmost first, gaps allowed.
Ref<Element> FindElement(std::string_view path);
// Taps the middle of an element; false, and why, when a player couldn't.
bool Press(std::string_view path, std::string& why);
Json Dump();  // [{"path", "text", "x", "y", "width", "height", "touchable"}]
}  // namespace Ui
