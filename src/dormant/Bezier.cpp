#include "dormant/Bezier.h"

#include <algorithm>
#include <limits>
#include <numbers>

Vector3 Bezier::GetLinearPoint(Vector3 start, Vector3 end, float t) {
    return start + (end - start) * t;
}

Vector3 Bezier::GetQuadraticPoint(Vector3 start, Vector3 end, Vector3 pivot, float t) {
    const float s = 1 - t;
    return start * (s * s) + pivot * (2 * s * t) + end * (t * t);
}

Vector3 Bezier::GetCubicPoint(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, float t) {
    const float s = 1 - t;
    return start * (s * s * s) + pivot1 * (3 * s * s * t) + pivot2 * (3 * s * t * t) + end * (t * t * t);
}

template <class Point>
static std::vector<Vector3> Sampled(int count, Point point) {
    std::vector<Vector3> points;
    for (int i = 1; i <= count; ++i) points.push_back(point(float(i) / float(count)));
    return points;
}

std::vector<Vector3> Bezier::GetLinearCurve(Vector3 start, Vector3 end, int count) {
    return Sampled(count, [=](float t) { return GetLinearPoint(start, end, t); });
}

std::vector<Vector3> Bezier::GetQuadraticCurve(Vector3 start, Vector3 end, Vector3 pivot, int count) {
    return Sampled(count, [=](float t) { return GetQuadraticPoint(start, end, pivot, t); });
}

std::vector<Vector3> Bezier::GetCubicCurve(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2,
                                           int count) {
    if (SquaredLength(pivot1 - pivot2) < 1e-10f) return GetQuadraticCurve(start, end, pivot1, count);
    return Sampled(count, [=](float t) { return GetCubicPoint(start, end, pivot1, pivot2, t); });
}

std::vector<Vector3> Bezier::GetQuadraticCurve(Vector3 start, Vector3 end, float curviness, int count) {
    if (curviness == 0) return GetLinearCurve(start, end, count);
    const Vector2 middle = Flat(start + end) * 0.5f;
    const Vector2 back = Normalized(middle - Flat(end));
    const Vector2 pivot = middle + Vector2(-back.y, back.x) * (0.5f * Distance(start, end) * curviness);
    return GetQuadraticCurve(start, end, Vector3(pivot, 0), count);
}

Vector3 QuadraticBezier::CalculateBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3) {
    return Bezier::GetCubicPoint(p0, p3, p1, p2, t);
}

// --------------------------------------------------------------------------------------------------- roots

// Rounding coefficients to floats can turn a double root into two complex roots, x + yi and x - yi. True if
// this may have happened. The highest power's coefficient comes first.
static bool IsDoubleRoot(std::initializer_list<double> coefficients, double x, double y) {
    constexpr double MAX_SPLIT = 0.05;
    const double reach = std::abs(x) + 1e-3 * std::abs(coefficients.begin()[1]);  // above 0 even if x is 0
    double value = 0, size = 0;
    for (double coefficient : coefficients) {
        value = value * x + coefficient;
        size = size * reach + std::abs(coefficient);
    }
    return std::abs(y) <= MAX_SPLIT * reach &&
           std::abs(value) <= size * double(std::numeric_limits<float>::epsilon());
}

// Returns the real roots of x^3 + px^2 + qx + r. A double root is returned once.
static std::vector<double> CubicRoots(double p, double q, double r) {
    const double Q = (p * p - 3 * q) / 9, R = (2 * p * p * p - 9 * p * q + 27 * r) / 54;
    const double shift = p / 3;

    if (R * R < Q * Q * Q) {  // three real roots
        constexpr double THIRD = 2 * std::numbers::pi / 3;
        const double angle = std::acos(R / std::sqrt(Q * Q * Q)) / 3, radius = -2 * std::sqrt(Q);
        return {radius * std::cos(angle) - shift, radius * std::cos(angle + THIRD) - shift,
                radius * std::cos(angle - THIRD) - shift};
    }
    const double size = std::cbrt(std::abs(R) + std::sqrt(R * R - Q * Q * Q));
    const double A = R < 0 ? size : -size, B = A == 0 ? 0 : Q / A;
    std::vector<double> roots{A + B - shift};
    const double x = -(A + B) / 2 - shift, y = (A - B) * std::numbers::sqrt3 / 2;  // the other roots: x +- yi
    if (A != 0 && IsDoubleRoot({1, p, q, r}, x, y)) roots.push_back(x);
    return roots;
}

std::vector<float> CubicFunction::Solutions(float a, float b, float c, float d) {
    const std::vector<double> roots = CubicRoots(double(b) / a, double(c) / a, double(d) / a);
    return {roots.begin(), roots.end()};
}

std::vector<float> QuadraticFunction::Solutions(float, float b, float c, float d, float e) {
    // With x = u - b/4, the polynomial is u^4 + pu^2 + qu + r = (u^2 - su + k)(u^2 + su + l).
    const double shift = double(b) / 4, square = shift * shift;
    const double p = c - 6 * square, q = d - 2 * shift * c + 8 * square * shift,
                 r = e - shift * d + square * c - 3 * square * square;
    const double ss = std::max(0.0, std::ranges::max(CubicRoots(2 * p, p * p - 4 * r, -q * q)));
    const double sum = p + ss;                                                           // k + l
    double s = std::sqrt(ss), difference = std::sqrt(std::max(0.0, sum * sum - 4 * r));  // |k - l|
    // Their product is |q|, which gives the smaller one more precisely.
    if (difference > ss)
        s = std::abs(q) / difference;
    else if (ss > 0)
        difference = std::abs(q) / s;
    if (q <= 0) difference = -difference;
    const double k = (sum + difference) / 2, l = (sum - difference) / 2;

    std::vector<float> roots;
    for (const auto& [middle, product] : {std::pair(s / 2, k), {-s / 2, l}}) {
        const double x = middle - shift, yy = product - middle * middle;  // the roots are x +- yi
        const double away = yy > 0 && IsDoubleRoot({1, b, c, d, e}, x, std::sqrt(yy)) ? 0 : std::sqrt(-yy);
        roots.insert(roots.end(), {float(x + away), float(x - away)});
    }
    if (std::ranges::any_of(roots, [](float root) { return std::isnan(root); })) return roots;
    // Of four real roots, the outer two form a pair, as do the inner two. The pair with the larger sum comes
    // first.
    std::ranges::sort(roots, std::greater());
    std::ranges::rotate(roots.begin() + 1, roots.end() - 1, roots.end());
    if (q > 0) std::ranges::rotate(roots, roots.begin() + 2);
    return roots;
}
