#pragma once

#include <concepts>
#include <cstdint>
#include <cstring>
#include <functional>
#include <type_traits>

#include "engine/base/Math.h"

// The values that can move, in one form for all, so that what moves them is compiled once.
namespace engine {

enum class MotionKind : uint8_t {
  Floats,    // up to four
  Number,    // a double
  Whole,     // a whole number or truth value, in between a double
  Rotation,  // a unit quaternion
};

struct MotionValue {
  union {
    float floats[4] = {};
    double number;
  };
};

template <class T>
concept MadeOfFloats =
    std::same_as<T, float> || std::same_as<T, Vector2> || std::same_as<T, Vector3> || std::same_as<T, Vector4> ||
    std::same_as<T, Color> || std::same_as<T, Rect> || std::same_as<T, Quaternion>;
template <class T>
concept Movable = MadeOfFloats<T> || std::integral<T> || std::same_as<T, double>;

template <Movable T>
constexpr MotionKind MotionKindOf() {
  if constexpr (std::same_as<T, Quaternion>) return MotionKind::Rotation;
  if constexpr (std::integral<T>) return MotionKind::Whole;
  return std::same_as<T, double> ? MotionKind::Number : MotionKind::Floats;
}

template <Movable T>
MotionValue ToMotion(const T& value) {
  MotionValue result;
  if constexpr (MadeOfFloats<T>) {
    std::memcpy(result.floats, &value, sizeof(T));
  } else {
    result.number = static_cast<double>(value);
  }
  return result;
}
template <Movable T>
T FromMotion(const MotionValue& value) {
  if constexpr (MadeOfFloats<T>) {
    T result;
    std::memcpy(&result, value.floats, sizeof(T));
    return result;
  } else if constexpr (std::same_as<T, bool>) {
    return value.number >= 0.5;
  } else if constexpr (std::integral<T>) {
    return static_cast<T>(std::llround(value.number));
  } else {
    return value.number;
  }
}

// Between `from` at 0 and `to` at 1, and beyond.
MotionValue Mix(MotionKind kind, const MotionValue& from, const MotionValue& to, float t);
// A rotation is turned further, everything else added.
MotionValue Add(MotionKind kind, const MotionValue& value, const MotionValue& change);

// How a value of an object is read and written.
struct MotionAccess {
  MotionKind kind;
  MotionValue (*read)(void* object);
  void (*write)(void* object, const MotionValue& value);
};

// For the getter and the setter of a class: methods or functions of the object, known when the program is compiled.
template <auto Get, auto Set, class Owner>
struct MotionAccessFor {
  using Type = std::remove_cvref_t<std::invoke_result_t<decltype(Get), Owner&>>;
  static constexpr MotionAccess kAccess{
      MotionKindOf<Type>(), [](void* object) { return ToMotion<Type>(std::invoke(Get, *static_cast<Owner*>(object))); },
      [](void* object, const MotionValue& value) {
        std::invoke(Set, *static_cast<Owner*>(object), FromMotion<Type>(value));
      }};
};

}  // namespace engine
