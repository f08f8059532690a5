/*
 * Checks the mathematics behind curves, polynomial roots, random choices and values that change
 * over time. The functions are given inputs whose results can be worked out by hand, or built
 * backwards from known roots. Where a list is compared with ElementsAre, the order of the results
 * is part of the check, while other tests sort them or search among them. Coefficients are floats,
 * so the tolerance depends on how badly rounding moves the roots.
 */
#include <gmock/gmock.h>

#include "dormant/Bezier.h"
#include "dormant/StackRandomizer.h"
#include "game/modes/SimpleChangedOverTimeValue.h"

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsNan;

TEST(Bezier, SamplesCurves) {
    using namespace Bezier;
    const Vector3 start(0), end(2, 0, 0);
    // Four samples lie at 1/4, 2/4, 3/4 and 4/4 of the way. The start is left out and the end is
    // included.
    EXPECT_THAT(GetLinearCurve(start, {4, 0, 0}, 4),
                ElementsAre(Vector3(1, 0, 0), Vector3(2, 0, 0), Vector3(3, 0, 0), Vector3(4, 0, 0)));
    // Positive offsets bend the curve to the right, negative ones to the left.
    EXPECT_EQ(GetQuadraticCurve(start, end, 1.f, 5), GetQuadraticCurve(start, end, Vector3(1, -1, 0), 5));
    EXPECT_EQ(GetQuadraticCurve(start, end, -1.f, 5), GetQuadraticCurve(start, end, Vector3(1, 1, 0), 5));
    EXPECT_EQ(GetQuadraticCurve(start, end, 0.f, 5), GetLinearCurve(start, end, 5));
    const Vector3 pivot(1, 2, 3);
    // A quadratic curve here is a cubic one that uses its pivot twice. At a third of the way the
    // pivot weighs 3 * 1/3 * 2/3 = 2/3, while the textbook quadratic formula would give it 4/9.
    EXPECT_EQ(GetCubicCurve(start, end, pivot, pivot, 3), GetQuadraticCurve(start, end, pivot, 3));
    EXPECT_EQ(QuadraticBezier::CalculateBezierPoint(0, start, pivot, pivot, end), start);
    EXPECT_EQ(QuadraticBezier::CalculateBezierPoint(1, start, pivot, pivot, end), end);
}

TEST(Polynomials, FindTheirRoots) {
    EXPECT_THAT(CubicFunction::Solutions(1, -6, 11, -6),
                ElementsAre(FloatNear(1, 1e-4f), FloatNear(3, 1e-4f), FloatNear(2, 1e-4f)));
    // The leading coefficient needn't be 1: 2x^3 = 16 has the single real root 2.
    EXPECT_THAT(CubicFunction::Solutions(2, 0, 0, -16), ElementsAre(FloatNear(2, 1e-4f)));
    EXPECT_THAT(CubicFunction::Solutions(1, 0, -3, 2), ElementsAre(-2, 1)) << "1 is a double root";
    // Without odd powers this is a quadratic equation in x^2 with the solutions 4 and 1, and each
    // gives a pair of roots.
    EXPECT_THAT(QuadraticFunction::Solutions(1, 0, -5, 0, 4), ElementsAre(2, -2, 1, -1));
    // (x - 1)(x - 2)(x - 3)(x - 4)
    EXPECT_THAT(QuadraticFunction::Solutions(1, -10, 35, -50, 24), ElementsAre(4, 1, 3, 2));
    // (x - 1)(x - 2)(x - 3)(x - 5)
    std::vector<float> roots = QuadraticFunction::Solutions(1, -11, 41, -61, 30);
    std::sort(roots.begin(), roots.end());
    EXPECT_THAT(roots, ElementsAre(FloatNear(1, 0.01f), FloatNear(2, 0.01f), FloatNear(3, 0.01f),
                                   FloatNear(5, 0.01f)));
}

// Returns the coefficients of (x - roots[0])(x - roots[1])...
static std::vector<float> Polynomial(const std::vector<double>& roots) {
    std::vector<double> product{1};
    for (double root : roots) {
        product.push_back(0);
        // Going down from the top keeps product[i - 1] at its old value until it has been used.
        // For the roots 1 and 2, {1} becomes {1, -1} and then {1, -3, 2}.
        for (std::size_t i = product.size() - 1; i > 0; --i) product[i] -= root * product[i - 1];
    }
    return {product.begin(), product.end()};
}

