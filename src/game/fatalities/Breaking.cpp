// Scenes that take the body apart at once.

#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"
#include "utils/ObserverPhysics.h"

// Tears off what was hit, and more with each further cut.
class FatalityBreak : public FatalityBase {
    FIELDS(FatalityBreak, FatalityBase)
    void Cut(const CollisionInfo& blow) override { Break(HitBone(blow)); }

protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        AudioManager::PlayAudioWithKey("fatality_break");
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        BreakFirst(blow);
        if (!isOffHisFeet) co_await NoticeLate();
    }
    virtual void BreakFirst(const CollisionInfo& blow) {
        Break(HitBone(blow));
        if (HitBone(blow) == Body()) Gore(Body(), UpAlong(blow.direction));  // it stays whole, but it spills
    }
    void Break(const Ref<BoneFollower>& bone) {
        if (Ref<RigidBody> body = BodyOf(bone); body && bone == Body())
            return body->SetFrozen(FreezeAxes::Rotation);
        if (!bone || bone == Body() || !torn.insert(bone->BoneName()).second) return;
        isOffHisFeet |= BodyPartsHelper::TypeByName(bone->BoneName()) == BodyPartsType::BodyPartsTypeLegs;
        TearOff(bone);
    }

    bool isOffHisFeet = false;  // else what is left of him stands for a moment

private:
    std::set<std::string> torn;
};
REGISTER(FatalityBreak)

// Tears off the head or any limb, wherever the blow landed.
class FatalityBreakRandom : public FatalityBreak {
    FIELDS(FatalityBreakRandom, FatalityBreak)
protected:
    void BreakFirst(const CollisionInfo&) override {
        std::vector<Ref<BoneFollower>> limbs = Manager().GetUtilityBones(FatalityParts::AllExceptBody);
        Break(Random().Element(limbs));
    }
};
REGISTER(FatalityBreakRandom)

ENUM(Entrance, Falls = 0, Hops = 1)

// He has fainted, and all seems over. Then somebody comes about the thing that was thrown.
class FatalityEncore : public FatalityBreak {
    FIELDS(FatalityEncore, FatalityBreak, guest, entrance, wakes, lastSound)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float FAINTED = 0.75f, OFF_HIS_FEET = 1.4f, WINGS = 620, BESIDE = 190, SITS = 0.35f;
        co_await FatalityBreak::Play(blow);
        co_await Seconds(isOffHisFeet ? OFF_HIS_FEET : FAINTED);
        if (entrance == Entrance::Falls) {
            After(0.4f, [this, blow] { PutAway(blow); });
            co_await Drop(guest, Remains());
            co_return;
        }
        const float side = blow.direction.x < 0 ? -1 : 1;  // from where it was thrown
        Ref<SceneObject> made = Bring(guest, Remains() - Vector3(side * WINGS, 0, 0), side < 0);
        PutAway(blow);
        if (wakes) StartRoutine(WakeOnceMore());
        co_await Hop(made, WINGS - BESIDE);
        if (!made) co_return;
        if (Ref<SceneObject> brought = made->Find("Thing")) {
            brought->SetParent(&Manager().GetLevel()->Object());
            Own(brought)->Add<RigidBody>()->SetVelocity({side * 60, 160, 0});
        }
        co_await Seconds(SITS);
        made->SetLocalScale(made->LocalScale() * Vector3(-1, 1, 1));  // once more!
        AudioManager::PlayAudioWithKey(lastSound);
    }

private:
    // The lying man opens his eyes, sees who comes, and faints for good.
    Routine WakeOnceMore() {
        constexpr float LOOKS = 0.5f, SCREAMS = 0.8f;
        Pose("face_default");
        co_await Seconds(LOOKS);
        Pose("face_scream");
        co_await Seconds(SCREAMS);
        Pose("face_ko");
    }

    Ref<SceneObject> guest;
    bool wakes = false;
    Entrance entrance = Entrance::Falls;
    std::string lastSound;
};
REGISTER(FatalityEncore)

// Head, arms and legs fly off at once, and burn; from a blow on the head the head alone.
class FatalityBurningBall : public FatalityBreak {
    FIELDS(FatalityBurningBall, FatalityBreak, boneSystems)
protected:
    void BreakFirst(const CollisionInfo& blow) override {
        if (HitBone(blow) == Head()) return Burn(Head());
        for (const char* limb : {"head", "arm_l", "arm_r", "thigh_l", "thigh_r"})
            Burn(Manager().GetUtilityBone(limb));
        Gore(Body());
    }

private:
    void Burn(const Ref<BoneFollower>& bone) {
        Break(bone);
        for (const BoneParticleSystem& system : boneSystems)
            if (bone && system.boneName == bone->BoneName()) Cover({system});
    }
    std::vector<BoneParticleSystem> boneSystems;
};
REGISTER(FatalityBurningBall)

