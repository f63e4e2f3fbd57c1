/*
 * Gives vectors, colours, rotations, matrices, rectangles, boxes and rays as plain values without
 * shared state. Compound assignments go through the plain operators, and Normalized through
 * Length. Quaternion and matrix products both read from right to left: the right factor acts
 * first. Defaults are neutral, with zero vectors, an identity rotation and matrix and an opaque
 * black. Equality compares floats exactly, so computed results seldom suit it.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <numbers>

// Vectors, rotations, colours and rectangles in 32-bit floats. The world is left-handed: x right, y up, z forward.
namespace engine {

inline constexpr float kDegrees = 180.0f / std::numbers::pi_v<float>;  // radians to degrees
inline constexpr float kRadians = std::numbers::pi_v<float> / 180.0f;  // degrees to radians

struct Vector2 {
  float x = 0, y = 0;

  constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  // Multiplies component by component, as for scaling each axis; the scalar product is Dot.
  constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
  constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
  constexpr Vector2& operator*=(float s) { return *this = *this * s; }
  friend constexpr bool operator==(Vector2, Vector2) = default;

  // Saves the square root where lengths are only compared with each other.
  constexpr float SquaredLength() const { return x * x + y * y; }
  float Length() const { return std::sqrt(SquaredLength()); }
  Vector2 Normalized() const {
    const float length = Length();
    // A very short vector becomes zero instead of being blown up from rounding noise or divided by
    // 0. So the result has length 1 or 0, and callers that need a direction must check: (3, 4)
    // gives (0.6, 0.8), (0, 0) stays (0, 0).
    return length > 1e-5f ? *this / length : Vector2{};
  }
};
constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }

struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Implicit, so a Vector2 can be passed where a Vector3 is expected and lies in the plane z = 0.
  constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  constexpr Vector2 XY() const { return {x, y}; }

  constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vector3 operator*(Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
  constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
  constexpr Vector3& operator*=(float s) { return *this = *this * s; }
  friend constexpr bool operator==(Vector3, Vector3) = default;

  constexpr float SquaredLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SquaredLength()); }
  Vector3 Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector3{};
  }
};
constexpr Vector3 operator*(float s, Vector3 v) { return v * s; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order matters: Cross(kUp, kForward) is kRight, and swapping the two gives -kRight. Parallel
// vectors give zero, which Quaternion::Look relies on to notice an unusable `up`.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }

inline constexpr Vector3 kZero{0, 0, 0}, kOne{1, 1, 1}, kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1};

// In Matrix4::Point w is 1, so that translation counts, and in Matrix4::Direction it is 0, so that
// it doesn't.
struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;

  constexpr Vector4 operator+(Vector4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
  constexpr Vector4 operator-(Vector4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
  constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
  friend constexpr bool operator==(Vector4, Vector4) = default;
};

// Colour components are sRGB values in [0, 1] unless a place says linear.
struct Color {
  float r = 0, g = 0, b = 0, a = 1;

  // The operators don't clamp, so sums can leave [0, 1], and they include alpha: kWhite * 0.5 is
  // also half transparent. WithAlpha sets alpha apart from the rest.
  constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
  constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
  friend constexpr bool operator==(Color, Color) = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};
inline constexpr Color kWhite{1, 1, 1, 1}, kBlack{0, 0, 0, 1}, kClear{0, 0, 0, 0};

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  friend constexpr bool operator==(Quaternion, Quaternion) = default;
  // Turning the axis around undoes the rotation. Any other length would need a division by its
  // square, so normalize first.
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }  // of a unit quaternion
  Quaternion Normalized() const;
  // Degrees. Rotations are applied around z, then x, then y; the angles read back lie in [0, 360).
  static Quaternion FromEuler(Vector3 degrees);
  // The angles give the same rotation but not always the numbers put in, as x is read through
  // asin: (100, 0, 0) comes back as (80, 180, 180).
  Vector3 ToEuler() const;
  static Quaternion FromAxis(Vector3 axis, float degrees);
  // Looks along `forward`; identity when it has no length.
  static Quaternion Look(Vector3 forward, Vector3 up = kUp);
};
// Unit factors give a unit product only up to rounding, so a rotation multiplied up over many
// steps drifts and needs Normalized from time to time.
constexpr Quaternion operator*(Quaternion a, Quaternion b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
// Equals q * v * q.Inverse() for a unit q, with less work. For 90 degrees around kUp and v =
// kForward, t is (1.414, 0, 0); then (0, 0, 1) + (1, 0, 0) + (0, 0, -1) gives kRight.
constexpr Vector3 operator*(Quaternion q, Vector3 v) {
  const Vector3 axis{q.x, q.y, q.z};
  const Vector3 t = Cross(axis, v) * 2;
  return v + t * q.w + Cross(axis, t);
}
Quaternion Slerp(Quaternion a, Quaternion b, float t);  // t is clamped to [0, 1]
float Angle(Quaternion a, Quaternion b);                // degrees in [0, 180]

// Column-major, for column vectors: m[column][row].
struct Matrix4 {
  // The first index is the column, so the translation of a pose lies in m[3][0] to m[3][2], and
  // the inner braces here are columns, not rows.
  float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

  static Matrix4 FromPose(Vector3 position, Quaternion rotation, Vector3 scale);
  static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
  static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);
  Matrix4 operator*(const Matrix4& o) const;
  Vector4 operator*(Vector4 v) const;
  Vector3 Point(Vector3 point) const;  // with the perspective divide
  // Scale stays in the result, so a unit direction may come back with another length.
  Vector3 Direction(Vector3 direction) const;
  // All zero when there is none.
  Matrix4 Inverse() const;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x and y of the lower left corner

  constexpr float MaxX() const { return x + width; }
  constexpr float MaxY() const { return y + height; }
  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {MaxX(), MaxY()}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  // The lower edges belong to the rectangle and the upper ones don't, so a point on the shared
  // edge of two neighbours is in just one of them. With x = 0 and width 10, 0 is inside and 10
  // isn't; a width of 0 contains nothing.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < MaxX() && p.y >= y && p.y < MaxY(); }
  // Strict comparisons: rectangles that only touch along an edge don't overlap.
  constexpr bool Overlaps(const Rect& o) const { return o.MaxX() > x && o.x < MaxX() && o.MaxY() > y && o.y < MaxY(); }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// A box as its middle and half its size; the extents must not be negative, or Min and Max change
// places. A default one is the point at the origin and not an empty box, so begin with the first
// point before calling Encapsulate, or the origin is included too.
struct Bounds {
  Vector3 center, extents;

  constexpr Vector3 Min() const { return center - extents; }
  constexpr Vector3 Max() const { return center + extents; }
  constexpr Vector3 Size() const { return extents * 2; }
  void Encapsulate(Vector3 point);
  void Encapsulate(const Bounds& other);
  friend constexpr bool operator==(const Bounds&, const Bounds&) = default;
};

struct Ray {
  Vector3 origin, direction;
  // The distance counts in lengths of `direction`, which isn't normalized here: with direction (0,
  // 0, 2), At(3) lies 6 away from the origin of the ray.
  constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

// NaN fails both comparisons and is returned as it is.
constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
template <class T>
constexpr T Lerp(T a, T b, float t) {  // t is clamped to [0, 1]
  // Lerp(10.0f, 20.0f, 0.25f) is 12.5. At t = 1 rounding can leave the result a little off b when
  // the two differ much in size, so don't test for arrival with ==.
  return a + (b - a) * Clamp01(t);
}
// One step of a critically damped spring, which is at its target after about `smoothTime` seconds and never passes it.
// The caller keeps the velocity from step to step.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = std::numeric_limits<float>::infinity());

}  // namespace engine
