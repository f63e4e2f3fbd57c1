#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/RenderFeature.h"

namespace vantor {

// How a part of the screen is blurred. The copy is small, so that little is done for each pixel.
class BlurSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  int downsample = 8;  // pixels of the screen for one of the copy, in each direction
  bool alwaysUseFullscreen = false;
  int immediateIterations = 2;  // in the frame of the copy
  // Afterwards it grows softer for some frames. Not in real time.
  int animatedFramesCount = 5, animatedFrameIterations = 1;
  bool realtimeBlur = false;  // anew in each frame, and only what cameras see; else once, with the interface
  int skipFirstFrames = 1;
};

// A blurred copy of a part of the screen. It's made as long as somebody keeps this.
class BlurRequest : public engine::Shared {
 public:
  BlurRequest(engine::Ptr<BlurSettings> settings, const engine::Rect& screenUv);

  const engine::Ptr<engine::RenderTexture>& Texture() const { return _texture; }
  bool IsGrabbed() const { return _isGrabbed; }
  // Whether the screen still has the size that it had when this was made.
  bool FitsScreen() const;
  // The part of the screen, whose size is 1. A copy that isn't in real time stays what it is.
  const engine::Rect& ScreenUv() const { return _screenUv; }
  void SetScreenUv(const engine::Rect& screenUv);

 private:
  friend class BlurBackgroundRenderFeature;
  bool IsDone() const { return _isGrabbed && _framesLeft == 0; }
  std::pair<int, int> SizeOnScreen() const;
  void MakeTextures();
  void Render(engine::RenderContext& context, const engine::Material& step);

  const engine::Ptr<BlurSettings> _settings;
  engine::Rect _screenUv;
  engine::Ptr<engine::RenderTexture> _texture, _other;  // a step of the blur goes over the other one
  bool _isGrabbed = false;
  int _framesLeft = 0;  // that still blur the copy
};

// Makes the copies: those in real time when a base camera has drawn, the others when everything has, since players see
// the interface too.
class BlurBackgroundRenderFeature : public engine::RenderFeature {
 public:
  static engine::Ptr<BlurRequest> RequestBlur(engine::Ptr<BlurSettings> settings, const engine::Rect& screenUv);

  void AddPasses(const engine::Camera& camera, engine::RenderPasses& passes) override;
  void DrawOverScreen(engine::RenderContext& context) override { Render(context, false); }
  // A frame that nobody looks at may be in the copy that somebody looks at later.
  bool WantsPicture() const override;

 private:
  void Render(engine::RenderContext& context, bool isRealtime);

  std::vector<engine::Ref<BlurRequest>> _requests;
  const engine::Material _step{"Blur"};
};

}  // namespace vantor
