#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "progress/rewards/Reward.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
class Label;
class LayoutElement;
}  // namespace engine

namespace vantor {

class AddressableImage;
class ARewardResourceViewPlugin;
class Stylizer;

// Shows one thing of a reward. Each of its parts is there only while there is something to show in it.
//
//   view->SetRewardResource(*RewardHelper::Currency(CurrencyKeys::gems, 50));
class RewardResourceView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  RewardResourceView& SetRewardResource(const ARewardResource& resource) { return SetData(resource.GetVisualData()); }
  RewardResourceView& SetData(RewardVisualData data);
  const std::optional<RewardVisualData>& Data() const noexcept { return _data; }
  // Writes another count than that of the data, such as one that is still growing.
  void ShowCount(int count);

  bool HasReplacement() const { return _data && _data->replacement; }
  bool IsReplaced() const noexcept { return _isReplaced; }
  // Turns into what the thing is replaced by.
  engine::Task<> ShowReplacement(engine::CancellationToken token);

  void OnWake() override;

 private:
  void Refresh();
  void SetVisible(bool visible);
  engine::Task<> Decorate(engine::Ref<engine::RectTransform> container, engine::AssetReference asset,
                          std::vector<std::string> styles);

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::LayoutElement> _layoutElement;
  engine::Ref<engine::Label> _count, _name, _description;
  std::string _countTemplate = "{0}";
  std::vector<engine::Ref<engine::Label>> _additionalCounts;
  engine::Ref<AddressableImage> _icon, _category;
  bool _iconIsObligatory = false;
  engine::Ref<engine::SceneObject> _countContanier, _iconContainer, _nameContainer, _descriptionContainer,
      _categoryContainer;
  engine::Ref<engine::RectTransform> _backgroundContainer, _foregroundContainer;
  engine::Ref<engine::FeedbackPlayer> _replacementStartFeedback, _replacementEndFeedback;

  std::optional<RewardVisualData> _data;
  bool _isReplaced = false;
  int _refreshes = 0;
  std::vector<engine::Ref<ARewardResourceViewPlugin>> _plugins;
};

// Adds something to the view on its object.
class ARewardResourceViewPlugin : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  const engine::Ref<RewardResourceView>& View() const noexcept { return _view; }

  virtual void Init(const engine::Ref<RewardResourceView>& view) { _view = view; }
  virtual void VisualUpdated() {}  // the view shows its data

 private:
  engine::Ref<RewardResourceView> _view;
};

// Lets the count grow from nothing.
class RewardCountUpPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void VisualUpdated() override;

 private:
  float _delay = 0, _duration = 0.6f;
  engine::Tween _growth;
};

// Tells how much of a currency the player has.
class RewardOwnedPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void VisualUpdated() override;

 private:
  engine::Ref<engine::Label> _owned;
  std::string _ownedTemplate = "{0}";
};

// Shows something beside things of some groups only.
class RewardGroupsPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void VisualUpdated() override;

 private:
  std::vector<RewardGroup> _groups;
  engine::Ref<engine::SceneObject> _shown;
};

// Tells a thing that the player hasn't had from one that he has, which turns into something else.
class RewardNoveltyPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void VisualUpdated() override;

 private:
  engine::Ref<engine::SceneObject> _new;
  engine::Ref<engine::Label> _second;  // stays when it has turned
  std::string _secondTemplate = "{0}";
};

// Tells the rarity of a thing: its styles dress a stylizer, and it has a name and so many pips. The clip that shows
// them says when each of them lands. What the player won't get has neither.
class RewardRarityPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void VisualUpdated() override;
  void LandPip(int number);  // from 1; nothing for one that the thing doesn't have

 private:
  int Pips() const;

  engine::Ref<Stylizer> _stylizer;
  engine::Ref<engine::Label> _name;
  engine::Ref<engine::SceneObject> _nameContainer;
  std::vector<engine::Ref<engine::FeedbackPlayer>> _pips;
  engine::Ref<engine::FeedbackPlayer> _fanfare;  // with the last pip
  int _fanfareFrom = 0;                          // pips
};

}  // namespace vantor
