#pragma once
// What answers touches. Only these and blockers catch them; pictures and texts let them pass.

#include "engine/ui/Element.h"

// Catches touches on its rectangle, but for a hole in its middle.
class TouchTarget : public Component {
public:
    static void Describe(Class<TouchTarget>& c);
    Vector2 hole{0};

    virtual void TouchBegan(int /*finger*/, Vector2 /*screen*/) {}
    virtual void TouchMoved(int /*finger*/, Vector2 /*screen*/) {}
    virtual void TouchEnded(int /*finger*/, Vector2 /*screen*/, bool /*inside*/) {}
    virtual void TouchCancelled(int /*finger*/) {}  // a drag took over, or it went away
    void OnDisable() override;
};

class Button : public TouchTarget {
public:
    static void Describe(Class<Button>& c);
    Event<> OnClick;  // pressed and released on it, without a drag taking over
    Event<> OnPress, OnRelease;
    bool IsInteractable() const;
    void SetInteractable(bool value);
    bool IsPressed() const { return isPressed; }
    void Click();  // as a player would; nothing when it can't be pressed
    std::string sound = "button";
    std::string call;  // a method of the nearest component above that has it

    void TouchBegan(int finger, Vector2 screen) override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;
    void TouchCancelled(int finger) override;

    // The sound front end takes the keys of pressed buttons here.
    static Event<const std::string&> OnSound;

private:
    bool interactable = true, isPressed = false;
};

class Toggle : public Button {
public:
    static void Describe(Class<Toggle>& c);
    bool IsOn() const { return isOn; }
    void SetOn(bool on);  // raises OnChanged on a real change
    void SetSilently(bool on);
    Event<bool> OnChanged;

private:
    bool isOn = false;
};

class Slider : public Component {
public:
    static void Describe(Class<Slider>& c);
    float Value() const { return value; }
    void SetValue(float newValue);  // 0 to 1

private:
    float value = 0;
    Ref<Element> fillRect, handleRect;
};

// Its first child is what moves. Nothing is cut off at its edge.
class ScrollView : public TouchTarget {
public:
    static void Describe(Class<ScrollView>& c);
    Ref<Element> Content() const;
    Ref<Element> Viewport() const;
    bool horizontal = true, vertical = false;
    float decelerationRate = 0.135f;     // of its speed that is left after a second
    Vector2 NormalizedPosition() const;  // 0 left and bottom; 0 when there is nothing to scroll
    void SetNormalizedPosition(Vector2 position);
    Vector2 Velocity() const { return velocity; }
    void SetVelocity(Vector2 newVelocity) { velocity = newVelocity; }
    void StopMovement() { velocity = Vector2(0); }
    Event<> OnDragBegin, OnDragEnd;

    void OnFrame() override;
    void TouchBegan(int finger, Vector2 screen) override;
    void TouchMoved(int finger, Vector2 screen) override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;

private:
    Vector2 velocity{0}, last{0};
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

// "Game/pauseButton": by the names of live elements, the last one first, gaps allowed.
Ref<Element> FindElement(std::string_view path);
// Taps the middle of an element; false, and why, when a player couldn't.
bool Press(std::string_view path, std::string& why);
Json Dump();  // [{"path", "text", "x", "y", "width", "height", "touchable"}]
}  // namespace Ui
