/*
 * Writes the application's version and build number into a label each time the component is
 * enabled.
 */
#include "ui/loading/VersionNumberView.h"

#include <fmt/format.h>

#include "engine/interface/Label.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"

namespace vantor {

void VersionNumberView::Describe(engine::TypeBuilder& type) {
  type.Class<VersionNumberView>("Zelkor.GameLoading.VersionNumberView")
      .Base<engine::Component>()
      .Field("_versionNumberText", &VersionNumberView::_versionNumberText);
}

void VersionNumberView::OnEnable() {
  // Version 1.2 with build 34 reads "1.2 (34)". The label is used untested, so it must be
  // assigned.
  _versionNumberText->SetText(
      fmt::format("{} ({})", engine::Application::Version(), engine::Application::BuildNumber()));
}

}  // namespace vantor
