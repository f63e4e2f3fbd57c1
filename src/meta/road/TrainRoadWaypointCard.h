/*
 * Declares the states of a waypoint and the card that shows one of them. The page owns the truth
 * about which state is shown; the card keeps its index and asks the page through UpdateState.
 * Clips, views and colours are filled in through the fields registered in Describe, while the
 * page, index and price come from Init.
 */
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/types/Enum.h"
#include "framework/events/EventSubscriptions.h"
#include "progress/rewards/CurrencyPrice.h"

namespace engine {
class AnimationClip;
class ClipPlayer;
class Label;
}  // namespace engine

namespace vantor {

class CurrencyPriceView;
class GameButton;
class RewardResourceView;
class TrainRoadPageView;
class TrainRoadService;
class TutorialTag;
struct CurrencyChanged;
struct TrainRoadConfigDTO;

// Not yet; the one that can be bought; bought.
ENGINE_ENUM(TrainRoadWaypointState, Locked, Current, Unlocked);

// A waypoint of the train road, with its piece of the way.
class TrainRoadWaypointCard : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Has to come before the state methods, which need the page, the index and the price. May be
  // called again with another index.
  void Init(engine::Ref<TrainRoadPageView> page, int index);
  // Changes the look at once; TransiteToState is the animated way.
  void SetState(TrainRoadWaypointState state);
  void UpdateState();  // to what the page shows

  float GetTransitionLength(TrainRoadWaypointState from, TrainRoadWaypointState to) const;  // seconds
  // Ends when both the clip and the progress bar have ended.
  engine::Task<> TransiteToState(TrainRoadWaypointState from, TrainRoadWaypointState to);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void InitReward(const TrainRoadConfigDTO& config);
  void InitPrice(const TrainRoadConfigDTO& config);
  void UpdateButtonPrice();
  void OnCurrencyChanged(const CurrencyChanged&);
  // Returns a reference to one of the card's own clip fields, valid as long as the card is.
  const engine::Ptr<engine::AnimationClip>& StateToClip(TrainRoadWaypointState state) const;
  const engine::Ptr<engine::AnimationClip>& TransitionToClip(TrainRoadWaypointState from,
                                                             TrainRoadWaypointState to) const;
  engine::Task<> TransiteProgressBar(TrainRoadWaypointState from, TrainRoadWaypointState to, float duration);
  // Goes from 0 for none of it to 1 for all of it.
  void SetProgressBar(float value);  // the part of the way across the card
  void OnButtonClicked();
  void ShowLack();

  // One player for all five clips; each change of state puts another clip on it.
  engine::Ref<engine::ClipPlayer> _animation;
  engine::Ref<GameButton> _button;
  engine::Ref<TutorialTag> _tutorialTag;
  engine::Ref<CurrencyPriceView> _priceText;
  engine::Ref<engine::RectTransform> _progressBar;
  engine::Ref<engine::Label> _number;
  // Given to the button along with the price; white unless set.
  engine::Color _notEnoughColor = engine::kWhite;
  engine::Ref<engine::SceneObject> _train;  // at the waypoint that can be bought
  engine::Ptr<engine::AnimationClip> _locked, _current, _unlocked, _lockedToCurrent, _currentToUnlocked;
  // At most one of the two is active, depending on the kind of the reward's main resource.
  engine::Ref<RewardResourceView> _simpleRewardView, _complexRewardView;

  engine::Ref<TrainRoadPageView> _pageView;
  // Counted from 0, as in the config and the service.
  int _index = 0;
  // Kept from Init, so that clicks and currency changes needn't read the config again.
  CurrencyPrice _price;
  CachedService<TrainRoadService> _trainRoadService;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
