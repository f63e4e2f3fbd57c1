#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

// How services are reached: GetService<UIService>()->HidePage(). It answers none, after a word to the log, for one that
// isn't there yet. Who asks often has a field CachedService<UIService>.
template <class T>
engine::Ref<T> GetService() {
  return ServicesManager::Instance().GetService<T>();
}
// The same for those who can do without it: none, without a word to the log, when it isn't there yet.
template <class T>
engine::Ref<T> TryGetService() {
  return ServicesManager::Instance().TryGetService<T>();
}

}  // namespace vantor
