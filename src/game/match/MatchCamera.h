#pragma once
// Where the camera looks in a match: at who acts, after what is thrown, and at who is struck.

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
    void TurnTo(const Ref<Character>& acting);
    void Aimed(float pull);          // from 0 to 1: the further, the more of the other side is seen
    Routine FollowHeld();            // who waits to be finished off, until he stands at his place
    void FrameLastBlow();            // him and the one who is to do it
    Ref<SceneObject> Sight() const;  // what all look at
    Vector2 DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const;

    Ref<WeaponGeneral> CameraTargetWeapon;
    Ref<CharacterBase> CameraTargetCharacter;

private:
    void FollowThrow();
    void GlideToPlace();
    Teams::CharacterList Fallen(Teams::CharacterList characters) const;
    bool CanFollowCharacter(const Ref<CharacterBase>& character) const;
    bool CanFollowWeapon(const Ref<WeaponGeneral>& weapon) const;
    DimensionBounds BothSides() const;
    float SizeFor(DimensionBounds seen, float least) const;
    float SizeAround(float place) const;

    Match& match;
    const LevelCameraSettings& settings;
    CameraFollowMode cameraFollowMode = CameraFollowMode::None;
    Teams::CharacterList thrownAt;  // who stood there when the weapon left
};
