/*
 * Keeps the application's one table from page type to context and config.
 */
#include "meta/station/NavigationPages.h"

#include "engine/base/App.h"

namespace vantor {

NavigationPages& NavigationPages::Current() { return engine::App::Current().Static<NavigationPages>(); }

void NavigationPages::Add(ENavigationBarPageType type, EGameContext context, engine::Ptr<AAssetConfig> config) {
  // A second page for the same type replaces the first.
  _pages.insert_or_assign(type, Page{context, std::move(config)});
}

const NavigationPages::Page* NavigationPages::Find(ENavigationBarPageType type) const {
  // The pointer that is returned stays valid when other types are added, because std::map doesn't
  // move its elements.
  const auto page = _pages.find(type);
  return page != _pages.end() ? &page->second : nullptr;
}

}  // namespace vantor
