/*
 * Copies parts of the screen into small textures and blurs them there. RequestBlur gives the
 * caller a BlurRequest and keeps only a Ref to it, so work on a copy stops when its holder lets
 * go. Requests in real time are served by the pass that AddPasses adds, the others by
 * DrawOverScreen; both go through the feature's Render to that of each request, which copies first
 * and then blurs.
 */
#include "ui/popups/BlurBackgroundRenderFeature.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void BlurSettings::Describe(TypeBuilder& type) {
  type.Class<BlurSettings>()
      .Base<DataAsset>()
      .Field("_downsample", &BlurSettings::downsample)
      .Field("_alwaysUseFullscreen", &BlurSettings::alwaysUseFullscreen)
      .Field("_immediateIterations", &BlurSettings::immediateIterations)
      .Field("_animatedFramesCount", &BlurSettings::animatedFramesCount)
      .Field("_animatedFrameIterations", &BlurSettings::animatedFrameIterations)
      .Field("_realtimeBlur", &BlurSettings::realtimeBlur)
      .Field("_skipFirstFrames", &BlurSettings::skipFirstFrames);
}

// --- one copy ---

BlurRequest::BlurRequest(Ptr<BlurSettings> settings, const Rect& screenUv)
    : _settings(std::move(settings)), _screenUv(screenUv) {
  MakeTextures();
}

void BlurRequest::SetScreenUv(const Rect& screenUv) {
  _screenUv = screenUv;
  // A copy made once keeps its textures, since new ones would lose the picture.
  if (_settings->realtimeBlur) MakeTextures();
}

// Compares rounded sizes, so a small change may still fit: with a downsample of 4, widths of 160
// and 161 both give 40.
bool BlurRequest::FitsScreen() const { return SizeOnScreen() == std::pair(_texture->Width(), _texture->Height()); }

std::pair<int, int> BlurRequest::SizeOnScreen() const {
  const Screen& screen = Device::Current().screen;
  // Half of a screen 1920 wide, with a downsample of 8, gives 120. At least 1 pixel remains, even
  // for an empty part.
  const auto pixels = [&](float part, int whole) {
    const float size = part * static_cast<float>(whole) / static_cast<float>(std::max(_settings->downsample, 1));
    return std::max(static_cast<int>(std::nearbyint(size)), 1);
  };
  return {pixels(_screenUv.width, screen.width), pixels(_screenUv.height, screen.height)};
}

void BlurRequest::MakeTextures() {
  const auto [width, height] = SizeOnScreen();
  if (_texture && _texture->Width() == width && _texture->Height() == height) return;
  _texture = New<RenderTexture>(width, height);
  _other = New<RenderTexture>(width, height);
  // The new textures hold no picture yet, so the next Render has to copy again.
  _isGrabbed = false;
}

// With the default settings the first frame copies and blurs twice, and the next five blur once
// each: 7 iterations, after which IsDone holds. In real time each frame copies anew and no
// animated frames follow.
void BlurRequest::Render(RenderContext& context, const Material& step) {
  int iterations = 0;
  if (!_isGrabbed || _settings->realtimeBlur) {
    context.CopyTarget(_screenUv, *_texture);
    _isGrabbed = true;
    iterations = _settings->immediateIterations;
    const bool isAnimated = !_settings->realtimeBlur && _settings->animatedFrameIterations > 0;
    _framesLeft = isAnimated ? std::max(_settings->animatedFramesCount, 0) : 0;
  }
  // Animated frames begin after the frame of the copy, or in it if there are no immediate
  // iterations.
  if (iterations <= 0 && _framesLeft > 0) {
    --_framesLeft;
    iterations = _settings->animatedFrameIterations;
  }
  for (int i = 0; i < iterations; ++i) {
    // Step 0 goes into _other and step 1 comes back, so the result is in _texture, which Texture()
    // hands out, after each iteration.
    context.Draw(step, 0, _texture, *_other);
    context.Draw(step, 1, _other, *_texture);
  }
}

// --- all copies ---

Ptr<BlurRequest> BlurBackgroundRenderFeature::RequestBlur(Ptr<BlurSettings> settings, const Rect& screenUv) {
  // Made by the first request and kept with the App, so that later requests share one registered
  // feature.
  struct Added {
    const Ptr<BlurBackgroundRenderFeature> feature = New<BlurBackgroundRenderFeature>();
    Added() { Rendering::Current().AddFeature(feature); }
  };
  const auto request = New<BlurRequest>(std::move(settings), screenUv);
  App::Current().Static<Added>().feature->_requests.push_back(request);
  return request;
}

bool BlurBackgroundRenderFeature::WantsPicture() const {
  return std::ranges::any_of(_requests, [](const Ref<BlurRequest>& request) {
    // Only unfinished copies that aren't in real time need a frame that would otherwise go
    // undrawn.
    return request && !request->_settings->realtimeBlur && !request->IsDone();
  });
}

void BlurBackgroundRenderFeature::AddPasses(const Camera& camera, RenderPasses& passes) {
  // Cameras that draw into a texture, or aren't base cameras, don't show the screen that is to be
  // copied.
  if (_requests.empty() || camera.TargetTexture() || camera.Kind() != CameraKind::Base) return;
  passes.Add(RenderPassEvent::AfterRendering, [this](RenderContext& context) { Render(context, true); });
}

void BlurBackgroundRenderFeature::Render(RenderContext& context, bool isRealtime) {
  // Requests whose holders have let go are null by now and must leave before the loop uses them.
  std::erase_if(_requests, [](const Ref<BlurRequest>& request) { return !request; });
  for (const Ref<BlurRequest>& request : _requests) {
    if (request->_settings->realtimeBlur != isRealtime || (!isRealtime && request->IsDone())) continue;
    request->Render(context, _step);
  }
}

}  // namespace vantor
