#pragma once

#include <map>

#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

// What analytics hears, as "name key=value key=value": the parameters that each sender gave, without those that go with
// every event.
class SentEvents {
 public:
  SentEvents() {
    _subscription = GetService<AnalyticsService>()->OnEvent.Subscribe([this](const engine::Ptr<UserEvent>& event) {
      last.clear();
      std::string text = event->Key();
      bool isOwn = true;
      for (const AnalyticsAttribute& parameter : event->Parameters()) {
        isOwn = isOwn && parameter.key != "occurence";  // the first that is added
        if (isOwn) text += " " + parameter.key + "=" + parameter.value;
        last[parameter.key] = parameter.value;
      }
      _texts.push_back(text);
    });
  }
  std::vector<std::string> Take() { return std::exchange(_texts, {}); }

  std::map<std::string, std::string> last;  // all parameters of the last event

 private:
  std::vector<std::string> _texts;
  engine::Subscription _subscription;
};

}  // namespace vantor
