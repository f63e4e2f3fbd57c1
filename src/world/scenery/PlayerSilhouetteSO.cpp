/*
 * Draws a hatched shape of chosen layers where something else hides them. Tokens look up the
 * shared config when they are enabled and enter themselves in its list; the config keeps its
 * render features active only while that list has an entry. An active feature then adds a pass
 * after the opaque things, whose depth the shader compares with its own.
 */
#include "world/scenery/PlayerSilhouetteSO.h"

#include <algorithm>

#include "core/services/ConfigGetter.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

// Things hide each other only from a few metres on: no part of the train is seen through another one.
constexpr const char* kVertex = R"(
void Vertex() {
  const float distance = 8.0;
  vec3 world = ToWorld(position);
  vec4 nearer = _ViewProjection * vec4(world + normalize(_CameraPosition.xyz - world) * distance, 1.0);
  gl_Position = _ViewProjection * vec4(world, 1.0);
  gl_Position.z = nearer.z / nearer.w * gl_Position.w;
  tone = _BaseColor;
}
)";
// The sum of column and row decides: pixel (0, 0) gives 0 and is dropped, (1, 0) gives 1 and
// stays, (1, 1) gives 2 and is dropped.
constexpr const char* kFragment = R"(
vec4 Fragment() {
  // Every other pixel: a tint that is the same where parts lie over each other.
  if (mod(floor(gl_FragCoord.x) + floor(gl_FragCoord.y), 2.0) < 1.0) discard;
  return vec4(tone.rgb, 1.0);
}
)";

}  // namespace

void PlayerSilhouetteSO::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerSilhouetteSO>()
      .Base<engine::DataAsset>()
      .Field("_rendererFeatures", &PlayerSilhouetteSO::_rendererFeatures)
      .AfterRead(&PlayerSilhouetteSO::AddFeatures);
}

// Runs once the fields are read. With no token so far the features start switched off, and empty
// entries in the list are passed over.
void PlayerSilhouetteSO::AddFeatures() {
  for (const auto& feature : _rendererFeatures) {
    if (feature) engine::Rendering::Current().AddFeature(feature);
  }
  ChangeOverlayVisibility(!_tokens.empty());
}

// Only the step from none to one token switches the features on; later tokens just lengthen the
// list.
void PlayerSilhouetteSO::RegisterToken(PlayerSilhouetteToken& token) {
  _tokens.emplace_back(&token);
  if (_tokens.size() == 1) ChangeOverlayVisibility(true);
}

// A token that is not in the list changes nothing, so the features go off only when the last
// registered one leaves.
void PlayerSilhouetteSO::UnregisterToken(PlayerSilhouetteToken& token) {
  const auto found = std::ranges::find(_tokens, engine::Ref(&token));
  if (found == _tokens.end()) return;
  _tokens.erase(found);
  if (_tokens.empty()) ChangeOverlayVisibility(false);
}

void PlayerSilhouetteSO::ChangeOverlayVisibility(bool isVisible) {
  for (const auto& feature : _rendererFeatures) {
    if (feature) feature->SetActive(isVisible);
  }
}

void PlayerSilhouetteToken::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerSilhouetteToken>().Base<engine::Component>();
}

void PlayerSilhouetteToken::OnEnable() {
  _config = ConfigGetter::GetConfigOrCreateInEditor<PlayerSilhouetteSO>("", "PlayerSilhouetteSO");
  if (_config) _config->RegisterToken(*this);
}

// The exchange empties _config first, so a second call finds nothing to unregister.
void PlayerSilhouetteToken::OnDisable() {
  if (const auto config = std::exchange(_config, nullptr)) config->UnregisterToken(*this);
}

void SilhouetteRenderFeature::Describe(engine::TypeBuilder& type) {
  type.Class<SilhouetteRenderFeature>()
      .Base<engine::RenderFeature>()
      .Field("_layers", &SilhouetteRenderFeature::_layers)
      .Field("_color", &SilhouetteRenderFeature::_color)
      .AfterRead(&SilhouetteRenderFeature::ApplyColor);
}

// Greater lets a pixel through only where something nearer has already been drawn. As the vertex
// code moves the depth 8 units towards the camera, a box 20 away counts as 12 away: a wall at 10
// still hides it, one at 15 does not. Depth is not written, so the hatching hides nothing that is
// drawn later.
void SilhouetteRenderFeature::RegisterShader() {
  engine::Shader::Register({"Silhouette",
                            engine::ShaderInput::Mesh,
                            {{"_BaseColor", {1, 1, 1, 1}}},
                            "passed vec4 tone;",
                            {{{.depth = engine::DepthTest::Greater, .writeDepth = false}, kVertex, kFragment}}});
}

void SilhouetteRenderFeature::AddPasses(const engine::Camera& camera, engine::RenderPasses& passes) {
  // Cameras of other kinds get no silhouette pass.
  if (camera.Kind() != engine::CameraKind::Base) return;
  passes.Add(engine::RenderPassEvent::AfterOpaques, [this](engine::RenderContext& context) {
    context.DrawRenderers(static_cast<int>(_layers.bits), _material);
  });
}

}  // namespace vantor
