// Where objects stand: in their parent, in the world, turned, mirrored and scaled.

#include "engine/SceneTest.h"

namespace {

using Place = SceneTest;

void ExpectNear(Vector3 is, Vector3 wanted, const char* what, float within = 0.01f) {
    EXPECT_NEAR(is.x, wanted.x, within) << what;
    EXPECT_NEAR(is.y, wanted.y, within) << what;
    EXPECT_NEAR(is.z, wanted.z, within) << what;
}

TEST_F(Place, AngleAndMirroringMatchWhatIsDrawn) {
    // `angle` is the direction in which the object's own x axis is drawn, from 0 up to 360. With a
    // turn of 30 and an x scale of -1 that axis points the other way, to 210. A negative y scale
    // mirrors, too, but leaves the axis at 30, and two negative scales cancel the mirroring.
    struct Case {
        Vector3 euler, scale;
        float angle;
        bool isMirrored;
    };
    for (const Case& c : std::initializer_list<Case>{
             {{0, 0, 0}, {1, 1, 1}, 0, false},
             {{0, 0, -30}, {2, 3, 1}, 330, false},
             {{0, 180, 0}, {1, 1, 1}, 180, true},
             {{0, 180, 180 - 30}, {1, 1, 1}, 30, true},
             {{0, 0, 30}, {-1, 1, 1}, 210, true},
             {{0, 0, 30}, {1, -1, 1}, 30, true},
             {{0, 0, 30}, {-1, -1, 1}, 210, false},
             {{0, 0, 30}, {0, 0, 0}, 30, false},
         }) {
        SCOPED_TRACE(testing::Message()
                     << c.euler.y << " " << c.euler.z << " scale " << c.scale.x << " " << c.scale.y);
        Ref<SceneObject> object = Scene::Create("a");
        object->SetLocalEuler(c.euler);
        object->SetLocalScale(c.scale);
        // Compares around the circle, so that 359.9999 and 0 count as near.
        EXPECT_NEAR(AngleBetween(object->Angle(), c.angle), 0, 0.001);
        EXPECT_EQ(object->IsMirrored(), c.isMirrored);
        // With a scale of 0 all points fall together, and there is no drawn direction to compare
        // with. The angle then comes from the rotation alone.
        if (c.scale.x != 0) {
            // The object still stands at the origin, so a transformed point is also a direction.
            Vector3 drawn = Normalized(object->PointToWorld({1, 0, 0}));
            ExpectNear(object->Right(), drawn, "right");
            ExpectNear(object->Up(), Normalized(object->PointToWorld({0, 1, 0})), "up");
        }

        // SetPositionAndAngle, which physics uses, and LookAlong keep the mirroring.
        object->SetPositionAndAngle({3, 4}, 77);
        EXPECT_NEAR(object->Angle(), 77, 0.001);
        EXPECT_EQ(object->IsMirrored(), c.isMirrored);
        object->LookAlong({0, -5, 0});
        EXPECT_NEAR(object->Angle(), 270, 0.001);
        EXPECT_EQ(object->IsMirrored(), c.isMirrored);
        // SetAngle undoes any turn about y: after that, only the scale can mirror.
        object->SetAngle(12);
        EXPECT_NEAR(object->Angle(), 12, 0.001);
        EXPECT_EQ(object->IsMirrored(), c.scale.x * c.scale.y < 0);
    }
}

TEST_F(Place, WorldPlacesSurviveMirrorsTurnsAndNewParents) {
    RandomSource chance(3);
    // Gives the object a random place, maybe mirrored by a half turn about y or by negative
    // scales. The three scales have the same size apart from their signs: uneven ones below a
    // turned parent would shear the child, which position, rotation and scale can't express.
    auto turn = [&](Ref<SceneObject> object) {
        object->SetLocalPosition({chance.Number(-99, 99), chance.Number(-99, 99), chance.Number(-9, 9)});
        object->SetLocalEuler({0, chance.Chance(0.5f) ? 180.f : 0.f, chance.Number(0, 360)});
        float size = chance.Number(0.5f, 2);
        object->SetLocalScale({chance.Chance(0.5f) ? size : -size, chance.Chance(0.5f) ? size : -size, size});
    };
    for (int i = 0; i < 200; ++i) {
        Ref<SceneObject> top = Scene::Create("top"), other = Scene::Create("other");
        Ref<SceneObject> child = Scene::Create("child", Scene::Create("middle", top));
        // The last one is "middle", so that each level above the child is turned as well.
        for (const Ref<SceneObject>& one : {top, other, child, child->Parent()}) turn(one);

        child->SetPosition({5, 6, 7});
        ExpectNear(child->Position(), {5, 6, 7}, "position");
        child->SetAngle(40);
        EXPECT_NEAR(child->Angle(), 40, 0.01);
        child->SetRotation(FromEuler({0, 180, 25}));
        ExpectNear(child->Rotation() * Vector3(1, 2, 3), FromEuler({0, 180, 25}) * Vector3(1, 2, 3),
                   "rotation");
        ExpectNear(child->PointToLocal(child->PointToWorld({1, 2, 3})), {1, 2, 3}, "there and back");

        Matrix4 before = child->ToWorld();
        Vector3 scale = child->Scale();
        // From one parent to another, to none, and back to the first root: the world place must
        // hold through each change, as the next one builds on it.
        for (const Ref<SceneObject>& parent : {other, Ref<SceneObject>(), top}) {
            child->SetParent(parent);
            ExpectNear(child->Scale(), scale, "scale");
            // Three columns hold the axes and the fourth the position, so together they cover the
            // whole place.
            for (int column = 0; column < 4; ++column)
                ExpectNear(child->ToWorld()[column], before[column], "place after a change of parents");
        }
        Vector3 local = child->LocalPosition();
        // With false the local values are kept, and the place in the world may change.
        child->SetParent(other, false);
        EXPECT_EQ(child->LocalPosition(), local);
    }
}

TEST_F(Place, NothingBecomesInfiniteInAParentScaledToNothing) {
    Ref<SceneObject> parent = Scene::Create("a"), child = Scene::Create("b", parent),
                     guest = Scene::Create("c");
    // Turning a world place into a local one divides by the parent's scale, which is 0 here.
    // Setting a position and changing the parent both do this. The scale goes back to 1 before the
    // check, so that bad local values would show in the world.
    parent->SetLocalScale(0);
    child->SetPosition({1, 2, 3});
    child->SetAngle(30);
    guest->SetParent(parent);
    parent->SetLocalScale(1);
    for (const Ref<SceneObject>& one : {child, guest})
        EXPECT_TRUE(std::isfinite(Length(one->Position()) + Length(one->Scale()) + one->Angle()));
    EXPECT_NEAR(child->Angle(), 30, 0.001);

    // Such a position is refused, with an error that names the object's path, and the position
    // stays finite.
    child->SetPosition({std::nanf(""), 0, 0});
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("a/b")));
    EXPECT_TRUE(std::isfinite(child->Position().x));
}

