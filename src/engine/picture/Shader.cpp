/*
 * Turns shader descriptions into GL programs and sets them up for drawing. Each pass begins
 * without a program; Use or BuildAhead has Build put a generated preamble before the pass's text,
 * compile and link it, and list its uniforms. Those point straight at values in ShaderGlobals, so
 * Use uploads only what changed and then binds the textures. A material's numbers don't come as
 * uniforms: the preamble declares them as vertex inputs. The constructor puts numbers before
 * textures, and input locations and texture indices rely on that order.
 */
#include "engine/picture/Shader.h"

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/picture/Material.h"
#include "engine/picture/StandardShaders.h"
#include "engine/picture/Texture.h"

namespace engine {

namespace {

struct Registry {
  Registry() {
    for (ShaderSource& source : StandardShaders()) Add(std::move(source));
  }
  void Add(ShaderSource source) {
    auto shader = New<Shader>(std::move(source));
    shaders[shader->Name()] = shader;
  }
  std::map<std::string, Ptr<Shader>, std::less<>> shaders;
};

// worldX, worldY and worldZ are the rows of the object's matrix with the shift in w, so points are
// moved and directions, which use only xyz, are not. Directions keep the object's scale, as
// nothing here normalizes them.
constexpr const char* kMeshInputs = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 worldX;
layout(location = 5) in vec4 worldY;
layout(location = 6) in vec4 worldZ;
vec3 ToWorld(vec3 p) { vec4 v = vec4(p, 1.0); return vec3(dot(worldX, v), dot(worldY, v), dot(worldZ, v)); }
vec3 DirectionToWorld(vec3 d) { return vec3(dot(worldX.xyz, d), dot(worldY.xyz, d), dot(worldZ.xyz, d)); }
)";

constexpr const char* kInterfaceInputs = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 color;
layout(location = 2) in vec4 uv0;
layout(location = 3) in vec4 uv1;
layout(location = 4) in vec4 uv2;
)";

// One triangle that covers the target.
constexpr const char* kScreenInputs = R"(
vec2 ScreenUv() { return vec2(gl_VertexID >> 1, gl_VertexID & 1) * 2.0; }
)";

// The picture being drawn, where it isn't the material's own.
constexpr const char* kDrawnPictures = "uniform sampler2D _MainTex;\nuniform sampler2D _Glyphs;\n";

// In the order of ShaderInput, whose number is the index. The screen's triangle needs no vertex
// data: vertices 0, 1 and 2 get (0, 0), (0, 2) and (2, 0), which enclose the square from 0 to 1.
constexpr const char* kInputs[] = {kMeshInputs, kInterfaceInputs, kScreenInputs};

// The first numbers' places; those before belong to the vertices and the object's matrix.
constexpr int kNumberLocation = 7;

// Returns the shader even when it failed: linking fails then too, so Build needs to check only
// once, and log gathers the messages of both stages.
uint32_t Compile(GLenum kind, const std::string& source, std::string& log) {
  const uint32_t shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (done == 0) {
    char message[2048] = {};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    log += message;
  }
  return shader;
}

void SetUniform(GLint location, GLenum type, const ShaderGlobals::Value& value) {
  const float* numbers = value.numbers.m[0];
  switch (type) {
    case GL_INT:
    case GL_BOOL:
      return glUniform1i(location, value.whole);
    case GL_FLOAT:
      return glUniform1fv(location, 1, numbers);
    case GL_FLOAT_VEC2:
      return glUniform2fv(location, 1, numbers);
    case GL_FLOAT_VEC3:
      return glUniform3fv(location, 1, numbers);
    case GL_FLOAT_VEC4:
      return glUniform4fv(location, 1, numbers);
    case GL_FLOAT_MAT4:
      return glUniformMatrix4fv(location, 1, GL_FALSE, numbers);
    default:
      return;
  }
}

}  // namespace

