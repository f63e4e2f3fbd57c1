#include "ui/views/UIServiceSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"

namespace Zelkor::UI {

void UIServiceSettings::Describe(engine::TypeBuilder& type) {
  type.Class<UIServiceSettings>()
      .Base<engine::DataAsset>()
      .Field("createUIRoot", &UIServiceSettings::createUIRoot)
      .Field("disableTracking", &UIServiceSettings::disableTracking);
}

const engine::Ptr<UIServiceSettings>& UIServiceSettings::Instance() {
  struct Kept {
    engine::Ptr<UIServiceSettings> instance;
  };
  auto& instance = engine::App::Current().Static<Kept>().instance;
  if (!instance) {
    instance = ServicesManagerNS::ConfigGetter::GetConfigOrCreateInEditor<UIServiceSettings>("ZelkorServices/UI",
                                                                                             "UI service");
  }
  return instance;
}

}  // namespace Zelkor::UI
