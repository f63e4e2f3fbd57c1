#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

class EntityComponent;

ENGINE_ENUM(UpdateType, Frame, FixedStep, LateFrame);

// What a component's update behaviours remember, from each life's beginning on. All of them share it.
struct UpdateCounter {
  int numberOfUpdates = 0;
  float lastUpdateTime = 0, delayStartTime = 0;  // in seconds of game time
};

// Decides for one kind of step whether a component takes part in it. This one always lets it, which opts a component
// into fixed steps or late frames.
class UpdateBehaviourSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  vantor::UpdateType UpdateType() const noexcept { return _updateType; }
  virtual bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter) const { return true; }

 private:
  vantor::UpdateType _updateType = vantor::UpdateType::Frame;
};

// From some seconds after the first look on.
class DelayUpdateBehaviour : public UpdateBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter) const override;

 private:
  float _delayInSeconds = 0;
};

// Not before some seconds have passed since the last time.
class FixedUpdateBehaviourSO : public UpdateBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter) const override;

 private:
  float _updateIntervalInSeconds = 0;
};

// In each frame whose number is a multiple of this one.
class FramesUpdateBehaviourSO : public UpdateBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter) const override;

 private:
  float _numberOfFrames = 1;
};

// The first few times.
class LimitedUpdateBehaviourSO : public UpdateBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter) const override;

 private:
  float _numberOfUpdates = 0;
};

class NeverUpdateBehaviourSO : public LimitedUpdateBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
};

// The behaviours of one component. It takes part in a step when all those of that kind of step agree; the first one
// that doesn't ends the question.
class UpdateBehaviourContainer {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Without one for this kind of step the answer is the default.
  bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter, UpdateType type, bool defaultResult) const {
    return _updateBehaviours.empty() ? defaultResult : Ask(component, counter, type, defaultResult);
  }

 private:
  bool Ask(EntityComponent& component, UpdateCounter& counter, UpdateType type, bool defaultResult) const;
  std::vector<engine::Ptr<UpdateBehaviourSO>> _updateBehaviours;
};

}  // namespace vantor
