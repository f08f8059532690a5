#include "game/fatalities/FatalityManager.h"

#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "game/Match.h"
#include "game/MatchDirector.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"
#include "game/fatalities/FatalityBase.h"
#include "game/world/CameraController.h"
#include "sound/Sounds.h"

REGISTER(Fatalities)
REGISTER(FatalityManager)

Event<> FatalityManager::OnFatalityStart;
Event<bool> FatalityManager::OnFatalityShown;

Ref<FatalityBase> Fatalities::ChooseStagehand(WeaponType weapon) {
    constexpr int SOON = 3;  // scenes; if a weapon's scene comes again sooner, a stagehand ends it
    constexpr int REST = 5;  // other stagehands who appear before the same one again
    if (prepared) return std::exchange(prepared, nullptr);
    ++scenesPlayed;
    const int* last = lastPlayed.Find(weapon);
    if (last && scenesPlayed - *last < SOON && !stagehandBlueprints.empty()) {
        const int waiting = std::max(1, int(stagehandBlueprints.size()) - std::min(stagehandsSent++, REST));
        const auto next = stagehandBlueprints.begin() + Random().Integer(0, waiting);
        std::rotate(next, next + 1, stagehandBlueprints.end());
        return stagehandBlueprints.back();
    }
    lastPlayed[weapon] = scenesPlayed;
    return {};
}

bool Fatalities::Prepare(std::string_view stagehand) {
    lastPlayed = {};
    prepared = nullptr;
    for (const Ref<FatalityBase>& one : stagehandBlueprints)
        if (one && one->Type().name == stagehand) prepared = one;
    return prepared || stagehand.empty();
}

Ref<MaskManager> FatalityManager::CharacterMaskManager() const {
    return character->MasksManager();
}

// Creates only the scenes of weapons that the fighters have in this match.
void FatalityManager::OnStart() {
    if (!fatalities) return;
    std::vector<WeaponType> weapons{WeaponType::Arrow, WeaponType::ZombieKamikaze};
    bool areAllWanted = false;
    if (level) {
        for (const Ref<Character>& one : {level->teams.CharacterFirst(), level->teams.CharacterSecond()})
            if (one)
                weapons.insert(weapons.end(), one->AvailableWeapons().begin(), one->AvailableWeapons().end());
        for (const auto& team :
             {level->teams.AliveActiveCharacters(), level->teams.AliveInactiveCharacters()})
            for (const Ref<Character>& one : team) areAllWanted |= one->ShouldSpawnAllFatalities();
    }
    for (const Ref<FatalityBase>& blueprint : fatalities->FatalityBlueprints())
        if (blueprint && (areAllWanted || std::find(weapons.begin(), weapons.end(),
                                                    blueprint->TypeWeapon()) != weapons.end()))
            CreateFatality(blueprint);
}

void FatalityManager::CreateFatality(const Ref<FatalityBase>& blueprint) {
    Ref<FatalityBase> scene = Scene::Instantiate(blueprint, &Object());
    scene->Object().SetLocalPosition(Vector3(0));
    scene->Object().SetLocalEuler(Vector3(0));
    currentFatality[scene->TypeWeapon()].push_back(scene);
    scene->InitFatality(this);
    scene->OnFatalityFinish.Connect(this, &FatalityManager::FatalityBase_OnFatalityFinish);
}

void FatalityManager::StartFatality(CollisionInfo& info) {
    // Only the finishing throw starts the scene, not what still burns or explodes from the throw before it.
    const bool isTooEarly = level && level->teams.IsFatalityTarget(character) &&
                            !(level->teams.IsFatalityExecutingReady() && level->IsAllWeaponsReleased());
    if (activeFatality || isTooEarly) return;
    info.currentCharacter = character.As<Character>();
    // While the victim waits to be finished off, his colliders are enlarged, and the scene changes his pose.
    // The weapon has to stick to the same point of the part that it hit, so that point is kept in local
    // space.
    const Ref<SceneObject> struck = info.otherCollider ? &info.otherCollider->Object() : nullptr;
    const Vector3 touched = struck ? struck->PointToLocal(info.position) : Vector3(0);
    OnFatalityStart();  // even if no scene fits: the finishing throw has hit, which decides the match

    const auto* scenes = currentFatality.Find(info.fatality);
    if (!scenes) return OnFatalityEnd(info.fatality);
    auto fitting = std::find_if(scenes->begin(), scenes->end(), [&](const Ref<FatalityBase>& scene) {
        return Has(scene->ActivationType(), info.fatalityActvationType);
    });
    if (fitting == scenes->end()) return;  // the match goes on as after a miss
    turnAction = TurnAction(level, this);
    activeFatality = *fitting;
    playingWeapon = info.fatality;
    playingClass = activeFatality->Type().name;
    secondsPlayed = 0;
    ReportScene("SceneStarted", activeFatality->Time());
    if (level && level->CameraController && GetUtilityBoneBody())
        level->CameraController->Light(&GetUtilityBoneBody()->Object());
    activeFatality->StartFatality(info);
    if (struck) info.position = struck->PointToWorld(touched);
}

