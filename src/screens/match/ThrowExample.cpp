// Shows at the active fighter how to throw: a hand drags back. Mirrored for team 2.

#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "ui/BaseScreenView.h"

class ThrowExample : public BaseScreenView {
public:
    FIELDS(ThrowExample, BaseScreenView)
    void OnEnable() override;
    void OnFrame() override;

private:
    // The position of the fighter's hips when the example appeared: it doesn't follow his idle animations.
    std::optional<Vector3> hips;
};

REGISTER(ThrowExample)

void ThrowExample::OnEnable() {
    Ref<Level> level = levelsManager->CurrentLevel();
    Ref<Character> fighter = level ? level->teams.ActiveCharacter() : nullptr;
    if (!fighter) return;
    hips = fighter->BodyTransform()->Position();
    Object().SetLocalScale({level->teams.IsActiveFirstTeam() ? 1 : -1, 1, 1});
    OnFrame();
}

// The camera may move, and the window change its size.
void ThrowExample::OnFrame() {
    constexpr float CHEST = 45;  // pixels above the hips
    if (hips && Camera::Main())
        Get<Element>()->SetAnchoredPosition(Vector2(Camera::Main()->WorldToScreen(*hips)) +
                                            Vector2(0, CHEST));
}