// Only loosens what was hit: it drops off.
class FatalityThrow : public FatalityBase {
    FIELDS(FatalityThrow, FatalityBase)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        if (Ref<RigidBody> part = BodyOf(HitBone(blow))) {
            part->SetFrozen(FreezeAxes::None);
            BreakAllJoint(part);
            Victim().SetColliders(false);
        }
        co_return;
    }
};
REGISTER(FatalityThrow)

// Something falls on the victim and knocks a part off.
class FatalityFlag : public FatalityBase {
    FIELDS(FatalityFlag, FatalityBase, blueprintSatelite, spawnHeight, bodyName)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        if (!blueprintSatelite) co_return;
        falling = Scene::Instantiate(blueprintSatelite);
        falling->SetPosition(Object().PointToWorld({0, spawnHeight, 0}));
        bool isStruck = false;
        falling->Add<ObserverPhysics>()->EventCollisionEnter = [this, &isStruck](const Contact& contact) {
            isStruck |= Manager().WithCharacterCollision(contact.other);
        };
        co_await Until([&isStruck] { return isStruck; });
        falling->Get<ObserverPhysics>()->EventCollisionEnter = {};
        Victim().ApplyCharacterRagdoll(false);
        TearOff(Manager().GetUtilityBone(bodyName));
    }
    void StopFatality() override {
        if (falling) falling->Get<ObserverPhysics>()->EventCollisionEnter = {};
        FatalityBase::StopFatality();
        Scene::Destroy(std::exchange(falling, nullptr));
    }

private:
    Ref<SceneObject> blueprintSatelite, falling;
    float spawnHeight = 0;
    std::string bodyName;  // of the ragdoll
};
REGISTER(FatalityFlag)

// Spills what was hit: brain or stuffing. Limbs only bleed. He stands there and leaks in front, then behind
// as well.
class FatalityBleeding : public FatalityBase {
    FIELDS(FatalityBleeding, FatalityBase, bleedingParts)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        Ref<BoneFollower> bone = HitBone(blow);
        if (!bone) co_return;
        constexpr float THROUGH = 0.55f;  // seconds
        const float out = AngleOf(Flat(blow.direction)) - 180;
        Blood(bone, blow.position, out);
        After(THROUGH, [=, this] { Blood(bone, bone->Position(), out - 180); });
        const std::vector<Ref<BoneFollower>> spilling = Manager().GetUtilityBones(bleedingParts);
        if (std::find(spilling.begin(), spilling.end(), bone) != spilling.end()) {
            Wound();
            Gore(bone, UpAlong(blow.direction));
        }
        LookAt(&bone->Object());
        co_await NoticeLate();
    }

private:
    FatalityParts bleedingParts = FatalityParts::All;
};
REGISTER(FatalityBleeding)

// Bursts the whole body. Its boots stay where it stood, and smoke, until they tip over one after the other.
class FatalityExplode : public FatalityBase {
    FIELDS(FatalityExplode, FatalityBase, isExplodeCollidedObject, smoulderEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float STAND = 1.3f, APART = 0.4f, SPIN = 3, DRIFT = 200;
        const float away = blow.direction.x < 0 ? -1 : 1;  // or all would come down on the boots
        Announce();
        Burst();
        Push({away * DRIFT, 0, 0});
        const std::vector<Ref<RigidBody>> boots = LeaveBoots();
        for (const Ref<BoneFollower>& bone :
             isExplodeCollidedObject ? std::vector{HitBone(blow)} : std::vector{Body(), Head()})
            Gore(bone, Normalized(Vector3(away, 1, 0)));
        Wound();
        co_await Seconds(STAND);
        for (const Ref<RigidBody>& boot : boots) {
            boot->SetKinematic(false);
            boot->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
            co_await Seconds(APART);
        }
    }

private:
    std::vector<Ref<RigidBody>> LeaveBoots() {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        const std::vector<BoneData>& bones = puppet->Data()->Bones();
        std::vector<Ref<RigidBody>> boots;
        for (const std::string leg : {"_r", "_l"}) {
            Ref<RigidBody> boot = Manager().CharacterRagdoll()->GetRigidbody("shin" + leg);
            const int shin = puppet->Bone("shin" + leg), foot = puppet->Bone("foot" + leg);
            if (!boot || foot < 0) continue;
            const float knee = bones[std::size_t(puppet->Bone("body"))].y - bones[std::size_t(shin)].x;
            boot->SetKinematic(true);
            boot->Object().SetLocalPosition({puppet->BonePosition(foot).x, knee, 0});
            boot->Object().SetLocalAngle(-90);
            Effect(smoulderEffectBlueprint, &Object(), boot->Position());
            boots.push_back(boot);
        }
        return boots;
    }
    bool isExplodeCollidedObject = true;  // gore from the part that was hit, or from body and head
    AssetLink smoulderEffectBlueprint;    // out of the boots
};
REGISTER(FatalityExplode)

