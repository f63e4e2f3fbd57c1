#include "ui/views/AAssetConfig.h"

namespace Zelkor::UI {

std::string AAssetConfig::Key() const {
  const std::string id = ConfigId();
  return id.empty() ? PrefabAddress() : PrefabAddress() + "_" + id;
}

}  // namespace Zelkor::UI
