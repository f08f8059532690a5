// Two players on one device choose their fighters. All fighters are available, for free.

#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/characters/Character.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "screens/Fighters.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"

// Lets one of the two players choose a fighter.
class FighterOfTwoView : public BaseScreenView {
public:
    FIELDS(FighterOfTwoView, BaseScreenView, fighter, nameLabel, anyButton, facing)
    CALLS(FighterOfTwoView, ShowPrevious, ShowNext, ChooseRandom)

    void Begin(Ref<Character>& newChoice) {
        constexpr float SIZE = 1.26f;
        // A negative facing makes the x scale -1.26, which mirrors the fighter.
        fighter->Object().SetLocalScale({facing * SIZE, SIZE, 1});
        // Place the button behind the fighter's back, where his hat doesn't cover it.
        const Vector2 corner = anyButton->AnchoredPosition();
        // The absolute value makes the result independent of the side the button is on now, so a
        // repeated Begin doesn't flip it. With x = 120, a fighter facing right gets -120.
        anyButton->SetAnchoredPosition({-facing * std::abs(corner.x), corner.y});
        // Every later choice is written straight into the caller's variable. It must already hold
        // a character, because the next line reads it.
        choice = &newChoice;
        Choose((*choice)->CharacterNameType());
    }

    void OnFrame() override {
        // Gives 1 for down, -1 for up, and 0 if both or neither occurred.
        const int turned = int(Input::WasKeyPressed("WheelDown")) - int(Input::WasKeyPressed("WheelUp"));
        // Both views get the same wheel input, so each reacts only with the pointer over itself.
        if (turned != 0 && Get<Element>()->ContainsScreenPoint(Input::PointerPosition()))
            turned > 0 ? ShowNext() : ShowPrevious();
    }

private:
    static const std::vector<CharacterNameType>& Cast() {
        return levelsManager->ObjectsSpawner()->CharactersNameTypes();
    }
    void Choose(CharacterNameType who) {
        *choice = levelsManager->ObjectsSpawner()->GetCharacterOrAnother(who);
        Fighters::ShowArmed(*fighter, who, Fighters::AlternateAnimation("select_main"));
        nameLabel->SetKey(Fighters::ShortName(who));
    }
    void Advance(std::size_t way) {
        const auto now = std::find(Cast().begin(), Cast().end(), (*choice)->CharacterNameType());
        // The remainder wraps around the end: with five fighters, one step from index 4 leads to
        // 0.
        Choose(Cast()[(std::size_t(now - Cast().begin()) + way) % Cast().size()]);
    }
    void ShowNext() { Advance(1); }
    // Going forward by all but one is a step back, without a negative number in the unsigned
    // index. From index 0 of five, 4 steps lead to 4.
    void ShowPrevious() { Advance(Cast().size() - 1); }
    void ChooseRandom() { Advance(std::size_t(Random().Integer(1, int(Cast().size())))); }

    Ref<Skeleton> fighter;
    Ref<Label> nameLabel;
    Ref<Element> anyButton;
    float facing = 1;  // 1: right, -1: left
    // Not owned, and null until Begin.
    Ref<Character>* choice = nullptr;
};
REGISTER(FighterOfTwoView)

class LiveOpsEntrancePopup : public BaseKestrevPopup {
    FIELDS(LiveOpsEntrancePopup, BaseKestrevPopup, sides)
    CALLS(LiveOpsEntrancePopup, Fight, Close)

    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        // The views write into the levels manager's two selections, so Fight has nothing to hand
        // over.
        sides[0]->Begin(levelsManager->FirstSelectedCharacter);
        sides[1]->Begin(levelsManager->SecondSelectedCharacter);
        // The callback can come after the popup was closed or covered. The second player is then
        // not called.
        Sounds::PlayAudioWithKey("player_one_choose", [self = Ref(this)] {
            if (self && self->IsActivePopup()) Sounds::PlayAudioWithKey("player_two_choose");
        });
    }
    void OnAndroidBackButtonClicked() override {
        if (IsActivePopup()) Close();
    }

private:
    void Fight() {
        HideImmediately();
        gameManager->StartMode(GameType::VSHuman);
    }
    void Close() { Hide(); }

    std::vector<Ref<FighterOfTwoView>> sides;
};
REGISTER(LiveOpsEntrancePopup)
