#include "ui/loading/VersionNumberView.h"

#include <fmt/format.h>

#include "engine/interface/Label.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"

namespace Zelkor::GameLoading {

void VersionNumberView::Describe(engine::TypeBuilder& type) {
  type.Class<VersionNumberView>().Base<engine::Component>().Field("_versionNumberText",
                                                                  &VersionNumberView::_versionNumberText);
}

void VersionNumberView::OnEnable() {
  _versionNumberText->SetText(
      fmt::format("{} ({})", engine::Application::Version(), engine::Application::BuildNumber()));
}

}  // namespace Zelkor::GameLoading
