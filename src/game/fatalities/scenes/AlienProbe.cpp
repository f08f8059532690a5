#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// They come in peace, and have brought everything for tea but the biscuit. One dips it, and takes it home.
class FatalityAlienProbe : public FatalityBase {
    FIELDS(FatalityAlienProbe, FatalityBase, saucerBlueprint, cup)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 480, SKY = 900, SEES_IT = 0.35f, COMES_UP = 0.35f, SIZE = 0.46f, DRY = 24,
                        DIPS = 0.16f, LIFTS = 0.22f, NEAR = 250, HOVERS = 12, FLIES = 2.2f;
        constexpr int BEHIND_CUP = 60;
        Present(HEIGHT);
        Ref<SceneObject> saucer = Leave(saucerBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!saucer) co_return BurstOpen();
        LookAt(saucer);
        co_await Seconds(SEES_IT);
        AudioManager::PlayAudioWithKey("devouer_brutality_ufo");
        co_await Land(saucer, Floor());
        const std::vector<Ref<SceneObject>> boots = {CutOut("shin_l"), CutOut("shin_r")};
        Ref<SceneObject> biscuit = TakeHead();
        Burst();
        HideBody();
        for (std::size_t i : {0, 1}) PutDown(boots[i], i == 0 ? -1.f : 1.f);
        if (!biscuit) co_return Curtain();
        Light(saucer);
        const Vector3 dry = cup + Vector3(0, DRY, 0);
        Wear(saucer, biscuit, cup - Vector3(0, DRY, 0), SIZE);
        Renderer::SetOrderBelow(*biscuit, BEHIND_CUP);
        Splash(saucer);  // he has fallen in
        co_await MoveTo(biscuit, saucer->PointToWorld(dry), COMES_UP, Ease::OutBack);
        for (int dip = 0; dip < 2; ++dip) {
            co_await MoveTo(biscuit, saucer->PointToWorld(cup - Vector3(0, DRY, 0)), DIPS, Ease::InQuad);
            Splash(saucer);
            co_await MoveTo(biscuit, saucer->PointToWorld(dry), LIFTS);
        }
        AudioManager::PlayAudioWithKey("alien_probe_shot");
        Curtain();
        co_await MoveTo(biscuit, saucer->PointToWorld(cup), LIFTS);  // it stays in
        co_await MoveTo(saucer, BeforeStar(NEAR) + Vector3(0, HOVERS, 0), FLIES);
    }

private:
    // A boot, where he stood.
    void PutDown(const Ref<SceneObject>& boot, float side) {
        constexpr float ASIDE = 34, KNEE = 75, LARGE = 1.7f;
        if (!boot) return;
        boot->SetPosition(Floor(side * ASIDE) + Vector3(0, KNEE, 0));
        boot->SetLocalScale(boot->LocalScale() * LARGE);
        boot->SetLocalAngle(boot->IsMirrored() ? 90 : -90);
    }
    void Splash(const Ref<SceneObject>& saucer) {
        AudioManager::PlayAudioWithKey("water_splash");
        Effect("effects/BurstTea", saucer->PointToWorld(cup));
    }

    Ref<SceneObject> saucerBlueprint;
    Vector3 cup{0};  // where in it the tea is
};
REGISTER(FatalityAlienProbe)
