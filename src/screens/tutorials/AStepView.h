#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "screens/tutorials/TutorialData.h"

namespace vantor {

// What a step shows. Its controller makes it from a template and shows it for one row after another.
class AnyStepView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  using Completed = engine::Delegate<void()>;

  void ShowView(std::shared_ptr<const TutorialData> stepInfo, Completed onStepCompletedCallback) {
    viewData = std::move(stepInfo);
    onStepCompleted = std::move(onStepCompletedCallback);
    InternalShowView();
  }
  virtual void InternalShowView() = 0;
  virtual void HideView() = 0;
  // What it points at or speaks about, when that is there.
  virtual engine::Ref<engine::SceneObject> Target() const { return {}; }

 protected:
  std::shared_ptr<const TutorialData> viewData;
  Completed onStepCompleted;
};

template <class TRow>
class AStepView : public AnyStepView {
 protected:
  const TRow& Row() const { return static_cast<const TRow&>(*viewData); }
};

}  // namespace vantor
