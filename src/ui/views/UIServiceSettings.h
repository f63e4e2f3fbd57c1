#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// The settings asset "ZelkorServices/UI/UI service".
class UIServiceSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset.
  static engine::Ptr<UIServiceSettings> Instance();

  // Without a root the service does nothing.
  bool CreateUIRoot() const noexcept { return createUIRoot; }
  // Whether opening and closing of views is kept from analytics.
  bool DisableTracking() const noexcept { return disableTracking; }

 private:
  bool createUIRoot = true;
  bool disableTracking = false;
};

}  // namespace vantor