struct Shader::Program {
  struct Uniform {
    GLint location;
    GLenum type;
    const ShaderGlobals::Value* value;
    uint32_t revision;
  };
  struct Sampler {
    int unit;
    int index;  // among the material's textures, or -1 for a global one
    const ShaderGlobals::Value* value;
  };

  ~Program() {
    if (graphics && name != 0) glDeleteProgram(name);
  }
  void ListUniforms(const Shader& shader);

  Ref<Graphics> graphics;
  uint32_t name = 0;  // 0 when it didn't compile
  std::vector<Uniform> uniforms;
  std::vector<Sampler> samplers;
};

void Shader::Program::ListUniforms(const Shader& shader) {
  GLint count = 0;
  glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    char text[128];
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(name, static_cast<GLuint>(i), sizeof text, nullptr, &size, &type, text);
    const GLint location = glGetUniformLocation(name, text);
    if (location < 0) continue;
    const ValueName id{std::string_view(text)};
    // At adds an empty value for a name that wasn't set yet. Its address stays valid as the map
    // grows, so the program can keep the pointer and see later changes.
    const ShaderGlobals::Value& value = ShaderGlobals::Current().At(id);
    if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW) {
      const int unit = static_cast<int>(samplers.size());
      const int index = shader.IndexOf(id);
      // Material textures count from 0 after the numbers: with two numbers, value 2 is texture 0.
      // A name that the shader doesn't list gives -1.
      samplers.push_back({unit, index < 0 ? -1 : index - static_cast<int>(shader._numbers), &value});
      glUniform1i(location, unit);
    } else {
      // ~0u differs from the 0 of a value that was never set, so the first Use uploads even that.
      uniforms.push_back({location, type, &value, ~0u});
    }
  }
}

Shader::Shader(ShaderSource source) : _source(std::move(source)) {
  SetName(_source.name);
  // Stable, so numbers keep their given order: a texture A followed by numbers B and C becomes B,
  // C, A, with B at location 7, C at 8 and A as texture 0. The ids must be taken after this, as
  // IndexOf answers places in the new order.
  std::stable_partition(_source.values.begin(), _source.values.end(),
                        [](const ShaderValue& v) { return !v.isTexture; });
  for (const ShaderValue& value : _source.values) {
    _ids.push_back(ValueName(std::string_view(value.name)).id);
    if (!value.isTexture) ++_numbers;
  }
  // Nine numbers fill locations 7 to 15; OpenGL ES 3.0 promises no more than 16 vertex inputs.
  if (_numbers > kMostNumbers) throw ArgumentOutOfRangeError("source", "Too many values in shader " + _source.name);
  _programs.resize(_source.passes.size());
}

// Here rather than in the header, because deleting a Program needs its full type.
Shader::~Shader() = default;

Ptr<Shader> Shader::Find(std::string_view name) {
  const auto& shaders = App::Current().Static<Registry>().shaders;
  const auto found = shaders.find(name);
  return found != shaders.end() ? found->second : nullptr;
}

void Shader::Register(ShaderSource source) { App::Current().Static<Registry>().Add(std::move(source)); }

void Shader::BuildAhead(Graphics& graphics) {
  for (const auto& [name, shader] : App::Current().Static<Registry>().shaders) {
    // A failed build leaves a Program whose name is 0, not a null pointer, so it isn't tried
    // again.
    const auto unused = std::find(shader->_programs.begin(), shader->_programs.end(), nullptr);
    if (unused == shader->_programs.end()) continue;
    *unused = shader->Build(graphics, shader->_source.passes[static_cast<size_t>(unused - shader->_programs.begin())]);
    return;
  }
}

int Shader::IndexOf(ValueName name) const noexcept {
  for (size_t i = 0; i < _ids.size(); ++i) {
    if (_ids[i] == name.id) return static_cast<int>(i);
  }
  return -1;
}

