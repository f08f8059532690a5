#pragma once
// Base of tests that throw real weapons in a real location.

#include "game/characters/Arena.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"

class WeaponTest : public ArenaTest {
protected:
    WeaponTest() {
        Scene::DestroyNow(Scene::FindLive("Ground"));
        Ref<Location> place = Scene::Instantiate(Resources::Blueprint<Location>("locations/Village"));
        place->Init(nullptr);
        level->SetLocation(place);
        Ref<SceneObject> view = Scene::Create("CameraController");
        Scene::Create("Camera", view.Get())->Add<Camera>();
        level->CameraController = view->Add<CameraController>();
        level->teams.UpdateCenterCharacters();
        for (const Ref<Character>& fighter : {own, other}) {
            fighter->stuck.most = 1;  // as in every match
            fighter->UpdateColliders();
        }
        Frame();
    }
    ~WeaponTest() override {
        if (level) Scene::DestroyNow(&level->Object());  // its managers must still exist
    }

    // Puts a new weapon into the hand of `own`.
    Ref<WeaponGeneral> Take(const std::string& name) {
        Ref<WeaponGeneral> weapon =
            Scene::Instantiate(Resources::Blueprint<WeaponGeneral>("weapons/" + name));
        weapon->SetPositionInHands(own->WeaponAnchorTransform(weapon->LaunchType()));
        weapon->Init(level);
        weapon->SetOrderInLayer(own->SkeletonAnimation()->Order(), false);
        weapon->SetTeam(level->teams.ActiveTeamNumber());
        weapon->SetIsWeaponVisible(true);
        level->inPlay.Weapons.push_back(weapon);
        own->Held = {weapon};
        return weapon;
    }
    void Release(const Ref<WeaponGeneral>& weapon, const ShootingInfo& info) {
        weapon->SetShootingInfo(weapon->Position(), info);
        weapon->PrepareBeforeShoot(own);
        weapon->Shoot();
    }
    // `angle`: degrees above the horizontal, forwards. `pull`: fraction of the weapon's top speed.
    Ref<WeaponGeneral> Throw(const std::string& name, float angle, float pull = 1) {
        Ref<WeaponGeneral> weapon = Take(name);
        Release(weapon, {.angle = angle, .velocity = pull * weapon->MaxSpeed(), .ratio = pull});
        return weapon;
    }
    // Throws at top speed, at a point `height` units above the opponent's feet.
    Ref<WeaponGeneral> ThrowAtOther(const std::string& name, float height = 100) {
        Ref<WeaponGeneral> weapon = Take(name);
        Release(weapon, ShootingInfoUtility::GetShootingInfoByVelocity(
                            own->WeaponReleasePosition(weapon->LaunchType()),
                            other->Position() + Vector3(0, height, 0), weapon->MaxSpeed()));
        return weapon;
    }
    // Waits until no pending action is left. Returns the seconds that this took.
    float Settle(float longest = 20) {
        float seconds = 0;
        for (; level->TurnActiveActions() > 0 && seconds < longest; seconds += Clock::STEP) Frame();
        return seconds;
    }
};
