#pragma once

#include <string>

#include "engine/motion/AnimatedProperty.h"

namespace engine {

class SceneObject;

// A property that effects push away from its rest. Those that push the same one add up, and when none pushes any longer
// it is exactly at rest. While they move, it is at rest from the beginning of a frame until the stage Motion, so that
// all other code works with the true value.
class Displacement : public Shared {
 public:
  // The one that all share for this property of an object or its components; none when there is no such property.
  static Ptr<Displacement> Of(SceneObject& object, std::string_view property);

  // What one of them adds. Rotations are pushed by Euler angles in degrees.
  class Push {
   public:
    Push() = default;
    Push(const Push&) = delete;
    Push& operator=(const Push&) = delete;
    ~Push() { Clear(); }
    void Set(const Ptr<Displacement>& on, Vector4 offset);
    void Clear() { Set(nullptr, {}); }

   private:
    Ptr<Displacement> _on;
    Vector4 _offset;
  };

  // The value without all pushes, as numbers.
  Vector4 Rest();

  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size) noexcept;

 private:
  class All;
  void TakeRest();
  void Show();
  void Hide();

  Ref<SceneObject> _object;
  std::string _name;
  AnimatedProperty _property;
  MotionValue _rest, _shown;
  Vector4 _total;
  int _pushes = 0;
  bool _isHidden = true;   // the property has its true value now
  bool _isMoving = false;  // pushed since the frame began
};

}  // namespace engine
