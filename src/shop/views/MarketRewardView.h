/*
 * Declares the card for a single reward and the list that makes one card per reward.
 */
#pragma once

#include "shop/offers/MarketViews.h"
#include "ui/lists/ListView.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;

// One of the things that an offer consists of.
class MarketRewardView : public ListItemView<MarketOfferPurchaseSubViewDto> {
 public:
  static void Describe(engine::TypeBuilder& type);

  using ListItemView::Initialize;
  engine::Task<> Initialize(engine::Ptr<MarketOfferPurchaseSubViewDto> reward, bool isPreloading) override;

 private:
  // This and the picture may be unset, as may _rewardNameText; _rewardLabelText is Required and
  // used without a null test.
  engine::Ref<engine::Image> _background;
  engine::Ref<AddressableImage> _rewardImage;
  engine::Ref<engine::Label> _rewardLabelText, _rewardNameText;
};

class MarketRewardsList : public ListViewController<MarketOfferPurchaseSubViewDto, MarketRewardView> {
 public:
  // Takes the rewards by value because it removes null entries before listing them.
  engine::Task<> Show(MarketOfferSubViews rewards, engine::Ref<engine::RectTransform> container);
};

}  // namespace vantor
