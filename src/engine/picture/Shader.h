#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/picture/Graphics.h"
#include "engine/picture/ShaderValues.h"
#include "engine/types/Object.h"

namespace engine {

class Material;

// What a shader is fed with: renderers' meshes, triangles of the interface, or one triangle over the whole target.
enum class ShaderInput : uint8_t { Mesh, Interface, Screen };

struct ShaderValue {
  std::string name;
  Vector4 initial;
  bool isTexture = false;
};

// One step of drawing. Both sources see the shader's `shared` text and the library in StandardShaders.cpp; they define
// `void Vertex()`, which sets gl_Position, and `vec4 Fragment()`, which answers a colour multiplied with its alpha.
// What the first hands to the second is declared in the shared text: `passed vec3 normal;`.
struct ShaderPass {
  RenderState state;
  std::string vertex, fragment;
};

struct ShaderSource {
  std::string name;
  ShaderInput input = ShaderInput::Mesh;
  std::vector<ShaderValue> values;  // of each material; every other uniform shows the global value of its name
  std::string shared;
  std::vector<ShaderPass> passes;
};

// How something is drawn. Its values differ between materials; numbers travel with each drawn object, so that objects
// that differ only in them are still drawn in one call.
class Shader : public Object {
 public:
  static constexpr size_t kMostNumbers = 9;

  explicit Shader(ShaderSource source);
  ~Shader() override;

  // The shader of that name among the standard ones and those that were registered; none when there isn't one.
  static Ptr<Shader> Find(std::string_view name);
  static void Register(ShaderSource source);
  // Builds one pass of those that nothing has used yet. Each drawn frame calls it, so that none has to build many.
  static void BuildAhead(Graphics& graphics);

  const std::vector<ShaderPass>& Passes() const noexcept { return _source.passes; }
  // Numbers first, then textures.
  const std::vector<ShaderValue>& Values() const noexcept { return _source.values; }
  int IndexOf(ValueName name) const noexcept;  // -1 for none

  // For drawing: makes a pass current, with the textures of a material and all global values. False when the driver
  // doesn't take it, which is logged once.
  bool Use(Graphics& graphics, size_t pass, const Material& material);

 private:
  struct Program;
  std::unique_ptr<Program> Build(Graphics& graphics, const ShaderPass& pass) const;
  std::string Preamble(bool vertex, const ShaderPass& pass) const;

  ShaderSource _source;
  std::vector<int> _ids;
  size_t _numbers = 0;
  std::vector<std::unique_ptr<Program>> _programs;
};

}  // namespace engine
