#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <unordered_map>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {

class Texture;

// The name of a shader's value. It turns into a number at compile time where it is a literal; code that is called often
// may also keep the number.
struct ValueName {
  int id;
  constexpr ValueName(int id) : id(id) {}
  constexpr ValueName(const char* name) : ValueName(std::string_view(name)) {}
  constexpr ValueName(std::string_view name) : id(0) {
    uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    id = static_cast<int>(hash);
  }
  friend constexpr bool operator==(ValueName, ValueName) = default;
};

// Values that every shader can read: a uniform that is none of the material's own values shows what was set here.
class ShaderGlobals {
 public:
  static ShaderGlobals& Current();

  void SetInt(ValueName name, int value);
  void SetFloat(ValueName name, float value) { SetVector(name, {value, 0, 0, 0}); }
  void SetVector(ValueName name, Vector4 value);
  void SetMatrix(ValueName name, const Matrix4& value);
  void SetTexture(ValueName name, Ptr<Texture> value);

  // 0 and none for what was never set.
  int Int(ValueName name) const;
  float Float(ValueName name) const { return Vector(name).x; }
  Vector4 Vector(ValueName name) const;

  // For drawing: the value as programs read it. It stays where it is; the revision rises with each change.
  struct Value {
    Matrix4 numbers{{{0}, {0}, {0}, {0}}};
    int whole = 0;
    Ptr<Texture> texture;
    uint32_t revision = 0;
  };
  const Value& At(ValueName name) { return _values[name.id]; }

 private:
  const Value* Find(ValueName name) const;
  std::unordered_map<int, Value> _values;
};

}  // namespace engine
