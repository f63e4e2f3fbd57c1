#include "devtools/console/DropdownHandler.h"

#include <algorithm>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/identity/ApplicationIdService.h"
#include "core/services/GetService.h"
#include "devtools/inspector/InGameEditor.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/TextField.h"
#include "engine/types/Describe.h"

namespace vantor {

void DropdownHandler::Describe(engine::TypeBuilder& type) {
  type.Class<DropdownHandler>("Zelkor.InGame.Editor.DropdownHandler")
      .Base<Component>()
      .Field("dropdown", &DropdownHandler::dropdown)
      .Option("Required")
      .Field("inputField", &DropdownHandler::inputField)
      .Option("Required");
}

void DropdownHandler::OnStart() {
  std::vector<std::string> options{InGameEditor::Instance()->DefaultSlackChannel()};
  if (TryGetService<ApplicationIdService>()) options.push_back("#app_" + ApplicationIdStatic::AppSlug());
  if (std::ranges::find(options, kFallbackChannel) == options.end()) options.emplace_back(kFallbackChannel);
  options.emplace_back(kCustom);
  dropdown->SetOptions(options);
  dropdown->onValueChanged.Add(this, &DropdownHandler::DropdownItemSelected);
  dropdown->SetValue(0);
  DropdownItemSelected(0);
}

void DropdownHandler::DropdownItemSelected(int) { inputField->Owner().SetActive(GetDropdownResult() == kCustom); }

std::string DropdownHandler::GetDropdownResult() const {
  return dropdown->Options()[static_cast<size_t>(dropdown->Value())].text;
}
std::string DropdownHandler::CustomText() const { return inputField->Text(); }

}  // namespace vantor
