// Parts of a duel that the game doesn't use yet: effects of fighters, and wounds that open to the bone.

#include "dormant/duel/CharacterParts.h"
#include "dormant/duel/FighterEffects.h"
#include "dormant/duel/MaskArmature.h"
#include "engine/render/DrawRecorder.h"
#include "game/characters/Arena.h"
#include "game/world/ParticleUtilities.h"

namespace {

TEST_F(ArenaTest, EffectsPauseWhileTheirFighterGetsUp) {
    // The holder is attached before the effect is created below the fighter, so the effect can
    // find out whose it is.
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
    // The event is shared by all fighters and carries the one concerned. Both effects are playing
    // at this point, so the second shows that another fighter's event is ignored.
    CharacterBase::OnGetUpStart(other.Get());
    EXPECT_FALSE(his->IsPlaying());
    EXPECT_TRUE(others->IsPlaying());
    CharacterBase::OnGetUpEnd(other.Get());
    // The effect doesn't resume with the event but some time later: it is still paused after 0.3
    // seconds and plays again after 0.6.
    Pass(0.3);
    EXPECT_FALSE(his->IsPlaying());
    Pass(0.3);
    EXPECT_TRUE(his->IsPlaying());
}

using MaskArmatureTest = SceneTest;
TEST_F(MaskArmatureTest, ABodyPartOpensToTheBoneOnceAndThenDisappears) {
    // The arm is a slot of the puppet, and "wound" is the decal that gets copied onto it. The
    // decal has two pieces, a hole and a rim; the rim is shifted by 5, so that both together are
    // larger than the hole alone.
    const Ref<SceneObject> fighter = Scene::Instantiate(Resources::MakeBlueprint(ParseJson(R"({
        "components": [{"component": "MaskManager", "characterAnimation": "Puppet"}],
        "children": [
            {"name": "Puppet", "components": [
                {"component": "Skeleton", "art": "figures/RobinHood", "manual": true}], "children": [
                {"name": "arm_r", "components": [
                    {"component": "BoneFollower"}, {"component": "MaskBase"},
                    {"component": "MaskArmature", "skeletonArt": "effects/skeletons/normal",
                     "blueprintsCutDecal": ["wound"], "additionalCutSlots": ["hat"]}]}]},
            {"name": "wound", "components": [
                {"component": "CutDecal", "maskedCut": "hole", "maskedFill": "rim"}], "children": [
                {"name": "hole", "components": [{"component": "MaskedArmature", "art": "effects/pieces/Scorch1"}]},
                {"name": "rim", "position": [5, 0], "components": [
                    {"component": "MaskedArmature", "art": "effects/pieces/Slit1"}]}]}]})")));
    Frame();
    const Ref<Skeleton> puppet = fighter->GetBelow<Skeleton>();
    const Ref<MaskArmature> arm = fighter->GetBelow<MaskArmature>();
    DrawRecorder list;
    // Draws the puppet into a fresh list and returns the height of what was drawn loosely, or 0 if
    // there was nothing. The list stays filled, so a test can look up slots afterwards.
    auto printed = [&] {
        list = {};
        puppet->Draw(list);
        return list.loose.IsNothing() ? 0 : list.loose.Size().y;
    };
    EXPECT_EQ(printed(), 0);
    // The first cut opens the wound and hides the additional slot, "hat", while the arm itself is
    // still drawn.
    arm->AddCutDecal(1);
    const float open = printed();
    EXPECT_GT(open, 5);
    EXPECT_FALSE(list.Find("hat"));
    EXPECT_TRUE(list.Find("arm_r"));
    const Ref<CutDecal> wound = arm->Object().GetBelow<CutDecal>();
    // Without its rim the wound is smaller but still open; it closes once the hole is removed too.
    arm->RemoveMaskedFill(wound->maskedFill);
    EXPECT_LT(printed(), open);
    EXPECT_GT(printed(), 0);
    arm->RemoveMaskedCut(wound->maskedCut);
    EXPECT_EQ(printed(), 0);

    // A second cut on the same part doesn't open it again but makes the arm vanish. The drawing is
    // repeated for the sake of the list, not for its height.
    arm->AddCutDecal(1);
    printed();
    EXPECT_FALSE(list.Find("arm_r"));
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
    // The first fighter counts and the call for the second changes nothing, or the scale would be
    // 7. Across and upwards the effect gets the same scale, 3, the larger of the fighter's 2 and
    // 3.
    glow->SetScalingTranform(fighter);
    glow->SetScalingTranform(other);
    EXPECT_EQ(glow->Object().LocalScale(), Vector3(3, 3, 1));
    // Under a parent scaled by 3 the spark would move out to 90. Its distance is kept at 30, since
    // isChildrenPositionScale is off.
    EXPECT_EQ(glow->Object().Find("spark")->Position(), Vector3(30, 0, 0));
}

}  // namespace
