// Emojis, played by two glove puppets. The player chooses one with buttons; the computer's puppet replies,
// and sometimes comments on heavy hits.

#include "engine/core/Random.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "flow/campaign/StagesManager.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/TutorialManager.h"
#include "ui/BaseScreenView.h"
#include "ui/toolkit/Entrance.h"

// The numbers serve as indexes into ANSWERS and NAMES below, so a new or renumbered emoji needs
// its entry at the same place in both arrays.
ENUM(EmojiType, Bye = 0, Happy = 1, Hello = 2, Scared = 3)

class Emojis : public BaseScreenView {
public:
    FIELDS(Emojis, BaseScreenView, emojiDockAnimation, leftEmojiBubbleAnimation, rightEmojiBubbleAnimation,
           leftEmojiAnimation, rightEmojiAnimation, dockContentTouchBlocker, dockTouchBlocker)
    CALLS(Emojis, DockButton_OnClick, EmojiButtonHello_OnClick, EmojiButtonScared_OnClick,
          EmojiButtonHappy_OnClick, EmojiButtonBye_OnClick)

    void DockButton_OnClick();
    void EmojiButtonHello_OnClick() { SendEmojiToOpponent(EmojiType::Hello); }
    void EmojiButtonScared_OnClick() { SendEmojiToOpponent(EmojiType::Scared); }
    void EmojiButtonHappy_OnClick() { SendEmojiToOpponent(EmojiType::Happy); }
    void EmojiButtonBye_OnClick() { SendEmojiToOpponent(EmojiType::Bye); }
    void SendEmojiToOpponent(EmojiType type);
    void ShowBubblesWithEmojiOfType(EmojiType type, bool isLeftBubble);

    void OnWake() override;
    void OnStart() override;
    void OnEnable() override;

private:
    struct Puppet {
        Ref<Skeleton> bubble, figure;
    };
    Puppet PuppetOf(bool isLeft) const {
        return isLeft ? Puppet{leftEmojiBubbleAnimation, leftEmojiAnimation}
                      : Puppet{rightEmojiBubbleAnimation, rightEmojiAnimation};
    }
    // The button's handler toggles, so without this check a closed dock would open.
    void ShutDock() {
        if (isDockShown) DockButton_OnClick();
    }
    void HideBubble(bool isLeft);
    void Level_OnPlayerChanged();
    void ShowEmojiLater(EmojiType type);

    Ref<Skeleton> emojiDockAnimation, leftEmojiBubbleAnimation, rightEmojiBubbleAnimation, leftEmojiAnimation,
        rightEmojiAnimation;
    Ref<SceneObject> dockContentTouchBlocker, dockTouchBlocker;
    // Changes as soon as the dock starts to move, not when its animation ends.
    bool isDockShown = false;
    // At most one emoji of the computer is pending, as ShowEmojiLater stops the former one first.
    RoutineHandle answering;
    // Both start at 0, so the first change of turns yields a negative loss and no comment.
    float playersHealth = 0, computersHealth = 0;  // team totals at the last change of turns
};

REGISTER(Emojis)

void Emojis::OnWake() {
    emojiDockAnimation->Play(0, "hidden", true);
    dockContentTouchBlocker->SetActive(false);
    dockTouchBlocker->SetActive(false);
    for (bool isLeft : {true, false}) {
        PuppetOf(isLeft).bubble->Object().SetActive(false);
        PuppetOf(isLeft).figure->Object().SetActive(false);
    }
}

// Emojis are only available in the campaign, and not during tutorials.
void Emojis::OnStart() {
    Object().SetActive(stagesManager->IsActive && !TutorialManager::Instance()->IsTutorialActive());
}

void Emojis::OnEnable() {
    // The figure's animation decides when its bubble closes, by raising Hide_Bubble. No timer here
    // would do it instead.
    for (bool isLeft : {true, false})
        Subscribe(PuppetOf(isLeft).figure->OnEvent, [this, isLeft](const std::string& name) {
            if (name == "Hide_Bubble") HideBubble(isLeft);
        });
    Subscribe(Level::OnPlayerChanged, [this](int) { Level_OnPlayerChanged(); });
    Subscribe(ArrowDragger::OnStartTargeting, [this] { ShutDock(); });  // it would cover the opponent
    Subscribe(FatalityManager::OnFatalityStart, [this] {  // nothing may cover the finishing scene
        ShutDock();
        Entrance::Shrink(emojiDockAnimation->Object());
    });
    Subscribe(Level::OnStageLevelStart, [this] { emojiDockAnimation->Object().SetLocalScale(1); });
}

