/*
 * Keeps global shader values by the hash of their name, in one table that belongs to the App.
 * Setters raise a value's revision when its numbers change; Shader::Use compares it with what a
 * program last got and uploads the difference.
 */
#include "engine/picture/ShaderValues.h"

#include <cstring>

#include "engine/base/App.h"
#include "engine/picture/Texture.h"

namespace engine {

ShaderGlobals& ShaderGlobals::Current() { return App::Current().Static<ShaderGlobals>(); }

void ShaderGlobals::SetInt(ValueName name, int number) {
  Value& value = _values[name.id];
  // Revision 0 means that no number was set yet, so a first call counts even when it sets 0.
  if (value.revision != 0 && value.whole == number) return;
  value.whole = number;
  value.numbers.m[0][0] = static_cast<float>(number);
  ++value.revision;
}

void ShaderGlobals::SetVector(ValueName name, Vector4 vector) {
  Value& value = _values[name.id];
  float(&to)[4] = value.numbers.m[0];
  if (value.revision != 0 && Vector4{to[0], to[1], to[2], to[3]} == vector) return;
  std::memcpy(to, &vector, sizeof to);
  value.whole = static_cast<int>(vector.x);
  ++value.revision;
}

void ShaderGlobals::SetMatrix(ValueName name, const Matrix4& matrix) {
  Value& value = _values[name.id];
  if (value.revision != 0 && std::memcmp(&value.numbers, &matrix, sizeof matrix) == 0) return;
  value.numbers = matrix;
  ++value.revision;
}

// The revision stays as it is: Shader::Use reads the texture anew each time.
void ShaderGlobals::SetTexture(ValueName name, Ptr<Texture> texture) { _values[name.id].texture = std::move(texture); }

const ShaderGlobals::Value* ShaderGlobals::Find(ValueName name) const {
  // Unlike At, this adds nothing for an unknown name.
  const auto found = _values.find(name.id);
  return found != _values.end() ? &found->second : nullptr;
}

int ShaderGlobals::Int(ValueName name) const {
  const Value* value = Find(name);
  return value != nullptr ? value->whole : 0;
}

Vector4 ShaderGlobals::Vector(ValueName name) const {
  const Value* value = Find(name);
  if (value == nullptr) return {};
  const float(&from)[4] = value->numbers.m[0];
  return {from[0], from[1], from[2], from[3]};
}

}  // namespace engine
