#include "game/fatalities/FatalityBase.h"

#include "game/GameTime.h"
#include "game/Match.h"
#include "game/MatchDirector.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/fatalities/Bricks.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(FatalityBase)

void FatalityBase::StartFatality(CollisionInfo& info) {
    constexpr float HIT_STOP_SECONDS = 0.18f,
                    SLOW_MOTION = 0.7f;  // real seconds: time nearly stops, then recovers
    constexpr float STIFF = 0.2f;        // seconds
    constexpr float CLOSE = 360;         // view height in world units, just above the tallest hat
    if (std::exchange(isActive, true)) return;
    currentTime = time;
    Victim().StartFaceKOAnimation();  // the victim stands stiff, then reels again
    Manager().CharacterAnimation()->Queue(0, "finish_him", true, STIFF);
    startFatalityUtilityBone = HitBone(info);
    Victim().DisableSlotsOnFatality();
    Victim().DisableEffectsOnFatality();
    GameTime::StartHitStop(HIT_STOP_SECONDS, SLOW_MOTION);
    Frame(CLOSE);
    ClearStage();
    Open();
    StartRoutine(isOneJoke && TryCallStagehand() ? FallForStagehand(info) : Play(info));
    // Applies the new pose now: next, the weapon is attached to the limb that it has hit.
    Manager().CharacterAnimation()->Step(0);
}

void FatalityBase::StopFatality() {
    const bool isCutShort = std::exchange(isActive, false);
    hasTriedStagehand = false;
    StopRoutines();
    if (Ref<FatalityBase> sent = std::exchange(stagehand, nullptr)) {
        sent->isActive = isCutShort;
        sent->StopFatality();
        Scene::Destroy(&sent->Object());
    }
    Close(isCutShort);
}

void FatalityBase::UpdateFatality(float deltaTime) {
    if (!isActive) return;
    currentTime -= deltaTime;
    if (currentTime >= 0) return;
    isActive = false;
    OnFatalityFinish(this);
}

// Weapons are drawn in front of everything else. Hides those that lie about from earlier throws, and the one
// that the victim still holds: they would cover the scene.
void FatalityBase::ClearStage() {
    constexpr float WIDE = 700;
    Ref<Match> level = Manager().GetLevel();
    if (!level || !level->teams.ActiveCharacter()) return;
    const std::vector<Ref<WeaponGeneral>> thrownNow =
        WeaponsInPlay::GetWeapons(level->teams.ActiveCharacter());
    WeaponsInPlay::WeaponList all = level->inPlay.Weapons;
    for (const Ref<WeaponGeneral>& sentOut : level->inPlay.EmittedWeapons)
        if (sentOut && !sentOut->IsActive()) all.push_back(sentOut);
    for (const Ref<WeaponGeneral>& weapon : all) {
        if (!weapon || std::find(thrownNow.begin(), thrownNow.end(), weapon) != thrownNow.end()) continue;
        Ref<CharacterBase> holder = weapon->Object().GetAbove<CharacterBase>();
        const bool isHis = holder && holder == Manager().CurrentCharacter();
        const bool isNear = std::abs(weapon->Object().Position().x - Victim().Position().x) < WIDE;
        if (isHis || (!holder && isNear)) weapon->Object().SetActive(false);
    }
    ClearFallen(Victim().Position().x);
}

// Hides dead comrades of the victim who lie near `place`: they would be in the way, and look just like him.
void FatalityBase::ClearFallen(float place) {
    constexpr float IN_THE_WAY = 300;
    Ref<Match> level = Manager().GetLevel();
    Ref<CharacterBase> victim = Manager().CurrentCharacter();
    if (!level || !victim) return;
    for (const Ref<Character>& fallen : level->teams.Team(level->teams.TeamNumberOf(victim)).characters) {
        if (!fallen || fallen == victim || fallen->Health() > 0 || !fallen->Object().IsActive() ||
            !fallen->BodyTransform())
            continue;
        if (!fallen->IsInRagdoll() && !fallen->IsAnimationPaused) continue;  // a zombie is still eating him
        const float x = fallen->BodyTransform()->Position().x;
        if (std::abs(x - place) > IN_THE_WAY) continue;
        Effect("effects/Dust", FloorAt(x));
        fallen->Object().SetActive(false);
    }
}

// --- Stagehands

bool FatalityBase::TryCallStagehand() {
    if (std::exchange(hasTriedStagehand, true)) return false;
    Ref<FatalityBase> blueprint =
        Manager().Fatalities() ? Manager().Fatalities()->ChooseStagehand(typeWeapon) : nullptr;
    if (!blueprint) return false;
    stagehand = Scene::Instantiate(blueprint, &Object());
    stagehand->InitFatality(CachedManager());
    stagehand->isActive = true;
    return true;
}

Routine FatalityBase::PlayStagehand(CollisionInfo hit) {
    constexpr float COMES_DOWN = 2, VIEW_HEIGHT = 400;
    currentTime = std::max(currentTime, COMES_DOWN + stagehand->Time());
    Frame(VIEW_HEIGHT, Remains());  // the victim may have been thrown out of view
    co_await ComeToRest(COMES_DOWN);
    ClearFallen(Remains().x);  // the victim may have landed among fallen comrades
    co_await stagehand->Play(hit);
    EndSoon();
}

Routine FatalityBase::FallForStagehand(CollisionInfo hit) {
    PlayDrum();
    Cheer();
    Sounds::PlayAudioWithKey("fatality_break");
    Victim().ApplyCharacterRagdoll(false);
    Victim().KnockBack(hit);
    Wound();
    if (Manager().GetLevel()->CurrentSettings().isBrutal) ShowBrutalityEffect();
    co_await NoticeAndFaint();
    co_await PlayStagehand(hit);
}

Ref<FatalityBricks> FatalityBase::DropBricks(const Ref<FatalityBricks>& dropper) {
    if (!dropper) return {};
    Ref<FatalityBricks> shower = Scene::Instantiate(dropper, &Object());
    shower->StartFatality(*this);
    Own(&shower->Object());
    return shower;
}
