#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Dropdown;
class Label;
}  // namespace engine

namespace vantor {

struct AbTestingPick;

// The groups of A/B tests into which the player was drawn.
class LiveAbTestCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  static void LogConfigs();
  // Shows a panel that changes them.
  void SelectAbGroup();

 private:
  engine::Ref<engine::SceneObject> _selector;
};

// One test, and the groups that it has.
class LiveAbTestSelectorItem : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(const AbTestingPick& pick);
  // Puts the player into the chosen group, if it's another one.
  void Submit() const;

 private:
  engine::Ref<engine::Label> _testId;
  engine::Ref<engine::Dropdown> _groups;
  std::string _abTestId, _abGroupId;
};

class LiveAbTestSelector : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Close();
  // The game begins anew, in the chosen groups.
  void Submit();

  void OnWake() override;

 private:
  engine::Ref<engine::RectTransform> _container;
  engine::Ref<LiveAbTestSelectorItem> _itemTemplate;
};

}  // namespace vantor
