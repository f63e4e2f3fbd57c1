/*
 * Turns the enabled cameras, lights, meshes and features into a picture in the rendering stage.
 * RunFrame gets the graphics, or null when the frame is only announced, and DrawFrame goes through
 * base cameras, their stacks and the features either way. For each camera, Render raises the
 * event, gathers passes, lists meshes, and draws shadows before the picture. Callbacks may change
 * cameras and features meanwhile, so what is being worked on is held by Ref or Ptr. Values reach
 * shaders through shared globals that stay until they are set again, which makes the order of
 * steps matter.
 */
#include "engine/picture/Rendering.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/DrawingTime.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Light.h"
#include "engine/picture/Material.h"
#include "engine/picture/MeshList.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/RenderFeature.h"
#include "engine/picture/RenderSettings.h"
#include "engine/picture/ShadowMap.h"
#include "engine/picture/Visual.h"
#include "engine/picture/Window.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

Vector4 ToVector(Color color) { return {color.r, color.g, color.b, color.a}; }
Vector4 ToVector(Vector3 v) { return {v.x, v.y, v.z, 0}; }

constexpr Color kSky{0.36f, 0.60f, 0.86f, 1};
constexpr Color kLightFromAbove{0.69f, 0.72f, 0.92f, 1}, kLightFromSides{0.89f, 0.80f, 0.82f, 1},
    kLightFromBelow{0.54f, 0.44f, 0.44f, 1};

void SetSurroundings(const Light* light) {
  const RenderSettings& settings = RenderSettings::Current();
  ShaderGlobals& globals = ShaderGlobals::Current();
  globals.SetVector("_FogColor", ToVector(settings.fogColor));
  // The shader gets the start and the inverse of the depth: 40 to 120 gives 1 / 80 = 0.0125. The
  // lower limit avoids a division by zero when both distances are equal.
  const float depth = std::max(settings.fogEndDistance - settings.fogStartDistance, 1e-3f);
  globals.SetVector("_FogRange", {settings.fogStartDistance, 1 / depth, 0, 0});
  globals.SetVector("_SkyColor", ToVector(kSky));
  globals.SetVector("_AmbientSky", Linear(kLightFromAbove, 1));
  globals.SetVector("_AmbientSide", Linear(kLightFromSides, 1));
  globals.SetVector("_AmbientGround", Linear(kLightFromBelow, 1));
  // Without a light its colour is zero, and the direction is merely some valid one. With a light
  // the direction points towards it, against its forward.
  globals.SetVector("_LightColor", light != nullptr ? Linear(light->Color(), light->Intensity()) : Vector4{});
  globals.SetVector("_LightDirection", ToVector(light != nullptr ? -light->Transform().Forward() : kUp));
}

// Keeps the order of the rest, which decides which light is the main one and which of two cameras
// with equal order draws first.
template <class T>
void Erase(std::vector<T*>& list, T& item) {
  list.erase(std::remove(list.begin(), list.end(), &item), list.end());
}

// Lists in which each one knows its place, so that it can leave at once.
template <class T, class P>
void Append(std::vector<T*>& list, P T::* place, T& item) {
  item.*place = list.size();
  list.push_back(&item);
}
// Takes constant time by moving the last one into the gap: of four, taking out place 1 gives the
// one at place 3 the place 1. It also works for the last one itself. The item must be in the list,
// since its place is used unchecked.
template <class T, class P>
void TakeOut(std::vector<T*>& list, P T::* place, T& item) {
  list.back()->*place = item.*place;
  list[item.*place] = list.back();
  list.pop_back();
}

}  // namespace

RenderSettings& RenderSettings::Current() { return App::Current().Static<RenderSettings>(); }

// Made with the first drawn frame and kept, so that runs which draw nothing have no shadow map.
// The lists are filled anew for each camera.
struct Rendering::Meshes {
  MeshList casters, opaque, translucent;
  Ptr<ShadowMap> shadowMap;
};

Rendering& Rendering::Current() { return App::Current().Static<Rendering>(); }

Rendering::Rendering() : _passes(std::make_unique<RenderPasses>()) {
  App::Current().On(Stage::Rendering, [this] { RunFrame(); });
}
// Stands here because the unique pointers need the complete types, which the header only declares.
Rendering::~Rendering() = default;

