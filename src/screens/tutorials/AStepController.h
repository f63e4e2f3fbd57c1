#pragma once

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "engine/content/AssetReference.h"
#include "engine/content/DataAsset.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/AStepView.h"

namespace vantor {

// One type of steps, shared by all tutorials: an asset in TutorialServiceSettings.
class AStepController : public engine::DataAsset {
 public:
  using Completed = engine::Delegate<void()>;
  static void Describe(engine::TypeBuilder& type);

  virtual std::string StepName() const = 0;
  virtual std::string ListOfRows() const = 0;  // its name in the settings document
  virtual void Initialize() = 0;               // with each start of the service
  // A step that can't be shown counts as completed.
  virtual void StartStep(int stepId, Completed onStepCompleted) = 0;
  virtual void FinishStep() = 0;  // it isn't shown any more
  virtual void Cleanup() = 0;     // the tutorial has ended
  // Its view went with a scene while the step ran.
  virtual bool IsLost() const { return false; }
};

// A type of steps with a view. Derived classes say what else has to be ready when it is shown.
class AViewStepController : public AStepController {
 public:
  static void Describe(engine::TypeBuilder& type);

  void StartStep(int stepId, Completed onStepCompleted) override;
  void FinishStep() override;
  void Cleanup() override;
  bool IsLost() const override { return _isShown && !CurrentView; }
  virtual void StepCompleted();

 protected:
  virtual std::shared_ptr<const TutorialData> GetStepConfig(int stepId) const = 0;  // none when it has no such row
  virtual void Prepare(const TutorialData&) {}

  engine::TypedAssetReference<AnyStepView> viewTemplate;
  engine::Ref<AnyStepView> CurrentView;  // goes with its scene

 private:
  void Show(std::shared_ptr<const TutorialData> row);
  Completed OnStepCompleted;
  bool _isShown = false;
};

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
