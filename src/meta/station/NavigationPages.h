#pragma once

#include "engine/base/Shared.h"
#include "engine/types/Enum.h"
#include "ui/context/GameContextService.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {

ENGINE_ENUM(ENavigationBarPageType, Main, TrainRoad, WIP_Shop, Equipment, WIP_Leaderboard);

// What the buttons of the navigation bar open. The room that has a page tells it where it registers its types:
//
//   NavigationPages::Current().Add(ENavigationBarPageType::TrainRoad, EGameContext::TRAIN_ROAD,
//                                  engine::New<TrainRoadPageView::Config>());
//
// The bar opens the home page by itself.
class NavigationPages {
 public:
  struct Page {
    EGameContext context;
    engine::Ptr<AAssetConfig> config;  // the same for every opening
  };
  static NavigationPages& Current();

  void Add(ENavigationBarPageType type, EGameContext context, engine::Ptr<AAssetConfig> config);
  const Page* Find(ENavigationBarPageType type) const;  // none while no room has the page

 private:
  std::map<ENavigationBarPageType, Page> _pages;
};

}  // namespace vantor
