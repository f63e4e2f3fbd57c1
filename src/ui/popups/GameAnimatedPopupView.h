#pragma once

#include "ui/popups/GamePopupVisual.h"
#include "ui/views/Views.h"

namespace vantor {

// The base of the game's popups. Their templates are copies of ui/GamePopup. A touch beside one closes it with the
// default result, unless it says otherwise.
template <class TConfig, class TResult = bool>
class GameAnimatedPopupView : public AAnimatedPopupView<TConfig, GamePopupVisual, TResult>, public IGamePopup {
 public:
  bool HasTapToClose() const override { return true; }
};

}  // namespace vantor
