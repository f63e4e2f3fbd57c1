/*
 * Works out when a shop section's countdown ends. If an offer in the section has a limited price
 * whose counter is among the scheduled resets, the end is the device's next midnight, expressed in
 * server time. Otherwise the base class decides.
 */
#include "shop/views/CustomMarketSectionView.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/types/Describe.h"

namespace vantor {

void CustomMarketSectionView::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketSectionView>().Base<MarketSectionView>();
}

// One matching price in any subsection is enough; a section without offers has none. Only limited
// prices count, as their resource is the counter that a reset gives back.
bool CustomMarketSectionView::HasDailyGoods() const {
  const auto& daily = GetService<GameConfigService>()->GameConfig().economy.scheduledResetParameters;
  const auto isDaily = [&](const auto& price) {
    return IsLimited(price->PaymentType()) &&
           std::ranges::count(daily, price->currency.resourceId, &ScheduledResetparameterDTO::parameterId) > 0;
  };
  return std::ranges::any_of(Model()->SubSections, [&](const auto& subSection) {
    return std::ranges::any_of(subSection->Offers,
                               [&](const auto& offer) { return std::ranges::any_of(offer->Prices, isDaily); });
  });
}

// Days are those of the device, countdowns go by the server's clock.
int64_t CustomMarketSectionView::GetNextRefreshTimestampMs() const {
  const auto dates = TryGetService<OnlineDateService>();
  // Without the date service there is no server time to add to, so the base's answer stands.
  if (!dates || !HasDailyGoods()) return MarketSectionView::GetNextRefreshTimestampMs();
  const engine::Clock& clock = engine::App::Current().Clock();
  // Only the time left is taken from the device. At 22:30 that is 5,400,000 ms, which is added to
  // the server's present time.
  const auto left = std::chrono::floor<std::chrono::milliseconds>(clock.Until(clock.Today() + std::chrono::days(1)));
  return dates->TimestampMillisecondsUtc() + left.count();
}

}  // namespace vantor
