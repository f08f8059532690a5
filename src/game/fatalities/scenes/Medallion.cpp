// A loudspeaker drops from the sky, and old ladies dance to it. The victim's head swells with every beat,
// until it comes off and lands on a record. When the record is scratched, he falls over and stands up again,
// more than once. Then comes the drop, and he bursts.

#include "engine/core/Random.h"
#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// Runs a dance scene around the inherited falling object, here a loudspeaker. Play is the
// timeline; it waits on two flags that other methods set: hasLanded in StrikeGround, and
// hasMusicStarted in StartDancers, which an event of the loudspeaker's animation calls. After
// Throb it either hands over to the stagehand or mounts the head on the medallion, scratches the
// record and lets the beat drop. StopMusic and PlayMusic switch song, sound waves and dance speed
// together. Spin and Scratch both turn hub, so StopMusic must kill the running spin before Scratch
// takes over.
class FatalityMedallion : public FatalitySatelite {
    FIELDS(FatalityMedallion, FatalitySatelite, soundEffectBlueprint, medallionBlueprint,
           medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint, delay, delayBreakUpCharacter,
           womansCount, womansBlueprints, womenOffsetX, womenOffsetY, songName, columnDropSoundName)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 500, CLOSER = 455, PLAYS = 0.6f, HUSH = 0.25f, SEEN = 0.6f;
        Pose("finish_him");
        Effect(medallionDisappearEffecctBlueprint, nullptr, hit.position);
        // This medallion is the thrown weapon. It hides the field of the same name, which Launch
        // fills.
        if (Ref<WeaponGeneral> medallion = ThrownWeapon()) medallion->RemoveFromCharacter();
        BringDancers();
        Frame(VIEW_HEIGHT);
        co_await FatalitySatelite::Play(hit);
        co_await Until([this] { return hasLanded; });
        co_await Seconds(delay);
        // Not awaited, because Play has to go on as soon as the music starts, while the
        // loudspeaker's first dance is still running.
        StartRoutine(Dance(Satelite()->GetBelow<Skeleton>()));
        co_await Until([this] { return hasMusicStarted; });
        co_await Throb();
        // If this succeeds, the scene ends another way: music off, victim burst, dancers and
        // loudspeaker folded up, and PlayStagehand does the rest. The head never reaches the
        // record.
        if (TryCallStagehand()) {
            StopMusic();
            BurstOpen();
            for (const Ref<Skeleton>& dancer : dancers) FoldUp(&dancer->Object());
            for (const Ref<SceneObject>& done : {medallion, Satelite()})
                if (done) FoldUp(done);
            co_return co_await PlayStagehand(hit);
        }
        Sounds::PlayAudioWithKey("fatality_pop");
        Shake(0.3f, 12);
        Blood(Body(), AboveHead(0), 90);
        Light(&Body()->Object());
        if (rain) rain->Get<ParticleEffect>()->Stop();
        Frame(CLOSER, (Victim().Position() + Satelite()->Position()) / 2.f);
        co_await MountOnRecord(TakeHead());
        Pose("default");
        co_await Seconds(PLAYS);
        co_await Scratch();
        co_await Seconds(HUSH);
        DropTheBeat();
        co_await Seconds(SEEN);
        EndSoon();
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        constexpr float NECK = 92, SIZE = 2.5f, SKY = 600;
        rain = Effect(moneyRainEffectBlueprint, nullptr, Floor() + Vector3(0, SKY, 0));
        medallion = LeaveProp(medallionBlueprint, Satelite()->Position());
        Wear(CreateBoneAnchor(Satelite()->GetBelow<Skeleton>(), "box_mid"), medallion, {0, NECK, 0}, SIZE);
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeGround() override {
        // exchange returns the old flag, so the landing sound plays at the first strike and not at
        // later ones; the inherited strike runs each time.
        if (!std::exchange(hasLanded, true)) Sounds::PlayAudioWithKey(columnDropSoundName);
        FatalitySatelite::StrikeGround();
    }

private:
    Routine Throb() {
        constexpr float SWELLS = 0.25f;
        constexpr int BEATS = 3;
        for (int beat = 1; beat <= BEATS; ++beat) {
            Shake(0.1f, 6);
            // t runs from 0 to 1 within a beat, so the head jumps up and then shrinks by a step:
            // 1.5 to 1.25, then 1.75 to 1.5, then 2 to 1.75.
            TweenHandle swollen = Tween::Run(&Object(), delayBreakUpCharacter / BEATS, [this, beat](float t) {
                Resize("head", 1 + SWELLS * (float(beat) + 1 - t));
            });
            // Waits for the tween itself, so that two beats never resize the head at once.
            co_await Until([swollen] { return !swollen.IsPlaying(); });
        }
    }
    // Puts his head in the middle of the medallion, which turns like a record from now on.
    Routine MountOnRecord(Ref<SceneObject> head) {
        constexpr float HIGH = 120, FLIES = 0.4f, MIDDLE = 58.5f, CHIN = 17, SIZE = 0.42f, SWOLLEN = 1.75f,
                        ROUND = 0.55f;
        if (!head || !medallion) co_return;
        // The head will hang on hub, not on the medallion itself, so turning hub carries it round
        // a point 58.5 below the medallion's origin.
        hub = Scene::Create("Hub", medallion);
        hub->SetLocalPosition({0, -MIDDLE, 0});
        // 1.75 is the size at which the last beat of Throb left the head.
        head->SetLocalScale(Vector3(SWOLLEN));
        Tween::Run(head, FLIES, [head](float t) { head->SetLocalScale(Vector3(Lerp(SWOLLEN, 1, t))); });
        co_await Toss(head, hub->PointToWorld({0, -CHIN, 0}), HIGH, 1, FLIES);
        Wear(hub, head, {0, -CHIN, 0}, SIZE);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Spin(ROUND);
    }
    void Spin(float seconds) {
        if (!hub) return;
        // Each loop goes from 0 to -360 degrees, which look the same, at a linear pace, so no jump
        // shows between loops. The old handle is overwritten: a spin still running has to be
        // killed first.
        record = Tween::Run(hub, seconds, [this](float t) { hub->SetLocalAngle(-360 * t); })
                     .SetEase(Ease::Linear)
                     .Loops(-1);
    }
    // The record is scratched: he falls over, stands again, falls, stands again. The dancers go forwards and
    // backwards, too.
    Routine Scratch() {
        constexpr float THICK = 48, TURNS = 0.8f, FAST = 1.5f;
        Ref<SceneObject> him = &Victim().Object();
        // Each tilt is reckoned from this spot, so the last one, to 0, stands him exactly where he
        // was.
        const Vector3 stood = him->Position();
        const float side = stood.x < Satelite()->Position().x ? -1 : 1;
        StopMusic();
        // Freezes his animation while the tweens tilt him; DropTheBeat sets the speed to 1 again.
        Manager().CharacterAnimation()->speed = 0;
        float fallen = 0;  // fraction of a quarter turn
        for (const auto& [to, seconds] :
             {std::pair(0.7f, 0.4f), {0.1f, 0.25f}, {0.75f, 0.25f}, {0.f, 0.3f}}) {
            // A growing tilt means forwards, a shrinking one backwards. The first goes to 0.7: he
            // tips 63 degrees, and the record turns 0.7 * 288 = 201.6 degrees.
            SetDanceSpeed(to > fallen ? FAST : -FAST);
            Sounds::Play("record_scratch", {.pitch = to > fallen ? 0.85f : 1.15f});
            Tween::To(
                this, seconds,
                [=, this](float now) {
                    him->SetLocalAngle(-side * 90 * now);
                    him->SetPosition(stood + Vector3(0, THICK * now, 0));
                    if (hub) hub->SetLocalAngle(-360 * TURNS * now);
                },
                fallen, to)
                .SetEase(Ease::InOutQuad);
            co_await Seconds(seconds);
            fallen = to;
        }
        SetDanceSpeed(0);
    }
    void DropTheBeat() {
        constexpr float FAST = 0.35f;
        Manager().CharacterAnimation()->speed = 1;
        Burst();
        Gore(Body());
        Wound();
        Effect("effects/FlyingGold", Floor());
        Sounds::PlayAudioWithKey("dubstep_grenade_explosion");
        Shake(0.5f, 14);
        Cheer();
        PlayMusic();
        Spin(FAST);
    }
    void StopMusic() {
        Sounds::StopAudioWithKey(songName, 0);
        Sounds::PlayAudioWithKey("record_scratch");
        record.Kill();
        if (waves) waves->Get<ParticleEffect>()->Stop();
        SetDanceSpeed(0);
    }
    // Speed of all who dance; negative: backwards.
    void SetDanceSpeed(float pace) {
        Satelite()->GetBelow<Skeleton>()->speed = pace;
        for (const Ref<Skeleton>& dancer : dancers) dancer->speed = pace;
    }
    Routine Dance(Ref<Skeleton> column) {
        co_await PlayAnimation(column, "twerk", {{"music", [this] { StartDancers(); }}});
        column->Play(0, "twerk", true);
    }
    void StartDancers() {
        PlayMusic();
        hasMusicStarted = true;
        for (const Ref<Skeleton>& dancer : dancers) {
            TurnRound(&dancer->Object());
            dancer->Play(0, "twerk", true);
        }
        Pose("winning_1");
    }
    void PlayMusic() {
        constexpr float MIDDLE = 180;  // height of the loudspeaker's middle
        waves = Own(Effect(soundEffectBlueprint, nullptr, Satelite()->Position() + Vector3(0, MIDDLE, 0)));
        PlayLoop(songName);
        SetDanceSpeed(1);
    }
    // Brings on the dancers, alternately on the left and on the right, from the outside in.
    void BringDancers() {
        constexpr float APART = 150;
        std::vector<Ref<SceneObject>> waiting = womansBlueprints;
        for (int i = 0; i < womansCount && !waiting.empty(); ++i) {
            const Ref<SceneObject> next = Random().Element(waiting);
            // Dividing whole numbers gives both of a pair the same distance: with womenOffsetX at
            // 400, four dancers stand at -400, 400, -250 and 250.
            const float x = womenOffsetX - APART * float(i / 2);
            const bool isLeft = i % 2 == 0;
            Ref<SceneObject> dancer =
                LeaveProp(next, Floor(isLeft ? -x : x) + Vector3(0, womenOffsetY, 0), !isLeft);
            Unfold(dancer);
            dancers.push_back(dancer->GetBelow<Skeleton>());
            // Removes all entries equal to next, so a blueprint listed twice is used once. next is
            // a copy and outlives the removal.
            std::erase(waiting, next);
        }
    }

    AssetLink soundEffectBlueprint, medallionDisappearEffecctBlueprint, moneyRainEffectBlueprint;
    Ref<SceneObject> medallionBlueprint, medallion;  // hangs on the loudspeaker
    // rain falls from Launch until the head comes off; waves is made anew by each PlayMusic.
    Ref<SceneObject> rain, waves;
    Ref<SceneObject> hub;             // turning centre of the record
    float delay = 0;                  // seconds from the loudspeaker's landing to its dance
    float delayBreakUpCharacter = 0;  // seconds in which his head swells
    int womansCount = 0;
    std::vector<Ref<SceneObject>> womansBlueprints;
    float womenOffsetX = 0, womenOffsetY = 0;  // from the victim to the outermost dancers
    std::string songName, columnDropSoundName;
    std::vector<Ref<Skeleton>> dancers;
    TweenHandle record;
    bool hasLanded = false, hasMusicStarted = false;
};
REGISTER(FatalityMedallion)
