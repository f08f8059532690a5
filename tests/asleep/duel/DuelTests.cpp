// What would belong to a duel.

#include "asleep/duel/CharacterParts.h"
#include "asleep/duel/FighterEffects.h"
#include "game/characters/Arena.h"
#include "game/world/ParticleUtilities.h"

namespace {

TEST_F(ArenaTest, EffectsOfWhoGetsUpRestUntilHeStands) {
    // Gives the fighter a holder that refers to him, then creates the effect below him. Both
    // effects come from the same JSON, so only their fighter can make them behave differently.
    auto glow = [](const Ref<Character>& fighter) {
        fighter->Object().Add<CharacterReferenceHolder>()->SetCharacter(fighter);
        return Scene::Instantiate(Resources::MakeBlueprint(ParseJson(R"({"components": [
            {"component": "ParticleEffect", "effect": "Idle_Spill"},
            {"component": "PauseParticlesWhenGettingUp", "particles": "."}]})")),
                                  &fighter->Object())
            ->Get<ParticleEffect>();
    };
    const Ref<ParticleEffect> his = glow(other), others = glow(own);
    his->Play();
    others->Play();
    Pass(0.3);
    CharacterBase::OnGetUpStart(other.Get());
    EXPECT_FALSE(his->IsPlaying());
    EXPECT_TRUE(others->IsPlaying());
    // Getting up has ended, but the effect doesn't start at once: the two waits put its return
    // between 0.3 and 0.6 seconds later.
    CharacterBase::OnGetUpEnd(other.Get());
    Pass(0.3);
    EXPECT_FALSE(his->IsPlaying());
    Pass(0.3);
    EXPECT_TRUE(his->IsPlaying());
}

using FighterEffectsTest = SceneTest;
TEST_F(FighterEffectsTest, AnEffectTakesOnTheSizeOfTheFirstFighter) {
    const Ref<GUIEffectsScale> glow =
        Scene::Instantiate(Resources::MakeBlueprint(ParseJson(R"({"components": [
            {"component": "GUIEffectsScale", "isParentTransformScale": true, "isZScale": false,
             "isChildrenPositionScale": false}],
            "children": [{"name": "spark", "position": [30, 0], "components": [{"component": "ParticleEffect"}]}]})")))
            ->Get<GUIEffectsScale>();
    const Ref<SceneObject> fighter = Scene::Create("fighter"), other = Scene::Create("other");
    fighter->SetLocalScale({2, 3, 1});
    other->SetLocalScale(7);
    glow->SetScalingTranform(fighter);
    // This second call must have no effect. If it had, the scale of 7 would show up in the result.
    glow->SetScalingTranform(other);
    // x becomes 3 although the fighter's own x is 2, so both axes take the same factor. z stays 1,
    // as isZScale is off.
    EXPECT_EQ(glow->Object().LocalScale(), Vector3(3, 3, 1));
    // With isChildrenPositionScale off, the spark stays at 30; scaled by 3 it would be at 90.
    EXPECT_EQ(glow->Object().Find("spark")->Position(), Vector3(30, 0, 0));
}

}  // namespace
