#pragma once

#include "engine/interface/Image.h"

namespace engine {

class RoundedImage;

// How round the corners of an image are, where that depends on its size or differs between them. One object belongs to
// one image.
class Corners : public Shared {
 public:
  static void Describe(TypeBuilder& type);
  // Upper left, upper right, lower right, lower left, in the units of the rectangle.
  virtual Vector4 CalculateRadius(const Rect& rect) const = 0;

 protected:
  // After a change: the image is drawn anew.
  void MarkChanged();

 private:
  friend class RoundedImage;
  Ref<RoundedImage> _image;
};

// An image with round corners, or only its edge. A sprite is stretched over it, without regard to its border.
class RoundedImage : public Image {
 public:
  static void Describe(TypeBuilder& type);

  // All corners alike; other corners are dropped.
  void SetRadius(float radius);
  // None when they're all alike.
  const Ptr<engine::Corners>& Corners() const noexcept { return _corners; }
  void SetCorners(Ptr<engine::Corners> corners);
  // With a width above 0 only the edge is drawn, so wide, inside the rectangle.
  void SetEdgeWidth(float width);

  void OnEnable() override;

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  float _radius = 0;
  Ptr<engine::Corners> _corners;
  float _edgeWidth = 0;
};

}  // namespace engine
