// Finishing scenes: what they do to the victim, and that every one of them ends.

#include "../characters/Arena.h"
#include "game/WeaponType.h"
#include "game/characters/MaskManager.h"
#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"
#include "game/fatalities/FatalityManager.h"
#include "game/fatalities/Rockets.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"

namespace {

// Builds a victim with a single finishing scene, strikes him and watches what becomes of him. Hold
// must come first: it creates the victim, puts him into the state in which he can be finished off,
// and records the weapon reported at the end of the scene in "ended". Shoot then sends a collision
// that triggers the scene, and Pass lets it play. The tests read joints, positions and props from
// the victim, his FatalityManager and the level, where None in "ended" means that no end has been
// reported yet.
class Finishing : public ArenaTest {
protected:
    Finishing() {
        Ref<SceneObject> camera = Scene::Create("Camera");
        Scene::Create("Lens", camera)->Add<Camera>();
        level->CameraController = camera->Add<CameraController>();
    }
    // Creates a victim who waits to be finished off. He has a single finishing scene, which arrows trigger.
    Ref<FatalityManager> Hold(const std::string& scene, const Json& fields = Json::object(),
                              const char* wounds = "", const std::string& blueprint = "") {
        // Every scene is made to answer to arrows, whatever weapon its blueprint is named after,
        // so that Shoot can trigger it.
        Json component = {{"component", scene}, {"typeWeapon", "Arrow"}};
        // Fields given by the test are added to these two and would replace them if they had the
        // same name.
        component.update(fields);
        // The fighter is a copy of RobinHood whose list of scenes names just the child "Scene".
        // That child copies the blueprint named like the component, unless the test gives another
        // name: "FatalitySword" with "Sword" copies "fatalities/Sword".
        const Json json = {
            {"copy", "characters/RobinHood"},
            {"components",
             {{{"component", "Fatalities"}, {"fatalityBlueprints", {"Scene"}}},
              {{"component", "FatalityManager"}, {"fatalities", "."}}}},
            {"children",
             {{{"name", "Scene"},
               {"copy", "fatalities/" + (blueprint.empty() ? scene : blueprint)},
               {"components", {component, {{"component", "FatalityMask"}, {"decalMethodName", wounds}}}}}}}};
        victim = Scene::Instantiate(Resources::MakeBlueprint(json))->Get<Character>();
        victim->Object().SetPosition({1000, 0, 0});
        // He faces left, so a bone's right side is towards his back.
        victim->SetIsFlipped(true);
        level->Join(2, victim);
        victim->Init(level, 100);
        Pass(0.1);
        // Without this state, a blow would be an ordinary hit and no scene would begin.
        victim->ForceSetIsFinishHim();
        // Cleared for each victim, as many tests call Hold in a loop and must not read the end of
        // the scene before.
        ended = WeaponType::None;
        ending = victim->FatalityManager()->OnFatalityEnd.Connect(
            victim, [this](WeaponType weapon) { ended = weapon; });
        return victim->FatalityManager().As<FatalityManager>();
    }
    void Shoot(const char* bone) {
        CollisionInfo info = Hit(victim, bone, 10);
        // Must match the scene's "typeWeapon"; with another weapon, this scene doesn't play.
        info.fatality = WeaponType::Arrow;
        victim->OnCollision(info);
    }
    // Reads the rigid body of the ragdoll, which moves away from the victim's own position when
    // parts fly off.
    Vector3 Place(const char* bone) const { return victim->Ragdoll()->GetRigidbody(bone)->Position(); }

