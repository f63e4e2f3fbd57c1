#include "world/gameplay/IRunAnalytics.h"

#include "core/services/ServicesManager.h"

namespace vantor {

engine::Ref<IRunAnalytics> IRunAnalytics::Find() {
  const ServiceWrapper* service = ServicesManager::Instance().FindImplementer<IRunAnalytics>();
  return engine::Ref(service != nullptr ? dynamic_cast<IRunAnalytics*>(service->Instance().Get()) : nullptr);
}

}  // namespace vantor