TEST(Polynomials, FindRepeatedAndNegativeRoots) {
    // Asks only that each expected root has a close match. The number of results is left open,
    // because a repeated root may be returned once.
    auto expect = [](const std::vector<float>& found, const std::vector<double>& roots, double error) {
        for (double root : roots)
            EXPECT_TRUE(std::ranges::any_of(found, [=](float x) { return std::abs(x - root) <= error; }))
                << testing::PrintToString(roots) << " became " << testing::PrintToString(found);
    };
    // In tenths, the coefficients are rounded, which moves repeated roots.
    for (const auto& [unit, error] : {std::pair(1., 1e-5), {0.1, 0.04}})
        for (int i = -5; i <= 5; ++i)
            for (int j = i; j <= 5; ++j)
                for (int k = j; k <= 5; ++k) {
                    // Each index starts at the one before it, so every combination is tried once
                    // and not in all its orders: 286 cubic and 1001 quartic equations for each
                    // unit.
                    const std::vector<double> three{i * unit, j * unit, k * unit};
                    const std::vector<float> cubic = Polynomial(three);
                    expect(CubicFunction::Solutions(1, cubic[1], cubic[2], cubic[3]), three, error);
                    for (int l = k; l <= 5; ++l) {
                        std::vector<double> four = three;
                        four.push_back(l * unit);
                        const std::vector<float> quartic = Polynomial(four);
                        const auto found =
                            QuadraticFunction::Solutions(1, quartic[1], quartic[2], quartic[3], quartic[4]);
                        expect(found, four, error);
                        // All the roots are real by construction, so NaN, which marks a complex
                        // root of a quartic, must not appear.
                        EXPECT_TRUE(std::ranges::none_of(found, [](float x) { return std::isnan(x); }));
                    }
                }
}

TEST(Polynomials, LeaveOutComplexRoots) {
    // (x - 1)(x^2 - 2x + 5): the real root equals the real part of the others.
    EXPECT_THAT(CubicFunction::Solutions(1, -3, 7, -5), ElementsAre(FloatNear(1, 1e-5f)));
    // (x - 1)(x - 3)(x^2 - 2x + 5)
    EXPECT_THAT(QuadraticFunction::Solutions(1, -6, 16, -26, 15),
                ElementsAre(FloatNear(3, 1e-5f), FloatNear(1, 1e-5f), IsNan(), IsNan()));
    // No real number solves x^4 = -1. Each also accepts an empty list, so this line doesn't fix
    // the number of results.
    EXPECT_THAT(QuadraticFunction::Solutions(1, 0, 0, 0, 1), testing::Each(IsNan()));
}

TEST(StackRandomizer, RepeatsNothingTooSoon) {
    // The last two are asked to avoid more past values than they have others to offer. Three
    // values can hold back only two, which leaves a fixed cycle, and a single value has to repeat.
    StackRandomizer five(5, 2), three(10, 3, 10), one(1, 4);
    std::vector<int> ofFive, ofThree;
    for (int i = 0; i < 200; ++i) {
        ofFive.push_back(five.GetRandomIndex());
        ofThree.push_back(three.GetRandomIndex());
        EXPECT_EQ(one.GetRandomIndex(), 0);
    }
    // Starts at 2 because each value is compared with the two before it.
    for (std::size_t i = 2; i < ofFive.size(); ++i) {
        EXPECT_TRUE(ofFive[i] != ofFive[i - 1] && ofFive[i] != ofFive[i - 2]);
        EXPECT_EQ(ofThree[i] + ofThree[i - 1] + ofThree[i - 2], 33);  // 10, 11 and 12 in turn
    }
}

TEST(SimpleChangedOverTimeValue, GrowsToItsEnd) {
    const SimpleChangedOverTimeValue speed(10, 20, 4), sudden(10, 20, 0);
    // Halfway through the 4 seconds the value is 10 + 10 * 2 / 4 = 15. Times before 0 and after 4
    // stay at the nearer end.
    for (const auto& [time, value] : {std::pair(-1.f, 10.f), {0, 10}, {2, 15}, {4, 20}, {9, 20}})
        EXPECT_FLOAT_EQ(speed.GetCurrentValue(time), value);
    // With a duration of 0 the end value holds from the start, where a plain division would be 0 /
    // 0.
    EXPECT_EQ(sudden.GetCurrentValue(0), 20);
}