    Ref<Character> victim;
    Connection ending;
    WeaponType ended = WeaponType::None;
};

TEST_F(Finishing, TearsOffWhatIsHitAndOnlyThat) {
    // Pairs the bone that is hit with the parts that lose their joint. Hitting the upper arm also
    // frees the forearm, and hitting the trunk frees nothing.
    const std::tuple<const char*, std::vector<std::string>> cases[] = {
        {"head", {"head"}}, {"arm_l", {"arm_l", "forearm_l"}}, {"shin_r", {"shin_r"}}, {"body", {}}};
    for (const auto& [bone, torn] : cases) {
        Hold("FatalityBreak");
        // Taken before the blow, so that only the action added by the scene is measured.
        const int actions = level->TurnActiveActions();
        Shoot(bone);
        EXPECT_EQ(level->TurnActiveActions(), actions + 1) << "the turn waits for the scene";
        Pass(0.1);
        for (const Ref<RigidBody>& part : victim->Ragdoll()->GetRigidbodyArray()) {
            const bool isTorn = std::find(torn.begin(), torn.end(), part->Name()) != torn.end();
            // The trunk is the root of the ragdoll and has no joint even when whole, so it is
            // expected without one in each case.
            EXPECT_EQ(!part->Get<HingeJoint>(), isTorn || part->Name() == "body") << bone << part->Name();
        }
        Shoot("thigh_l");  // a second hit tears nothing off
        // The thigh isn't in any of the lists above, so a missing joint here could only come from
        // the second hit.
        EXPECT_TRUE(victim->Ragdoll()->GetRigidbody("thigh_l")->Get<HingeJoint>());
        Pass(4);
        EXPECT_EQ(ended, WeaponType::Arrow);
        EXPECT_FALSE(victim->IsFinishHim);
    }
}

TEST_F(Finishing, TearsOffThePartThatWasHitInManyScenes) {
    for (const auto& [scene, weapon] : {std::pair("FatalityLoveArrow", "LoveArrow"),
                                        {"FatalityKunai", "Kunai"},
                                        {"FatalitySword", "Sword"},
                                        {"FatalityHatchetBrutality", "HatchetUpgrade"}}) {
        // Component and blueprint have different names here, so both are passed.
        Hold(scene, Json::object(), "", weapon);
        Shoot("arm_l");
        Pass(0.1);
        EXPECT_FALSE(victim->Ragdoll()->GetRigidbody("arm_l")->Get<HingeJoint>()) << weapon;
        // The other arm shows that the scene tears off the part that was hit and not simply both
        // arms.
        EXPECT_TRUE(victim->Ragdoll()->GetRigidbody("arm_r")->Get<HingeJoint>()) << weapon;
    }
}

TEST_F(Finishing, BurstsABodyUpwardsAndApart) {
    Hold("FatalityExplode");
    Shoot("body");
    Pass(0.5);
    // The trunk must be well up in the air after half a second, and the limbs at least 150 units
    // away from it.
    EXPECT_GT(Place("body").y, 250);
    for (const char* limb : {"head", "arm_l", "arm_r"})
        EXPECT_GT(Distance(Place(limb), Place("body")), 150) << limb;
    for (const char* boot : {"shin_l", "shin_r"})
        EXPECT_LT(Distance(Place(boot), victim->Position()), 80) << "the boots stay where he stood";
}

TEST_F(Finishing, StandsForAMomentUnlessALegIsMissing) {
    for (const char* bone : {"head", "arm_r", "body", "shin_l"}) {
        Hold("FatalityBreak");
        Shoot(bone);
        Pass(0.1);
        // Measured shortly after the blow, as the height to which the later ones are compared.
        const float height = Place("body").y;
        Pass(0.5);
        // Without a shin he may sink at once. The comparison goes through std::string because two
        // char pointers would be compared by address, not by text.
        if (bone != std::string("shin_l")) EXPECT_NEAR(Place("body").y, height, 5) << bone;
        Pass(1.6);
        // By now, 2.2 s after the blow, each victim must have sunk by more than 18 units.
        EXPECT_LT(Place("body").y, height - 18) << bone;  // some victims only sit down
    }
}

TEST_F(Finishing, EndsEvenIfTheSceneIsBrokenOff) {
    // Two ways to break off a scene before it reports its end.
    const std::function<void(FatalityManager&)> faults[] = {
        [](FatalityManager& manager) { Scene::Destroy(&manager.ActiveFatality()->Object()); },
        [](FatalityManager& manager) { manager.ActiveFatality()->StopFatality(); },
    };
    for (const auto& fault : faults) {
        Ref<FatalityManager> manager = Hold("FatalityBreak");
        Shoot("head");
        // Breaks off the scene itself, not through the manager. The manager must notice, report
        // the end with the right weapon and let go of the scene, or the turn would wait forever.
        fault(*manager);
        Pass(0.1);
        EXPECT_EQ(ended, WeaponType::Arrow);
        EXPECT_FALSE(manager->ActiveFatality());
    }
}

TEST_F(Finishing, PlaysOnlyWhatFitsTheBlow) {
    // The scene asks for an explosion, while the blow below is a plain collision with the right
    // weapon. Both must fit for the scene to play.
    Ref<FatalityManager> manager = Hold("FatalityBreak", {{"activationType", "Explode"}});
    CollisionInfo info = Hit(victim, "head", 10);
    info.fatality = WeaponType::Arrow;
    info.fatalityActvationType = FatalityActivationType::Collision;
    victim->OnCollision(info);
    EXPECT_FALSE(manager->ActiveFatality());
    EXPECT_TRUE(victim->IsFinishHim) << "he still waits to be finished off";
    // A blow that doesn't fit ends nothing, so the same victim can be struck again below.
    EXPECT_EQ(ended, WeaponType::None);

    info.fatality = WeaponType::Barrel;  // no scene for barrels: he dies at once
    victim->OnCollision(info);
    EXPECT_EQ(ended, WeaponType::Barrel);
    EXPECT_FALSE(victim->IsFinishHim);
}

TEST_F(Finishing, BleedsAndEndsWhereverTheBlowLands) {
    for (const char* bone : {"head", "shin_l"}) {
        // Only a hit on the head is to bleed; the hit on the shin must still play the scene to its
        // end.
        Ref<FatalityManager> manager = Hold("FatalityBleeding", {{"bleedingParts", "Head"}});
        Shoot(bone);
        std::size_t pieces = 0;
        // Read before any time passes, so these are the speeds with which the pieces start.
        for (const Ref<RigidBody>& piece : manager->ActiveFatality()->Object().GetAllBelow<RigidBody>()) {
            ++pieces;
            // More upwards than sideways means steeper than 45 degrees.
            EXPECT_GT(piece->Velocity().y, std::abs(piece->Velocity().x)) << "the pieces fly mostly upwards";
            // The pieces fly to the right, which is behind a victim who faces left.
            EXPECT_GT(piece->Velocity().x, 0);
        }
        EXPECT_EQ(pieces, bone == std::string("head") ? 3u : 0u)
            << "a hit on the head throws out a brain and two eyes";
        Pass(4);
        EXPECT_EQ(ended, WeaponType::Arrow);
    }
}

TEST_F(Finishing, RemovesTheVictimByFireAcidShockOrIce) {
    for (const char* scene : {"FatalityFire", "FatalityAcid", "FatalityElectricity", "FatalityFreeze"}) {
        Hold(scene);
        Shoot("body");
        Pass(1);
        // After 1 s he must still be seen, and after 3.2 s he is gone.
        EXPECT_TRUE(victim->SkeletonAnimation()->Object().IsActive()) << scene;
        Pass(2.2);
        EXPECT_FALSE(victim->SkeletonAnimation()->Object().IsActive()) << scene;
        // Vanishing isn't the end of the scene: the report comes between 3.2 and 5.7 s, and the
        // turn has to wait for it.
        EXPECT_EQ(ended, WeaponType::None) << scene << ": reported its end too early";
        Pass(2.5);
        EXPECT_EQ(ended, WeaponType::Arrow) << scene;
    }
}

TEST_F(Finishing, DropsSomethingThatKnocksOffTheHead) {
    Hold("FatalityFlag");
    Shoot("body");
    // He stays on his feet at first; he falls only when the thing lands on him.
    EXPECT_FALSE(victim->IsInRagdoll());
    Pass(2);
    EXPECT_TRUE(victim->IsInRagdoll());
    EXPECT_FALSE(victim->Ragdoll()->GetRigidbody("head")->Get<HingeJoint>());
}

TEST_F(Finishing, LetsThingsFallOnTheVictimFromAnywhere) {
    // From straight above, from above on the right, and from lower down on the left.
    for (const Json& from : {Json{0, 800}, Json{400, 900}, Json{-700, 500}}) {
        Hold("FatalitySatelite", {{"spawnPoint", from}, {"leftAngleVar", 5}, {"rightAngleVar", 5}});
        Shoot("body");
        Pass(0.5);
        // Half a second is too short for the thing to arrive; 1.5 s must be enough from each of
        // the three points.
        EXPECT_FALSE(victim->IsInRagdoll()) << from;
        Pass(1);
        EXPECT_TRUE(victim->IsInRagdoll()) << from;
        EXPECT_FALSE(victim->Ragdoll()->GetRigidbody("head")->Get<HingeJoint>()) << from;
        Pass(4);
        EXPECT_EQ(ended, WeaponType::Arrow);
    }
}

TEST_F(Finishing, SwellsLimbsUntilNothingIsLeftOfThem) {
    // No random delay and a pulse of 1 s fix the moment of bursting, so that the checks at 0.9 and
    // 1.1 s lie just before and just after it.
    Hold("FatalityPulse", {{"randomDelay", 0}, {"timePulse", 1}, {"pulseParts", "Legs"}});
    auto reach = [this] {  // scale of the left shin
        Ref<Skeleton> puppet = victim->SkeletonAnimation();
        // The length of the first column of the bone's matrix is its scale along the x axis: 1 at
        // normal size, near 0 when the limb has vanished.
        return Length(Vector3(puppet->BoneToWorld(puppet->Bone("shin_l"))[0]));
    };
    Shoot("body");
    Pass(0.9);
    EXPECT_GT(reach(), 1.5f);
    Pass(0.2);
    EXPECT_LT(reach(), 0.01f);
    // The limbs are gone, but the scene still has to finish.
    EXPECT_EQ(ended, WeaponType::None);
}

TEST_F(Finishing, WoundsByStrategy) {
    // The bone that the strategy is told was hit, then the number of wounds expected on the head,
    // the trunk and the left arm.
    struct Case {
        const char *strategy, *hit;
        int head, body, arm;
    } cases[] = {{"DecalOnAll", "shin_l", 1, 1, 1},
                 {"DecalOnBody", "head", 0, 1, 0},
                 {"DecalOnBodyX3", "arm_l", 0, 3, 0},
                 {"DecalOnBodyByHitHead", "body", 0, 0, 0},
                 {"DecalOnBodyByHitHead", "head", 0, 1, 0},
                 {"DecalOnBodyOrHeadByHitBodyOrHead", "head", 1, 0, 0},
                 {"DecalOnBodyOrHeadByHitBodyOrHead", "body", 0, 1, 1},
                 {"DecalOnBodyOrHeadByHitBodyOrHead", "arm_l", 0, 0, 0}};
    for (const Case& c : cases) {
        Ref<FatalityManager> manager = Hold("FatalityThrow", Json::object(), c.strategy);
        Shoot("thigh_r");
        // The blow on the thigh only starts the scene. The mask is then called directly with the
        // bone of this case, so the strategy sees that bone and not the thigh.
        manager->ActiveFatality()->Get<FatalityMask>()->Activate({}, manager->GetUtilityBone(c.hit));
        auto wounds = [&](const char* bone) {
            int count = 0;
            for (const Ref<Decal>& decal : manager->GetUtilityBone(bone)->Object().GetAllBelow<Decal>())
                count += decal->Object().Parent() == &manager->GetUtilityBone(bone)->Object();
            return count;
        };
        EXPECT_EQ(wounds("head"), c.head) << c.strategy << c.hit;
        EXPECT_EQ(wounds("body"), c.body) << c.strategy << c.hit;
        EXPECT_EQ(wounds("arm_l"), c.arm) << c.strategy << c.hit;
    }
}

// A weapon is attached to the limb that it hit in the same step in which the scene begins: it must keep its
// place.
TEST_F(Finishing, KeepsStuckWeaponsInPlace) {
    for (bool isOnTheRight : {true, false})
        for (const char* bone : {"head", "body", "arm_r", "thigh_l"}) {
            const Ref<BoneFollower> limb = Hold("FatalityBleeding")->GetUtilityBone(bone);
            // Hold leaves him facing left; the pause below lets his bones follow the turn before
            // the blow.
            victim->SetIsFlipped(isOnTheRight);
            Pass(0.1);
            Shoot(bone);
            Ref<SceneObject> stuck = Scene::Create("Stuck", &limb->Object());
            const Vector3 place = limb->Position() + Vector3(50, 40, 0);
            // Beside the limb, not at its centre: if the limb turned or flipped as the scene
            // began, the thing would visibly jump.
            stuck->SetPosition(place);
            // Just long enough for the scene to take over the body, and too short for the limb to
            // travel far by itself.
            Pass(0.04);
            EXPECT_LT(Distance(stuck->Position(), place), 15) << bone << (isOnTheRight ? " right" : " left");
            victim->Object().SetActive(false);  // out of the next victim's way
        }
}

// The victim's colliders are enlarged until the scene begins. The weapon must stick in his body all the same,
// not in the air beside it.
TEST_F(Finishing, LetsTheWeaponStickInTheBody) {
    Hold("FatalityBreak");
    Ref<SceneObject> trunk = &victim->FollowBones().front()->Object();
    // Doubling the scale of the trunk plays the part of the enlarged collider, and the handler
    // below shrinks it as the scene starts.
    trunk->SetLocalScale(2);
    Connection slim = FatalityManager::OnFatalityStart.Connect(trunk, [trunk] { trunk->SetLocalScale(1); });
    CollisionInfo info = Hit(victim, "body", 10);
    info.fatality = WeaponType::Arrow;
    info.position = trunk->Position() - Vector3(60, 0, 0);
    victim->OnCollision(info);
    // The place of the hit must shrink with the body: 60 units away at scale 2 becomes 30 at scale
    // 1. The collision is changed in place, so the test reads the result from its own copy of the
    // data.
    EXPECT_NEAR(Distance(info.position, trunk->Position()), 30, 1);
}

TEST_F(Finishing, LeavesItsPropsUnlessItIsCutShort) {
    for (bool isCutShort : {false, true}) {
        Ref<FatalityManager> manager = Hold("FatalitySword", Json::object(), "", "Sword");
        Shoot("body");
        // The duck appears at some point of the scene, so the test looks for it every 0.1 s and
        // gives up after 6 s.
        for (float passed = 0; passed < 6 && !level->Object().Find("Duck"); passed += 0.1f) Pass(0.1);
        ASSERT_TRUE(level->Object().Find("Duck"));
        // Stopping through the manager means that the fight is being left. Unlike a scene that
        // breaks off by itself, this reports no end, so "ended" stays None.
        if (isCutShort) manager->StopFatality();
        Pass(5);
        EXPECT_EQ(ended, isCutShort ? WeaponType::None : WeaponType::Arrow);
        // The duck is gone only after the cut; a scene that runs to its end leaves it in the
        // level.
        EXPECT_EQ(!level->Object().Find("Duck"), isCutShort);
        // Otherwise, the next round would find this duck before its own scene has brought one.
        if (!isCutShort) Scene::DestroyNow(level->Object().Find("Duck"));
    }
}

// After the cut, the sword's colliders are off, but it must not fall through the ground.
TEST_F(Finishing, LeavesASwordInTheGround) {
    Hold("FatalityLongSword", Json::object(), "", "LongSword");
    Ref<WeaponGeneral> sword = Scene::Instantiate(Resources::Blueprint<WeaponGeneral>("weapons/LongSword"));
    sword->Object().SetPosition({900, 200, 0});
    for (const Ref<Collider>& part : sword->Object().GetAllBelow<Collider>()) part->SetEnabled(false);
    // Lets the sword fall from its height of 200. With its colliders off, nothing but the scene
    // can stop it at the ground.
    sword->CachedRigidbody()->SetKinematic(false);
    CollisionInfo info = Hit(victim, "head", 10);
    info.fatality = WeaponType::Arrow;
    // Through this collider the scene gets hold of the very sword that struck.
    info.collider = sword->Object().GetBelow<Collider>();
    victim->OnCollision(info);
    Pass(1);
    EXPECT_NEAR(sword->Position().y, 0, 30);
}

// The limbs of a falling body have no friction. When they come off, they need some.
TEST_F(Finishing, LeavesNoPartSlidingAway) {
    level->teams.UpdateCenterCharacters();
    Hold("FatalityCleaver", Json::object(), "", "Cleaver");
    Shoot("body");
    Pass(4);
    // Four seconds after the blow, the pieces must have nearly come to rest, wherever they lie.
    for (const Ref<RigidBody>& part : victim->Ragdoll()->GetRigidbodyArray())
        EXPECT_LT(Length(part->Velocity()), 10) << part->Name();
}

// At the end of the scene, the flattened victim is hoisted like a flag. What has spilled out of him stays on
// the ground.
TEST_F(Finishing, HoistsTheVictimWithoutHisBrain) {
    level->teams.UpdateCenterCharacters();
    Hold("FatalityFlagUpgrade", Json::object(), "", "FlagUpgrade");
    Shoot("body");
    Pass(2);
    // Looked up in the whole scene, not below the victim, as it must not hang on him any more.
    Ref<SceneObject> brain = Scene::FindLive("Brain");
    ASSERT_TRUE(brain);
    const Vector3 place = brain->Position();
    // Moving the victim by hand stands in for the hoisting. If the brain were still attached to
    // him, it would rise by 250 too.
    victim->Object().SetPosition(victim->Position() + Vector3(0, 250, 0));
    EXPECT_EQ(brain->Position(), place);
}

// The props of a scene's last word, its final gag, stay on the stage.
TEST_F(Finishing, LeavesTheLastWordOnTheStage) {
    // The blueprint, the scene's component and a prop that must be left at the end.
    const std::tuple<const char*, const char*, const char*> scenes[] = {
        {"Shield", "FatalityShield", "Dish"},
        {"TrashCan", "FatalityTrashCan", "TrashCan"},
        {"NyanCat", "FatalityNyanCat", "Hairball"},
        {"OlympicSpear", "FatalityOlympicSpear", "Podium"},
        {"Watermelon", "FatalityWatermelon", "Watermelon"},
        {"BigKnife", "FatalityBigKnife", "ChoppingBoard"}};
    level->teams.UpdateCenterCharacters();
    for (const auto& [weapon, scene, left] : scenes) {
        SCOPED_TRACE(weapon);
        Hold(scene, Json::object(), "", weapon);
        Shoot("body");
        Pass(9);
        EXPECT_EQ(ended, WeaponType::Arrow);
        // The leftovers are gathered in one object below the level, so they don't depend on the
        // victim or his scene.
        Ref<SceneObject> lastWord = level->Object().Find(FatalityBase::LEFTOVERS_NAME);
        ASSERT_TRUE(lastWord);
        EXPECT_TRUE(lastWord->Find(left));
    }
}

TEST_F(Finishing, HasAnotherLastWordWhenPlayedAgainSoon) {
    Ref<Fatalities> house = Resources::Blueprint("Fatalities")->Get<Fatalities>();
    // Must come before the first choice; the calls after it build on each other, so their order
    // matters.
    house->Prepare("");
    // An empty result means that the scene plays its own last word.
    EXPECT_FALSE(house->ChooseStagehand(WeaponType::Arrow))
        << "the first time, the scene has its own last word";
    // Declarations in one statement are initialized from left to right, so "second" is really
    // chosen before "third".
    const Ref<FatalityBase> second = house->ChooseStagehand(WeaponType::Arrow),
                            third = house->ChooseStagehand(WeaponType::Arrow);
    EXPECT_TRUE(second && third && second != third);
    // These calls do two jobs: each weapon is new and keeps its own last word, and the three
    // together push the arrow out of the recent scenes.
    for (WeaponType other : {WeaponType::Sword, WeaponType::Card, WeaponType::Dog})
        EXPECT_FALSE(house->ChooseStagehand(other)) << ToText(other);
    EXPECT_FALSE(house->ChooseStagehand(WeaponType::Arrow))
        << "the arrow's scene wasn't played for a while, so it has its own last word again";
}

// In some scenes, a guest or a prop puts on the victim's headgear: the part "keepsake" of his drawing or,
// without one, "head_front". It must reach above the eyes, as a nose alone is no hat.
TEST_F(Finishing, FindsHeadgearOnEveryFighter) {
    // Height of the eyes in the units of the drawings; the top edge of the headgear is compared
    // with it.
    constexpr float EYES = 176;
    // Goes through the folder instead of a list of names, so a newly added fighter is checked as
    // well.
    for (const auto& file :
         std::filesystem::directory_iterator(std::filesystem::path(Resources::Root()) / "figures")) {
        if (file.path().extension() != ".svg") continue;
        Ref<Art> figure = Art::Load("figures/" + file.path().stem().string());
        ASSERT_TRUE(figure);
        const int keepsake = figure->PartIndex("keepsake"), front = figure->PartIndex("head_front");
        // PartIndex gives a negative number for a part that isn't there, and the front of the head
        // is used instead.
        const Rect worn = figure->BoundsOf(keepsake >= 0 ? keepsake : front);
        EXPECT_GT(worn.max.y, EYES) << file.path().stem();
    }
}

TEST_F(Finishing, OnlyOneRocketOfAShowerBlowsUpTheVictim) {
    Ref<FatalityManager> manager = Hold("FatalityBreak");
    // Starts a scene, because the shower below needs an active one to belong to.
    Shoot("arm_l");
    int bursts = 0;
    FatalityRocket::OnExplode.Connect(victim, [&] { ++bursts; });
    const Json shower = {{"component", "FatalityBricks"},
                         {"brickBlueprint", "@props/RocketBlock"},
                         {"numberOfBricks", 8},
                         {"brickSpawnPoint", {0, 600}}};
    // Creates the shower on its own and starts it by hand for the running scene. Eight rockets
    // come down, and just one may burst.
    Scene::Instantiate(Resources::MakeBlueprint({{"components", {shower}}}))
        ->Get<FatalityBricks>()
        ->StartFatality(*manager->ActiveFatality());
    Pass(2);
    EXPECT_EQ(bursts, 1);
}

// If the player quits during a scene, the shooter stands on the ground again and all props are gone.
TEST_F(Finishing, ClearsTheStageWhenItIsCutShort) {
    const std::pair<const char*, const char*> scenes[] = {
        {"FlagUpgrade", "FatalityFlagUpgrade"},         {"BurningBallUpgrade", "FatalityBurningBallUpgrade"},
        {"KunaiUpgrade", "FatalityKunaiUpgrade"},       {"ArrowUpgrade", "FatalityArrowSimpleUpgrade"},
        {"LumberjackFish", "FatalityLumberUpgrade"},    {"Medallion", "FatalityMedallion"},
        {"HatchetUpgrade", "FatalityHatchetBrutality"}, {"Brick", "FatalityDumpedSign"},
        {"DiamondPickaxe", "FatalityPickaxe"},          {"CardUpgrade", "FatalityCardUpgrade"}};
    level->teams.UpdateCenterCharacters();
    for (const auto& [weapon, scene] : scenes) {
        // Cuts each scene off early, in the middle and late, as different props are on the stage
        // each time.
        for (float seconds : {0.5f, 2.f, 3.f}) {
            SCOPED_TRACE(Format("{} after {} s", weapon, seconds));
            Ref<FatalityManager> manager = Hold(scene, Json::object(), "", weapon);
            // Counted with the victim in place but before the blow, so that whatever the scene
            // adds shows up as a difference.
            const std::size_t before = level->Object().GetAllBelow<Renderer>().size();
            Shoot("body");
            Ref<FatalityBase> played = manager->ActiveFatality();
            Pass(seconds);
            // The times rise, so if the scene is over at this one, the later ones have nothing to
            // cut short either.
            if (!played->IsActive()) break;  // the scene is over, and may leave props behind
            manager->StopFatality();
            Pass(0.5);
            EXPECT_EQ(level->Object().GetAllBelow<Renderer>().size(), before);
            EXPECT_EQ(played->Object().GetAllBelow<FatalityBrick>().size(), 0u);
            // Some scenes move the shooter. He must be back at ground height and no longer tied to
            // a bone, or he would go on moving with it.
            EXPECT_NEAR(own->Position().y, 0, 1);
            EXPECT_FALSE(own->Get<BoneFollower>());
        }
    }
}

}  // namespace
