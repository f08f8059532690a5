// Introduces a match of the campaign: the player's fighter against all opponents of the stage.

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilityType.h"
#include "meta/StatisticsManager.h"
#include "screens/Fighters.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/analytics/CommonEvents.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/toolkit/Entrance.h"

// Fills one card for the player and one for each opponent, then stages their entrance and starts
// the match. The number of opponents selects one of three prepared containers, whose cards are
// used from the front. All cards are filled before the routine begins, because it hides the
// opponents' cards and lets them drop in one after the other. The routine ends with a call for an
// interstitial, and the game starts in its callback.
class CharacterCardView : public Component {
public:
    FIELDS(CharacterCardView, Component, skeleton, nameLabel, amountLabel, abilities, abilityImages,
           background, beaten, backgroundCharactersRoot, dimmedBackgroundColor, dimmedCharacterColor,
           namePlate, abilitiesRow)

    // `number` counts the cards from left to right. It offsets their animations, so that the poses differ.
    void SetUp(const CharacterScreenInfo& info, const std::string& name, int amount, int number) {
        constexpr float BEATEN_SPEED = 0.1f, POSE_SECONDS = 1.85f;
        Fighters::ShowArmed(*skeleton, info.nameType, info.isDefeated ? "finish_him" : "select_main_1");
        // A beaten fighter plays his animation at a tenth of the speed. The others start at
        // different times: card 0 at the beginning, card 2 at 3.7 seconds.
        if (info.isDefeated)
            skeleton->speed = BEATEN_SPEED;
        else
            skeleton->Playing(0)->time = POSE_SECONDS * float(number);
        skeleton->Get<SkeletonGraphic>()->SetTint(info.isDefeated ? dimmedCharacterColor : Color());
        // The background is optional, unlike the other parts of the card.
        if (background) background->SetTint(info.isDefeated ? dimmedBackgroundColor : Color());
        beaten->SetActive(info.isDefeated);
        nameLabel->SetKey(name);
        amountLabel->SetText(amount > 1 ? Format("x{}", amount) : "");
        std::size_t place = 0;
        for (AbilityType ability : info.abilities) {
            // Empty entries take up no icon, so an ability that follows None still gets the first
            // place. Abilities beyond the available icons are left out.
            if (ability == AbilityType::None || place >= abilityImages.size()) continue;
            abilityImages[place]->SetPiece(Format("ability_{}_disc", ability));
            abilities[place++]->SetActive(true);
        }
        // The shift is relative to the current position, so a second SetUp of the same card would
        // move it further. OnStart fills each card once.
        if (place == 0) MoveFighterDown();
        for (const Ref<Image>& image : backgroundCharactersRoot->GetAllBelow<Image>(true))
            Fighters::ShowFullBody(*image, info.nameType);
    }

private:
    // Moves a fighter without abilities down, into the space of the missing icons.
    void MoveFighterDown() {
        // The distance brings the name plate exactly to the height of the icon row: from 100 to
        // -20 is a shift of -120. The skeleton moves by the same amount and keeps its distance to
        // the plate.
        const Vector2 down(0, abilitiesRow->AnchoredPosition().y - namePlate->AnchoredPosition().y);
        for (const Ref<Element>& part : {namePlate, Ref<Element>(Element::Of(skeleton->Object()))})
            part->SetAnchoredPosition(part->AnchoredPosition() + down);
    }

    Ref<Element> namePlate, abilitiesRow;
    Ref<Skeleton> skeleton;
    Ref<Label> nameLabel, amountLabel;
    // Runs parallel to abilityImages: one index means the same icon in both lists. SetUp checks
    // the place against the size of abilityImages.
    std::vector<Ref<SceneObject>> abilities;
    std::vector<Ref<Image>> abilityImages;
    Ref<Image> background;
    Ref<SceneObject> beaten, backgroundCharactersRoot;
    Color dimmedBackgroundColor, dimmedCharacterColor;
};
REGISTER(CharacterCardView)

// The opponents' cards. There is one container each for one, two and three opponents.
class VersusScreenRightLineContainer : public Component {
public:
    FIELDS(VersusScreenRightLineContainer, Component, lineObjects, enemyCharacterCards)
    Ref<SceneObject> lineObjects;
    // Card i belongs to opponent i, so a container needs at least as many cards as the opponents
    // it is made for.
    std::vector<Ref<CharacterCardView>> enemyCharacterCards;
};
REGISTER(VersusScreenRightLineContainer)

class KestrevVersusScreen : public BaseKestrevScreen {
    FIELDS(KestrevVersusScreen, BaseKestrevScreen, playerCharacterCard, rightLineOneEnemy,
           rightLineTwoEnemies, rightLineThreeEnemies, extraAbility, clash, versus, rule, ruleLabel,
           waitBeforeStartingGame)

