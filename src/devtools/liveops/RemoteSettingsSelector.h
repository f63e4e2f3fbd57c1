#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
class Dropdown;
class Label;
}  // namespace engine

namespace vantor {

class RemoteSettingsService;
struct SegmentationFile;

// Chooses a settings document in place of the one that fits the device. The game begins anew with it.
class RemoteSettingsSelector : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Submit();
  void StopForcing();
  void Close();

  void OnWake() override;

 private:
  bool IsAboutBaselines() const;
  void RefreshOptions(int kind);
  void RefreshAbTestOptions(int test);
  void ShowForced();
  void Say(const std::string& text, engine::Color color = engine::kWhite);
  const SegmentationFile& File() const;
  void Restart();

  engine::Ref<engine::Label> _tooltip;
  engine::Ref<engine::Dropdown> _MainSelectDropdown, _settingsDropdown, _abTestGroups;
  engine::Ref<engine::Button> _stopForcing;
  CachedService<RemoteSettingsService> _remoteSettings;
};

}  // namespace vantor
