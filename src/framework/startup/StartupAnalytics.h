#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

class ServicesInitializerStats;

// The way of the start-up's reports to the analytics centre, which is one of the services that start. Without a
// reporter nothing is reported.
class IStartupReporter : public engine::Shared {
 public:
  using Parameters = std::vector<std::pair<std::string, engine::Value>>;

  // Called before any service is made, so that nothing has touched the stored data yet.
  virtual void StartupBegins() = 0;
  // Ends when the centre has been initialised; false when it can't be reached.
  virtual engine::Task<bool> WaitForCentre() = 0;
  // An event of value 1. False when the centre can't be reached.
  virtual bool SendEvent(std::string name, Parameters parameters) = 0;
};

// What the start-up tells.
class StartupAnalytics {
 public:
  static void SetReporter(engine::Ptr<IStartupReporter> reporter);

  static void StartupBegins();
  // Unless told to report all, only services that failed, were slow, had something to say or are marked as sensitive.
  static void ServiceEnded(const ServiceWrapper& service, int index, const ServicesInitializerStats& stats,
                           bool reportAll);
  static void StartupEnded(ServicesLocatorStatus result, const std::string& details,
                           const ServicesInitializerStats& stats);
  static void ServicesReset();
};

}  // namespace vantor
