#pragma once

#include "engine/content/DataAsset.h"
#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(DebugStateEnum, NONE, WAITING_FOR_CLOCK, FAILURE, SUCCESS);
ENGINE_ENUM(ServiceUpdateStateEnum, AUTOMATIC, MANUAL);

class OnlineDateSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<OnlineDateSettings> Instance();

  DebugStateEnum _debugState = DebugStateEnum::NONE;  // stands for the server's answer, in tests
  ServiceUpdateStateEnum _serviceUpdateState = ServiceUpdateStateEnum::AUTOMATIC;  // or only when it is told
  int _onlineCheckRetryCount = 3;
  int _delayBetweenRetries = 200;               // milliseconds
  bool _forceOnlineSyncOnFirstSession = false;  // fail rather than take the device's clock the first time
};

}  // namespace vantor
