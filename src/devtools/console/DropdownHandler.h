#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Dropdown;
class TextField;
}  // namespace engine

namespace vantor {

// To whom the log goes: one of some channels, or whoever the developer names.
class DropdownHandler : public engine::Component {
 public:
  static constexpr const char* kCustom = "Custom channel or user";
  static constexpr const char* kFallbackChannel = "#share-logs";
  static void Describe(engine::TypeBuilder& type);

  std::string GetDropdownResult() const;
  std::string CustomText() const;

  void OnStart() override;

 private:
  void DropdownItemSelected(int option);

  engine::Ref<engine::Dropdown> dropdown;
  engine::Ref<engine::TextField> inputField;
};

}  // namespace vantor
