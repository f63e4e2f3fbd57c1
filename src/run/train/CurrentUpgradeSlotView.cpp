/*
 * Shows an icon and switches on the one level mark whose index equals the level.
 */
#include "run/train/CurrentUpgradeSlotView.h"

#include "assets/address/AddressableAssetExtensions.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void CurrentUpgradeSlotView::Describe(engine::TypeBuilder& type) {
  type.Class<CurrentUpgradeSlotView>()
      .Base<Component>()
      .Field("_iconImage", &CurrentUpgradeSlotView::_iconImage)
      .Option("Required")
      .Field("_levelObjects", &CurrentUpgradeSlotView::_levelObjects);
}

void CurrentUpgradeSlotView::UpdateContent(const std::string& iconAddress, int level) {
  // Nobody waits for the picture, so the marks may change before it does.
  SetSpriteFromAddressAsync(_iconImage, iconAddress).Forget();
  // Levels count from zero: of three marks, level 1 shows the second, and level 3 or -1 shows
  // none.
  for (size_t i = 0; i < _levelObjects.size(); ++i) _levelObjects[i]->SetActive(static_cast<int>(i) == level);
}

}  // namespace vantor
