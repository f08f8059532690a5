/*
 * Stages a short romance between two props made from the same blueprint, placed as mirror images
 * around the victim's remains. The inherited sign `away` sets the sides: the first half stays on
 * the near side, the second comes from the far one. Where both move at once, the first half's
 * routine is started without waiting and the second's is awaited.
 */
#include "game/fatalities/LastWord.h"

// The hatchet is one half of a pair. The other half comes, they fall in love over the victim, and have
// children. There is a family photo.
class FatalityHatchet : public FatalityLastWord {
    FIELDS(FatalityHatchet, FatalityLastWord, halfBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float GETS_UP = 0.3f, APART = 62, OFFSCREEN = 460, TALL = 40, SEES = 0.25f, KISS = 0.2f,
                        LEAN = 22, LOVES = 0.35f, FAMILY = 165, SMALL = 0.45f, FLASH = 120,
                        ONE_BY_ONE = 0.16f, CHEESE = 0.35f, VIEW_HEIGHT = 230;
        constexpr int BEHIND_HIM = -1;
        Ref<SceneObject> one = WeaponProp(hit);
        if (!one) co_return;
        const Vector3 place = Remains(), aside(away * APART, 0, 0), home(away * FAMILY, 0, 0);
        Ref<SceneObject> first = LeaveProp(halfBlueprint, one->Position(), away < 0);
        Ref<SceneObject> second = LeaveProp(halfBlueprint, FloorAt(place.x + away * OFFSCREEN), away > 0);
        if (!first || !second) co_return;
        for (const Ref<SceneObject>& parent : {first, second})
            Renderer::SetOrderRecursively(*parent, BEHIND_HIM);
        // The weapon is hidden only now that both halves exist, as the first one takes over its
        // position.
        one->SetActive(false);
        StartRoutine(Toss(first, place - aside, TALL, 0, GETS_UP));
        // Stops 40 units short of its place beside him: 460 - 62 - 40 = 358. The toss that follows
        // covers the rest and lands on an exact point.
        co_await Hop(second, OFFSCREEN - APART - 40);
        co_await Toss(second, place + aside, TALL, 0, SEES);
        StartRoutine(Turn(first, -away * LEAN, KISS));
        co_await Turn(second, away * LEAN, KISS);
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        Effect("effects/ExplosionHearts", place + Vector3(0, 90, 0));
        co_await Seconds(LOVES);
        StartRoutine(Toss(first, place - home, TALL, 0, SEES));
        co_await Toss(second, place + home, TALL, 0, SEES);
        Frame(VIEW_HEIGHT, place);
        // Without a head, 1 is used. The offsets below are negative, so multiplying by this sign
        // puts the children on the side away from his head: at -95 if it is on the right, at 95 if
        // on the left.
        const float face = Head() && Head()->Position().x < place.x ? -1 : 1;
        for (float x : {-95.f, -5.f, -50.f}) {  // the children: in front of him, but not of his face
            Ref<SceneObject> small = LeaveProp(halfBlueprint, place + Vector3(face * x, 0, 0), face > 0);
            if (!small) co_return;
            small->SetLocalScale(small->LocalScale() * SMALL);
            Unfold(small);
            Sounds::PlayAudioWithKey("weapon_hit_wet");
            Sounds::PlayAudioWithKey("egg_create");
            co_await Seconds(ONE_BY_ONE);
        }
        Pose("winning_1");  // he smiles for the photo
        co_await Seconds(CHEESE);
        Sounds::PlayAudioWithKey("ability_card_turn");
        Effect("effects/CameraFlash", place + Vector3(0, FLASH, 0));
        EndSoon();
        co_await Seconds(CHEESE);
        Pose("face_ko");
    }

private:
    Ref<SceneObject> halfBlueprint;
};
REGISTER(FatalityHatchet)
