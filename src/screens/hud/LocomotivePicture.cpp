/*
 * Swaps the sprite of the Image beside it for one that fits the player's wagons. The sprite found
 * on waking is kept as the fallback, so OnWake has to come before the first UpdateVisual. Enabling
 * and each upgrade event work the picture out anew from the loadout.
 */
#include "screens/hud/LocomotivePicture.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/interface/Image.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

void LocomotivePicture::Look::Describe(engine::TypeBuilder& type) {
  type.Class<Look>("vantor.LocomotivePicture.Look").Field("wagonId", &Look::wagonId).Field("sprite", &Look::sprite);
}

void LocomotivePicture::Describe(engine::TypeBuilder& type) {
  type.Class<LocomotivePicture>().Base<Component>().Requires<engine::Image>().Field("_looks",
                                                                                    &LocomotivePicture::_looks);
}

void LocomotivePicture::OnWake() { _bluebell = Get<engine::Image>()->Sprite(); }

void LocomotivePicture::OnEnable() {
  _subscriptions.Subscribe(this, &LocomotivePicture::OnUpgradesChanged);
  UpdateVisual();
}

void LocomotivePicture::UpdateVisual() {
  // Starts from the kept sprite and not from the one shown, or an earlier look would stay once no
  // wagon matches.
  engine::Ptr<engine::Sprite> sprite = _bluebell;
  if (const auto loadout = TryGetService<LoadoutService>()) {
    for (const WagonConfigDTO* wagon : loadout->GetWagons(true)) {
      const auto look = std::ranges::find(_looks, wagon->id, &Look::wagonId);
      // If several wagons have a look, the last one in the loadout's order wins.
      if (look != _looks.end()) sprite = look->sprite;
    }
  }
  Get<engine::Image>()->SetSprite(sprite);
}

}  // namespace vantor