    void OnStart() override {
        const CharacterScreenInfo player = stagesManager->CurrentStagePlayerInfo();
        playerCharacterCard->SetUp(player, Fighters::Name(player.nameType), OwnCount(), 0);
        extraAbility->SetActive(stagesManager->CurrentCharacterAccessType() == CharacterAccessType::Paid);
        ShowRule();
        const std::vector<CharacterScreenInfo> enemies = stagesManager->CurrentStageEnemiesInfo();
        const Ref<VersusScreenRightLineContainer> lines[] = {rightLineOneEnemy, rightLineTwoEnemies,
                                                             rightLineThreeEnemies};
        // Zero opponents would give a negative index, and for more than three there is no
        // container.
        if (enemies.empty() || enemies.size() > std::size(lines))
            throw std::invalid_argument(
                Format("Current stage has invalid enemies count of {}", enemies.size()));
        // Two opponents select index 1, the container for two.
        Ref<VersusScreenRightLineContainer> line = lines[enemies.size() - 1];
        line->lineObjects->SetActive(true);
        for (std::size_t i = 0; i < enemies.size(); ++i) {
            line->enemyCharacterCards[i]->Object().SetActive(true);
            // The index is also the number of the duel, from which CountOf gets the team size. The
            // player's card has number 0, so the opponents start at 1.
            line->enemyCharacterCards[i]->SetUp(enemies[i], Fighters::ShortName(enemies[i].nameType),
                                                CountOf(int(i)), int(i) + 1);
        }
        if (enemies.size() == 1) CenterVersusSign(*line);
        StartRoutine(Introduce(line, int(enemies.size())));
    }

private:
    // With a single opponent, both sides get the same space: the sign moves to the centre.
    void CenterVersusSign(const VersusScreenRightLineContainer& line) {
        for (const Ref<SceneObject>& part : {clash, versus, rule}) {
            Element* element = Element::Of(*part);
            element->SetAnchoredPosition({0, element->AnchoredPosition().y});
        }
        Element* own = Element::Of(playerCharacterCard->Object());
        // The player's card mirrors the container around the centre: with the container at x = 250
        // it goes to -250. Its height stays.
        own->SetAnchoredPosition(
            {-Element::Of(line.Object())->AnchoredPosition().x, own->AnchoredPosition().y});
    }
    static int OwnCount() { return stagesManager->TeamSizes().first; }
    static int CountOf(int duel) {
        // The duel about to be played takes the actual team size. The other duels of the stage
        // take the count from their configuration.
        return duel == stagesManager->LevelIndex()
                   ? stagesManager->TeamSizes().second
                   : stagesManager->StageConfig()->LevelConfig(duel)->EnemyCount();
    }
    // Shows what makes the next duel harder than usual, or why the player has a different fighter in the
    // second match.
    void ShowRule() {
        const Ref<LevelConfiguration> duel = stagesManager->LevelConfig();
        // Both counts matter: a level made for one player isn't fought alone if a hired helper
        // raises the own team to two.
        const bool isAlone = duel && duel->PlayerCount() == 1 && OwnCount() == 1;  // no extra fighters hired
        // The first case that fits wins. A lone fighter with less health against three opponents
        // gets the text about health, and in the second match the understudy comes before
        // everything else. Without a level there is no text.
        const char* text = !duel                                    ? nullptr
                           : statisticsManager->MatchesCount() == 1 ? "ui.versus.understudy"
                           : duel->HasLessHealth()                  ? "ui.game.less_health.line"
                           : isAlone && duel->EnemyCount() > 1      ? "ui.versus.outnumbered"
                           : isAlone                                ? "ui.versus.alone"
                                                                    : nullptr;
        rule->SetActive(text);
        // The health is passed to whichever text was chosen.
        if (text) ruleLabel->SetKey(text, {ToText(duel->Health())});
    }
    // The fighters' cards come down one by one; the VS sign lands last.
    Routine Introduce(Ref<VersusScreenRightLineContainer> line, int enemies) {
        // The container comes in by value, so the routine holds its own reference across the
        // pauses.
        constexpr float APART = 0.16f;  // seconds
        Entrance::DropIn(playerCharacterCard->Object());
        Sounds::PlayAudioWithKey("vs_screen_appear");
        // OnStart has left these cards active. They disappear here, before the first pause, and
        // return one at a time.
        for (int i = 0; i < enemies; ++i)
            line->enemyCharacterCards[std::size_t(i)]->Object().SetActive(false);
        versus->SetActive(false);
        for (int i = 0; i < enemies; ++i) {
            co_await Seconds(APART);
            SceneObject& card = line->enemyCharacterCards[std::size_t(i)]->Object();
            card.SetActive(true);
            Entrance::DropIn(card);
            Sounds::PlayAudioWithKey("vs_screen_open_avatar");
        }
        co_await Seconds(2 * APART);
        Entrance::StampIn(*versus);
        // The pause lets the sign come down first, so the jolt of the cards looks like its impact.
        co_await Seconds(APART);
        Jolt(playerCharacterCard->Object());
        for (int i = 0; i < enemies; ++i) Jolt(line->enemyCharacterCards[std::size_t(i)]->Object());
        Sounds::PlayAudioWithKey("vs_screen_little_shift");
        // Takes off the pauses so far, so the whole wait is the same for any number of opponents.
        // With three they are 3 + 2 + 1 times 0.16, or 0.96 seconds, which leaves 2.04 of 3.
        co_await Seconds(waitBeforeStartingGame - (enemies + 3) * APART);
        // The start time is taken in the callback, so the time before it doesn't count towards the
        // stage.
        CustomAdvertisingManager::Instance()->ShowInterstitial("AfterVersusScreen", [] {
            statisticsManager->StartStageTime = DateTime::Now();
            CommonEvents::SendLevelStart(stagesManager->StageNumber(), "");
            gameManager->StartGame();
        });
    }

    static void Jolt(SceneObject& card) {
        constexpr float SECONDS = 0.4f, DEGREES = 4;
        SceneObject* hanging = &card;
        Tween::Punch(
            Element::Of(card), SECONDS, [hanging](float angle) { hanging->SetLocalAngle(angle); }, DEGREES);
    }

    Ref<CharacterCardView> playerCharacterCard;
    Ref<VersusScreenRightLineContainer> rightLineOneEnemy, rightLineTwoEnemies, rightLineThreeEnemies;
    Ref<SceneObject> extraAbility, clash, versus, rule;
    Ref<Label> ruleLabel;
    // Has to exceed 0.96 seconds, the length of the entrance with three opponents, for a pause to
    // remain at the end.
    float waitBeforeStartingGame = 3;  // seconds
};
REGISTER(KestrevVersusScreen)
