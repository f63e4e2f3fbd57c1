#include "meta/station/MetaHuds.h"

#include "core/async/TasksExtensions.h"
#include "engine/types/Describe.h"
#include "meta/station/NavigationBarView.h"

namespace vantor {

void MetaTopHud::Describe(engine::TypeBuilder& type) {
  type.Class<MetaTopHud>("Views.UI.Meta.MetaTopHud").Base<IHUD>();
}

void MetaBotHud::Describe(engine::TypeBuilder& type) {
  type.Class<MetaBotHud>("Zelkor.UI.MetaBotHud")
      .Base<IHUD>()
      .Field("_navigationBarView", &MetaBotHud::_navigationBarView)
      .Option("Required");
}

// Whoever shows the bar waits for its page, too. One that fails is told to the log, and can be opened again.
engine::Task<bool> MetaBotHud::Activate() {
  co_await IHUD::Activate();
  Owner().SetActive(true);
  const engine::Task<> page = _navigationBarView->Initialize();
  page.Forget(LogTaskException);
  co_await engine::Settled(page);
  co_return true;
}

void MetaBotHud::Deactivate() {
  IHUD::Deactivate();
  Owner().SetActive(false);
}

}  // namespace vantor
