#pragma once
// Moves the camera in a match: to the active fighter, after the thrown weapon, and to its victims.

#include "engine/core/Routine.h"
#include "game/characters/Teams.h"

class Curve;
class Match;
class SceneObject;
class WeaponGeneral;

ENUM(CameraFollowMode, None = 0, Character = 1, Weapon = 2)

class MatchCamera {
public:
    MatchCamera(Match& match, const LevelCameraSettings& settings) : match(match), settings(settings) {}

    void UpdateCameraFollow();  // each physics step
    void SetCameraFollowToNothing();
    void SetCameraFollowToWeapon();
    void SetCameraFollowToCharacter(Vector3 startVelocity, float duration);
    void SetCameraFollowToPlace();
    void NavigateToCharacter(const Ref<CharacterBase>& character, float duration,
                             const Curve* curve = nullptr, float horizontalOffset = 0);
    void ShowActiveTeam(const Ref<Character>& acting);
    void MoveCameraForAim(float pull);    // 0 to 1: zooms out until both teams are in view
    Routine FollowFatalityTarget();       // shows the fatality target until he stands in his place
    void FrameFinishingThrow();           // shows the fatality target and the winner
    Ref<SceneObject> GazeTarget() const;  // what the fighters look at
    Vector2 DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const;

    Ref<WeaponGeneral> CameraTargetWeapon;
    Ref<CharacterBase> CameraTargetCharacter;

private:
    void FollowThrow();
    void GlideToWaitingTeam();
    Teams::CharacterList Fallen(Teams::CharacterList characters) const;
    bool CanFollowCharacter(const Ref<CharacterBase>& character) const;
    bool CanFollowWeapon(const Ref<WeaponGeneral>& weapon) const;
    DimensionBounds BothSides() const;
    float SizeFor(DimensionBounds seen, float least) const;
    float SizeAround(float place) const;

    Match& match;
    const LevelCameraSettings& settings;
    CameraFollowMode cameraFollowMode = CameraFollowMode::None;
    Teams::CharacterList throwTargets;  // opponents who were alive when the weapon was thrown
};
