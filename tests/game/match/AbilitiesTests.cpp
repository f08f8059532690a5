// What abilities do in a real match, for both teams.

#include "game/MatchTest.h"
#include "game/abilities/AbilitySettings.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/AmountFx.h"

namespace {

// Plays abilities inside a running match and checks their effects on weapons, health, camera and
// buttons. SetUp starts the match and waits until the local player's team is acting with weapons
// in hand, so that tests begin in that team's turn. The static helpers ask the level anew at each
// call, so their answers change when the turn does. AbilityButtons, further down, builds on the
// same start and adds access to the button screen.
class AbilitiesInMatch : public MatchTest {
protected:
    void SetUp() override {
        MatchTest::SetUp();
        StartMatch();
        // The order matters: front() may only be called once the list has entries. If the wait
        // fails, GoogleTest doesn't run the test body.
        ASSERT_TRUE(
            Until([] { return Acting().size() > 0 && Acting().front()->HasLocalPlayer() && Held() > 0; }));
        Pass(1);
    }
    // Names the team whose turn it is. After SwitchActiveArcher the same call gives the opponents,
    // so tests that follow one fighter keep a Ref to him.
    static Level::CharacterList Acting() { return GetLevel()->teams.AliveActiveCharacters(); }
    static std::size_t Held() { return GetLevel()->teams.ActiveCharacter()->Held.size(); }
    static void Use(AbilityType ability) { AbilitiesManager::Instance()->ActivatePlayerAbility(ability); }
    // The player's team throws all its weapons. Returns how many have left the hands.
    static std::size_t Throw() {
        ShootingInfo aim;
        aim.angle = 45;
        aim.ratio = 1;
        aim.velocity = 1500;
        for (const Ref<Character>& one : Acting()) one->SetCurrentAngleAndVelocity(aim, 1, false);
        std::size_t thrown = 0;
        std::vector<Ref<WeaponGeneral>> all;
        for (const Ref<Character>& one : Acting())
            for (const Ref<WeaponGeneral>& weapon : WeaponsInPlay::GetWeapons(one)) all.push_back(weapon);
        GetLevel()->ReleaseWeapon();
        // Waits at most five seconds, and only for the first weapon. There must be at least one,
        // as front() is undefined on an empty vector.
        Until([&] { return all.front() && all.front()->IsShooted; }, 5);
        for (const Ref<WeaponGeneral>& weapon : all) thrown += weapon && weapon->IsShooted;
        return thrown;
    }
};

TEST_F(AbilitiesInMatch, MoreWeaponsFanOutAndFlyTogether) {
    const std::size_t fighters = Acting().size();
    Use(AbilityType::DiagonalArrows);
    Pass(0.1);
    ASSERT_EQ(Held(), 3u);
    const std::vector<Ref<WeaponGeneral>> held =
        WeaponsInPlay::GetWeapons(GetLevel()->teams.ActiveCharacter());
    const float angle = AbilitiesManager::Instance()
                            ->GetAbilitySettings(AbilityType::DiagonalArrows)
                            .As<AbilityDiagonalArrows>()
                            ->angle;
    // The first weapon keeps to the aim and the others lie half the angle to either side: an angle
    // of 10 would give 0, 5 and -5.
    EXPECT_EQ(held[0]->AdditionalAngle, 0);
    EXPECT_EQ(held[1]->AdditionalAngle, angle / 2);
    EXPECT_EQ(held[2]->AdditionalAngle, -angle / 2);
    EXPECT_EQ(held[1]->Object().LocalScale().x, 0) << "additional weapons are hidden until the throw";
    EXPECT_EQ(Throw(), 3 * fighters);
    EXPECT_NEAR(held[1]->Object().LocalScale().x, held[0]->Object().LocalScale().x, 0.01f);
}

TEST_F(AbilitiesInMatch, RecruitsJoinTheThrow) {
    const std::size_t fighters = Acting().size();
    const float health = GetLevel()->teams.FirstCharactersHealthSum();
    Use(AbilityType::Recruit);
    EXPECT_EQ(Acting().size(), fighters + 1);
    EXPECT_GT(GetLevel()->teams.FirstCharactersHealthSum(), health);
    Pass(1.5);
    EXPECT_EQ(Throw(), fighters + 1);
}

TEST_F(AbilitiesInMatch, RecruitsStandBesideTheirTeamAndNotAmongOpponents) {
    auto standing = [] {
        std::vector<float> places;
        for (const Ref<Character>& one : Acting()) places.push_back(one->Position().x);
        std::sort(places.begin(), places.end());
        return places;
    };
    const float front = standing().back();
    GetLevel()->teams.AliveInactiveCharacters().front()->Object().SetPosition({front + 410, 0, 0});
    GetLevel()->Recruit(3);
    const std::vector<float> places = standing();
    // The front was the largest x before the recruits came. None of them may stand beyond it,
    // where the opponent is only 410 away.
    EXPECT_EQ(places.back(), front);
    // Sorting makes neighbours in the list neighbours on the ground, so checking adjacent pairs
    // covers all pairs.
    for (std::size_t i = 1; i < places.size(); ++i) EXPECT_GE(places[i] - places[i - 1], 120);
}

TEST_F(AbilitiesInMatch, CriticalDamageIncreasesEveryKindOfDamage) {
    const Ref<Character> other = GetLevel()->teams.AliveInactiveCharacters().front(), own = Acting().front();
    const float baseDamage = 2;
    // Returns the health that one call costs. No time passes in between, so the damage has to be
    // applied within the call.
    auto lost = [&](const Ref<Character>& one, const auto& hurt) {
        const float before = one->Health();
        hurt();
        return before - one->Health();
    };
    auto burn = [&](const Ref<Character>& one) {
        return lost(one, [&] { one->ApplyPeriodicalDamage({.damage = baseDamage}); });
    };
    auto burst = [&] {
        // The middle is read again for each blast, so the distance stays zero even if an earlier
        // one has moved him.
        const Vector3 middle = other->BodyTransform()->Position();
        return lost(other, [&] {
            other->ApplyExplosionForce(
                {.position = middle, .minForce = 1, .radius = 100, .damage = baseDamage});
        });
    };
    // Both are measured before the ability is used, as the values to compare with. At a strength
    // of 1.5, a burn that cost 2 would have to cost 3.
    const float burnt = burn(other), struck = burst();
    Use(AbilityType::CriticalDamage);
    const float more = GetLevel()->StrengthOf(AbilityType::CriticalDamage);
    // With a strength of 1 the comparisons below would hold even if the ability did nothing.
    ASSERT_GT(more, 1);
    EXPECT_FLOAT_EQ(burn(other), burnt * more);
    EXPECT_FLOAT_EQ(burst(), struck * more);
    EXPECT_FLOAT_EQ(burn(own), baseDamage) << "damage to his own team doesn't grow";
}

TEST_F(AbilitiesInMatch, TheCameraShowsRecruitsAndTheirWholeTeam) {
    GetLevel()->Recruit(1);
    // Moves the recruit far away, as if a hit had thrown him there.
    Acting().back()->Object().SetPosition(Acting().front()->Position() + Vector3(800, 0, 0));
    // Recruiting again now makes the team at least 800 units wide, and the view must take in both
    // ends.
    GetLevel()->Recruit(1);
    Pass(1.5);
    for (const Ref<Character>& one : Acting())
        EXPECT_TRUE(Camera::Main()->VisibleArea().Contains(Flat(one->BodyTransform()->Position())));
}

TEST_F(AbilitiesInMatch, DodgingLastsUntilTheNextTurnOrAPreciseShot) {
    Use(AbilityType::Dodge);
    const Ref<Character> dodger = Acting().front();
    ASSERT_TRUE(dodger->CanDodge);
    GetLevel()->SwitchActiveArcher();
    EXPECT_TRUE(dodger->CanDodge) << "he dodges while the opponents throw";
    AbilitiesManager::OnEnemyAbilityActivated(AbilityType::PreciseShot);
    EXPECT_FALSE(dodger->CanDodge);

    // Back to the player's team, where dodging is used again. The first of the two switches after
    // that starts the opponents' turn, the second his own, and only then is the result checked.
    GetLevel()->SwitchActiveArcher();
    Use(AbilityType::Dodge);
    GetLevel()->SwitchActiveArcher();
    GetLevel()->SwitchActiveArcher();
    EXPECT_FALSE(dodger->CanDodge) << "dodging ends when his own next turn begins";
}

TEST_F(AbilitiesInMatch, DodgingFightersBendBackUnderTheThrow) {
    Use(AbilityType::Dodge);
    const Ref<Character> dodger = Acting().front();
    const float health = dodger->Health();
    Pass(1.5);
    Throw();
    ASSERT_TRUE(Until([] { return !GetLevel()->teams.IsActiveFirstTeam() && Held() > 0; }));
    Pass(0.5);
    const Ref<Character> thrower = Acting().front();
    const WeaponLaunchType kind = GetLevel()->ActiveWeapon()->LaunchType();
    // Aims the opponent's weapon at the dodger's body, so that he would be hit if he stood still.
    thrower->SetCurrentAngleAndVelocity(
        thrower->GetShootingInfoByAimType(kind, dodger->BodyTransform()->Position(), 1, false,
                                          AimType::AimByVelocity),
        1, false);
    GetLevel()->ReleaseWeapon();
    // The animation on track 0 shows that he bends back. His health is compared only after the
    // turn has returned to his team, when the throw is over.
    EXPECT_TRUE(Until([&] { return dodger->SkeletonAnimation()->PlayingName(0) == "limbo"; }, 5));
    EXPECT_TRUE(Until([&] { return GetLevel()->teams.IsActiveFirstTeam(); }));
    EXPECT_EQ(dodger->Health(), health);
}

TEST_F(AbilitiesInMatch, DodgingIsShownOncePerVolley) {
    Use(AbilityType::Dodge);
    const Ref<Character> dodger = Acting().front();
    GetLevel()->SwitchActiveArcher();
    for (int weapon = 0; weapon < 3; ++weapon) dodger->OnWeaponTriggerPartEnter();
    Pass(0.4);
    EXPECT_EQ(GetLevel()->FXsTransform()->GetAllBelow<AmountFx>().size(), 1);
}

TEST_F(AbilitiesInMatch, TheOpponentUsesOneAbilityPerTurn) {
    AbilitiesManager::Instance()->SetEnemyAbilities({{AbilityType::Hercules, 7},
                                                     {AbilityType::Freezing, 0},
                                                     {AbilityType::Vampirism, 0},
                                                     {AbilityType::Ricochet, 0},
                                                     {AbilityType::Dodge, 0}});
    std::vector<AbilityType> used;
    AbilitiesManager::OnEnemyAbilityActivated.Connect(GetLevel(),
                                                      [&](AbilityType one) { used.push_back(one); });
    GetLevel()->SwitchActiveArcher();
    EXPECT_EQ(AbilitiesManager::Instance()->GetAbilityLevelForTeam(AbilityType::Hercules), 4)
        << "levels that don't exist count as the highest";
    // Six calls within the same opponents' turn announce four abilities in the order of the list.
    // None repeats, and Dodge, the fifth, is not among them.
    for (int turn = 0; turn < 6; ++turn) AbilitiesManager::Instance()->ActivateEnemyAbility();
    EXPECT_EQ(used, (std::vector{AbilityType::Hercules, AbilityType::Freezing, AbilityType::Vampirism,
                                 AbilityType::Ricochet}));
}

// ----------------------------------------------------------------------------------------------- the buttons

class AbilityButtons : public AbilitiesInMatch {
protected:
    static AbilitiesManager& Manager() { return *AbilitiesManager::Instance(); }
    // Replaces the player's abilities, then fires the reroll event by hand so that the buttons
    // take them up. The frame lets that happen before a test counts icons.
    static void Take(std::vector<AbilityType> abilities) {
        Manager().UpdateAbilities(abilities);
        AbilitiesManager::OnAbilitiesReroll();
        Frame();
    }
    static std::size_t IconCount() { return Find("iconsContainerLeft")->Children().size(); }
};

TEST_F(AbilityButtons, StayHiddenAfterAPauseDuringAnActivation) {
    TutorialManager::Instance()->TurnOffTutorials();
    Level::OnCameraReachedPlayerOnTurnStart();
    ASSERT_TRUE(Find("abilityButtonsContainer")->IsActive());
    Press("abilityButtons[0]");
    // The pause comes right after the press, while the activation is still going on. The resumed
    // match must not bring the buttons back, as the ability is already used.
    GameManager::Instance()->OnAppPause(true);
    Pass(1);
    Press("Pause/resumeButton");
    Pass(1);
    EXPECT_FALSE(Find("abilityButtonsContainer")->IsActive());
}

TEST_F(AbilityButtons, ReturnWhenAPauseCancelsTheDrag) {
    TutorialManager::Instance()->TurnOffTutorials();
    Level::OnCameraReachedPlayerOnTurnStart();
    ASSERT_TRUE(Find("abilityButtonsContainer")->IsActive());
    Input::SendTouch(0, TouchPhase::Began, {900, 600});
    Frame();
    Input::SendTouch(0, TouchPhase::Moved, {600, 600});
    Frame();
    ASSERT_FALSE(Find("abilityButtonsContainer")->IsActive()) << "the buttons would cover the aim";
    GameManager::Instance()->OnAppPause(true);
    // The finger is lifted while the game is paused, so the aim ends without a throw and the
    // buttons are due again.
    Input::SendTouch(0, TouchPhase::Ended, {600, 600});
    Pass(1);
    Press("Pause/resumeButton");
    Pass(1);
    EXPECT_TRUE(Find("abilityButtonsContainer")->IsActive());
}

// The second stage lends an ability that heals: useless as long as nobody is hurt.
TEST_F(AbilityButtons, HaveAHandThatPointsAtHealingLast) {
    TutorialManager::Instance()->TurnOffTutorials();
    StagesManager::Instance()->SetStage(1, 1);
    Manager().SetAvailableAbilitiesAmount(CharacterAccessType::Free);
    Manager().SetInitialPlayerAbilities(StagesManager::Instance()->StageConfig()->PlayerAbilities());
    Take(std::vector(Manager().AvailablePlayerAbilities()));
    std::vector<AbilityType> shown;
    for (std::size_t turn = 0; turn < Manager().AvailablePlayerAbilities().size(); ++turn) {
        // Clears the mark left by the previous pass's Use, so that each pass plays as a new turn.
        Manager().IsAbilityActivatedThisTurn = false;
        Level::OnCameraReachedPlayerOnTurnStart();
        Pass(3.5);
        for (std::size_t slot = 0; slot < Manager().AvailablePlayerAbilities().size(); ++slot)
            if (Find(Format("abilityButtons[{}]", slot))->Find("pointer")->IsActive())
                shown.push_back(Manager().AvailablePlayerAbilities()[slot]);
        // Exactly one hand per turn: after the second pass there must be two entries. Stopping
        // here also keeps back() from being called on an empty vector.
        ASSERT_EQ(shown.size(), turn + 1);
        Use(shown.back());
        Pass(0.5);
    }
    EXPECT_EQ(shown.back(), AbilityType::Vampirism);
}

TEST_F(AbilityButtons, OfferARerollOnlyIfOtherAbilitiesAreLeft) {
    TutorialManager::Instance()->TurnOffTutorials();
    StatisticsManager::Instance()->AddCoins(1000);
    Take({AbilityType::Hercules, AbilityType::CriticalDamage, AbilityType::DoubleArrows});
    Level::OnCameraReachedPlayerOnTurnStart();
    EXPECT_TRUE(Find("rerollContainer")->IsActive());
    EXPECT_EQ(IconCount(), 3u);

    // Two uses exhaust the one ability that isn't on the buttons, so a reroll would have nothing
    // new to offer.
    for (int use = 0; use < 2; ++use) Use(AbilityType::DiagonalArrows);
    Manager().IsAbilityActivatedThisTurn = false;
    Level::OnCameraReachedPlayerOnTurnStart();
    EXPECT_FALSE(Find("rerollContainer")->IsActive()) << "the only other ability is used up";

    Take({AbilityType::Hercules});
    EXPECT_EQ(IconCount(), 1u);
}

}  // namespace
