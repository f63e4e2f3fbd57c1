#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class AudioServiceSettings;

// Keeps categories of clips loaded while it is switched on. It needs no running audio service.
class AudioClipsCategoryLoader : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::vector<std::string>& CategoriesToLoad() const noexcept { return categoriesToLoad; }
  void Load();
  void Unload();

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ptr<AudioServiceSettings> serviceSettings;
  std::vector<std::string> categoriesToLoad;
  bool loadOnEnable = true, unloadOnDisable = true;
  bool _loaded = false;
};

}  // namespace vantor
