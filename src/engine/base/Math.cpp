/*
 * Does the longer computations behind the math types: rotations from and to angles, axes and
 * directions, 4x4 matrices, growing boxes and spring smoothing. FromEuler joins three FromAxis
 * turns in the order that ToEuler takes apart. FromPose, Perspective and Orthographic fill
 * matrices, and Point and Direction send vectors through them. Nothing here keeps state between
 * calls; SmoothDamp changes a velocity that the caller owns.
 */
#include "engine/base/Math.h"

#include <algorithm>

namespace engine {

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  // Zero length has no direction to keep, so it gives the identity instead of dividing by 0.
  return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

Quaternion Quaternion::FromAxis(Vector3 axis, float degrees) {
  const Vector3 unit = axis.Normalized();
  // A quaternion holds half the angle: 90 degrees around kUp give (0, 0.707, 0, 0.707).
  const float half = degrees * kRadians / 2;
  const float s = std::sin(half);
  return {unit.x * s, unit.y * s, unit.z * s, std::cos(half)};
}

Quaternion Quaternion::FromEuler(Vector3 degrees) {
  // The rightmost factor acts first. Another order would no longer match the formulas in ToEuler.
  return FromAxis(kUp, degrees.y) * FromAxis(kRight, degrees.x) * FromAxis(kForward, degrees.z);
}

Vector3 Quaternion::ToEuler() const {
  // The rotation matrix of Ry * Rx * Rz gives sin(x) in its third column.
  const float sinX = 2 * (w * x - y * z);
  Vector3 angles;
  // Here y and z turn around the same line, so only their combination is known. The branch also
  // keeps asin from a sine that rounding has pushed above 1, which would give NaN.
  if (std::abs(sinX) > 0.999999f) {  // looking straight up or down: z is taken as 0
    angles.x = std::copysign(90.0f, sinX);
    angles.y = std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z)) * kDegrees;
  } else {
    angles.x = std::asin(sinX) * kDegrees;
    angles.y = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * kDegrees;
    angles.z = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * kDegrees;
  }
  for (float* angle : {&angles.x, &angles.y, &angles.z}) {
    if (std::abs(*angle) < 1e-4f) *angle = 0;  // rounding below zero would read as almost 360
    // asin and atan2 give negative angles too: -30 becomes 330.
    if (*angle < 0) *angle += 360;
  }
  return angles;
}

