/*
 * Keeps a shader's values in two lists, numbers and textures, that SetShader sizes and fills. The
 * shader turns a name into one index over both; the code counts on numbers coming before textures
 * there, so a texture's place is that index less the count of numbers. Constructors and setters
 * end in the SetShader that takes a Ptr, which refuses null, so the other methods use `_shader`
 * unchecked.
 */
#include "engine/picture/Material.h"

#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

Ptr<Shader> FindShader(std::string_view name) {
  Ptr<Shader> shader = Shader::Find(name);
  if (!shader) throw KeyNotFoundError("There is no shader " + std::string(name));
  return shader;
}

}  // namespace

void Material::Describe(TypeBuilder& type) { type.Class<Material>().Base<DataAsset>(); }

Material::Material(Ptr<Shader> shader) { SetShader(std::move(shader)); }
Material::Material(std::string_view shader) : Material(FindShader(shader)) {}

void Material::SetShader(std::string_view name) { SetShader(FindShader(name)); }
void Material::SetShader(Ptr<Shader> shader) {
  // Checked before anything changes, so a refused shader leaves the material as it was.
  if (!shader) throw ArgumentNullError("shader");
  _shader = std::move(shader);
  _numbers.clear();
  for (const ShaderValue& value : _shader->Values()) {
    if (!value.isTexture) _numbers.push_back(value.initial);
  }
  _textures.assign(_shader->Values().size() - _numbers.size(), nullptr);
}

Ptr<Material> Material::Copy() const {
  auto copy = New<Material>(_shader);
  copy->SetName(Name());
  // The numbers are the copy's own, while shader and textures are shared.
  copy->_numbers = _numbers;
  copy->_textures = _textures;
  copy->_order = _order;
  return copy;
}

Vector4 Material::Vector(ValueName name) const {
  const int index = _shader->IndexOf(name);
  return index >= 0 && index < static_cast<int>(_numbers.size()) ? _numbers[static_cast<size_t>(index)] : Vector4{};
}

void Material::SetVector(ValueName name, Vector4 value) {
  const int index = _shader->IndexOf(name);
  if (index >= 0 && index < static_cast<int>(_numbers.size())) _numbers[static_cast<size_t>(index)] = value;
}

Color Material::Color(ValueName name) const {
  const Vector4 value = Vector(name);
  return {value.x, value.y, value.z, value.w};
}

Ptr<Texture> Material::GetTexture(ValueName name) const {
  // A name the shader lacks, or one of a number, gives a negative index here: with 5 numbers,
  // index 6 is texture 1 and index 3 becomes -2.
  const int index = _shader->IndexOf(name) - static_cast<int>(_numbers.size());
  return index >= 0 ? _textures[static_cast<size_t>(index)] : nullptr;
}

void Material::SetTexture(ValueName name, Ptr<Texture> value) {
  const int index = _shader->IndexOf(name) - static_cast<int>(_numbers.size());
  if (index >= 0) _textures[static_cast<size_t>(index)] = std::move(value);
}

void Material::Mix(const Material& from, const Material& to, float t) {
  t = Clamp01(t);
  for (size_t i = 0; i < _numbers.size(); ++i) {
    const ValueName name{std::string_view(_shader->Values()[i].name)};
    const bool inFrom = from.Has(name), inTo = to.Has(name);
    if (!inFrom && !inTo) continue;
    const Vector4 a = inFrom ? from.Vector(name) : to.Vector(name);
    // A value that only one of them has meets itself, so `t` doesn't matter; otherwise 1 and 0 at
    // 0.25 give 0.75.
    const Vector4 b = inTo ? to.Vector(name) : a;
    _numbers[i] = a + (b - a) * t;
  }
}

}  // namespace engine
