// What would belong to a duel.

#include "asleep/duel/CharacterParts.h"
#include "game/characters/Arena.h"
#include "game/world/ParticleUtilities.h"

namespace {

TEST_F(ArenaTest, EffectsOfWhoGetsUpRestUntilHeStands) {
    // Builds the same effect below either fighter, so that the two differ only in whom they belong
    // to.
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
    // The event names one fighter, so the effect of the other must play on.
    EXPECT_TRUE(others->IsPlaying());
    CharacterBase::OnGetUpEnd(other.Get());
    // The effect returns with a delay: it still rests 0.3 seconds after the fighter has got up,
    // and plays after 0.6.
    Pass(0.3);
    EXPECT_FALSE(his->IsPlaying());
    Pass(0.3);
    EXPECT_TRUE(his->IsPlaying());
}

}  // namespace
