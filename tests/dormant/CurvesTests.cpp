#include <gmock/gmock.h>

#include "dormant/Bezier.h"
#include "dormant/StackRandomizer.h"
#include "game/modes/SimpleChangedOverTimeValue.h"

using testing::ElementsAre;
using testing::FloatNear;

TEST(Bezier, SamplesCurves) {
    using namespace Bezier;
    const Vector3 start(0), end(2, 0, 0);
    EXPECT_THAT(GetLinearCurve(start, {4, 0, 0}, 4),
                ElementsAre(Vector3(1, 0, 0), Vector3(2, 0, 0), Vector3(3, 0, 0), Vector3(4, 0, 0)));
    // Positive offsets bend the curve to the right, negative ones to the left.
    EXPECT_EQ(GetQuadraticCurve(start, end, 1.f, 5), GetQuadraticCurve(start, end, Vector3(1, -1, 0), 5));
    EXPECT_EQ(GetQuadraticCurve(start, end, -1.f, 5), GetQuadraticCurve(start, end, Vector3(1, 1, 0), 5));
    EXPECT_EQ(GetQuadraticCurve(start, end, 0.f, 5), GetLinearCurve(start, end, 5));
    const Vector3 pivot(1, 2, 3);
    EXPECT_EQ(GetCubicCurve(start, end, pivot, pivot, 3), GetQuadraticCurve(start, end, pivot, 3));
    EXPECT_EQ(QuadraticBezier::CalculateBezierPoint(0, start, pivot, pivot, end), start);
    EXPECT_EQ(QuadraticBezier::CalculateBezierPoint(1, start, pivot, pivot, end), end);
}

TEST(Polynomials, FindTheirRoots) {
    EXPECT_THAT(CubicFunction::Solutions(1, -6, 11, -6),
                ElementsAre(FloatNear(1, 1e-4f), FloatNear(3, 1e-4f), FloatNear(2, 1e-4f)));
    EXPECT_THAT(CubicFunction::Solutions(2, 0, 0, -16), ElementsAre(FloatNear(2, 1e-4f)));
    EXPECT_THAT(CubicFunction::Solutions(1, 0, -3, 2), ElementsAre(-2, 1)) << "1 is a double root";
    EXPECT_THAT(QuadraticFunction::Solutions(1, 0, -5, 0, 4), ElementsAre(2, -2, 1, -1));
    // (x - 1)(x - 2)(x - 3)(x - 4)
    EXPECT_THAT(QuadraticFunction::Solutions(1, -10, 35, -50, 24), ElementsAre(4, 1, 3, 2));
    // (x - 1)(x - 2)(x - 3)(x - 5)
    std::vector<float> roots = QuadraticFunction::Solutions(1, -11, 41, -61, 30);
    std::sort(roots.begin(), roots.end());
    EXPECT_THAT(roots, ElementsAre(FloatNear(1, 0.01f), FloatNear(2, 0.01f), FloatNear(3, 0.01f),
                                   FloatNear(5, 0.01f)));
}

TEST(StackRandomizer, RepeatsNothingTooSoon) {
    StackRandomizer five(5, 2), three(10, 3, 10), one(1, 4);
    std::vector<int> ofFive, ofThree;
    for (int i = 0; i < 200; ++i) {
        ofFive.push_back(five.GetRandomIndex());
        ofThree.push_back(three.GetRandomIndex());
        EXPECT_EQ(one.GetRandomIndex(), 0);
    }
    for (std::size_t i = 2; i < ofFive.size(); ++i) {
        EXPECT_TRUE(ofFive[i] != ofFive[i - 1] && ofFive[i] != ofFive[i - 2]);
        EXPECT_EQ(ofThree[i] + ofThree[i - 1] + ofThree[i - 2], 33);  // 10, 11 and 12 in turn
    }
}

TEST(SimpleChangedOverTimeValue, GrowsToItsEnd) {
    const SimpleChangedOverTimeValue speed(10, 20, 4), sudden(10, 20, 0);
    for (const auto& [time, value] : {std::pair(-1.f, 10.f), {0, 10}, {2, 15}, {4, 20}, {9, 20}})
        EXPECT_FLOAT_EQ(speed.GetCurrentValue(time), value);
    EXPECT_EQ(sudden.GetCurrentValue(0), 20);
}
