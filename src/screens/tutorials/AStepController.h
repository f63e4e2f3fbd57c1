#pragma once

#include "engine/content/AssetReference.h"
#include "engine/content/DataAsset.h"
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
  // Its view went with a scene while the step ran, or a popup came up over what it speaks about.
  virtual bool IsLost() const { return false; }
};

// A type of steps with a view. Derived classes say what else has to be ready when it is shown.
class AViewStepController : public AStepController {
 public:
  static void Describe(engine::TypeBuilder& type);

  void StartStep(int stepId, Completed onStepCompleted) override;
  void FinishStep() override;
  void Cleanup() override;
  bool IsLost() const override;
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

}  // namespace vantor
