#pragma once

#include "engine/scene/SceneObject.h"

namespace vantor {

struct Baseline;

// Which settings document this device has, and why. Without one everything reads "Ø".
class RemoteSettingsCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Whom a baseline is for, as in "Android | Prod | From 1.2 to 1.5 | WW \ FR & DE".
  static std::string NameOf(const Baseline& baseline);

  std::string GetPickedConfigType() const;
  std::string PickedConfigId() const;
  std::string PickedConfigName() const;
  bool IsConfigForced() const;
  std::string RemoteSettingsSource() const;
  std::string ControlString() const;

  static void LogConfigs();
  static void ForceRefreshAndRestartGame();
  static void DeleteCachedConfigsAndQuit();
  static void ResetService();
  // Shows the screen that chooses another one.
  void ForceConfig();

 private:
  engine::Ref<engine::SceneObject> _selector;
};

}  // namespace vantor
