#pragma once

#include "engine/base/Shared.h"

namespace vantor {

// Implemented by the service that sends analytics of runs.
class IRunAnalytics {
 public:
  static engine::Ref<IRunAnalytics> Find();  // none without such a service

  virtual void SetIsIngame(bool isIngame) = 0;  // from the departure until the player goes home
  virtual void SetCurrentStageProgress(float percent) = 0;
  virtual void UpdateMana(int newAmount) = 0;  // the whole energy, after each change

 protected:
  ~IRunAnalytics() = default;
};

}  // namespace vantor
