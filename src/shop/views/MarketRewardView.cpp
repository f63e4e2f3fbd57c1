/*
 * Fills a reward's card with its background, title, subtitle and picture, and builds the list of
 * such cards for an offer. Show drops null rewards and passes the rest to the list controller,
 * which picks each card's prefab by the reward's own address.
 */
#include "shop/views/MarketRewardView.h"

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "shop/views/Dressing.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

void MarketRewardView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketRewardView>("Zelkor.Market.MarketRewardView")
      .Base<AListItemView>()
      .Field("_background", &MarketRewardView::_background)
      .Field("_rewardImage", &MarketRewardView::_rewardImage)
      .Field("_rewardLabelText", &MarketRewardView::_rewardLabelText)
      .Option("Required")
      .Field("_rewardNameText", &MarketRewardView::_rewardNameText);
}

engine::Task<> MarketRewardView::Initialize(engine::Ptr<MarketOfferPurchaseSubViewDto> reward, bool isPreloading) {
  co_await ListItemView::Initialize(std::move(reward), isPreloading);
  // Everything from here reads Model(), which the base call above has to set first.
  PaintUnlessEmpty(_background, Model()->backgroundColor);
  _rewardLabelText->SetText(Model()->title);
  ShowText(_rewardNameText, Model()->subTitle);
  const std::string& picture = Model()->mainSpriteAddress;
  // With no address the image keeps the sprite it has.
  if (_rewardImage && !picture.empty()) _rewardImage->SetSprite(picture);
}

engine::Task<> MarketRewardsList::Show(MarketOfferSubViews rewards, engine::Ref<engine::RectTransform> container) {
  // The address getter below takes a reference, so it can't be given a null reward. Of three
  // rewards with one null, two remain; rewards is a by-value parameter.
  std::erase(rewards, nullptr);  // which a server can send
  return Initialize({.models = std::move(rewards),
                     .container = std::move(container),
                     .prefabAddressGetter = [](const auto& reward) { return reward.prefabAddress; }});
}

}  // namespace vantor