// Builds the three axes of the turned frame, then reads the quaternion from the matrix that has
// them as columns.
Quaternion Quaternion::Look(Vector3 forward, Vector3 up) {
  const Vector3 z = forward.Normalized();
  if (z == kZero) return {};
  Vector3 x = Cross(up, z).Normalized();
  // `up` is parallel to the view or has no length, so another axis has to span the plane. Looking
  // straight down takes kForward, which gives x = kRight and y = kForward.
  if (x == kZero) x = Cross(std::abs(z.y) > 0.9f ? kForward : kUp, z).Normalized();
  const Vector3 y = Cross(z, x);
  const float trace = x.x + y.y + z.z;
  Quaternion q;
  // In each branch s is four times the component found as s / 4. The branches pick one of at least
  // about 0.5, so none divides by a number near 0. For the identity the trace is 3, s is 4 and w
  // is 1.
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    q = {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  } else if (x.x > y.y && x.x > z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    q = {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  } else if (y.y > z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    q = {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  } else {
    const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    q = {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
  }
  return q.Normalized();
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
  t = Clamp01(t);
  float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  // q and -q are the same rotation; turning the sign of b takes the shorter way round.
  if (dot < 0) {
    b = {-b.x, -b.y, -b.z, -b.w};
    dot = -dot;
  }
  float wa = 1 - t, wb = t;
  // For nearly equal rotations sin(angle) goes to 0 and the division would fail; the plain weights
  // are close enough there.
  if (dot < 0.9995f) {
    const float angle = std::acos(dot);
    wa = std::sin(wa * angle) / std::sin(angle);
    wb = std::sin(t * angle) / std::sin(angle);
  }
  return Quaternion{a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb, a.w * wa + b.w * wb}.Normalized();
}

float Angle(Quaternion a, Quaternion b) {
  // The absolute value makes q and -q count as equal, and the minimum keeps rounding from taking
  // acos out of its range. A quarter turn has a dot of 0.707, so acos gives 45 degrees and the
  // result is 90.
  const float dot = std::min(1.0f, std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w));
  return dot > 1 - 1e-6f ? 0 : 2 * std::acos(dot) * kDegrees;
}

Matrix4 Matrix4::FromPose(Vector3 position, Quaternion q, Vector3 scale) {
  // The columns are the turned and scaled axes, so a point is scaled first, then turned, then
  // moved.
  const Vector3 x = (q * kRight) * scale.x, y = (q * kUp) * scale.y, z = (q * kForward) * scale.z;
  return {{{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}, {position.x, position.y, position.z, 1}}};
}

// Depth runs from -1 at `near` to 1 at `far` after the divide by w, which is the z of the point.
// With 1 and 3, z becomes 2z - 3: -1 / 1 at the near end and 3 / 3 at the far end.
Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
  const float f = 1 / std::tan(verticalDegrees * kRadians / 2);
  return {{{f / aspect, 0, 0, 0},
           {0, f, 0, 0},
           {0, 0, (far + near) / (far - near), 1},
           {0, 0, -2 * far * near / (far - near), 0}}};
}

// Maps each range onto [-1, 1] and leaves w at 1. With left 0 and right 10, x = 10 gives 0.2 * 10
// - 1 = 1.
Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
  return {{{2 / (right - left), 0, 0, 0},
           {0, 2 / (top - bottom), 0, 0},
           {0, 0, 2 / (far - near), 0},
           {-(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1}}};
}

Matrix4 Matrix4::operator*(const Matrix4& o) const {
  // Zeros are needed because the loop adds up, and a default Matrix4 is the identity.
  Matrix4 result{{{0}, {0}, {0}, {0}}};
  for (int column = 0; column < 4; ++column) {
    for (int i = 0; i < 4; ++i) {  // four rows at once
      for (int row = 0; row < 4; ++row) result.m[column][row] += m[i][row] * o.m[column][i];
    }
  }
  return result;
}

Vector4 Matrix4::operator*(Vector4 v) const {
  return {m[0][0] * v.x + m[1][0] * v.y + m[2][0] * v.z + m[3][0] * v.w,
          m[0][1] * v.x + m[1][1] * v.y + m[2][1] * v.z + m[3][1] * v.w,
          m[0][2] * v.x + m[1][2] * v.y + m[2][2] * v.z + m[3][2] * v.w,
          m[0][3] * v.x + m[1][3] * v.y + m[2][3] * v.z + m[3][3] * v.w};
}

Vector3 Matrix4::Point(Vector3 point) const {
  const Vector4 v = *this * Vector4{point.x, point.y, point.z, 1};
  // With a w of 0 there is no finite point, so x, y and z come back undivided.
  return v.w != 0 && v.w != 1 ? Vector3{v.x / v.w, v.y / v.w, v.z / v.w} : Vector3{v.x, v.y, v.z};
}

Vector3 Matrix4::Direction(Vector3 direction) const {
  // A w of 0 leaves out the translation column.
  const Vector4 v = *this * Vector4{direction.x, direction.y, direction.z, 0};
  return {v.x, v.y, v.z};
}

Matrix4 Matrix4::Inverse() const {
  // Gauss-Jordan with pivoting, in doubles.
  double a[4][8] = {};
  for (int row = 0; row < 4; ++row) {
    // Turned to row-first order, with the identity on the right. The steps that make the left half
    // the identity turn the right half into the inverse.
    for (int column = 0; column < 4; ++column) a[row][column] = m[column][row];
    a[row][4 + row] = 1;
  }
  for (int i = 0; i < 4; ++i) {
    int pivot = i;
    for (int row = i + 1; row < 4; ++row) {
      // The largest value left in the column loses the least precision as a divisor.
      if (std::abs(a[row][i]) > std::abs(a[pivot][i])) pivot = row;
    }
    if (a[pivot][i] == 0) return {{{0}, {0}, {0}, {0}}};
    std::swap_ranges(a[i], a[i] + 8, a[pivot]);
    const double scale = 1 / a[i][i];
    for (double& value : a[i]) value *= scale;
    // Clears the column above and below the pivot, so no substitution pass is needed afterwards.
    for (int row = 0; row < 4; ++row) {
      const double factor = a[row][i];
      if (row == i || factor == 0) continue;
      for (int column = 0; column < 8; ++column) a[row][column] -= factor * a[i][column];
    }
  }
  Matrix4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) result.m[column][row] = static_cast<float>(a[row][4 + column]);
  }
  return result;
}

void Bounds::Encapsulate(Vector3 point) { Encapsulate(Bounds{point, {}}); }

// Works on corners and goes back to center and extents: a point at 0 joined with one at x = 4
// gives center 2 and extent 2.
void Bounds::Encapsulate(const Bounds& other) {
  const Vector3 a = Min(), b = Max(), c = other.Min(), d = other.Max();
  const Vector3 min{std::min(a.x, c.x), std::min(a.y, c.y), std::min(a.z, c.z)};
  const Vector3 max{std::max(b.x, d.x), std::max(b.y, d.y), std::max(b.z, d.z)};
  center = (min + max) / 2;
  extents = (max - min) / 2;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime, float maxSpeed) {
  if (deltaTime <= 0) return current;
  smoothTime = std::max(0.0001f, smoothTime);
  const float frequency = 2 / smoothTime, x = frequency * deltaTime;
  // Approximates e^-x, so that a step stays stable at long frame times.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  // Limits the distance that the spring feels, and so its speed: with maxSpeed 10 and smoothTime
  // 0.5 it pulls as if at most 5 away.
  const float most = maxSpeed * smoothTime, change = std::clamp(current - target, -most, most);
  const float moved = (velocity + frequency * change) * deltaTime;
  const float result = current - change + (change + moved) * decay;
  // Both sides agree when the result lies beyond the target in the direction of travel: from 0 to
  // 10, a result of 10.2 gives 10 and stops the motion.
  if ((target - current > 0) == (result > target)) {  // it would pass the target
    velocity = 0;
    return target;
  }
  velocity = (velocity - frequency * moved) * decay;
  return result;
}

}  // namespace engine
