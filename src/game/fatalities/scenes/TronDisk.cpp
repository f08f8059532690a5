/*
 * Cuts the victim up, gathers the pieces in a row and makes them dance. Play tears off the parts
 * at short intervals after knocking him back as a ragdoll, then either gives the scene to a
 * stagehand and ends, or brings down the ball and starts the music. LineUpParts works out a place
 * for each piece, and Dance moves the pieces around these places.
 */
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The disk takes the victim apart. Then a mirror ball comes down, and his parts dance in a revue.
class FatalityTronDisk : public FatalityBase {
    FIELDS(FatalityTronDisk, FatalityBase, ballBlueprint, lightBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float LIES = 0.9f, SKY = 400, HEIGHT = 290, ARRIVES = 0.5f, BALL = 110;
        PlayDrum();
        Sounds::PlayAudioWithKey("lightsaber_character_hit");
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(hit);
        for (std::string_view part : HEAD_AND_LIMBS) {
            TearOff(Bone(part), 160, 260);
            co_await Seconds(BETWEEN_CUTS);
        }
        co_await Seconds(LIES);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        const Vector3 place = Floor() + Vector3(0, HEIGHT, 0);
        Frame(HEIGHT + BALL);
        Ref<SceneObject> ball = BringProp(ballBlueprint, place + Vector3(0, SKY, 0));
        co_await MoveTo(ball, place, ARRIVES, Ease::OutBack);
        Light(ball);
        HideWeapon(hit);
        Own(Effect(lightBlueprint, nullptr, place));
        PlayLoop("theme_menu_screen_radio");
        co_await Dance(LineUpParts());
    }

private:
    struct Dancer {
        Ref<SceneObject> part;
        Vector3 place;
    };
    // His head and limbs, each with its place in the row: feet down, hands up.
    std::vector<Dancer> LineUpParts() {
        constexpr float STEP = 82, HAND = 8;
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        const float leg = puppet->Data()->Bones()[std::size_t(puppet->Bone("body"))].y;
        struct {
            const char* name;
            float angle, height;
        } const parts[] = {{"arm_l", 90, HAND},
                           {"thigh_l", -90, leg},
                           {"head", 0, HAND},
                           {"thigh_r", -90, leg},
                           {"arm_r", 90, HAND}};
        std::vector<Dancer> line;
        // Five places, at -164, -82, 0, 82 and 164. x grows even when CutOut returns nothing, so a
        // missing part leaves a gap and the others keep their places.
        float x = -2 * STEP;
        for (const auto& [name, angle, height] : parts) {
            if (Ref<SceneObject> part = CutOut(name)) {
                // A mirrored limb points the other way, so it needs half a turn more: 90 becomes
                // 270 and -90 becomes 90. The head has angle 0 and stays as it is.
                part->SetLocalAngle(angle != 0 && part->IsMirrored() ? angle + 180 : angle);
                const float low = angle == 0 ? std::max(height, ChinHeight(part)) : height;
                line.push_back({part, Floor(x) + Vector3(0, low, 0)});
            }
            x += STEP;
        }
        HideBody();
        return line;
    }
    Routine Dance(std::vector<Dancer> line) {
        constexpr float BEAT = 0.36f, HOP = 48, SWAY = 30;
        constexpr int BEATS = 8;
        for (const Dancer& one : line) StartRoutine(Toss(one.part, one.place, HOP, 0, GATHER));
        co_await Seconds(GATHER);
        Cheer();
        float side = 1;
        // Each hop lands SWAY to one side of the dancer's own place, so the row doesn't drift.
        // Somersaults come on beats 2, 3, 6 and 7, and reverse with side. EndSoon on beat 5 leaves
        // three beats, about 1.1 seconds, still to dance.
        for (int beat = 0; beat < BEATS; ++beat, side = -side) {
            if (beat == BEATS - 3) EndSoon();
            Sounds::PlayAudioWithKey("character_hit_body", 0.5f);
            const float turns = beat % 4 >= 2 ? side : 0;  // two hops, two somersaults
            for (const Dancer& one : line)
                StartRoutine(Toss(one.part, one.place + Vector3(side * SWAY, 0, 0), HOP, turns, BEAT));
            co_await Seconds(BEAT);
        }
    }
    static constexpr float BETWEEN_CUTS = 0.08f, GATHER = 0.45f;
    Ref<SceneObject> ballBlueprint;
    AssetLink lightBlueprint;
};
REGISTER(FatalityTronDisk)
