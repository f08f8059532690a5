#pragma once
// A small paper label that pops up above a fighter and rises: the damage of a hit, or the effect of an
// ability. Can be shown again and again.

#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"

class AmountFx : public Component {
public:
    FIELDS(AmountFx, Component, root, textView, duration, ease, targetPosition, fadeRenderers, fadeTMP, icon)

    void Show(int value, bool showIcon);     // the icon marks a killing hit
    bool CountUp(int value, bool showIcon);  // returns false if the label is hidden or nearly faded out
    void Hide();

    // Returns a position near the wanted one, inside the view, that no other label of the parent covers.
    static Vector3 FindFreePosition(const Ref<SceneObject>& parent, Vector3 wanted);

    Ref<Component> owner;  // the fighter whose damage it shows; null when hidden

private:
    void Move();
    void Pop(float firstScale, float turn);
    void SetAlpha(float alpha);

    Ref<SceneObject> root;
    Ref<Label> textView;
    float duration = 1;  // seconds
    Ease ease = Ease::OutQuad;
    Vector3 targetPosition{0};
    std::vector<Ref<Image>> fadeRenderers;
    std::vector<Ref<Label>> fadeTMP;
    Ref<SceneObject> icon;
    double shownAt = 0;
};
