#pragma once

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/AStepController.h"

// Reads the section "tutorial_steps" of the settings document. Included by the types of steps, and by few others.
namespace vantor {

// The name of a list in the settings document, as an argument of a template.
template <size_t N>
struct ListName {
  consteval ListName(const char (&name)[N]) { std::ranges::copy(name, text); }
  char text[N];
};

// The rows of one type of steps, as the section has them.
template <class TRow, ListName name>
struct StepRows {
  static void Describe(engine::TypeBuilder& type) { type.Class<StepRows>().Field(name.text, &StepRows::rows); }
  std::vector<TRow> rows;
};

template <class TSection>
struct StepsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<StepsDto>().Field("tutorial_steps", &StepsDto::tutorial_steps);
  }
  TSection tutorial_steps;
};

template <class TRow, ListName name, class TBase = AViewStepController>
class RowStepController : public TBase {
 public:
  std::string ListOfRows() const override { return name.text; }
  void Initialize() override {
    ConfigData = IRemoteSettings::Get<StepsDto<StepRows<TRow, name>>>().tutorial_steps.rows;
  }

 protected:
  std::shared_ptr<const TutorialData> GetStepConfig(int stepId) const override {
    const auto row = std::ranges::find(ConfigData, stepId, &TRow::id);
    return row != ConfigData.end() ? std::make_shared<const TRow>(*row) : nullptr;
  }

 private:
  std::vector<TRow> ConfigData;
};

}  // namespace vantor
