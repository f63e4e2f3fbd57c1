#pragma once

#include "core/services/ServicesManager.h"
#include "ui/components/SafeAreaContainer.h"

namespace vantor {

class AdsService;

// Also keeps free of the banner, in a game that can show one.
class BannerSafeAreaContainer : public ASafeAreaContainer {
 public:
  static void Describe(engine::TypeBuilder& type);
  static int BannerHeight();  // pixels

  engine::Rect GetSafeArea() override;

 private:
  CachedService<AdsService> _ads;
};

// Puts the card that stands for a banner to the edge that the settings name.
class FakeBannerAutoPosition : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
};

}  // namespace vantor
