#pragma once

#include <array>

#include "engine/content/DataAsset.h"
#include "engine/picture/Material.h"
#include "engine/picture/Sprite.h"

namespace vantor {

// How many of the nearest views are mixed: one, two or three.
ENGINE_ENUM(ESmoothBlend, None, TwoPoints, Triangle);

// The pictures of an object from many sides, taken by tools/impostor.
class ZelkorImpostorSO : public engine::DataAsset {
 public:
  struct ScreenshotInfo {
    static void Describe(engine::TypeBuilder& type);
    engine::Ptr<engine::Sprite> sprite;
    engine::Vector3 direction;  // from the object to where it was taken, in the object's own space
  };
  static void Describe(engine::TypeBuilder& type);

  const engine::Vector3& BoundsOffset() const noexcept { return _boundsOffset; }
  const engine::Vector3& BoundsSize() const noexcept { return _boundsSize; }
  const std::vector<ScreenshotInfo>& Screenshots() const noexcept { return _screenshots; }
  void SetScreenshots(std::vector<ScreenshotInfo> screenshots) { _screenshots = std::move(screenshots); }

 private:
  void CutSheet();

  engine::Vector3 _boundsOffset, _boundsSize = engine::kOne;
  std::vector<ScreenshotInfo> _screenshots;
  // What the tool writes: views of one size in rows from the lower left on, and where each was taken from.
  engine::Ptr<engine::Texture> _sheet;
  int _frameResolution = 128;
  std::vector<engine::Vector3> _directions;
};

class ZelkorImpostorSettingsSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const engine::Ptr<engine::Material>& ImpostorRenderMaterial() const noexcept { return _impostorRenderMaterial; }
  ESmoothBlend SmoothBlend() const noexcept { return _smoothBlend; }

 private:
  engine::Ptr<engine::Material> _impostorRenderMaterial;
  ESmoothBlend _smoothBlend = ESmoothBlend::None;
};

// One layer of an impostor: a view, and how much of it is seen.
struct SpriteInfo {
  bool isValid = false;
  engine::Ptr<engine::Sprite> sprite;
  float alpha = 0;
};

struct ZelkorImpostorUtils {
  using Layers = std::array<SpriteInfo, 3>;
  // The views that are nearest to a direction, the nearest first. Answers how many of them are valid.
  static int GetImpostorScreenshotBlendings(const std::vector<ZelkorImpostorSO::ScreenshotInfo>& screenshots,
                                            engine::Vector3 direction, ESmoothBlend blend, Layers& layers);
  // The shares of three corners in a point. Outside of their triangle one is below 0.
  static engine::Vector3 Barycentric(engine::Vector3 p, engine::Vector3 a, engine::Vector3 b, engine::Vector3 c);
};

}  // namespace vantor