std::string Shader::Preamble(bool vertex, const ShaderPass& pass) const {
  std::string text =
      "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2DShadow;\n";
  text += vertex ? "#define passed out\n#define VERTEX 1\n" : "#define passed in\n";
  if (vertex) text += kInputs[static_cast<int>(_source.input)];
  if (_source.input != ShaderInput::Mesh) text += kDrawnPictures;
  std::string copies;
  for (size_t i = 0; i < _numbers; ++i) {
    const std::string& name = _source.values[i].name;
    // Numbers come with the object; the second stage gets those that it names.
    const bool handed = pass.fragment.find(name) != std::string::npos || _source.shared.find(name) != std::string::npos;
    if (vertex) {
      text += fmt::format("layout(location = {0}) in vec4 in{1};\n#define {1} in{1}\n", kNumberLocation + i, name);
    }
    // A number _Tint in first place becomes the input in_Tint at location 7, which main copies to
    // passed_Tint; a #define lets both stages write _Tint. It is flat because the number is the
    // same across the object.
    if (handed) text += fmt::format("flat passed vec4 passed{};\n", name);
    if (handed && vertex) copies += fmt::format("  passed{0} = in{0};\n", name);
    if (handed && !vertex) text += fmt::format("#define {0} passed{0}\n", name);
  }
  for (size_t i = _numbers; i < _source.values.size(); ++i) {
    text += fmt::format("uniform sampler2D {};\n", _source.values[i].name);
  }
  text += ShaderLibrary();
  text += _source.shared;
  if (vertex) {
    text += fmt::format("void Vertex();\nvoid main() {{\n{}  Vertex();\n}}\n", copies);
  } else {
    text += "out vec4 result;\nvec4 Fragment();\nvoid main() { result = Fragment(); }\n";
  }
  // Compile errors then count lines from the start of the pass's own text.
  return text + "#line 1\n";
}

std::unique_ptr<Shader::Program> Shader::Build(Graphics& graphics, const ShaderPass& pass) const {
  auto program = std::make_unique<Program>();
  program->graphics = &graphics;
  std::string log;
  const uint32_t vertex = Compile(GL_VERTEX_SHADER, Preamble(true, pass) + pass.vertex, log);
  const uint32_t fragment = Compile(GL_FRAGMENT_SHADER, Preamble(false, pass) + pass.fragment, log);
  const uint32_t name = glCreateProgram();
  glAttachShader(name, vertex);
  glAttachShader(name, fragment);
  glLinkProgram(name);
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint linked = 0;
  glGetProgramiv(name, GL_LINK_STATUS, &linked);
  if (linked == 0) {
    char message[2048] = {};
    glGetProgramInfoLog(name, sizeof message, nullptr, message);
    glDeleteProgram(name);
    LogError(fmt::format("Shader {}: {}{}", Name(), log, message));
    return program;
  }
  program->name = name;
  // ListUniforms sets sampler units with glUniform1i, which writes to the current program, so this
  // comes first.
  graphics.UseProgram(name);
  program->ListUniforms(*this);
  return program;
}

bool Shader::Use(Graphics& graphics, size_t pass, const Material& material) {
  std::unique_ptr<Program>& program = _programs.at(pass);
  if (program == nullptr) program = Build(graphics, _source.passes[pass]);
  if (program->name == 0) return false;
  graphics.UseProgram(program->name);
  for (Program::Uniform& uniform : program->uniforms) {
    // GL keeps uniforms with their program, so unchanged ones are still there from the last use.
    if (uniform.revision == uniform.value->revision) continue;
    uniform.revision = uniform.value->revision;
    SetUniform(uniform.location, uniform.type, *uniform.value);
  }
  for (const Program::Sampler& sampler : program->samplers) {
    // Programs share the units, so textures are bound on each use: the material's own, else the
    // global one of that name, else white.
    Texture* texture = sampler.index >= 0 ? material.TextureAt(static_cast<size_t>(sampler.index)) : nullptr;
    if (texture == nullptr) texture = sampler.value->texture.Get();
    graphics.BindTexture(sampler.unit, texture != nullptr ? *texture : Texture::White());
  }
  return true;
}

}  // namespace engine
