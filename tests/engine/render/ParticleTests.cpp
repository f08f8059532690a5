// What particle effects emit, how long they last, and in which direction they go.

#include "../SceneTest.h"
#include "DrawRecorder.h"
#include "engine/render/EffectData.h"
#include "engine/render/Particles.h"

namespace {

class Particles : public SceneTest {
protected:
    // Returns the effect already started but without any time run. What a test sets on it
    // afterwards, such as a delay or a direction, is therefore followed by another Play.
    static Ref<ParticleEffect> Play(const std::string& name, Vector3 at = Vector3(0)) {
        Ref<SceneObject> object = Scene::Create(name);
        object->SetPosition(at);
        Ref<ParticleEffect> effect = object->Add<ParticleEffect>();
        effect->SetEffect(name);
        effect->Play();
        return effect;
    }
    static std::vector<DrawRecorder::Call> Drawn(const Ref<ParticleEffect>& effect) {
        DrawRecorder list;
        effect->DrawAll(list, {});
        // Drops the shadows, so that counts and indices in the tests refer to pieces and writing
        // alone.
        std::erase_if(list.calls, [](const DrawRecorder::Call& call) { return call.name[0] == '~'; });
        return list.calls;
    }
    static void Run(const Ref<ParticleEffect>& effect, float seconds) {
        // Splits the time into steps of at most 0.02 seconds, with the rest in the last one: 0.05
        // becomes 0.02, 0.02 and 0.01.
        for (; seconds > 0; seconds -= 0.02f) effect->Step(std::min(seconds, 0.02f));
    }
};

TEST_F(Particles, EveryEffectPlaysAndEnds) {
    // Without a minimum, an empty list of effects would pass the loop below without testing
    // anything.
    EXPECT_GT(Effects::Names().size(), 130u);
    for (const std::string& name : Effects::Names()) {
        SCOPED_TRACE(name);
        Ref<ParticleEffect> effect = Play(name, {0, 100, 0});
        float length = effect->Duration();
        EXPECT_GT(length, 0);
        EXPECT_TRUE(effect->IsAlive());
        // An endless effect has no length to wait for. It must outlast 30 seconds, and after Stop
        // its remaining particles get up to 15 seconds to vanish.
        if (length == INFINITE) {
            Run(effect, 30);
            EXPECT_TRUE(effect->IsAlive());
            effect->Stop();
            length = 15;
        } else {
            Run(effect, length * 0.3f);
            EXPECT_TRUE(effect->IsAlive());
        }
        // Runs the full length on top of the time that has already passed, so a finite effect gets
        // about 1.3 times its duration to end.
        Run(effect, length + 0.05f);
        EXPECT_FALSE(effect->IsAlive());
    }
}

TEST_F(Particles, ShowWordsInTheLanguageThatIsSet) {
    // Looks the effect up anew on each call, because the art it finds depends on the language set
    // at that moment.
    auto sign = [] { return Effects::Find("ZombiesWave3")->front().art.front()->Path(); };
    EXPECT_EQ(sign(), "effects/pieces/Wave3");
    Effects::SetLanguage("chinese");
    EXPECT_EQ(sign(), "effects/pieces/Wave3_chinese");
    EXPECT_FALSE(Drawn(Play("Hit")).empty()) << "pieces without words must show in every language";
    Effects::SetLanguage("english");
    EXPECT_EQ(sign(), "effects/pieces/Wave3");
}

TEST_F(Particles, BeginWhereTheyArePutBeforeTheirFirstFrame) {
    Ref<ParticleEffect> effect = Play("Hit");
    // The effect was started at the origin and is moved before any frame has run. Pieces placed
    // for good by Play would leave the bounds near 0 instead of beyond 4000.
    effect->Object().SetPosition({5000, 0, 0});
    Frame();
    ASSERT_FALSE(effect->Bounds().IsNothing());
    EXPECT_GT(effect->Bounds().min.x, 4000);
}

TEST_F(Particles, KeepTheirBackBehindTheFightersInEachLayer) {
    Ref<ParticleEffect> effect = Play("HitBlade");
    for (auto [layer, back] :
         {std::pair("Weapons", "UnderCharacter"), {"FatalityDimIgnore", "FatalityDimIgnore_Back"}}) {
        Renderer::SetSortingLayerRecursively(effect->Object(), layer);
        Frame();
        EXPECT_EQ(effect->SortingLayer(), layer);
        // The last renderer below the object is the one that belongs behind the fighters. It must
        // get the layer paired with the new one, not the new layer itself.
        EXPECT_EQ(effect->Object().GetAllBelow<Renderer>().back()->SortingLayer(), back);
    }
}

TEST_F(Particles, RunOnGameTimeAndEndWithTheirObject) {
    Ref<ParticleEffect> effect = Play("Hit");
    effect->destroyWhenDone = true;
    effect->delay = 1;
    // Play had already started the effect without the delay, so it's started again now that the
    // delay is set.
    effect->Play();
    int done = 0;
    effect->OnDone.Connect(Ref<const Referable>(effect.Get()), [&](ParticleEffect*) { ++done; });
    // After 0.9 seconds the delay of 1 second still holds: the effect is alive but draws nothing.
    // Another 0.2 seconds bring it to 1.1, and pieces appear.
    Pass(0.9);
    EXPECT_TRUE(effect->IsAlive());
    EXPECT_TRUE(Drawn(effect).empty());
    Pass(0.2);
    EXPECT_FALSE(Drawn(effect).empty());
    // While game time stands still, 5 seconds of passing time must neither end the effect nor
    // destroy its object. With the scale back at 1, the same 5 seconds do both, and OnDone is
    // called once.
    Clock::SetTimeScale(0);
    Pass(5);
    EXPECT_TRUE(effect);
    Clock::SetTimeScale(1);
    Pass(5);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(effect);

    effect = Play("NobodyKnowsIt");  // an unknown effect ends at once, and destroys its object
    effect->destroyWhenDone = true;
    Pass(0.02);
    EXPECT_FALSE(effect);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Particles, DoNotUseTheGameplayRandomNumbers) {
    Random().Seed(5);
    std::uint64_t next = Random().Next();
    // Seeding again with 5 makes the same number come next, unless the effect takes one from this
    // generator in between.
    Random().Seed(5);
    Run(Play("Explosion"), 1);
    EXPECT_EQ(Random().Next(), next);
}

// The direction of the first piece called "Gush", with which the effect "Blood" begins; -1 if there is none.
float Gush(const std::vector<DrawRecorder::Call>& drawn) {
    // The first column of the matrix is the direction of the piece's own x axis, and its angle is
    // the result. Only the end of the name is compared, as art is named by its whole path.
    for (const auto& call : drawn)
        if (call.name.ends_with("Gush")) return WrapAngle(AngleOf(Flat(call.place[0])));
    return -1;
}

TEST_F(Particles, GoForwardsOrWhereTheyAreTurned) {
    Ref<ParticleEffect> blood = Play("Blood");
    EXPECT_NEAR(Gush(Drawn(blood)), 0, 0.01);
    blood->Object().SetAngle(120);
    blood->Play();
    EXPECT_NEAR(Gush(Drawn(blood)), 120, 0.01);
    // The object is still turned by 120, yet the result must be 30 and not 150: a direction that
    // is set replaces the object's angle instead of adding to it.
    blood->SetDirection(30);
    blood->Play();
    EXPECT_NEAR(Gush(Drawn(blood)), 30, 0.01);
    // Flipping swaps left and right, so a direction of 30 becomes 180 - 30 = 150.
    blood->SetFlipped(true);
    blood->Play();
    EXPECT_NEAR(Gush(Drawn(blood)), 150, 0.01);
    blood->SetFlipped(false);
    // Half a turn about the y axis also reverses x, so it must give the same 150 as flipping. It
    // replaces the earlier angle of 120.
    blood->Object().SetLocalEuler({0, 180, 0});
    blood->Play();
    EXPECT_NEAR(Gush(Drawn(blood)), 150, 0.01);
}

TEST_F(Particles, WritingIsNeverMirrored) {
    Ref<ParticleEffect> damage = Play("DamageAmount");
    EXPECT_TRUE(Drawn(damage).empty()) << "no number has been set yet";
    damage->SetNumber("-34");
    damage->SetFlipped(true);
    damage->Play();
    auto drawn = Drawn(damage);
    ASSERT_EQ(drawn.size(), 2u);
    // The piece behind the number is drawn first and follows the flip; the writing comes second
    // and must not.
    EXPECT_TRUE(IsMirrored(drawn[0].place));
    EXPECT_EQ(drawn[1].name, "writing");
    EXPECT_FALSE(IsMirrored(drawn[1].place));
    // Half a turn would also make writing unreadable without mirroring it, so its x axis must
    // still point to the right.
    EXPECT_GT(drawn[1].place[0].x, 0);
}

TEST_F(Particles, OnlyAttachedParticlesFollowTheirObject) {
    Ref<ParticleEffect> dizzy = Play("Dizzy", {10, 0, 0});
    auto middle = [&] {
        Vector2 sum(0);
        auto drawn = Drawn(dizzy);
        // Dividing within the loop keeps an empty list from dividing by zero: the middle is then
        // simply 0.
        for (const auto& call : drawn) sum += Flat(call.place[3]) / float(drawn.size());
        return sum;
    };
    EXPECT_NEAR(middle().x, 16, 0.5);
    dizzy->Object().SetPosition({310, 50, 0});
    dizzy->Step(0.02f);
    // The particles were centered 6 to the right of the object, 16 against 10, and must keep that
    // offset after the move: 310 + 6 = 316.
    EXPECT_NEAR(middle().x, 316, 0.5);

    // A trail covers the whole distance, even if the object moved that far in a single long frame.
    Ref<ParticleEffect> trail = Play("Trail");
    trail->Object().SetPosition({100, 0, 0});
    trail->Step(0.1f);
    auto drawn = Drawn(trail);
    // The object moved 100 in one step, and pieces 20 apart make at least five of them. The loop
    // below also needs them in the order in which they were laid.
    ASSERT_GE(drawn.size(), 5u);
    for (std::size_t i = 1; i < drawn.size(); ++i)
        EXPECT_NEAR(drawn[i].place[3].x - drawn[i - 1].place[3].x, 20, 0.1);

    Ref<ParticleEffect> scraps = Play("Scraps", {10, 200, 0});
    Rect before = scraps->Bounds();
    scraps->Object().SetPosition({5000, 0, 0});
    scraps->Step(0.02f);
    // The object moved by 4990, but the scraps already in the air stay where they are; the 60
    // leaves room for their own motion in one step.
    EXPECT_LT(Distance(scraps->Bounds().Center(), before.Center()), 60);
}

TEST_F(Particles, PaperComesToRestOnTheGround) {
    Ref<ParticleEffect> scraps = Play("Scraps", {0, 250, 0});
    scraps->SetGround(150);
    Run(scraps, 1.4f);
    auto drawn = Drawn(scraps);
    ASSERT_FALSE(drawn.empty());
    // The ground is at 150, and a scrap's origin stays almost 3 above it, so a scrap that sinks
    // into the ground fails here.
    for (const auto& call : drawn) EXPECT_GE(call.place[3].y, 152.9f);
}

TEST_F(Particles, CodeSetsTheRateAndWidthOfNamedParts) {
    Ref<ParticleEffect> card = Play("CardUpgrade1");
    auto rays = [&] {
        int count = 0;
        for (const auto& call : Drawn(card)) count += call.name.ends_with("Rays");
        return count;
    };
    Run(card, 0.5f);
    EXPECT_EQ(rays(), 2);
    card->SetPart("light_gradient_before", 20, 300);
    // Starting again makes both counts comparable: each is taken half a second after a start, and
    // only the settings of the part differ.
    card->Play();
    Run(card, 0.5f);
    EXPECT_EQ(rays(), 11);
}

}  // namespace
