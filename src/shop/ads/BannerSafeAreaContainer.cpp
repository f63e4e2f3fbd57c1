/*
 * Takes the banner's strip out of the safe area, and sets the card that stands for a banner to the
 * same edge. Both take the size from BannerHeight and the edge from the ads settings. With no ads
 * service, no banner or no position the area stays whole.
 */
#include "shop/ads/BannerSafeAreaContainer.h"

#include "core/services/GetService.h"
#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"
#include "shop/ads/AdsService.h"

namespace vantor {

using namespace engine;

void BannerSafeAreaContainer::Describe(TypeBuilder& type) {
  type.Class<BannerSafeAreaContainer>("Zelkor.Ads.BannerSafeAreaContainer").Base<ASafeAreaContainer>();
}

// Banners are so wide as the screen and keep their shape.
int BannerSafeAreaContainer::BannerHeight() {
  // Multiplies before dividing and drops the fraction: a phone 1080 wide gives 168, a tablet 1456
  // wide gives 180.
  const Screen& screen = Device::Current().screen;
  return screen.IsTablet() ? screen.width * 90 / 728 : screen.width * 50 / 320;
}

Rect BannerSafeAreaContainer::GetSafeArea() {
  Rect area = Device::Current().screen.safeArea;
  const Ref<AdsService>& ads = _ads.TryCache();
  if (!ads || !ads->HasBanner()) return area;
  const BannerPosition position = ads->Settings().Global().Position();
  if (position == BannerPosition::NONE) return area;
  const auto height = static_cast<float>(BannerHeight());
  area.height -= height;
  // y counts from the bottom: an area from 0 to 2000 with a banner of 168 becomes 168 to 2000
  // here, but 0 to 1832 otherwise.
  if (position == BannerPosition::BOTTOM) area.y += height;
  return area;
}

void FakeBannerAutoPosition::Describe(TypeBuilder& type) {
  type.Class<FakeBannerAutoPosition>("Zelkor.Ads.FakeBannerAutoPosition").Base<Component>();
}

void FakeBannerAutoPosition::OnEnable() {
  const float share =
      static_cast<float>(BannerSafeAreaContainer::BannerHeight()) / Device::Current().screen.safeArea.height;
  const bool isBelow = GetService<AdsService>()->Settings().Global().Position() == BannerPosition::BOTTOM;
  // Anchors are shares of the parent: 168 of 2100 is 0.08, so the card spans 0 to 0.08 below, or
  // 0.92 to 1 above.
  RectTransform()->SetAnchors({0, isBelow ? 0 : 1 - share}, {1, isBelow ? share : 1});
  Transform().SetLocalScale({0.95f, 1, 1});
}

}  // namespace vantor
