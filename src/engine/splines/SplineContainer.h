#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/splines/Spline.h"

namespace engine {

// A spline in the coordinates of its object.
class SplineContainer : public Component {
 public:
  static void Describe(TypeBuilder& type);

  const engine::Spline& Spline() const noexcept { return _spline; }
  void SetSpline(engine::Spline spline);
  // The same, made ready for questions.
  const Ptr<const SplineCurves>& Curves() const;
  // Puts an object on the spline, looking along it.
  void Place(engine::Transform& object, float part) const;

  Event<void()> Changed;

 private:
  void Reread() { SetSpline(std::move(_spline)); }

  engine::Spline _spline;
  mutable Ptr<const SplineCurves> _curves;
};

// Copies of an object at even distances along the spline of the same object, from its beginning on. They follow its
// changes.
class SplineCopies : public Component {
 public:
  static void Describe(TypeBuilder& type);

  void SetOriginal(Ref<SceneObject> original);
  void SetSpacing(float metres);
  const std::vector<Ref<SceneObject>>& Copies() const noexcept { return _copies; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Fill();

  Ref<SceneObject> _original;
  float _spacing = 1;
  std::vector<Ref<SceneObject>> _copies;
};

}  // namespace engine
