#pragma once

#include <functional>

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace vantor {

class FuncTimerView;
class MarketSectionData;
class TemplatedViewsService;

// The sign over a section, with its title and how long it stays as it is.
class MarketTitleBanner : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  virtual void Initialize(const MarketSectionData& section, int64_t endTimestampMs);
  // Asked anew whenever the time is over.
  virtual void Initialize(const MarketSectionData& section, std::function<int64_t()> getEndTimestampMs);
  virtual void Initialize(const MarketSectionData& section);
  virtual void Dispose();

 private:
  engine::Ref<engine::Label> title;
  engine::Ref<engine::Image> banner, bannerShadow;
  engine::Ref<FuncTimerView> timer;
  CachedService<TemplatedViewsService> _templatedViewsService;
};

}  // namespace vantor
