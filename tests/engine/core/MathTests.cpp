/*
 * Checks rotations, random numbers and curves against values worked out by hand and against
 * properties that must hold over a whole range. Angles are in degrees, and a rotation is judged by
 * where it takes the X axis or by whether its angles come back. The random tests use fixed seeds,
 * so their statistical limits give the same result on each run. Curves are read from JSON text,
 * which tests their reader along with their values.
 */
#include "engine/core/Math.h"

#include <gtest/gtest.h>

#include "engine/core/Curve.h"
#include "engine/core/Random.h"

namespace {

TEST(MathTest, TurnsAboutZThenXThenY) {
    auto expectNear = [](Vector3 a, Vector3 b) {
        EXPECT_LT(Distance(a, b), 0.0001f) << a.x << " " << a.y << " " << a.z;
    };
    expectNear(FromEuler({0, 0, 90}) * Vector3(1, 0, 0), {0, 1, 0});
    // 30 degrees about Z give (0.866, 0.5, 0), and 180 about Y then turn x over. In the opposite
    // order y would end at -0.5.
    expectNear(FromEuler({0, 180, 30}) * Vector3(1, 0, 0), {-std::cos(PI / 6), 0.5f, 0});
    expectNear(FromEuler({90, 0, 90}) * Vector3(1, 0, 0), {0, 0, 1});
    // At 90 or 270 about X, the turns about Y and Z share an axis and only their combination is
    // known; those samples therefore have 0 about Z.
    for (Vector3 angles : {Vector3(0), Vector3(0, 0, 200), Vector3(0, 180, 30), Vector3(20, 30, 300),
                           Vector3(300, 10, 5), Vector3(90, 40, 0), Vector3(270, 350, 0)})
        expectNear(ToEuler(FromEuler(angles)), angles);
}

TEST(MathTest, AnglesStayInTheirRange) {
    // -1e-9 plus 360 rounds to 360 in a float, which the range leaves out.
    for (float angle : {-1e-9f, 0.f, 360.f, 719.99997f, -360.f, 1e6f}) {
        EXPECT_GE(WrapAngle(angle), 0) << angle;
        EXPECT_LT(WrapAngle(angle), 360) << angle;
    }
    EXPECT_FLOAT_EQ(AngleBetween(350, 10), 20);
    EXPECT_FLOAT_EQ(AngleBetween(10, 350), -20);
}

TEST(RandomTest, SameSeedSameNumbers) {
    RandomSource a(7), b(7), c(8);
    EXPECT_EQ(a.Next(), b.Next());
    EXPECT_NE(a.Next(), c.Next());
    Random().Seed(7);
    float first = Random().Number();
    CosmeticRandom().Next();  // the cosmetic generator doesn't affect this one
    float second = Random().Number();
    Random().Seed(7);
    EXPECT_EQ(Random().Number(), first);
    EXPECT_EQ(Random().Number(), second);
}

TEST(RandomTest, ReachesEveryNumberOfTheRangeEquallyOften) {
    RandomSource random(1);
    int counts[6] = {};
    // The upper bound is exclusive: -2 to 3 are six numbers, about 10,000 draws each. The standard
    // deviation is about 91, so 500 leaves ample room.
    for (int i = 0; i < 60'000; ++i) ++counts[random.Integer(-2, 4) + 2];
    for (int count : counts) EXPECT_NEAR(count, 10'000, 500);
    EXPECT_EQ(random.Integer(5, 5), 5);
    EXPECT_EQ(random.Integer(5, 2), 5);
    // The width of this range doesn't fit in an int.
    constexpr int MIN = std::numeric_limits<int>::min(), MAX = std::numeric_limits<int>::max();
    int lowest = 0, highest = 0;
    for (int i = 0; i < 1000; ++i) {
        int number = random.Integer(MIN, MAX);
        lowest = std::min(lowest, number);
        highest = std::max(highest, number);
    }
    EXPECT_LT(lowest, MIN / 10 * 9);
    EXPECT_GT(highest, MAX / 10 * 9);
    for (int i = 0; i < 1000; ++i) {
        float number = random.Number(0.1f, 0.3f);
        EXPECT_TRUE(number >= 0.1f && number <= 0.3f);
    }
}

TEST(CurveTest, EveryEasingRunsFromZeroToOneWithoutJumps) {
    for (Ease ease : AllOf<Ease>()) {
        EXPECT_EQ(Eased(ease, 0), 0) << ToText(ease);
        EXPECT_EQ(Eased(ease, 1), 1) << ToText(ease);
        for (int i = 0; i < 1000; ++i)
            EXPECT_NEAR(Eased(ease, float(i) / 1000), Eased(ease, float(i + 1) / 1000), 0.02f)
                << ToText(ease) << i;
    }
    EXPECT_LT(Eased(Ease::InQuad, 0.3f), 0.3f);
    EXPECT_GT(Eased(Ease::OutQuad, 0.3f), 0.3f);
}

TEST(CurveTest, FollowsItsKeys) {
    auto read = [](const char* json) {
        Reader reader("curve");
        Curve curve;
        Value<Curve>::Read(curve, ParseJson(json), reader);
        EXPECT_EQ(reader.Complaints(), 0);
        return curve;
    };
    Curve lines = read("[[1, 10], [2, 20], [4, 0]]");
    for (auto [time, value] : {std::pair(0.f, 10.f), {1.5f, 15}, {2, 20}, {3, 10}, {9, 0}})
        EXPECT_FLOAT_EQ(lines.At(time), value);
    Curve smooth = read("[[0, 0, 0, 0], [1, 1, 0, 0]]");
    // Slopes of 0 at both ends give 3t² - 2t³, which is 0.1875 - 0.03125 at 0.25.
    EXPECT_FLOAT_EQ(smooth.At(0.25f), 0.15625f);
    EXPECT_EQ(read("\"InBack\"").At(0.5f), Eased(Ease::InBack, 0.5f));
    EXPECT_EQ(read(WriteJson(Value<Curve>::Write(lines)).c_str()).At(3), lines.At(3));
    EXPECT_EQ(Curve().At(5), 5);
}

}  // namespace
