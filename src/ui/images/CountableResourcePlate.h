#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "ui/images/SpriteSource.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class CountableResourcePlate;

// Adds to the amount that the plate on its object shows, such as what is still on its way.
class ACountableResourcePlateModifier : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual int AdditionalAmount() const = 0;
  engine::Event<void()> OnChanged;  // the amount did
};

// Shows how much there is of a resource: its icon, the number, and "+5" when it grows.
class CountableResourcePlate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetCount(int count, bool withFeedback);
  void UpdateCount(bool withFeedback) { SetCount(_baseCount, withFeedback); }
  const SpriteSource& Icon() const;
  void SetIcon(SpriteSource icon);
  void PlayNotEnoughFeedback();
  // For the adding feedback, at the moment at which its number grows.
  void OnAdditionFeedbackIncreasedValue();

  // Feedbacks that were to make the number grow have ended with the last use.
  void OnEnable() override { UpdateCount(false); }
  void OnStart() override;

 private:
  void ShowCount(int count);
  void UpdateModifications() { UpdateCount(true); }

  engine::Ref<engine::Label> _count, _animatedAddCount;
  std::string _animatedAddCountTemplate = "+{0}";
  engine::Ref<AddressableImage> _icon;
  engine::Ref<engine::FeedbackPlayer> _changedFeedback, _addingFeedback, _notEnoughFeedback;
  bool _useOnlyModifierValues = false;
  std::vector<engine::Ref<ACountableResourcePlateModifier>> _modifiers;
  std::vector<engine::Subscription> _listening;
  int _lastCount = 0, _baseCount = 0;
};

}  // namespace vantor
