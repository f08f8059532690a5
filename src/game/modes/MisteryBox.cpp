/*
 * Lets a box fall, fixes it where it lands, shows it after a delay and reports weapon hits and the
 * end of its opening. The owner calls Appear after the landing, and GetAward when the player
 * accepts the ad. Whether the skeleton's object is active doubles as the sign that the box can be
 * hit.
 */
#include "game/modes/MisteryBox.h"

#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

REGISTER(MisteryBox)

void MisteryBox::OnWake() {
    misteryBoxRigidBody->SetKinematic(false);
    misteryBoxAnimation->Object().SetActive(false);  // until it appears
}

void MisteryBox::OnEnable() {
    Subscribe(misteryBoxAnimation->OnComplete, [this](TrackEntry* entry) {
        // The appear and idle clips complete as well, so the name must be checked.
        if (entry->Animation() == "opening") OnOpenEnd();
    });
}

// Fixes the box where it has landed.
void MisteryBox::OnContactBegin(const Contact&) {
    misteryBoxRigidBody->SetKinematic(true);
    // From now on weapons reach OnTriggerBegin instead of bumping into the box.
    misteryBoxCollider->SetTrigger(true);
    Object().SetLocalAngle(0);
}

void MisteryBox::OnTriggerBegin(const Contact& contact) {
    // Ignore hits until the box is visible: its appear animation would interrupt the opening one.
    const bool isSeen = misteryBoxAnimation->Object().IsActive();
    Ref<WeaponGeneral> weapon = contact.other->Object().GetAbove<WeaponGeneral>();
    if (isSeen && weapon && weapon->IsActive()) OnStruck();
}

void MisteryBox::Appear() {
    auto show = [this](EffectType type) {
        if (Ref<SceneObject> effect = EffectsManager::Instance()->CreateEffect(type, effectTransform))
            effect->SetLocalPosition(Vector3(0));
    };
    show(EffectType::MisteryBoxSpawn);
    misteryBoxCollider->Object().SetActive(false);
    Later(this, misteryBoxAppearDelay, [this, show] {
        misteryBoxAnimation->Object().SetActive(true);
        misteryBoxAnimation->Play(0, "appear", false);
        misteryBoxAnimation->Queue(0, "idle", true);
        show(EffectType::MisteryBoxIdle);
        misteryBoxCollider->Object().SetActive(true);
        Sounds::PlayAudioWithKey("respawn");
    });
}

void MisteryBox::GetAward() {
    // The box may be destroyed while the ad plays, so the callback holds a Ref that it can test.
    Ref<MisteryBox> self = this;
    CustomAdvertisingManager::Instance()->ShowVideo(
        [self](bool isWatched) {
            if (self && isWatched) self->Open();
        },
        "MisteryBox");
}

void MisteryBox::Open() {
    // Stays true, which keeps DropBoxAndWait from removing the box on timeout during the
    // animation.
    isOpen = true;
    misteryBoxCollider->Object().SetActive(false);
    misteryBoxAnimation->Play(0, "opening", false);
}
