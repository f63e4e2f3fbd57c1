/*
 * Keeps the SDK in use in a static slot of the current App; Current returns a reference to what
 * Use last stored.
 */
#include "shop/mediation/IMediationSdk.h"

#include "engine/base/App.h"

namespace vantor {

namespace {

struct SdkInUse {
  engine::Ptr<IMediationSdk> sdk;
};

}  // namespace

const engine::Ptr<IMediationSdk>& IMediationSdk::Current() { return engine::App::Current().Static<SdkInUse>().sdk; }
void IMediationSdk::Use(engine::Ptr<IMediationSdk> sdk) {
  engine::App::Current().Static<SdkInUse>().sdk = std::move(sdk);
}

}  // namespace vantor
