/*
 * Builds a RewardResourceView from the template for each resource of a reward, and later turns
 * those with a replacement one by one.
 */
#include "screens/rewards/RewardView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void RewardView::Describe(engine::TypeBuilder& type) {
  type.Class<RewardView>()
      .Base<Component>()
      .Field("_container", &RewardView::_container)
      .Field("_resourceViewTemplate", &RewardView::_resourceViewTemplate)
      .Option("Required");
}

void RewardView::SetReward(const Reward& reward) {
  engine::Transform& container = _container ? *_container : Transform();
  // Clears every child, so the container must hold nothing that should stay.
  for (engine::Transform* old : container.Children()) engine::Destroy(engine::Ref(&old->Owner()));
  _resourceViews.clear();
  for (const auto& resource : reward.GetSortedResources()) {
    const auto view = engine::SceneObject::Instantiate(*_resourceViewTemplate, &container);
    view->SetRewardResource(*resource);
    _resourceViews.push_back(view);
  }
}

engine::Task<> RewardView::ShowReplacementSequence(engine::CancellationToken token) {
  // A copy, since SetReward may refill the list during a wait; views destroyed by then are skipped
  // below.
  const std::vector<engine::Ref<RewardResourceView>> views = _resourceViews;
  for (const auto& view : views) {
    if (token.IsCancellationRequested()) co_return;
    if (view && view->HasReplacement()) co_await view->ShowReplacement(token);
  }
}

}  // namespace vantor
