/*
 * Keeps a spline together with the curves worked out from it, and lines up copies of an object
 * along it. A new spline drops the old curves and raises Changed; the curves are built again when
 * next asked for. While enabled, the copies listen to Changed, so that each change runs Fill,
 * which fits their number and places to the new length.
 */
#include "engine/splines/SplineContainer.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void SplineContainer::Describe(TypeBuilder& type) {
  type.Class<SplineContainer>()
      .Base<Component>()
      .Field("spline", &SplineContainer::_spline)
      .AfterRead(&SplineContainer::Reread)
      .Single();
}

void SplineContainer::SetSpline(engine::Spline spline) {
  _spline = std::move(spline);
  _curves = nullptr;
  Changed.Raise();
}

const Ptr<const SplineCurves>& SplineContainer::Curves() const {
  if (!_curves) _curves = New<SplineCurves>(_spline);
  return _curves;
}

void SplineContainer::Place(engine::Transform& object, float part) const {
  // Curves() has to come first: it builds what _curves points to in the lines below.
  const SplineCurves::Place place = Curves()->PlaceOf(part);
  const Matrix4& world = Transform().LocalToWorld();
  object.SetPose(world.Point(_curves->Position(place)),
                 Quaternion::Look(world.Direction(_curves->Tangent(place)), world.Direction(_curves->Up(place))));
}

void SplineCopies::Describe(TypeBuilder& type) {
  type.Class<SplineCopies>()
      .Base<Component>()
      .Field("original", &SplineCopies::_original)
      .Field("spacing", &SplineCopies::_spacing)
      .Requires<SplineContainer>();
}

void SplineCopies::SetOriginal(Ref<SceneObject> original) {
  _original = std::move(original);
  if (IsActiveAndEnabled()) Fill();
}

void SplineCopies::SetSpacing(float metres) {
  _spacing = metres;
  if (IsActiveAndEnabled()) Fill();
}

void SplineCopies::OnEnable() {
  Get<SplineContainer>()->Changed.Add(this, &SplineCopies::Fill);
  Fill();
}

void SplineCopies::OnDisable() {
  if (const auto container = Get<SplineContainer>()) container->Changed.Remove(this, &SplineCopies::Fill);
}

void SplineCopies::Fill() {
  constexpr float kMost = 10000;
  const SplineContainer& container = *Get<SplineContainer>();
  const float length = container.Curves()->Length();
  size_t count = 0;
  if (_original && _spacing > 0 && length > 0) {
    // A closed spline ends where it begins.
    const float steps = std::min(length / _spacing + 1e-3f, kMost);
    // Length 9 and spacing 3 give 3.001 steps, so an open spline gets 4 copies, one at each end.
    // On a closed one the fourth would stand on the first, so it gets 3. The added 1e-3 keeps
    // rounding from losing the last step.
    count = static_cast<size_t>(steps) + (container.Spline().closed && steps - std::floor(steps) < 2e-3f ? 0 : 1);
  }
  while (_copies.size() > count) {
    Destroy(_copies.back());
    _copies.pop_back();
  }
  for (size_t i = 0; i < count; ++i) {
    if (i == _copies.size()) _copies.emplace_back();
    // Fills the slot just added, and also an older one whose reference has become empty.
    if (!_copies[i]) _copies[i] = SceneObject::Instantiate(*_original, &Transform());
    container.Place(_copies[i]->Transform(), static_cast<float>(i) * _spacing / length);
  }
}

}  // namespace engine
