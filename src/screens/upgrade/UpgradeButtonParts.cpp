/*
 * Fills the small parts that show an upgrade: a pair of numbers, a star, and a row that counts the
 * choices. Each part is set up by its Init, which can be called again, since it sets the
 * visibility anew and the row first drops its old children. The parts don't keep what Init gets;
 * the result is only in the scene objects.
 */
#include "screens/upgrade/UpgradeButtonParts.h"

#include "core/objects/TransformHelper.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void UpgradeButtonStatPlate::Describe(engine::TypeBuilder& type) {
  using T = UpgradeButtonStatPlate;
  type.Class<T>()
      .Base<Component>()
      .Field("_baseText", &T::_baseText)
      .Option("Required")
      .Field("_upgradedText", &T::_upgradedText)
      .Option("Required")
      .Field("_numberTemplate", &T::_numberTemplate)
      .Field("_textTemplate", &T::_textTemplate)
      .Field("_upgradeMark", &T::_upgradeMark);
}

void UpgradeButtonStatPlate::Init(float current, float next) {
  const std::string before = engine::FormatNumber(current, _numberTemplate),
                    after = engine::FormatNumber(next, _numberTemplate);
  // Compares the texts and not the numbers, so isBetter means only that the two look different: a
  // fall from 5 to 4 counts too. With equal texts the second number and the mark are hidden.
  const bool isBetter = before != after;
  _baseText->SetText(engine::Format(_textTemplate, before));
  _upgradedText->SetText(engine::Format(_textTemplate, after));
  _upgradedText->Owner().SetActive(isBetter);
  if (_upgradeMark) _upgradeMark->SetActive(isBetter);
}

void UpgradeStar::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeStar>()
      .Base<Component>()
      .Field("_offStar", &UpgradeStar::_offStar)
      .Option("Required")
      .Field("_onStar", &UpgradeStar::_onStar)
      .Option("Required")
      .Field("_currentStarFeedback", &UpgradeStar::_currentStarFeedback);
}

// For loadoutLevel 3 the stars 1 to 3 are on and star 4 is off, and only star 3 plays its
// feedback.
void UpgradeStar::Init(int loadoutLevel, int starLevel) {
  _offStar->SetActive(loadoutLevel < starLevel);
  _onStar->SetActive(loadoutLevel >= starLevel);
  if (loadoutLevel == starLevel && _currentStarFeedback) _currentStarFeedback->Play();
}

void UpgradeNumberCounter::Describe(engine::TypeBuilder& type) {
  using T = UpgradeNumberCounter;
  type.Class<T>()
      .Base<Component>()
      .Field("_activeCounterPrefab", &T::_activeCounterPrefab)
      .Option("Required")
      .Field("_inactiveCounterPrefab", &T::_inactiveCounterPrefab)
      .Option("Required")
      .Field("_separatorPrefab", &T::_separatorPrefab)
      .Field("_counterHolder", &T::_counterHolder)
      .Option("Required");
}

// The index counts from 0 and the texts from 1: index 1 of 3 gives 1, 2 and 3 with the 2 active.
// For fewer than two choices the row is only hidden and keeps its old children.
void UpgradeNumberCounter::Init(int index, int maxCount) {
  Owner().SetActive(maxCount > 1);
  if (maxCount < 2) return;
  DestroyAllChildren(*_counterHolder);
  for (int i = 0; i < maxCount; ++i) {
    if (i > 0 && _separatorPrefab) Add(_separatorPrefab, {});
    Add(i == index ? _activeCounterPrefab : _inactiveCounterPrefab, std::to_string(i + 1));
  }
}

void UpgradeNumberCounter::Add(const engine::Ref<engine::SceneObject>& prefab, const std::string& text) {
  const auto copy = engine::SceneObject::Instantiate(*prefab, _counterHolder.Get());
  // Separators come with an empty text, which leaves the label in their prefab as it is.
  if (const auto label = copy->GetInChildren<engine::Label>(); label && !text.empty()) label->SetText(text);
}

}  // namespace vantor
