#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace vantor {

struct MarketOfferBackgroundViewDto;

// What an offer stands on, in the colours that its view has.
class MarketOfferBackground : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Initialize(const MarketOfferBackgroundViewDto& settings);
  const engine::Ref<engine::Image>& BackgroundImage() const noexcept { return background; }

 private:
  engine::Ref<engine::Image> background, backgroundShadow, shinySunImage, glowImage;
};

// The game's own, which has more pictures than it needs.
class CustomMarketOfferBackground : public MarketOfferBackground {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  engine::Ref<engine::Image> proceduralBackground, proceduralBackgroundShadow, proceduralShinySunImage,
      proceduralGlowImage;
};

}  // namespace vantor