void Rendering::Add(Camera& camera) { _cameras.push_back(&camera); }
void Rendering::Remove(Camera& camera) { Erase(_cameras, camera); }
void Rendering::Add(Light& light) { _lights.push_back(&light); }
void Rendering::Remove(Light& light) { Erase(_lights, light); }

void Rendering::Add(MeshRenderer& renderer) { Append(_renderers, &MeshRenderer::_place, renderer); }
void Rendering::Remove(MeshRenderer& renderer) { TakeOut(_renderers, &MeshRenderer::_place, renderer); }
void Rendering::Add(Visual& visual) { Append(_visuals, &Visual::_place, visual); }
void Rendering::Remove(Visual& visual) { TakeOut(_visuals, &Visual::_place, visual); }

void Rendering::AddFeature(Ptr<RenderFeature> feature) { _features.push_back(std::move(feature)); }

// Until it is answered, the waiting entry makes IsWanted true, so the next frame is drawn even
// without a window. RunFrame answers it, or PrepareGraphics with an error.
Task<Bitmap> Rendering::TakePicture() { return _pictures.emplace_back().GetTask(); }

std::optional<double> Rendering::DrawingMilliseconds() {
  // The first question only switches measuring on; the next drawn frame makes the timer, so until
  // then the answer is none.
  _isTimed = true;
  return _time ? _time->Milliseconds() : std::nullopt;
}

bool Rendering::IsWanted() const {
  if (_drawsAlways || Window::Current().IsShown() || !_pictures.empty()) return true;
  return _drawsForFeatures && std::any_of(_features.begin(), _features.end(), [](const Ptr<RenderFeature>& feature) {
           return feature->IsActive() && feature->WantsPicture();
         });
}

bool Rendering::IsRough() const { return _isRough || (Window::Current().IsOpen() && Graphics::Current().IsSoftware()); }

// Eyes don't see more pixels of a moving world, but they see those of letters.
void Rendering::MakeTargets() {
  constexpr int kMostAcross = 1080;
  const Window& window = Window::Current();
  const int width = window.DrawnWidth(), height = window.DrawnHeight(), across = std::min(width, height);
  // Targets are made again only when the size changes, so a change of roughness alone doesn't
  // touch existing ones.
  if (_screen && _screen->Width() == width && _screen->Height() == height) return;
  const RenderTexture::Needs needs{.depth = true, .samples = IsRough() ? 1 : 4};
  _world = _screen = nullptr;  // before there are others
  if (across <= kMostAcross) {
    _world = _screen = New<RenderTexture>(width, height, needs);
  } else {
    // The shorter side becomes 1080 and the other follows: 1440 by 1500 gives 1080 by 1500 * 1080
    // / 1440 = 1125. Multiplying first keeps the integer division from losing the ratio.
    _world = New<RenderTexture>(width * kMostAcross / across, height * kMostAcross / across, needs);
    _screen = New<RenderTexture>(width, height);
  }
}

// Leaves the screen as the target in both cases, since features draw over it next. When both are
// one texture there is nothing to copy.
void Rendering::BringWorldToScreen(Graphics& graphics) {
  if (_world != _screen) {
    graphics.SetTarget(*_screen);
    graphics.Copy(_world->Finished(graphics), _world->Width(), _world->Height(), _screen->Target(graphics),
                  _screen->Width(), _screen->Height());
    _world->Close(graphics);
  }
  graphics.SetTarget(*_screen);
}

// Makes on first use what drawing needs, then clears the world's target, so that a frame without
// any camera is black rather than the previous picture.
Graphics* Rendering::PrepareGraphics() {
  if (!IsWanted()) return nullptr;
  try {
    Graphics& graphics = Graphics::Current();
    if (!_meshes) _meshes.reset(new Meshes{.shadowMap = New<ShadowMap>(IsRough() ? 1024 : 2048)});
    if (_isTimed && !_time) _time = std::make_unique<DrawingTime>();
    MakeTargets();
    graphics.SetTarget(*_world);
    graphics.Clear(&kBlack, true);
    return &graphics;
  } catch (...) {
    // Nothing can be drawn here. Who asked for a picture hears of it.
    for (auto& waiting : std::exchange(_pictures, {})) waiting.TrySetError(std::current_exception());
    // Otherwise features that want a picture would make every later frame try and fail again.
    _drawsForFeatures = false;
    // With an open window the failure is passed on; without one the frame goes on undrawn, with
    // its events and passes.
    if (Window::Current().IsOpen()) throw;
    return nullptr;
  }
}

