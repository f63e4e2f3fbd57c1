#include "framework/startup/ServicesInitializerDebug.h"

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "framework/startup/ServicesInitializer.h"

namespace vantor {

void ServicesInitializerDebug::Describe(engine::TypeBuilder& type) {
  type.Class<ServicesInitializerDebug>("Zelkor.ServicesManagerNS.ServicesInitializerDebug")
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Operation("LogInitTimelineJson", &ServicesInitializerDebug::LogInitTimelineJson)
      .Option("ExposeMethod");
}

void ServicesInitializerDebug::OnWake() {
  ServicesInitializer::Instance()->Stats().OnTimelineCompleted.Add(this, &ServicesInitializerDebug::Keep);
}

void ServicesInitializerDebug::LogInitTimelineJson() { ZEL_LOG(INFO, "ServicesManager", engine::ToJson(_timeline)); }

}  // namespace vantor
