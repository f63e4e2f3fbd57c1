#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"

namespace vantor {

// A service for a test: registered and started as the program does it, whether or not that succeeds. The one that is
// there already, if any.
template <class T>
engine::Ref<T> Serve(engine::TestApp& test) {
  if (ServicesManager::Instance().IsServiceRegistered<T>()) return ServicesManager::Instance().GetService<T>(true);
  engine::Ptr<T> service;
  if constexpr (std::is_base_of_v<engine::Component, T>) {
    service = engine::Ptr<T>(&engine::SceneObject::Create("Service")->Add<T>());
  } else {
    service = engine::New<T>();
  }
  const auto wrapper = engine::New<ServiceWrapper>(engine::TypeInfoOf<T>(), engine::Ptr<IService>(service));
  ServicesManager::Instance().RegisterService(engine::TypeInfoOf<T>(), wrapper);
  test.Await(wrapper->InitializeService(-1));
  return service;
}

}  // namespace vantor