void Rendering::RunFrame() {
  BeforeFrame.Raise();
  Graphics* graphics = PrepareGraphics();
  DrawFrame(graphics);
  if (graphics == nullptr) return;
  // The screen is closed before anything reads or shows it.
  _screen->Close(*graphics);
  Shader::BuildAhead(*graphics);
  if (!_pictures.empty()) {
    const Bitmap picture = _screen->Read();
    // The list is emptied before the answers go out, so a picture asked for meanwhile waits for
    // the next frame.
    for (auto& waiting : std::exchange(_pictures, {})) waiting.TrySetResult(picture);
  }
  Window::Current().Show(*_screen);
}

void Rendering::DrawFrame(Graphics* graphics) {
  // Lives to the end of the function, so the measurement spans the cameras and what lies over the
  // screen.
  const DrawingTime::Frame measured(graphics != nullptr ? _time.get() : nullptr);
  // Listeners may switch cameras off and destroy them.
  _order.clear();
  for (Camera* camera : _cameras) {
    if (camera->Kind() != CameraKind::Base) continue;
    // Inserts before the first camera with a greater order, so equal ones stay in the order in
    // which they were enabled: orders 0, 1, 0 become first, third, second.
    const auto place = std::find_if(_order.begin(), _order.end(),
                                    [&](const Ref<Camera>& other) { return other->Order() > camera->Order(); });
    _order.emplace(place, camera);
  }
  const auto isOn = [](const Ref<Camera>& camera) { return camera && camera->IsActiveAndEnabled(); };
  for (const Ref<Camera>& base : _order) {
    if (!isOn(base)) continue;
    const Ptr<RenderTexture> target = base->TargetTexture() ? base->TargetTexture() : _world;
    Render(*base, target, graphics, false);
    // The base is tested and its stack read again at each step, because a listener may have
    // destroyed the one or changed the other during Render.
    for (size_t i = 0; base && i < base->Stack().size(); ++i) {
      const Ref<Camera> camera = base->Stack()[i];
      if (isOn(camera) && camera->Kind() == CameraKind::Overlay) Render(*camera, target, graphics, true);
    }
  }

  if (graphics != nullptr) BringWorldToScreen(*graphics);
  RenderContext context(graphics, _screen, nullptr);
  for (size_t i = 0; i < _features.size(); ++i) {
    // The copy keeps the feature alive, and the index stays usable if the call adds another
    // feature and the vector moves.
    const Ptr<RenderFeature> feature = _features[i];
    if (feature->IsActive()) feature->DrawOverScreen(context);
  }
}

