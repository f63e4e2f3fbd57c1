#pragma once

#include "engine/scene/Component.h"

namespace engine {
enum class LogKind;
}

namespace vantor {

// Which entries of the log show themselves over the game. The next start remembers it.
class NotificationCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Save();
  void OnWake() override;

 private:
  static bool GetEnabledValue(const char* playerPrefsKey, engine::LogKind kind);
  // Calls the function with each flag, its key and its kind.
  template <class F>
  void ForEachFlag(const F& function);

  bool exceptionEnabled = false, errorEnabled = false, warningEnabled = false, assertEnabled = false,
       logEnabled = false;
};

}  // namespace vantor
