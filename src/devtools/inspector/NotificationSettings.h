#pragma once

#include "engine/base/LogConsole.h"
#include "engine/base/Math.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// How an entry of the log shows itself over the game. Times are milliseconds.
struct NotificationsViewSettings {
  static void Describe(engine::TypeBuilder& type);

  engine::Color color = engine::kWhite;
  bool enabledOnDevice = false;
  bool enabledOnEditor = false;  // for authoring tools, which this program has none of
  float messageOnScreenTime = 0;
  float vignetteOnScreenTime = 0;
};

class NotificationSettings {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Kinds that nobody knows have one that never shows.
  NotificationsViewSettings& GetSettings(engine::LogKind kind);

 private:
  NotificationsViewSettings _exception{{1, 0, 1, 1}, true, true, 2000, 1000};
  NotificationsViewSettings _error{{1, 0, 0, 1}, true, true, 2000, 1000};
  NotificationsViewSettings _warning{{1, 0.92156863f, 0.015686275f, 1}, true, false, 2000, 1000};
  NotificationsViewSettings _assert{{0, 1, 1, 1}, false, false, 2000, 1000};
  NotificationsViewSettings _log{{1, 1, 1, 1}, false, false, 2000, 1000};
  NotificationsViewSettings _empty;
};

}  // namespace vantor
