/*
 * Describes the fields of the UI service's settings asset and fetches that asset through the
 * config getter.
 */
#include "ui/views/UIServiceSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void UIServiceSettings::Describe(engine::TypeBuilder& type) {
  // Saved assets refer to the type and its fields by these names, so renaming one here cuts it off
  // from existing data.
  type.Class<UIServiceSettings>("Zelkor.UI.UIServiceSettings")
      .Base<engine::DataAsset>()
      .Field("createUIRoot", &UIServiceSettings::createUIRoot)
      .Field("disableTracking", &UIServiceSettings::disableTracking);
}

engine::Ptr<UIServiceSettings> UIServiceSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<UIServiceSettings>("ZelkorServices/UI", "UI service");
}

}  // namespace vantor
