#pragma once

#include <optional>

#include "entities/model/EntityView.h"
#include "railway/RailwaySearcher.h"

namespace engine {
class Body;
class ParticleSystem;
}  // namespace engine

namespace vantor {

class EntityRailsMovement;

// A wagon: it belongs to the train above it, and stands on the track at its offset from the train's place.
class RailwayDependentFollower : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  float LinearOffset() const noexcept { return _linearOffset; }
  void SetLinearOffset(float offset);
  // How far it still is behind its place, as one that is on its way to the train.
  void SetLag(float metres) { _lag = metres; }
  float LinearPosition() const;
  float MinLinearOffset() const { return _linearOffset + OffsetOf(_beginAnchor); }
  float MaxLinearOffset() const { return _linearOffset + OffsetOf(_endAnchor); }

  // For the train, which gives each wagon some play in its coupling: how fast it rolls, and how much farther behind the
  // one before it is than its offset says.
  float RelativeLinearSpeed() const noexcept { return _relativeLinearSpeed; }
  void SetRelativeLinearSpeed(float speed) { _relativeLinearSpeed = speed; }
  float LocalAdditionalLinearOffset() const noexcept { return _localAdditionalLinearOffset; }
  void SetLocalAdditionalLinearOffset(float offset) { _localAdditionalLinearOffset = offset; }
  // Called by the train in each frame.
  void DoUpdate(float linearPosition, float delta);

  void OnEnable() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  void TryAttach();
  float OffsetOf(const engine::Ref<engine::Transform>& anchor) const;
  float AccelerationToBrakingEmissionFraction(float acceleration) const;

  engine::Ref<EntityView> _targetPoint;                     // whose entity gets place and speed
  engine::Ref<engine::Transform> _beginAnchor, _endAnchor;  // between them it looks along the track
  float _linearOffset = 0, _verticalOffset = 0, _lag = 0;
  float _relativeLinearSpeed = 0, _localAdditionalLinearOffset = 0;
  std::vector<engine::Ref<engine::ParticleSystem>> _brakingVFX;
  float _maxBrakingVFXRate = 1;
  float _minBrakingDeceleration = 0, _maxBrakingDeceleration = 0;

  engine::Ref<EntityRailsMovement> _entityRailsMovement;
  RailwaySearcher _beginSearcher, _endSearcher, _centerSearcher;
  std::optional<float> _previousLinearPosition, _previousLinearSpeed;
  int _track = 0;  // the version on which that was
};

}  // namespace vantor
