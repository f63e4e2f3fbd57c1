/*
 * Cuts a sheet of pictures into sprites once the asset is read, and picks the views to mix for a
 * direction. CutSheet pairs frame i with direction i and adds both to the list, in the form that
 * GetImpostorScreenshotBlendings takes. That one sorts the nearest views into layers by angle,
 * then sets their shares: the whole for one view, by angle for two, by Barycentric for three.
 */
#include "world/scenery/ZelkorImpostorSO.h"

#include <algorithm>
#include <limits>

#include "core/values/MathHelper.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Vector3;

namespace {

constexpr float kBarely = 0.0001f;

}  // namespace

void ZelkorImpostorSO::ScreenshotInfo::Describe(engine::TypeBuilder& type) {
  type.Class<ScreenshotInfo>().Field("sprite", &ScreenshotInfo::sprite).Field("direction", &ScreenshotInfo::direction);
}

void ZelkorImpostorSO::Describe(engine::TypeBuilder& type) {
  type.Class<ZelkorImpostorSO>()
      .Base<engine::DataAsset>()
      .Field("_boundsOffset", &ZelkorImpostorSO::_boundsOffset)
      .Field("_boundsSize", &ZelkorImpostorSO::_boundsSize)
      .Field("_screenshots", &ZelkorImpostorSO::_screenshots)
      .Field("_sheet", &ZelkorImpostorSO::_sheet)
      .Field("_frameResolution", &ZelkorImpostorSO::_frameResolution)
      .Field("_directions", &ZelkorImpostorSO::_directions)
      .AfterRead(&ZelkorImpostorSO::CutSheet);
}

void ZelkorImpostorSO::CutSheet() {
  // A frame size of 0 would make the division below fail. Without a sheet the list stays as it was
  // read.
  if (!_sheet || _frameResolution <= 0) return;
  // A sheet narrower than one frame still counts as one column, else the modulo below would divide
  // by 0. With a width of 512 and frames of 128 there are 4 columns, so view 5 lies in column 1 of
  // row 1.
  const int columns = std::max(_sheet->Width() / _frameResolution, 1);
  const auto size = static_cast<float>(_frameResolution);
  for (size_t i = 0; i < _directions.size(); ++i) {
    const int column = static_cast<int>(i) % columns, row = static_cast<int>(i) / columns;
    const engine::Rect area{static_cast<float>(column) * size, static_cast<float>(row) * size, size, size};
    _screenshots.push_back({engine::New<engine::Sprite>(_sheet, area, engine::Vector2{size, size}), _directions[i]});
  }
}

void ZelkorImpostorSettingsSO::Describe(engine::TypeBuilder& type) {
  type.Class<ZelkorImpostorSettingsSO>()
      .Base<engine::DataAsset>()
      .Field("_impostorRenderMaterial", &ZelkorImpostorSettingsSO::_impostorRenderMaterial)
      .Option("Required")
      .Field("_smoothBlend", &ZelkorImpostorSettingsSO::_smoothBlend);
}

Vector3 ZelkorImpostorUtils::Barycentric(Vector3 p, Vector3 a, Vector3 b, Vector3 c) {
  const Vector3 ab = b - a, ac = c - a, ap = p - a;
  const float d00 = Dot(ab, ab), d01 = Dot(ab, ac), d11 = Dot(ac, ac), d20 = Dot(ap, ab), d21 = Dot(ap, ac);
  // The tiny addend keeps this from 0 when the corners lie on one line or are the same point. With
  // three equal corners v and w come to 0, and the first corner gets the whole share.
  const float denominator = d00 * d11 - d01 * d01 + 0.000001f;
  const float v = (d11 * d20 - d01 * d21) / denominator, w = (d00 * d21 - d01 * d20) / denominator;
  return {1 - v - w, v, w};
}

int ZelkorImpostorUtils::GetImpostorScreenshotBlendings(
    const std::vector<ZelkorImpostorSO::ScreenshotInfo>& screenshots, Vector3 direction, ESmoothBlend blend,
    Layers& layers) {
  layers = {};
  if (screenshots.empty()) return 0;
  const size_t count = static_cast<size_t>(blend) + 1;
  // Of views that are as near, the earlier one comes first. Missing ones are the first view once more.
  float angles[3];
  std::fill(std::begin(angles), std::end(angles), std::numeric_limits<float>::max());
  size_t nearest[3] = {};
  for (size_t i = 0; i < screenshots.size(); ++i) {
    const float angle = AngleBetween(screenshots[i].direction, direction);
    for (size_t slot = 0; slot < count; ++slot) {
      if (angle >= angles[slot]) continue;
      // Moves the farther views back by one slot, and the last of them drops out. Angles of 10, 30
      // and 50 with a new 20 become 10, 20 and 30.
      std::copy_backward(angles + slot, angles + count - 1, angles + count);
      std::copy_backward(nearest + slot, nearest + count - 1, nearest + count);
      angles[slot] = angle;
      nearest[slot] = i;
      break;
    }
  }
  Vector3 shares{1, 0, 0};
  if (blend == ESmoothBlend::TwoPoints) {
    // The nearer view gets the larger share: angles of 4 and 6 give 0.6 and 0.4. The addend keeps
    // the sum above 0 when both angles are 0. With a single view the second angle is still the
    // largest float, so the shares are 1 and 0.
    const float sum = angles[0] + angles[1] + kBarely;
    shares = {1 - angles[0] / sum, 1 - angles[1] / sum, 0};
  } else if (blend == ESmoothBlend::Triangle) {
    const auto view = [&](size_t slot) { return screenshots[nearest[slot]].direction; };
    shares = Barycentric(direction, view(0), view(1), view(2));
  }
  const float alphas[] = {shares.x, shares.y, shares.z};
  int valid = 0;
  for (size_t slot = 0; slot < count; ++slot) {
    // A lone view isn't laid over itself for two points, while a triangle keeps the repeats.
    const bool isMissing = blend == ESmoothBlend::TwoPoints && slot >= screenshots.size();
    layers[slot].sprite = isMissing ? nullptr : screenshots[nearest[slot]].sprite;
    layers[slot].isValid = static_cast<bool>(layers[slot].sprite);
    layers[slot].alpha = alphas[slot];
    // A view without a sprite leaves a gap between the layers, so the count doesn't tell which of
    // them are valid.
    if (layers[slot].isValid) ++valid;
  }
  return valid;
}

}  // namespace vantor
