#pragma once

#include "engine/scene/Component.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

// A number before and after a level-up.
class UpgradeButtonStatPlate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // A change that the format doesn't show isn't shown.
  void Init(float current, float next);

 private:
  engine::Ref<engine::Label> _baseText, _upgradedText;
  std::string _numberTemplate = "0.##";  // a format of numbers
  std::string _textTemplate = "{0}";
  engine::Ref<engine::SceneObject> _upgradeMark;
};

// One of the stars that tell a level. That of the level to come shines.
class UpgradeStar : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(int loadoutLevel, int starLevel);

 private:
  engine::Ref<engine::SceneObject> _offStar, _onStar;
  engine::Ref<engine::FeedbackPlayer> _currentStarFeedback;
};

// Which choice of several this is.
class UpgradeNumberCounter : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(int index, int maxCount);

 private:
  void Add(const engine::Ref<engine::SceneObject>& prefab, const std::string& text);

  engine::Ref<engine::SceneObject> _activeCounterPrefab, _inactiveCounterPrefab, _separatorPrefab;
  engine::Ref<engine::Transform> _counterHolder;
};

}  // namespace vantor
