#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Something that dialogs can speak about, by its id.
class HighlightTargetTutorial : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::string& Id() const noexcept { return _id; }
  void SetTag(std::string tutorialTag);

  // The one that came last with this id, while it can be seen.
  static engine::Ref<HighlightTargetTutorial> Find(const std::string& id);

  void OnEnable() override;

 private:
  std::string _id;
};

}  // namespace vantor