// Knocks the head off; a body only bleeds. Burial is included.
class FatalityShovel : public FatalityBreak {
    FIELDS(FatalityShovel, FatalityBreak, decal, tombstoneBlueprint, groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LIES_DOWN = 0.9f, SINKING = 0.4f, DEPTH = 130;
        co_await FatalityBreak::Play(blow);
        co_await Seconds(LIES_DOWN);
        const Vector3 grave = Floor(Body()->Position().x - Victim().Position().x);
        Ref<SkeletonRagdoll> ragdoll = Manager().CharacterRagdoll();
        for (const Ref<RigidBody>& part : ragdoll->GetRigidbodyArray())
            if (part) part->SetKinematic(true);
        Effect(groundEffectBlueprint, nullptr, grave);
        Shake(SINKING, 4);
        for (float time = 0; time < SINKING; time += Clock::STEP) {
            ragdoll->ApplyOffset({0, -DEPTH * Clock::STEP / SINKING, 0});
            co_await NextStep();
        }
        Unfold(Bring(tombstoneBlueprint, grave));
        AudioManager::PlayAudioWithKey("crate_ground_collision");
    }
    void BreakFirst(const CollisionInfo& blow) override {
        Ref<BoneFollower> bone = HitBone(blow);
        if (bone && bone == Head()) {
            Break(bone);
            Gore(bone);
        } else if (bone && bone == Body()) {
            Blood(bone, blow.position, AngleOf(Flat(blow.direction)) - 180);
        }
        if (decal) decal->Activate({}, bone);
    }

private:
    Ref<FatalityMask> decal;
    Ref<SceneObject> tombstoneBlueprint;
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalityShovel)

// Knocks the head off, or both legs from under him, or takes the whole body along, all around the world.
// There he stops. His head doesn't.
class FatalityTurtleShell : public FatalityShovel {
    FIELDS(FatalityTurtleShell, FatalityShovel)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float OUTSIDE = 560, HIGH = 60, AWAY = 0.35f, BACK = 900, BOUNCE = 250;
        co_await FatalityBreak::Play(blow);
        if (!isTakenAlong) co_return;
        const float start = Victim().Position().x, side = blow.direction.x < 0 ? -1 : 1;
        co_await Until([=, this] { return (Body()->Position().x - start) * side > OUTSIDE; });
        co_await Seconds(AWAY);
        const Vector3 entrance = Floor(-side * OUTSIDE) + Vector3(0, HIGH, 0);
        Manager().CharacterRagdoll()->ApplyOffset({Flat(entrance - Body()->Position()), 0});
        Hurl({side * BACK, BOUNCE, 0});
        AudioManager::PlayAudioWithKey("turtle_shell_activation");
        co_await Until([=, this] { return (Body()->Position().x - start) * side > 0; });
        Hurl(Vector3(0));
        TearOff(Head());
        Gore(Head());
    }
    void BreakFirst(const CollisionInfo& blow) override {
        constexpr float LEAP = 2000, PUSH = 3000;
        Ref<RigidBody> body = BodyOf(Body());
        const std::vector<Ref<BoneFollower>> legs = Manager().GetUtilityBonesLegs();
        Ref<BoneFollower> bone = HitBone(blow);
        FatalityShovel::BreakFirst(blow);
        if (!body || (bone && bone == Head())) return;
        const bool isLeg = bone && std::find(legs.begin(), legs.end(), bone) != legs.end();
        isOffHisFeet = true;
        isTakenAlong = !isLeg;
        body->SetFrozen(FreezeAxes::None);
        body->SetVelocity(isLeg ? Vector3(0, LEAP, 0) : blow.direction * PUSH);
        if (isLeg)
            for (const Ref<BoneFollower>& leg : legs) Break(leg);
    }

private:
    bool isTakenAlong = false;
};
REGISTER(FatalityTurtleShell)
