#include "meta/station/FullDiskNotice.h"

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "engine/system/Journal.h"
#include "engine/types/Describe.h"
#include "ui/context/GameContextService.h"
#include "ui/popups/TextPopup.h"

namespace vantor {

void FullDiskNotice::Describe(engine::TypeBuilder& type) {
  type.Class<FullDiskNotice>()
      .Base<Component>()
      .Field("_message", &FullDiskNotice::_message)
      .Option("Required")
      .Field("_unreadable", &FullDiskNotice::_unreadable)
      .Option("Required");
}

engine::Task<> FullDiskNotice::Watch() {
  struct Told {
    bool isFull = false, isUnreadable = false;
    engine::SceneEra start;
  };
  Told& told = engine::App::Current().Static<Told>();
  if (told.start.IsOver()) told = {.isUnreadable = told.isUnreadable};  // a disk can fill again
  const engine::Journal& journal = engine::Journal::Current();
  const auto context = GetService<GameContextService>();
  for (; !told.isFull || !told.isUnreadable; co_await engine::RealSeconds(1)) {
    if (context->GetContext() != EGameContext::META) continue;
    if (!told.isUnreadable && journal.HasMadeRoom()) {
      told.isUnreadable = true;
      co_await _unreadable->EnqueueTextPopupAsync();
    } else if (!told.isFull && !journal.IsKeeping()) {
      told.isFull = true;
      co_await _message->EnqueueTextPopupAsync();
    }
  }
}

}  // namespace vantor
