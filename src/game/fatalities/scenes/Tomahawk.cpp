// The tomahawk comes back, much larger, and splits the victim from top to bottom. One half hops away. The
// other one is for sale, at half the price.

#include "engine/host/Host.h"
#include "engine/render/DrawList.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Draws the left or the right half of a figure. The halves can move apart.
class HalfFigure : public Renderer {
public:
    FIELDS(HalfFigure, Renderer)
    void ShowHalfOf(const Ref<Skeleton>& whole, bool isRight) {
        // Both halves point to the same skeleton, so a pose set on it shows in both. Position and
        // scale are copied once, here, so that each half can then move by itself.
        figure = whole;
        isRightHalf = isRight;
        SetSortingLayer(whole->SortingLayer());
        SetOrder(whole->Order());
        Object().SetPosition(whole->Object().Position());
        Object().SetLocalScale(whole->Object().Scale());
        whole->SetDrawnBy(Ref<Component>(this));
    }
    Rect Bounds() const override { return figure ? figure->Bounds() : Rect::Nothing(); }
    // Draws the figure twice through clip rectangles of full screen height: the half in its own
    // tint, then a narrow strip along the cut in CUT_COLOR. The cut is the vertical line through
    // the object's position, so it travels with the half.
    void Draw(DrawList& list) const override {
        constexpr float RIM = 4;
        constexpr Color CUT_COLOR{1, 0.25f, 0.2f, 1};
        Ref<Camera> camera = Camera::Main();
        if (!figure || !camera) return;
        const Matrix4 place = InterpolatedTransform();
        // With the object at x = 100, the right half is drawn from 104 rightwards and its strip
        // covers 100 to 104; the left half ends at 96 and its strip covers 96 to 100. RIM is added
        // in world units, so the strip's width on the screen follows the camera's zoom.
        const float inwards = isRightHalf ? RIM : -RIM;
        const float cut = camera->WorldToScreen(place[3]).x,
                    rim = camera->WorldToScreen(Vector3(place[3]) + Vector3(inwards, 0, 0)).x;
        const Vector2 screen = Host::ScreenSize();
        list.Clip(isRightHalf ? Rect{{rim, 0}, screen} : Rect{{0, 0}, {rim, screen.y}});
        figure->DrawAt(list, place, figure->Tint());
        list.Clip({{std::min(cut, rim), 0}, {std::max(cut, rim), screen.y}});
        figure->DrawAt(list, place, CUT_COLOR);
        list.Clip(Rect::Nothing());
    }

private:
    Ref<Skeleton> figure;
    bool isRightHalf = false;
};
REGISTER(HalfFigure)

class FatalityTomahawk : public FatalityBase {
    FIELDS(FatalityTomahawk, FatalityBase, axeBlueprint, halfBlueprint, tagBlueprint, bloodEffectBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 480, SKY = 900, LEAVES = 0.25f, TURNS = 2, APART = 95, SLIDE = 0.25f,
                        SEE = 0.35f;
        BeginScene(VIEW_HEIGHT);
        const float side = FlightSide(hit), front = Victim().IsFlipped() ? -1 : 1;
        co_await Toss(TakeWeapon(hit), Floor(-side * SKY / 4) + Vector3(0, SKY, 0), 0, side * TURNS, LEAVES);
        co_await Strike(side);
        Ref<SceneObject> face = MakeHalf(front), back = MakeHalf(-front);
        // One move runs by itself and the other is awaited. Both take SLIDE seconds, so the halves
        // part together and end 190 units from each other.
        StartRoutine(MoveTo(face, Floor(front * APART), SLIDE, Ease::OutQuad));
        co_await MoveTo(back, Floor(-front * APART), SLIDE, Ease::OutQuad);
        Stiffen();
        co_await Seconds(SEE);
        // Five hops of 0.24 seconds take 1.2 seconds and the price tag takes 1.25, so this half
        // has finished hopping when the scene ends.
        StartRoutine(HopOff(back, -front));
        co_await AttachPriceTag(face, front);
        EndSoon();
    }

private:
    Routine Strike(float side) {
        constexpr float SKY = 800, FALLS = 0.22f;
        // Kept in a member because AttachPriceTag folds it up after this routine has ended.
        axe = LeaveProp(axeBlueprint, Floor() + Vector3(0, SKY, 0), side < 0);
        Sounds::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(axe, Floor(), FALLS, Ease::Linear);
        Pose("death_by_guillotine_pose");
        Thud(Floor(), "mjolnir_ground_collision");
        Sounds::PlayAudioWithKey("fatality_rip");
        Effect(bloodEffectBlueprint, nullptr, Head()->Position());
        Cheer();
    }
    Ref<SceneObject> MakeHalf(float side) {
        Ref<SceneObject> half = LeaveProp(halfBlueprint, Floor());
        // ShowHalfOf moves the half from Floor() to the skeleton's own position, so the cut first
        // appears exactly where the victim is.
        half->Get<HalfFigure>()->ShowHalfOf(Victim().SkeletonAnimation(), side > 0);
        return half;
    }
    Routine HopOff(Ref<SceneObject> half, float side) {
        constexpr float OFFSCREEN = 900, LENGTH = 190, HIGH = 70, SECONDS = 0.24f;
        // The values 0, 190, 380, 570 and 760 pass the test, which gives five hops and 950 units.
        for (float way = 0; way < OFFSCREEN; way += LENGTH) {
            co_await Toss(half, half->Position() + Vector3(side * LENGTH, 0, 0), HIGH, 0, SECONDS);
            Sounds::PlayAudioWithKey("weapon_ground_soft");
        }
    }
    // A price tag sticks to him where his other half was.
    Routine AttachPriceTag(Ref<SceneObject> half, float front) {
        constexpr float HOPS_OFF = 0.5f, CLOSE = 280, BESIDE = 62, CHEST = 84, LARGE = 4, SLAPS = 0.15f,
                        READ = 0.6f;
        co_await Seconds(HOPS_OFF);
        FoldUp(axe);
        Frame(CLOSE, half->Position(), SLAPS * 2);
        // The half has moved towards front, so -front is the side of the cut: with front = 1 it
        // stands 95 from the middle and the tag 33.
        Ref<SceneObject> tag = LeaveProp(tagBlueprint, half->Position() + Vector3(-front * BESIDE, CHEST, 0));
        Tween::Run(tag, SLAPS, [tag](float t) {
            tag->SetLocalScale(Lerp(LARGE, 1, t));
        }).SetEase(Ease::InQuad);
        co_await Seconds(SLAPS);
        Sounds::PlayAudioWithKey("weapon_ground_paper");
        Sounds::PlayAudioWithKey("coins_get_many");
        Shake(0.2f, 10);
        co_await Seconds(READ);
    }
    Ref<SceneObject> axeBlueprint, halfBlueprint, tagBlueprint, axe;
    AssetLink bloodEffectBlueprint;
};
REGISTER(FatalityTomahawk)
