/*
 * Checks materials by their values and shaders by drawing with them. Each test makes its own
 * TestApp first; the shader tests then use the current Graphics and judge by pixels read back, by
 * what Use answers or by what stands in the log.
 */
#include "engine/picture/Material.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/StandardShaders.h"
#include "engine/picture/Texture.h"

namespace engine {
namespace {

TEST(Material, HasTheValuesOfItsShader) {
  TestApp test;
  auto material = New<Material>("Lit");
  EXPECT_EQ(material->Color("_BaseColor"), kWhite);
  material->SetColor("_BaseColor", {1, 0, 0, 1});
  material->SetColor("_NoSuchValue", {1, 0, 0, 1});
  // Writing the unknown value just before did nothing, so reading it still gives zeros.
  EXPECT_EQ(material->Color("_NoSuchValue"), (Color{0, 0, 0, 0}));
  EXPECT_THROW(New<Material>("NoSuchShader"), KeyNotFoundError);

  auto copy = material->Copy();
  copy->SetColor("_BaseColor", {0, 0, 1, 1});
  EXPECT_NE(copy, material);
  EXPECT_EQ(material->Color("_BaseColor"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(copy->GetShader(), material->GetShader());
}

TEST(Material, MixesTwoOthers) {
  TestApp test;
  auto shown = New<Material>("Lit"), red = New<Material>("Lit"), blue = New<Material>("Unlit");
  red->SetColor("_BaseColor", {1, 0, 0, 1});
  red->SetVector("_Flash", {1, 1, 1, 0.5f});
  blue->SetColor("_BaseColor", {0, 0, 1, 1});
  shown->Mix(*red, *blue, 0.25f);
  EXPECT_EQ(shown->Color("_BaseColor"), (Color{0.75f, 0, 0.25f, 1}));
  // Red's value stands for both ends, so 0.25 takes nothing from it.
  EXPECT_EQ(shown->Vector("_Flash"), (Vector4{1, 1, 1, 0.5f}));  // blue has none
  // 7 is clamped to 1, which gives blue's colour exactly.
  shown->Mix(*red, *blue, 7);
  EXPECT_EQ(shown->Color("_BaseColor"), (Color{0, 0, 1, 1}));
}

TEST(Shader, EveryStandardOneIsTakenByTheDriver) {
  TestApp test;
  Graphics& graphics = Graphics::Current();
  for (const ShaderSource& source : StandardShaders()) {
    // Looks the name up among registered shaders, so one that isn't registered fails the test by
    // KeyNotFoundError.
    const Material material(source.name);
    for (size_t pass = 0; pass < source.passes.size(); ++pass) {
      EXPECT_TRUE(material.GetShader()->Use(graphics, pass, material)) << source.name;
    }
  }
  EXPECT_EQ(test.log.size(), 0u);
}

TEST(Shader, ReadsGlobalValuesAndThoseOfTheMaterial) {
  TestApp test;
  constexpr const char* kVertex = "void Vertex() { gl_Position = vec4(ScreenUv() * 2.0 - 1.0, 0.0, 1.0); }";
  // `_Own` is read but not declared here, as it comes from the shader's values. Without the right
  // `_Switch` the pixel would be white.
  constexpr const char* kFragment =
      "uniform int _Switch; uniform vec4 _Wind; uniform float _Time;\n"
      "vec4 Fragment() { return _Switch == 2 ? vec4(_Wind.y, _Time, _Own.x, 1.0) : vec4(1.0); }";
  Shader::Register({"Probe", ShaderInput::Screen, {{"_Own", {0.6f}}}, "", {{{}, kVertex, kFragment}}});
  ShaderGlobals& globals = ShaderGlobals::Current();
  globals.SetInt("_Switch", 2);
  globals.SetVector("_Wind", {0, 0.2f, 0, 0});
  globals.SetFloat("_Time", 0.4f);
  EXPECT_EQ(globals.Int("_Switch"), 2);

  Graphics& graphics = Graphics::Current();
  RenderTexture target(1, 1);
  graphics.SetTarget(target);
  const Material material("Probe");
  DrawScreen(graphics, material);
  // Channels are 255 times the value: 0.2 of `_Wind`, 0.4 of `_Time` and 0.6 of `_Own` give 51,
  // 102 and 153.
  EXPECT_EQ(target.Read().pixels, (std::vector<uint8_t>{51, 102, 153, 255}));
  globals.SetFloat("_Time", 0.8f);
  // The same material draws again, so just the global can turn 102 into 204.
  DrawScreen(graphics, material);
  EXPECT_EQ(target.Read().pixels, (std::vector<uint8_t>{51, 204, 153, 255}));
  EXPECT_EQ(test.log.size(), 0u);
}

TEST(Shader, ReportsOneThatDoesNotCompileOnce) {
  TestApp test;
  Shader::Register(
      {"Broken", ShaderInput::Screen, {}, "", {{{}, "void Vertex() {}", "vec4 Fragment() { return 1; }"}}});
  const Material material("Broken");
  // GLSL ES doesn't turn the int 1 into a vec4, so compiling fails; the second draw must not log
  // it again.
  for (int i = 0; i < 2; ++i) DrawScreen(Graphics::Current(), material);
  EXPECT_EQ(test.log.size(), 1u);
  EXPECT_TRUE(test.Logged("Shader Broken", LogKind::Error));
}

}  // namespace
}  // namespace engine
