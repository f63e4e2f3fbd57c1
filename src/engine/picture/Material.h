#pragma once

#include <vector>

#include "engine/content/DataAsset.h"
#include "engine/picture/Shader.h"

namespace engine {

class Texture;

// The values with which a shader draws. Materials are told apart by identity. Reading a value that the shader doesn't
// have answers 0 or none, and writing it does nothing.
class Material : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  explicit Material(Ptr<Shader> shader);
  // Of a registered shader. Throws KeyNotFoundError when there is none of that name.
  explicit Material(std::string_view shader);

  Ptr<Material> Copy() const;

  // All values become those that the shader begins with.
  void SetShader(Ptr<Shader> shader);
  void SetShader(std::string_view name);
  const Ptr<Shader>& GetShader() const noexcept { return _shader; }
  bool Has(ValueName name) const noexcept { return _shader->IndexOf(name) >= 0; }

  Vector4 Vector(ValueName name) const;
  void SetVector(ValueName name, Vector4 value);
  engine::Color Color(ValueName name) const;
  void SetColor(ValueName name, engine::Color value) { SetVector(name, {value.r, value.g, value.b, value.a}); }
  Ptr<Texture> GetTexture(ValueName name) const;
  void SetTexture(ValueName name, Ptr<Texture> value);

  // Takes numbers between those of two materials, t in [0, 1]; what one of them lacks comes from the other, and what
  // both lack stays. Textures stay.
  void Mix(const Material& from, const Material& to, float t);

  // Materials are drawn by this number, the lowest first; translucent ones after all others.
  int Order() const noexcept { return _order; }
  void SetOrder(int order) { _order = order; }

  bool IsTranslucent() const noexcept { return _shader->Passes()[0].state.blend != Blend::Off; }

  // For drawing.
  const std::vector<Vector4>& Numbers() const noexcept { return _numbers; }
  const std::vector<Ptr<Texture>>& Textures() const noexcept { return _textures; }
  Texture* TextureAt(size_t index) const noexcept { return _textures[index].Get(); }

 private:
  Ptr<Shader> _shader;
  std::vector<Vector4> _numbers;
  std::vector<Ptr<Texture>> _textures;
  int _order = 0;
};

}  // namespace engine
