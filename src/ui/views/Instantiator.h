#pragma once

#include <map>
#include <string>

#include "engine/base/Task.h"
#include "engine/scene/Component.h"

namespace vantor {
class SessionTrackerService;
class MainThreadExecutor;

class AAssetConfig;
class AUIView;
class UIService;

// Makes views from configurations, keeps those that can be used again under their keys, and lets the others go.
class Instantiator : public engine::Shared {
 public:
  Instantiator(engine::Ref<MainThreadExecutor> mainThreadExecutor, engine::Ref<UIService> uiService,
               engine::Ref<SessionTrackerService> sessionTracker);

  // A view that is prepared for the configuration: a kept one, which stays where it is, or a new one under the parent.
  // Who asks for a reusable page or HUD that is in use gets the same one; a popup is in one use at a time. Fails when
  // there is no such view. One that is preloaded is kept for its next use, whatever its configuration says.
  engine::Task<engine::Ref<AUIView>> LoadView(engine::Ptr<AAssetConfig> config, engine::Ref<engine::Transform> parent,
                                              bool isPreloading = false);
  // The same in two steps, for those who have to know the view while it prepares itself.
  engine::Task<engine::Ref<AUIView>> GetView(engine::Ptr<AAssetConfig> config, engine::Ref<engine::Transform> parent);
  engine::Task<engine::Ref<AUIView>> Prepare(engine::Ref<AUIView> view);

  // Hides a view and takes it back.
  engine::Task<> HideAndUnload(engine::Ref<AUIView> view);
  // Takes back a hidden view, which is kept for its next use or released.
  void UnloadView(const engine::Ref<AUIView>& view);

 private:
  // Until it's kept again, requests for its key get another one.
  void Forget(const AUIView& view);
  void Keep(const engine::Ref<AUIView>& view);
  engine::Task<engine::Ref<AUIView>> InternalLoad(engine::Ptr<AAssetConfig> config,
                                                  engine::Ref<engine::Transform> parent);
  engine::Task<> Release(engine::Ref<AUIView> view);
  // Ends with the next update.
  engine::Task<> NextUpdate() const;

  engine::Ref<MainThreadExecutor> _mainThreadExecutor;
  engine::Ref<UIService> _uiService;
  engine::Ref<SessionTrackerService> _sessionTracker;
  std::map<std::string, engine::Ref<AUIView>> _preservedViews;
};

}  // namespace vantor
