#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// A flying saucer with a cup of tea lands on the victim. The aliens have brought everything but the tea bag,
// so his head has to do.
class FatalityAlienProbe : public FatalityBase {
    FIELDS(FatalityAlienProbe, FatalityBase, saucerBlueprint, stringBlueprint, cup)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 480, SKY = 900, SEES_IT = 0.35f, SIZE = 0.46f, OVER = 36, DEEP = 14,
                        ARRIVES = 0.4f, DIPS = 0.16f, LIFTS = 0.22f, NEAR = 215, HIGH = 12, FLIES = 2.2f;
        constexpr int BEHIND_CUP = 60;
        static constexpr Vector3 CROWN{0, 66, 0};
        BeginScene(HEIGHT);
        Ref<SceneObject> saucer = LeaveProp(saucerBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!saucer) co_return BurstOpen();
        LookAt(saucer);
        co_await Seconds(SEES_IT);
        Sounds::PlayAudioWithKey("devouer_brutality_ufo");
        co_await Land(saucer, Floor(), "weapon_hit_glass");
        const std::vector<Ref<SceneObject>> boots = {CutOut("shin_l"), CutOut("shin_r")};
        Ref<SceneObject> bag = TakeHead(), string = LeaveProp(stringBlueprint, Floor());
        Burst();
        HideBody();
        for (std::size_t i : {0, 1}) PutDown(boots[i], i == 0 ? -1.f : 1.f);
        if (!bag || !string) co_return EndSoon();
        Light(saucer);
        Ref<Skeleton> tea = saucer->GetBelow<Skeleton>();
        tea->HideSlot(tea->Slot("pilot"));  // the pilot makes room for the head
        const Vector3 dry = saucer->PointToWorld(cup + Vector3(0, OVER, 0)),
                      wet = saucer->PointToWorld(cup - Vector3(0, DEEP, 0));
        Wear(saucer, bag, cup + Vector3(0, SKY / 2, 0), SIZE);
        Renderer::SetOrderRecursively(*bag, BEHIND_CUP);
        Wear(bag, string, CROWN, 1);
        co_await MoveTo(bag, dry, ARRIVES);
        for (int dip = 0; dip < 2; ++dip) {
            co_await MoveTo(bag, wet, DIPS, Ease::InQuad);
            Splash(saucer);
            co_await MoveTo(bag, dry, LIFTS);
        }
        EndSoon();
        co_await MoveTo(bag, saucer->PointToWorld(cup), DIPS);  // this time it stays in the cup
        Splash(saucer);
        string->Get<Picture>()->ShowPart("up", false);
        string->Get<Picture>()->ShowPart("over", true);
        co_await MoveTo(saucer, PositionInView(NEAR) + Vector3(0, HIGH, 0), FLIES);
    }

private:
    // Places one of his boots where he stood.
    void PutDown(const Ref<SceneObject>& boot, float side) {
        constexpr float ASIDE = 34, KNEE = 75, LARGE = 1.7f;
        if (!boot) return;
        boot->SetPosition(Floor(side * ASIDE) + Vector3(0, KNEE, 0));
        boot->SetLocalScale(boot->LocalScale() * LARGE);
        boot->SetLocalAngle(boot->IsMirrored() ? 90 : -90);
    }
    void Splash(const Ref<SceneObject>& saucer) {
        Sounds::PlayAudioWithKey("water_splash");
        Effect("effects/SplashTea", saucer->PointToWorld(cup));
    }

    Ref<SceneObject> saucerBlueprint, stringBlueprint;
    Vector3 cup{0};  // the tea's place, in the saucer's local space
};
REGISTER(FatalityAlienProbe)
