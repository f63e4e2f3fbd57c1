#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

class OnlineDateService;

// Counts down to a time of the server's clock: "2d 5h", "3h 12m", "0m 42s". It is hidden while there is none.
class TimerView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void()> OnTimerEnded;  // one second after it has shown 0

  // In milliseconds since 1970 UTC. The template has a place {0} for the time; without one the last
  // template stays.
  void Initialize(int64_t endTimestampMs, std::optional<std::string> textTemplate = {});
  void Dispose() { StopAllRoutines(); }

  void OnEnable() override { StartTimer(); }

 protected:
  virtual void TriggerTimerEnded() { OnTimerEnded.Raise(); }

 private:
  void StartTimer();
  engine::Task<> Tick();

  engine::Ref<engine::Label> timerText;
  int64_t _endTimestampMs = 0;
  std::string _textTemplate;
  CachedService<OnlineDateService> _onlineDateService;
};

// Asks for its next end by itself, and so begins anew.
class FuncTimerView : public TimerView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(std::function<int64_t()> getEndTimestampMs);

 protected:
  void TriggerTimerEnded() override;

 private:
  std::function<int64_t()> _getEndTimestampMs;
};

}  // namespace vantor
