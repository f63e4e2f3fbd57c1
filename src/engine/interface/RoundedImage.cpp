/*
 * Draws an image with round corners, either filled or as a band along its edge. OutlineOf turns
 * the rectangle and its radii into a list of points, and Draw lays rings of these points at
 * several distances from the edge and joins them with triangles. The radii come from the Corners
 * object if there is one, otherwise from the single radius. Corners keeps a link back to its
 * image, so that a change there has the image drawn anew.
 */
#include "engine/interface/RoundedImage.h"

#include <algorithm>
#include <cmath>

#include "engine/interface/Canvas.h"
#include "engine/interface/GraphicMesh.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

void Corners::Describe(TypeBuilder& type) { type.Class<Corners>().AfterRead(&Corners::MarkChanged); }
// Nothing to do until an image has linked itself.
void Corners::MarkChanged() {
  if (_image) _image->MarkChanged();
}

void RoundedImage::Describe(TypeBuilder& type) {
  type.Class<RoundedImage>()
      .Base<Image>()
      .Field("radius", &RoundedImage::_radius)
      .Field("corners", &RoundedImage::_corners)
      .Field("edgeWidth", &RoundedImage::_edgeWidth);
}

void RoundedImage::OnEnable() {
  // Corners that were read as a field haven't gone through SetCorners, so the link is made here.
  if (_corners) _corners->_image = this;
  Image::OnEnable();
}

void RoundedImage::SetRadius(float radius) {
  // With corners set even the same radius is a change, since they take precedence until they're
  // removed below.
  if (radius == _radius && !_corners) return;
  _radius = radius;
  SetCorners(nullptr);
  MarkChanged();
}

void RoundedImage::SetCorners(Ptr<engine::Corners> corners) {
  if (corners == _corners) return;
  _corners = std::move(corners);
  if (_corners) _corners->_image = this;
  MarkChanged();
}

void RoundedImage::SetEdgeWidth(float width) {
  if (width == _edgeWidth) return;
  _edgeWidth = width;
  MarkChanged();
}

namespace {

// A point of the outline, which can be moved inwards while the corners stay round.
struct OutlinePoint {
  Vector2 corner, inwards;  // of the rectangle
  float radius;
  Vector2 direction;  // from the centre of the arc

  Vector2 At(float distance) const {
    // A sharp corner has a single point, which must move along both axes. The formula below would
    // push it along its one direction when the distance is negative.
    if (radius <= 0) return corner + inwards * distance;
    // The arc's centre stays while its radius shrinks: with radius 10 and distance 4 an arc of 6
    // is left. Beyond the radius the corner is sharp and moves on inwards. A negative distance
    // makes the arc larger.
    return corner + inwards * std::max(radius, distance) + direction * std::max(radius - distance, 0.0f);
  }
};

// Clockwise from the right end of the upper edge.
std::vector<OutlinePoint> OutlineOf(const Rect& area, Vector4 radii, float pixel) {
  // Arcs may not overlap: at 100 by 40 a radius of 30 becomes 20.
  const float most = std::min(area.width, area.height) / 2;
  // The order has to be clockwise, as each arc also turns clockwise by 90 degrees. The radii are
  // upper left, upper right, lower right and lower left in x, y, z and w.
  const struct {
    float radius;
    Vector2 corner, inwards;
    float angle;  // at which the arc begins
  } corners[] = {{radii.y, area.Max(), {-1, -1}, 90},
                 {radii.z, {area.MaxX(), area.y}, {-1, 1}, 0},
                 {radii.w, area.Min(), {1, 1}, -90},
                 {radii.x, {area.x, area.MaxY()}, {1, -1}, 180}};
  std::vector<OutlinePoint> points;
  for (const auto& corner : corners) {
    const float radius = std::clamp(corner.radius, 0.0f, most);
    // Growing with the root keeps the gap between arc and chords at about the same part of a
    // pixel. A radius of 16 pixels gives 4 * 1.5 = 6 steps.
    const int steps = radius > 0 ? std::clamp(static_cast<int>(std::ceil(std::sqrt(radius / pixel) * 1.5f)), 2, 24) : 0;
    for (int i = 0; i <= steps; ++i) {
      const float angle =
          (corner.angle - 90.0f * static_cast<float>(i) / static_cast<float>(std::max(steps, 1))) * kRadians;
      points.push_back({corner.corner, corner.inwards, radius, {std::cos(angle), std::sin(angle)}});
    }
  }
  return points;
}

}  // namespace

void RoundedImage::Draw(GraphicMesh& mesh) {
  const Rect area = DrawnArea();
  if (FillAmount() <= 0 || area.width <= 0 || area.height <= 0) return;
  const auto canvas = Canvas();
  const float scale = canvas ? canvas->Scale() : 1;
  // The size of a screen pixel in the canvas's units: 0.5 at a scale of 2.
  const float pixel = scale > 0 ? 1 / scale : 1;
  const auto outline =
      OutlineOf(area, _corners ? _corners->CalculateRadius(area) : Vector4{_radius, _radius, _radius, _radius}, pixel);
  const auto count = static_cast<uint32_t>(outline.size());
  const Rect uv = Sprite() ? Sprite()->Uv() : Rect{};
  // Only the alpha is cleared. The colour stays, so the fade doesn't darken.
  const uint32_t color = PackColor(DrawnColor()), clear = color & 0x00ffffff;
  mesh.Use(MainTexture());

  const auto addVertex = [&](Vector2 at, uint32_t shade) {
    const Vector2 part{(at.x - area.x) / area.width, (at.y - area.y) / area.height};
    const float kind = Sprite() ? 0 : InterfaceVertex::kPlain;
    mesh.vertices.push_back({at, shade, {uv.x + part.x * uv.width, uv.y + part.y * uv.height, 0, kind}, {}, {}});
  };
  const auto addRing = [&](float inwards, uint32_t shade) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (const OutlinePoint& point : outline) addVertex(point.At(inwards), shade);
    return first;
  };
  // Rings have the same points in the same order, so those with equal numbers belong together; the
  // last joins the first.
  const auto join = [&](uint32_t outer, uint32_t inner) {
    for (uint32_t i = 0; i < count; ++i) {
      const uint32_t next = (i + 1) % count;
      mesh.AddTriangle(outer + i, outer + next, inner + next);
      mesh.AddTriangle(outer + i, inner + next, inner + i);
    }
  };

  // The edge fades over one pixel.
  const float half = std::min(pixel, std::min(area.width, area.height)) / 2;
  // Half a pixel outside and half inside, so the true outline lies in the middle of the fade.
  const uint32_t outer = addRing(-half, clear), edge = addRing(half, color);
  join(outer, edge);
  if (_edgeWidth > 0) {
    const float width = std::min(_edgeWidth, std::min(area.width, area.height) / 2);
    // With a width of 3 and a pixel of 1, full colour ends at 2.5 and the fade at 3.5. A very thin
    // edge must not turn back behind the ring before it.
    const uint32_t inside = addRing(std::max(width - half, half), color), end = addRing(width + half, clear);
    join(edge, inside);
    join(inside, end);
  } else {
    // A fan from the centre is enough because the shape has no dents.
    const auto middle = static_cast<uint32_t>(mesh.vertices.size());
    addVertex(area.Center(), color);
    for (uint32_t i = 0; i < count; ++i) mesh.AddTriangle(middle, edge + i, edge + (i + 1) % count);
  }
  // Cut last, so that a partly filled image keeps the corners of the whole one.
  CutToFill(mesh, area);
}

}  // namespace engine