void FatalityManager::Cut(CollisionInfo& info) {
    if (activeFatality)
        activeFatality->Cut(info);
    else
        StartFatality(info);
}

void FatalityManager::UpdateFatality(float deltaTime) {
    if (!playingWeapon) return;
    if (activeFatality) activeFatality->UpdateFatality(deltaTime);
    if (!playingWeapon) return;  // the scene has just ended
    // The turn waits for the scene, so it has to end even if the scene was destroyed or hangs.
    secondsPlayed += deltaTime;
    if (activeFatality && activeFatality->IsActive() &&
        secondsPlayed < activeFatality->Time() + LONGEST_OVERRUN)
        return;
    Log::Warning("the finishing scene of {} didn't end by itself and was stopped", *playingWeapon);
    End();
}

void FatalityManager::StopFatality() {
    if (!playingWeapon) return;
    ReportScene("SceneEnded", secondsPlayed);
    playingWeapon.reset();
    if (Ref<FatalityBase> scene = std::exchange(activeFatality, nullptr)) scene->StopFatality();
    turnAction.Release();
}

void FatalityManager::ReportScene(const char* event, float seconds) const {
    Host::Report(event, {{"scene", playingClass},
                         {"weapon", ToText(*playingWeapon)},
                         {"victim", character->Name()},
                         {"seconds", seconds}});
}

void FatalityManager::FatalityBase_OnFatalityFinish(FatalityBase* sender) {
    if (activeFatality == sender) End();
}

void FatalityManager::End() {
    const WeaponType weapon = *playingWeapon;
    const bool hasAnnouncerSpoken = activeFatality && activeFatality->IsBrutalityShowed();
    const TurnAction untilHeIsDead(level, this);  // keeps the turn open until the victim is reported dead
    StopFatality();
    Announce(hasAnnouncerSpoken);
    OnFatalityEnd(weapon);
}

void FatalityManager::Announce(bool hasAnnouncerSpoken) {
    if (!level) return;
    const bool isBrutal = level->CurrentSettings().isBrutal;
    // The player earns the scene even if the opponent has burned to death in his own turn.
    if (level->AreAwardsEarned() && level->teams.IsSecondTeamCharacter(character)) OnFatalityShown(isBrutal);
    if (!isBrutal && !hasAnnouncerSpoken && level->IsSoundAvailable()) Sounds::PlayAudioWithKey("fatality");
}

// --- Bones

const std::vector<Ref<BoneFollower>>& FatalityManager::CachedUtilityBones() {
    return character->FollowBones();
}

Ref<BoneFollower> FatalityManager::GetUtilityBone(const Ref<Collider>& collider) {
    if (!collider) return {};
    return collider->Object().GetAbove<BoneFollower>();  // a hat's collider belongs to the bone of the head
}
Ref<BoneFollower> FatalityManager::GetUtilityBone(std::string_view name) {
    for (const Ref<BoneFollower>& bone : CachedUtilityBones())
        if (bone && bone->BoneName() == name) return bone;
    return {};
}
std::vector<Ref<BoneFollower>> FatalityManager::GetUtilityBone(const std::vector<std::string>& names) {
    std::vector<Ref<BoneFollower>> found;
    for (const std::string& name : names)
        found.push_back(name.empty() ? Ref<BoneFollower>() : GetUtilityBone(name));
    return found;
}
std::vector<Ref<BoneFollower>> FatalityManager::GetUtilityBones(FatalityParts parts) {
    std::vector<Ref<BoneFollower>> found;
    auto add = [&](const std::vector<Ref<BoneFollower>>& more) {
        found.insert(found.end(), more.begin(), more.end());
    };
    if (Has(parts, FatalityParts::Head)) found.push_back(GetUtilityBoneHead());
    if (Has(parts, FatalityParts::Arms)) add(GetUtilityBonesArms());
    if (Has(parts, FatalityParts::Legs)) add(GetUtilityBonesLegs());
    if (Has(parts, FatalityParts::Body)) found.push_back(GetUtilityBoneBody());
    return found;
}
Ref<BoneFollower> FatalityManager::GetUtilityBoneByPosition(Vector3 position) {
    Ref<BoneFollower> nearest;
    float least = INFINITE;
    for (const Ref<BoneFollower>& bone : CachedUtilityBones()) {
        if (!bone || !GetCollider(bone)) continue;
        const float distance = Distance(bone->Position(), position);
        if (distance >= least) continue;
        least = distance;
        nearest = bone;
    }
    return nearest;
}
Ref<SceneObject> FatalityManager::GetBone(std::string_view name) {
    if (Ref<BoneFollower> bone = GetUtilityBone(name)) return &bone->Object();
    return Object().Find(name);
}
Ref<Collider> FatalityManager::GetCollider(const Ref<BoneFollower>& bone) const {
    return bone ? bone->Get<Collider>() : Ref<Collider>();
}
