#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

// For code that asks a service once in a while and keeps no field for it: GetService<UIService>()->HidePage().
template <class T>
engine::Ref<T> GetService() {
  return ServicesManager::Instance().GetService<T>();
}

}  // namespace vantor
