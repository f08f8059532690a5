#include "dormant/Bezier.h"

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

std::vector<float> CubicFunction::Solutions(float a, float b, float c, float d) {
    const float p = b / a, q = c / a, r = d / a;
    const float Q = (p * p - 3 * q) / 9, R = (2 * p * p * p - 9 * p * q + 27 * r) / 54;
    const float shift = p / 3;

    if (R * R < Q * Q * Q) {  // three real roots
        const float third = std::acos(R / std::sqrt(Q * Q * Q)) / 3, radius = -2 * std::sqrt(Q);
        return {radius * std::cos(third) - shift, radius * std::cos(third + 2 * PI / 3) - shift,
                radius * std::cos(third - 2 * PI / 3) - shift};
    }
    const float size = std::cbrt(std::abs(R) + std::sqrt(R * R - Q * Q * Q));
    const float A = R < 0 ? size : -size, B = A == 0 ? 0 : Q / A;
    std::vector<float> roots{A + B - shift};
    if (A != 0 && A == B) roots.push_back(-A - shift);  // a double root
    return roots;
}

std::vector<float> QuadraticFunction::Solutions(float, float b, float c, float d, float e) {
    const float t = b * b * b / 8 - b * c / 2 + d;
    if (t == 0) {  // symmetrical: with x = u - b/4, it is u^4 + pu^2 + q
        const float p = c - b * b * 3 / 8, q = e - b * d / 4 + b * b * c / 16 - b * b * b * b * 3 / 256;
        const float s = std::sqrt(p * p - 4 * q), shift = b / 4;
        const float one = std::sqrt((s - p) / 2), other = std::sqrt((-p - s) / 2);
        return {one - shift, -one - shift, other - shift, -other - shift};
    }
    const float y = CubicFunction::Solutions(1, -c, b * d - 4 * e, -(d * d + (b * b - 4 * c) * e))[0];
    const float R = std::sqrt(b * b / 4 - c + y);
    const float D = std::sqrt(b * b / 2 - c - y - 2 * t / R), E = std::sqrt(b * b / 2 - c - y + 2 * t / R);
    return {(-b / 2 + R + D) / 2, (-b / 2 + R - D) / 2, (-b / 2 - R + E) / 2, (-b / 2 - R - E) / 2};
}
