#include "meta/station/FullDiskNotice.h"

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/system/Journal.h"
#include "engine/types/Describe.h"
#include "ui/context/GameContextService.h"
#include "ui/popups/TextPopup.h"

namespace vantor {

void FullDiskNotice::Describe(engine::TypeBuilder& type) {
  type.Class<FullDiskNotice>().Base<Component>().Field("_message", &FullDiskNotice::_message).Option("Required");
}

engine::Task<> FullDiskNotice::Watch() {
  struct Told {
    bool isTold = false;
  };
  const auto context = GetService<GameContextService>();
  while (engine::Journal::Current().IsKeeping() || context->GetContext() != EGameContext::META) {
    co_await engine::RealSeconds(1);
  }
  if (!std::exchange(engine::App::Current().Static<Told>().isTold, true)) co_await _message->EnqueueTextPopupAsync();
}

}  // namespace vantor
