/*
 * Looks at the journal about once a second and shows one of two text popups while the player is in
 * the station. The flags that stop a repeat are kept outside the component, with different
 * lifetimes, so a new instance goes on from what was already told. The loop ends when both have
 * been told.
 */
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
  struct Full {
    bool isTold = false;
  };
  struct Unreadable {
    bool isTold = false;
  };
  Full& full = engine::SceneEra::Static<Full>();  // it can fill again on another day
  Unreadable& unreadable = engine::App::Current().Static<Unreadable>();
  const engine::Journal& journal = engine::Journal::Current();
  const auto context = GetService<GameContextService>();
  // The wait stands in the loop's header, so a continue outside the station still passes through
  // it.
  for (; !full.isTold || !unreadable.isTold; co_await engine::RealSeconds(1)) {
    if (context->GetContext() != EGameContext::META) continue;
    if (!unreadable.isTold && journal.HasMadeRoom()) {
      // Set before the popup is waited for, so that another instance sharing the flag doesn't show
      // it too.
      unreadable.isTold = true;
      co_await _unreadable->EnqueueTextPopupAsync();
    } else if (!full.isTold && !journal.IsKeeping()) {
      full.isTold = true;
      co_await _message->EnqueueTextPopupAsync();
    }
  }
}

}  // namespace vantor
