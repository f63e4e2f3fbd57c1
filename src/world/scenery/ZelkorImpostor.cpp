/*
 * Shows an object as flat cards with pictures taken from several directions. Enabling sets up a
 * renderer with an empty mesh and subscribes to the moment before a camera draws. For each base
 * camera the code then picks the views that fit its direction, builds one card per valid view and
 * fills the mesh. Vertices, triangles, uvs and colours gather in member lists that UpdateMesh
 * hands over and empties.
 */
#include "world/scenery/ZelkorImpostor.h"

#include <algorithm>

#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

// Spacing between neighbouring cards along their own depth axis: the third card is 0.02 from the
// first.
constexpr float kLayerDistance = 0.01f;

constexpr const char* kShared = R"(
passed vec3 worldPosition;
passed vec2 pictureUv;
passed float share;
)";
constexpr const char* kVertex = R"(
void Vertex() {
  worldPosition = ToWorld(position);
  pictureUv = uv;
  share = color.a;
  gl_Position = _ViewProjection * vec4(worldPosition, 1.0);
}
)";
// The fog colour is scaled by the alpha too, so where the card is fully see-through the fog adds
// nothing.
constexpr const char* kFragment = R"(
vec4 Fragment() {
  vec4 shown = texture(_MainTex, pictureUv) * share;
  return vec4(mix(shown.rgb, _FogColor.rgb * shown.a, FogAmount(worldPosition)), shown.a);
}
)";

}  // namespace

void ZelkorImpostor::RegisterShader() {
  Shader::Register({"Impostor",
                    ShaderInput::Mesh,
                    {{"_MainTex", {}, true}},
                    kShared,
                    {{{.blend = Blend::Alpha, .cull = Cull::Off, .writeDepth = false}, kVertex, kFragment}}});
}

void ZelkorImpostor::Describe(TypeBuilder& type) {
  type.Class<ZelkorImpostor>()
      .Base<Component>()
      .Field("_impostorAsset", &ZelkorImpostor::_impostorAsset)
      .Field("_settings", &ZelkorImpostor::_settings);
}

void ZelkorImpostor::OnEnable() {
  TryCreateComponents();
  _listening = Rendering::Current().BeforeCamera.Subscribe(this, &ZelkorImpostor::OnBeginCameraRendering);
}

// Every layer shows the sheet of the first view.
void ZelkorImpostor::TryCreateComponents() {
  _meshRenderer = Get<MeshRenderer>();
  // A renderer that the object already has is used again, so enabling twice does not add a second
  // one.
  if (!_meshRenderer) _meshRenderer = Ref(&Owner().Add<MeshRenderer>());
  _meshRenderer->SetCastsShadow(false);
  _meshRenderer->SetEnabled(true);
  _meshRenderer->SetMaterial(_settings ? _settings->ImpostorRenderMaterial() : nullptr);
  const bool hasViews = _impostorAsset && !_impostorAsset->Screenshots().empty();
  if (hasViews && _meshRenderer->GetMaterial() && _impostorAsset->Screenshots()[0].sprite) {
    // The texture goes to the renderer's own material, since the settings asset can serve several
    // impostors.
    _meshRenderer->OwnMaterial().SetTexture("_MainTex", _impostorAsset->Screenshots()[0].sprite->GetTexture());
  }
  _mesh = New<Mesh>();
  _meshRenderer->SetMesh(_mesh);
}

void ZelkorImpostor::OnBeginCameraRendering(Camera& camera) {
  if (camera.Kind() != CameraKind::Base || !_impostorAsset || _impostorAsset->Screenshots().empty()) return;
  Vector3 toCamera = camera.Transform().Position() - Transform().Position();
  // A camera closer than 0.01 units gives no usable direction to normalize, so a fixed one stands
  // in.
  if (Dot(toCamera, toCamera) < 0.0001f) toCamera = kForward;
  // The views are compared in the object's own space, so turning the object brings up other
  // pictures.
  const Quaternion toLocal = Transform().Rotation().Inverse();
  ZelkorImpostorUtils::Layers layers;
  const int count = ZelkorImpostorUtils::GetImpostorScreenshotBlendings(
      _impostorAsset->Screenshots(), (toLocal * toCamera).Normalized(),
      _settings ? _settings->SmoothBlend() : ESmoothBlend::None, layers);
  if (count == 0) return _mesh->Clear();
  // The front of a card looks back.
  const Quaternion billboard = toLocal * Quaternion::Look(toCamera.Normalized()) * Quaternion::FromEuler({0, 180, 0});
  // Weights of 0.6 and 0.4 would together cover only 1 - 0.4 * 0.6 = 0.76 of the background. With
  // the first at 1 the card stays solid.
  layers[0].alpha = 1;  // the others lie over it
  // Depth is not written, so the order of the triangles decides which card lies on top, and layer
  // 0 has to be added first.
  for (int i = 0; i < count; ++i) AddSprite(billboard, layers[static_cast<size_t>(i)], i);
  UpdateMesh();
  Transform().SetLocalPosition(_impostorAsset->BoundsOffset());
}

void ZelkorImpostor::AddSprite(Quaternion rotation, const SpriteInfo& layer, int spriteIndex) {
  if (!layer.isValid) return;
  // Corners are counted from the vertices already there: a second card starts at 4 and gets the
  // triangles 4, 5, 6 and 4, 6, 7.
  const int base = static_cast<int>(_vertices.size());
  const Vector3 size = _impostorAsset->BoundsSize();
  const Rect uv = layer.sprite->Uv();
  // Corners run from 0 to 1. Less 0.5 they centre the card, so a width of 2 reaches from -1 to 1,
  // while a sprite at uv.x 0.5 with width 0.25 is read from 0.5 to 0.75.
  for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
    _vertices.push_back(rotation * Vector3{size.x * (corner.x - 0.5f), size.y * (corner.y - 0.5f),
                                           static_cast<float>(spriteIndex) * kLayerDistance});
    _uvs.push_back({uv.x + corner.x * uv.width, uv.y + corner.y * uv.height});
    _colors.push_back({1, 1, 1, std::clamp(layer.alpha, 0.0f, 1.0f)});
  }
  for (const int corner : {0, 1, 2, 0, 2, 3}) _triangles.push_back(base + corner);
}

// The number of cards can change from one camera to the next, so the old mesh goes first. The
// lists end up empty, or the next cards would be added to these.
void ZelkorImpostor::UpdateMesh() {
  _mesh->Clear();
  _mesh->SetVertices(_vertices);
  _mesh->SetTriangles(_triangles);
  _mesh->SetUvs(_uvs);
  _mesh->SetColors(_colors);
  _vertices.clear();
  _triangles.clear();
  _uvs.clear();
  _colors.clear();
}

}  // namespace vantor
