/*
 * Builds a view's key: "Shop" with id "3" gives "Shop_3".
 */
#include "ui/views/AAssetConfig.h"

namespace vantor {

std::string AAssetConfig::Key() const {
  const std::string id = ConfigId();
  return id.empty() ? PrefabAddress() : PrefabAddress() + "_" + id;
}

}  // namespace vantor
