#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace vantor {

// For objects that derive from engine::Shared.
class IUpdatable {
 public:
  virtual void UpdateDelta(float deltaTime) = 0;  // game time, in seconds

 protected:
  ~IUpdatable() = default;
};

// Calls objects that are no components once a frame, in the order in which they joined. Who joins or leaves while they
// are being called does so from the next frame on.
class EngineUpdateScheduler : public engine::Shared {
 public:
  ~EngineUpdateScheduler() override { Dispose(); }

  void ScheduleUpdate(IUpdatable& updatable);
  void UnscheduleUpdate(IUpdatable& updatable);
  // Lets go of all. It can be used again.
  void Dispose();

 private:
  class Updater;
  void Update(float deltaTime);

  std::vector<engine::Ref<IUpdatable>> _registeredUpdatables, _updating;
  engine::Ref<Updater> _updater;
};

}  // namespace vantor
