/*
 * Fills a row with the player's perks and builds it anew when the perks in the loadout change. For
 * each perk the holder makes a PerkView from its prefab. Init sets the hint and the stars and
 * starts loading the icon, and the view stays hidden until that load has ended.
 */
#include "screens/hud/ActivePerksHolderView.h"

#include "assets/address/AddressableAssetExtensions.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutElement.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

void PerkView::Describe(engine::TypeBuilder& type) {
  type.Class<PerkView>()
      .Base<Component>()
      .Field("_icon", &PerkView::_icon)
      .Option("Required")
      .Field("_hint", &PerkView::_hint)
      .Field("_layoutElement", &PerkView::_layoutElement)
      .Option("Required")
      .Field("_canvasGroup", &PerkView::_canvasGroup)
      .Option("Required")
      .Field("_appearanceFeedback", &PerkView::_appearanceFeedback)
      .Field("_stars", &PerkView::_stars);
}

void PerkView::Init(const PerkConfigDTO& perkConfig, int level) {
  if (_hint) _hint->SetText(perkConfig.description);
  LoadIcon(perkConfig.iconId).Forget();
  // Lit from the front: level 2 with three stars lights the first two. A level above the number of
  // stars lights them all.
  for (size_t i = 0; i < _stars.size(); ++i) _stars[i]->SetActive(static_cast<int>(i) < level);
}

void PerkView::ChangeVisibility(bool visible) {
  // A hidden view also leaves the layout, so it holds no gap open in the row.
  _layoutElement->SetIgnoresLayout(!visible);
  _canvasGroup->SetVisible(visible);
  if (visible && _appearanceFeedback) _appearanceFeedback->Play();
}

engine::Task<> PerkView::LoadIcon(std::string address) {
  // The view can be destroyed while the icon loads, for example when the row is rebuilt. This
  // reference is then empty, and the object isn't touched after the wait.
  const engine::Ref<PerkView> self(this);
  _icon->SetSprite({});
  ChangeVisibility(false);
  co_await engine::Settled(SetSpriteFromAddressAsync(_icon, std::move(address)));
  if (self) ChangeVisibility(true);
}

void ActivePerksHolderView::Describe(engine::TypeBuilder& type) {
  type.Class<ActivePerksHolderView>()
      .Base<Component>()
      .Field("_perksParent", &ActivePerksHolderView::_perksParent)
      .Option("Required")
      .Field("_perksCanvasGroup", &ActivePerksHolderView::_perksCanvasGroup)
      .Option("Required")
      .Field("_prefab", &ActivePerksHolderView::_prefab)
      .Option("Required");
}

void ActivePerksHolderView::OnEnable() {
  _loadoutService->OnLoadoutChanged.Add(this, &ActivePerksHolderView::OnLoadoutChanged);
}
void ActivePerksHolderView::OnDisable() {
  _loadoutService->OnLoadoutChanged.Remove(this, &ActivePerksHolderView::OnLoadoutChanged);
}
void ActivePerksHolderView::OnLoadoutChanged(ELoadoutMask mask) {
  // The mask may name several parts of the loadout. The row is rebuilt only if perks are among
  // them.
  if (Has(mask, ELoadoutMask::PERK)) RecreatePerks();
}

void ActivePerksHolderView::RecreatePerks() {
  const std::vector<const PerkConfigDTO*> perks = _loadoutService->GetPerks(false);
  // Walks over a copy, because destroying a child at once changes the list of children. Whatever
  // else stands under this parent goes too.
  for (engine::Transform* old : std::vector(_perksParent->Children())) engine::DestroyNow(engine::Ref(&old->Owner()));
  _perksCanvasGroup->SetAlpha(perks.empty() ? 0 : 1);
  for (const PerkConfigDTO* perk : perks) {
    // Init runs right after the view is made, so the prefab's own icon and stars aren't left
    // standing.
    engine::SceneObject::Instantiate(*_prefab, _perksParent.Get())
        ->Init(*perk, _upgradeService->GetEntityLevel(perk->id).current);
  }
}

}  // namespace vantor