void Emojis::DockButton_OnClick() {
    // These two lines must run before the flag flips, as they read the old state: a closed dock
    // plays "show" once and then loops "shown". The blocker below follows the new state.
    emojiDockAnimation->Play(0, isDockShown ? "hide" : "show", false);
    emojiDockAnimation->Queue(0, isDockShown ? "hidden" : "shown", true);
    isDockShown = !isDockShown;
    dockContentTouchBlocker->SetActive(isDockShown);
}

void Emojis::SendEmojiToOpponent(EmojiType type) {
    ShutDock();
    ShowBubblesWithEmojiOfType(type, true);
    // Indexed by the player's emoji: Happy (1) is answered with Scared and Scared (3) with Happy,
    // while Bye and Hello are returned.
    constexpr EmojiType ANSWERS[] = {EmojiType::Bye, EmojiType::Scared, EmojiType::Hello, EmojiType::Happy};
    ShowEmojiLater(ANSWERS[int(type)]);
}

void Emojis::ShowBubblesWithEmojiOfType(EmojiType type, bool isLeftBubble) {
    const Puppet puppet = PuppetOf(isLeftBubble);
    // OnWake and HideBubble leave both objects inactive, so they must be switched on again for
    // each emoji.
    puppet.bubble->Object().SetActive(true);
    puppet.figure->Object().SetActive(true);
    puppet.bubble->Play(0, "show", false);
    puppet.bubble->Queue(0, "idle", true);
    constexpr const char* NAMES[] = {"bye", "happy", "hello", "scared"};
    // Only the farewell has a separate animation for the right side; the other emojis share
    // theirs.
    const bool isMirroredBye = type == EmojiType::Bye && !isLeftBubble;
    puppet.figure->Play(0, isMirroredBye ? "bye_flipped" : NAMES[int(type)], false);
}

void Emojis::HideBubble(bool isLeft) {
    // The objects go inactive only after the closing animation, which would otherwise not be seen.
    PuppetOf(isLeft).bubble->Play(0, "hide", false)->OnComplete.Connect(this, [this, isLeft] {
        PuppetOf(isLeft).bubble->Object().SetActive(false);
        PuppetOf(isLeft).figure->Object().SetActive(false);
    });
}
// Shows the computer's emoji after a short random delay.
void Emojis::ShowEmojiLater(EmojiType type) {
    // A newer emoji replaces one that still waits, so a comment on a hit can supersede a reply.
    answering.Stop();
    answering = StartRoutine([this, type]() -> Routine {
        constexpr float SHORTEST = 0.8f, LONGEST = 1.6f;  // seconds
        co_await Seconds(CosmeticRandom().Number(SHORTEST, LONGEST));
        ShowBubblesWithEmojiOfType(type, false);
    });
}

// Now and then, the computer comments on a turn that has cost a team much of its health.
void Emojis::Level_OnPlayerChanged() {
    constexpr float HEAVY_LOSS = 0.2f, COMMENT_CHANCE = 0.6f;
    Ref<Level> match = levelsManager->CurrentLevel();
    if (!match) return;
    const float players = match->teams.FirstCharactersHealthSum(),
                computers = match->teams.SecondCharactersHealthSum();
    // The exchange stores the new total and returns the old one: 100 to 70 gives a loss of 30,
    // healing a negative one. Both totals are updated before the exit below, so that a skipped
    // comment doesn't carry its loss over to the next turn.
    const float hurtPlayer = std::exchange(playersHealth, players) - players;
    const float hurtComputer = std::exchange(computersHealth, computers) - computers;
    if (match->teams.IsAnyFinishHim() || !CosmeticRandom().Chance(COMMENT_CHANCE)) return;
    // With a maximum of 100, a loss of 30 exceeds the limit of 20. The computer's own loss is
    // checked first, so it looks scared if both teams were hit hard.
    if (hurtComputer > HEAVY_LOSS * match->teams.SecondCharactersMaxHealthSum())
        ShowEmojiLater(EmojiType::Scared);
    else if (hurtPlayer > HEAVY_LOSS * match->teams.FirstCharactersMaxHealthSum())
        ShowEmojiLater(EmojiType::Happy);
}
