/*
 * Dresses an offer's background in the colours and sprites of its settings. Initialize tints four
 * pictures and then loads sprites for two of them, the background and its shadow. Whatever the
 * settings leave empty, or the template lacks, stays as it is.
 */
#include "shop/views/MarketOfferBackground.h"

#include "engine/interface/Image.h"
#include "engine/types/Describe.h"
#include "shop/offers/MarketViews.h"
#include "shop/views/Dressing.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

namespace {

// Unlike ShowPicture, an empty address hides nothing and keeps the template's sprite. The sprite
// is loaded by the AddressableImage found through the image; where there is none, only the colour
// changes.
void ShowSprite(const engine::Ref<engine::Image>& image, const std::string& address) {
  if (!image || address.empty()) return;
  if (const auto loader = image->Get<AddressableImage>()) loader->SetSprite(address);
}

}  // namespace

void MarketOfferBackground::Describe(engine::TypeBuilder& type) {
  type.Class<MarketOfferBackground>("Zelkor.Market.MarketOfferBackground")
      .Base<Component>()
      .Field("background", &MarketOfferBackground::background)
      .Field("backgroundShadow", &MarketOfferBackground::backgroundShadow)
      .Field("shinySunImage", &MarketOfferBackground::shinySunImage)
      .Field("glowImage", &MarketOfferBackground::glowImage);
}

// Since empty values are skipped, a second call with fewer settings keeps the colours and sprites
// of the first.
void MarketOfferBackground::Initialize(const MarketOfferBackgroundViewDto& settings) {
  PaintUnlessEmpty(background, settings.color);
  PaintUnlessEmpty(backgroundShadow, settings.shadowColor);
  PaintUnlessEmpty(shinySunImage, settings.shinySunColor);
  PaintUnlessEmpty(glowImage, settings.glowColor);
  // The sun and the glow have no address in the settings, so only their colours vary.
  ShowSprite(background, settings.spriteAddress);
  ShowSprite(backgroundShadow, settings.shadowSpriteAddress);
}

void CustomMarketOfferBackground::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketOfferBackground>("Meta.Shop.UI.CustomMarketOfferBackground")
      .Base<MarketOfferBackground>()
      .Field("proceduralBackground", &CustomMarketOfferBackground::proceduralBackground)
      .Field("proceduralBackgroundShadow", &CustomMarketOfferBackground::proceduralBackgroundShadow)
      .Field("proceduralShinySunImage", &CustomMarketOfferBackground::proceduralShinySunImage)
      .Field("proceduralGlowImage", &CustomMarketOfferBackground::proceduralGlowImage);
}

}  // namespace vantor
