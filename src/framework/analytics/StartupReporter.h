#pragma once

#include "framework/startup/StartupAnalytics.h"

namespace vantor {

// Hands what the start-up of the services reports to the analytics centre, which is one of them.
class StartupReporter : public IStartupReporter {
 public:
  void StartupBegins() override;
  engine::Task<bool> WaitForCentre() override;
  bool SendEvent(std::string name, Parameters parameters) override;
};

}  // namespace vantor
