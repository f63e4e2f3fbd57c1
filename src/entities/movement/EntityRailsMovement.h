#pragma once

#include "entities/model/EntityComponent.h"
#include "railway/RailwaySearcher.h"

namespace vantor {

class RailwayDependentFollower;

// Moves the train along the joined track: CURRENT_POSITION is its distance on it and CURRENT_SPEED its speed. Wagons
// follow at their offsets, and the whole train stays on the track.
class EntityRailsMovement : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  float LinearPosition();
  void SetLinearPosition(float position);
  float MinLinearPosition() { return LinearPosition() + _minLinearOffset; }  // of its rear end
  bool IsRailwayFinished();
  // Degrees; above 0 where the track climbs towards +z.
  float SignedSlopeAngle() const noexcept { return _signedSlopeAngle; }
  // Goes to the place on the track that is nearest to where the object is.
  void SnapWorldPositionToRailway();

  void RegisterFollower(const engine::Ref<RailwayDependentFollower>& follower);
  void UnregisterFollower(const engine::Ref<RailwayDependentFollower>& follower);
  // An offset of a follower has changed.
  void InvalidateOffsets() noexcept {
    _followersChanged = true;
    _isPlaced = false;
  }

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;
  void OnLateFrame() override;

  // A train above its highest speed becomes slower at the rate of its acceleration.
  float SmoothLimitSpeed(float speed, float maxSpeed, float acceleration, float delta) const;

 private:
  float Value(const EntityParameter& parameter) { return Controller().GetParameterValue(parameter); }
  void ValidateMaxSpeed(EEntityParameterMode mode, const ParameterChangeInfo& info, float previous, float& value);
  void TryRecalculateOffsets();
  void LimitLinearPosition();
  void UpdatePhysicalParameters(float delta);
  void ApplyLinearPosition(float delta);
  // A wagon rolls as it did until its coupling is stretched or pushed together: then it goes as the one before.
  void TakeUpSlack(float delta);

  float _maxSpeedReversed = 3;
  float _couplingSlackRangeMin = 0, _couplingSlackRangeMax = 0;  // by which a wagon may come nearer, or fall behind
  RailwaySearcher _mainPositionSearcher;
  std::vector<engine::Ref<RailwayDependentFollower>> _followers;  // from the front to the rear
  bool _followersChanged = false;
  bool _isPlaced = false;                            // with all of them
  float _minLinearOffset = 0, _maxLinearOffset = 0;  // of the whole train
  float _signedSlopeAngle = 0;
};

}  // namespace vantor
