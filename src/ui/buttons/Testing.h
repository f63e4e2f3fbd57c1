/*
 * Provides what widget tests share: a date service that takes its time from the test app's clock,
 * and a screen on which the project's own templates can be loaded. A test that needs the time
 * calls Serve before it makes widgets that ask for the service.
 */
#pragma once

#include "backend/clock/OnlineDateService.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/interface/Testing.h"

namespace vantor {

// The game's clock for tests, which is the device's.
class TestClock : public OnlineDateService {
 public:
  static engine::Ref<OnlineDateService> Serve(engine::TestApp& test) {
    const auto clock = engine::New<TestClock>();
    const auto wrapper =
        engine::New<ServiceWrapper>(engine::TypeInfoOf<OnlineDateService>(), engine::Ptr<IService>(clock));
    // Registered first and then awaited, so the service is initialized when Serve returns.
    ServicesManager::Instance().RegisterService(wrapper->Type(), wrapper);
    test.Await(wrapper->InitializeService(-1));
    return clock;
  }
  engine::Task<ServiceInitializationResponse> AsyncInit() override {
    SetLocalClock(engine::App::Current().Clock().LocalNow());
    SetUtcClock(engine::App::Current().Clock().UtcNow());
    return engine::Task<ServiceInitializationResponse>::From(ServiceInitializationResponse::Success);
  }

 private:
  // Both go straight to ADateService, past whatever OnlineDateService does with the last date.
  engine::UtcTime LastDateUtc() override { return ADateService::LastDateUtc(); }
  void SetLastDateUtc(engine::UtcTime date) override { ADateService::SetLastDateUtc(date); }
};

// A screen for the game's own widgets, with the templates of content/.
class TestButtons : public engine::TestScreen {
 public:
  // Mounted in the constructor, so addresses such as ui/Timer can be loaded from the first line of
  // a test.
  TestButtons() { engine::Content::Current().Mount(engine::Content::ProjectFolder()); }
};

}  // namespace vantor
