#pragma once
// A small scrap that jumps out of a fighter and is drawn up on its thread: the damage of a hit, or what an
// ability did. It can be shown again and again.

#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"

class AmountFx : public Component {
public:
    FIELDS(AmountFx, Component, root, textView, duration, ease, targetPosition, fadeRenderers, fadeTMP, icon)

    void Show(int value, bool showIcon);     // the icon marks a killing hit
    bool CountUp(int value, bool showIcon);  // while it is seen well; false when it is too late for that
    void Hide();

    // Near the wanted place, whole in the picture, and where no scrap below the parent hides another.
    static Vector3 FreePlace(const Ref<SceneObject>& parent, Vector3 wanted);

    Ref<Component> whose;  // set by whom it tells of, until it is hidden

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