TEST_F(Place, TheVersionTellsWhetherSomethingMoved) {
    Ref<SceneObject> parent = Scene::Create("a"), child = Scene::Create("c", Scene::Create("b", parent));
    unsigned version = child->TransformVersion();
    // Both calls set the values that are already there, which must not count as a move.
    parent->SetLocalPosition({0, 0, 0});
    child->SetLocalScale(1);
    EXPECT_EQ(child->TransformVersion(), version);
    for (int i = 1; i < 4; ++i) {
        parent->SetLocalPosition({float(i), 0, 0});
        // Compares the version of the round before with the present one, and keeps the present one
        // for the next round. The object that moves is two levels above.
        EXPECT_NE(std::exchange(version, child->TransformVersion()), child->TransformVersion());
    }
    // The parent's parent stands at x = 3 by now, so losing its parents moves the child in the
    // world, though its local position is kept.
    child->SetParent(nullptr, false);
    EXPECT_NE(child->TransformVersion(), version);
}

TEST_F(Place, ObjectsAreFoundByNamePathAndKind) {
    Ref<SceneObject> figure = Resources::MakeBlueprint(ParseJson(R"({"name": "figure", "children": [
        {"name": "arm_l", "children": [{"name": "forearm", "children": [{"name": "hand"}]}]},
        {"name": "arm_r", "active": false, "children": [{"name": "forearm"}]},
        {"name": "hand"}]})"));
    Ref<SceneObject> copy = Scene::Instantiate(figure);
    EXPECT_EQ(copy->Find("arm_r/forearm")->Path(), "figure/arm_r/forearm");
    // Finds the hand deep in the left arm and not the direct child, as the search finishes one
    // branch before it goes on to the next.
    EXPECT_EQ(copy->Find("hand")->Path(), "figure/arm_l/forearm/hand");
    EXPECT_FALSE(copy->Find("arm_r/hand"));
    // Find also reaches inactive objects, as with arm_r above, while FindLive passes over them.
    EXPECT_EQ(Scene::FindLive("forearm"), copy->Find("arm_l/forearm"));
    EXPECT_FALSE(Scene::FindLive("arm_r"));

    Ref<SceneObject> last = copy->Child(2);
    last->SetAsFirstChild();
    EXPECT_EQ(last->IndexInParent(), 0);
    EXPECT_EQ(copy->Child(1)->Name(), "arm_l");
    // An index past the end gives an empty reference, not an error.
    EXPECT_FALSE(copy->Child(3));

    // An object can't go below its own child, an object in the scene can't join a blueprint, and a
    // blueprint can't be destroyed. After these refusals the copy is still a root.
    EXPECT_THROW(copy->SetParent(copy->Child(1)), std::logic_error);
    EXPECT_THROW(copy->SetParent(figure), std::logic_error);
    EXPECT_THROW(Scene::Destroy(figure), std::logic_error);
    EXPECT_EQ(copy->Root(), copy);
}

}  // namespace
