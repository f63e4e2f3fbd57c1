/*
 * Declares a base for labels that follow performance samples, and one display each for CPU and
 * memory. The base holds the subscription and ends it in OnDisable; a subclass picks the event in
 * Subscribe and words the text for Show.
 */
#pragma once

#include "analytics/performance/CPUUsage.h"
#include "engine/scene/Component.h"

namespace vantor {

class GamePerformanceTracker;

// Shows the latest sample in the label of its object, in a colour that judges it.
class APerformanceDisplay : public engine::Component {
 public:
  // Subscribing happens later, inside Listen, so a display can be enabled before the tracker
  // exists.
  void OnEnable() override { StartRoutine(&APerformanceDisplay::Listen).Forget(); }
  void OnDisable() override { _subscription.Dispose(); }

 protected:
  virtual engine::Subscription Subscribe(GamePerformanceTracker& tracker) = 0;
  void Show(std::string text, CPUUsageRange judgement);

 private:
  engine::Task<> Listen();
  engine::Subscription _subscription;
};

class CPUDisplay : public APerformanceDisplay {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  engine::Subscription Subscribe(GamePerformanceTracker& tracker) override;
  void UpdateVisual(const CPUUsage& usage);
};

class RAMDisplay : public APerformanceDisplay {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  engine::Subscription Subscribe(GamePerformanceTracker& tracker) override;
  void UpdateVisual(float megabytes);
};

}  // namespace vantor
