/*
 * Provides yes-or-no consent from an in-game popup instead of an external SDK. There is nothing to
 * load, so Init succeeds at once, and the storage decides whether a first popup is due. First and
 * later popups share Show; its flag tells whether to record the first display as well.
 */
#pragma once

#include "analytics/consent/AGdprProvider.h"

namespace vantor {

class GdprZelkorPopupController;

// Asks with the game's own popup, for each purpose.
class ZelkorGdprProvider : public AGdprProvider {
 public:
  ZelkorGdprProvider(GDPRManager& manager, engine::Ref<vantor::ConsentStorage> storage,
                     engine::Ref<OnlineCheckerService> onlineChecker);
  ~ZelkorGdprProvider() override;

  std::string ProviderName() const override { return "Zelkor CMP"; }
  std::string NoticeVersion() const override { return "Internal"; }
  std::string NoticeId() const override { return _noticeId; }
  engine::Task<bool> Init() override { return engine::Task<bool>::From(true); }
  engine::Task<bool> NeedsFirstPopup() override { return engine::Task<bool>::From(ConsentStorage->NeedsStartPopup()); }
  engine::Task<> ShowFirstOpenPopup() override { return Show(true); }
  engine::Task<> ShowPopup(std::string location) override { return Show(false); }
  std::vector<AnalyticsContext> ClosePopupAnalyticsParameters() const override;

 private:
  engine::Task<> Show(bool isFirst);

  const engine::Ptr<GdprZelkorPopupController> _popupController;
  // Fixed at construction, from the screen's orientation at that time.
  const std::string _noticeId;
};

}  // namespace vantor
