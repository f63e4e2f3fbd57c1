#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace vantor {

// The canvas that all views live on, and its layers from the lowest to the highest.
class UIRoot : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  const engine::Ref<engine::Transform>& PagesHolder() const noexcept { return _pagesHolder; }
  const engine::Ref<engine::Transform>& PageHudsHolder() const noexcept { return _pageHudsHolder; }
  // Its children are ordered by the popup controller, the background layer among them.
  const engine::Ref<engine::Transform>& PopupsHolder() const noexcept { return _popupsHolder; }
  const engine::Ref<engine::Transform>& PopupHudsHolder() const noexcept { return _popupHudsHolder; }
  // Dims what lies behind the top popup.
  const engine::Ref<engine::Image>& BackgroundLayer() const noexcept { return _backgroundLayer; }
  // Lies over everything and takes all touches while it's on.
  const engine::Ref<engine::Image>& BlockingOverlay() const noexcept { return _blockingOverlay; }

  // Keeps players from touching anything until the result goes, or the last one of several.
  [[nodiscard]] engine::Subscription BlockInput();

  void OnWake() override;

 private:
  void SwitchOverlay();

  engine::Ref<engine::Transform> _pagesHolder, _pageHudsHolder, _popupsHolder, _popupHudsHolder;
  engine::Ref<engine::Image> _backgroundLayer, _blockingOverlay;
  int _inputBlocks = 0;
};

}  // namespace vantor
