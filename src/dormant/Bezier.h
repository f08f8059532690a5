#pragma once
// Points on Bezier curves, and the roots of cubic and quartic polynomials.

#include <vector>

#include "engine/core/Math.h"

namespace Bezier {

Vector3 GetLinearPoint(Vector3 start, Vector3 end, float t);
Vector3 GetQuadraticPoint(Vector3 start, Vector3 end, Vector3 pivot, float t);
Vector3 GetCubicPoint(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, float t);

// These return `count` points at equal steps of t, without `start`; the last one is `end`.
std::vector<Vector3> GetLinearCurve(Vector3 start, Vector3 end, int count);
std::vector<Vector3> GetQuadraticCurve(Vector3 start, Vector3 end, Vector3 pivot, int count);
std::vector<Vector3> GetCubicCurve(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, int count);
// The curve bends to the right of the line from `start` to `end`; with a negative curviness, to the left.
// Curviness 1 puts the control point half the line's length away from the line. The ends must differ in x or
// y.
std::vector<Vector3> GetQuadraticCurve(Vector3 start, Vector3 end, float curviness, int count);

}  // namespace Bezier

namespace QuadraticBezier {
Vector3 CalculateBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3);
}

namespace CubicFunction {
// Returns the real roots of ax^3 + bx^2 + cx + d; a mustn't be 0.
std::vector<float> Solutions(float a, float b, float c, float d);
}  // namespace CubicFunction

namespace QuadraticFunction {
// Returns the four roots of x^4 + bx^3 + cx^2 + dx + e. Those that aren't real are NaN. `a` is ignored.
std::vector<float> Solutions(float a, float b, float c, float d, float e);
}  // namespace QuadraticFunction