void Rendering::Render(Camera& camera, const Ptr<RenderTexture>& target, Graphics* graphics, bool onTop) {
  const Ref<Camera> alive(&camera);
  BeforeCamera.Raise(camera);
  // The reference may dangle after the event, so the Ref is asked before the camera is touched.
  if (!alive || !camera.IsActiveAndEnabled()) return;
  RenderPasses& passes = *_passes;
  // One list serves all cameras; without this the passes of the camera before would run again.
  passes.Clear();
  for (size_t i = 0; i < _features.size(); ++i) {
    const Ptr<RenderFeature> feature = _features[i];
    if (feature->IsActive()) feature->AddPasses(camera, passes);
  }
  RenderContext context(graphics, target, &camera);
  // Runs the passes in the order of the enum, which is also the order below. It must return before
  // the meshes are used, as they may not exist yet.
  if (graphics == nullptr) {
    for (const auto& event : EnumOf<RenderPassEvent>().Entries()) {
      passes.Run(static_cast<RenderPassEvent>(event.value), context);
    }
    return;
  }

  Light* light = MainLight();
  SetSurroundings(light);
  Meshes& meshes = *_meshes;
  ListMeshes(camera);
  ShaderGlobals& globals = ShaderGlobals::Current();
  globals.SetTexture("_ShadowMap", meshes.shadowMap);
  const bool shadows =
      camera.ShowsShadows() && light != nullptr && light->ShadowStrength() > 0 && !meshes.opaque.IsEmpty();
  if (shadows) {
    meshes.shadowMap->Place(camera, *light);
    DrawShadows(*graphics, camera);
  } else {
    // The value of an earlier camera would otherwise still hold for this one.
    globals.SetVector("_ShadowShape", {});
  }

  // Target and view projection are set after the shadows, because DrawShadows replaces both with
  // those of the light.
  graphics->SetTarget(*target);
  const Matrix4 viewProjection = camera.ViewProjection();
  globals.SetMatrix("_ViewProjection", viewProjection);
  globals.SetMatrix("_InverseViewProjection", viewProjection.Inverse());
  globals.SetVector("_CameraPosition", ToVector(camera.Transform().Position()));
  const Color background = camera.BackgroundColor();
  // A camera on top keeps the colours below it and clears only the depth, so its things cover even
  // nearer ones of the cameras before. For the sky, too, only depth is cleared here.
  const CameraClear clear = onTop ? CameraClear::Depth : camera.ClearFlags();
  if (clear != CameraClear::Nothing) graphics->Clear(clear == CameraClear::Color ? &background : nullptr, true);

  passes.Run(RenderPassEvent::BeforeOpaques, context);
  meshes.opaque.Draw(*graphics);
  // The sky comes before the translucent things, which have to blend with it.
  if (clear == CameraClear::Sky) DrawScreen(*graphics, *StandardMaterials::Current().sky);
  passes.Run(RenderPassEvent::AfterOpaques, context);
  meshes.translucent.Draw(*graphics);
  passes.Run(RenderPassEvent::AfterTransparents, context);
  passes.Run(RenderPassEvent::AfterRendering, context);
}

void Rendering::ListMeshes(const Camera& camera) {
  Meshes& meshes = *_meshes;
  // The casters are emptied here too; DrawShadows adds to them without clearing.
  for (MeshList* list : {&meshes.casters, &meshes.opaque, &meshes.translucent}) list->Clear();
  Sight sight(camera);
  for (const MeshRenderer* renderer : _renderers) {
    const Material* material = renderer->GetMaterial().Get();
    if (material == nullptr || !renderer->GetMesh() || !sight.Sees(*renderer, camera.CullingMask())) continue;
    (material->IsTranslucent() ? meshes.translucent : meshes.opaque).Add(*renderer, *material, sight.Eye());
  }
  View view(camera, sight, meshes.opaque, meshes.translucent);
  for (const Visual* visual : _visuals) visual->Draw(view);
  // Comes after the visuals, since they add to the same lists through the view.
  meshes.opaque.Prepare(false);
  meshes.translucent.Prepare(true);
}

void Rendering::DrawShadows(Graphics& graphics, const Camera& camera) {
  const Matrix4& viewProjection = _meshes->shadowMap->ViewProjection();
  const Material& caster = *StandardMaterials::Current().shadowCaster;
  // Sight goes by the light's matrix instead of the camera's, so things outside the picture can
  // still throw shadows into it. The camera's culling mask holds all the same.
  Sight sight(camera, viewProjection);
  for (const MeshRenderer* renderer : _renderers) {
    const Material* material = renderer->GetMaterial().Get();
    if (!renderer->CastsShadow() || material == nullptr || !renderer->GetMesh()) continue;
    if (material->IsTranslucent()) continue;
    // All casters share one material, so differences between their own materials don't split the
    // drawing.
    if (sight.Sees(*renderer, camera.CullingMask())) _meshes->casters.Add(*renderer, caster, sight.Eye());
  }
  _meshes->casters.Prepare(false);
  ShadowMap& map = *_meshes->shadowMap;
  graphics.SetTargetFrame(map.Target(graphics), map.Width(), map.Height());
  graphics.Clear(nullptr, true);
  ShaderGlobals::Current().SetMatrix("_ViewProjection", viewProjection);
  _meshes->casters.Draw(graphics);
}

}  // namespace engine
