/*
 * Keeps a list of favourite members, each tied to one object and one row, and sizes the panel to
 * fit them. Adding and removing change the list first and then call UpdateFavoriteView, which
 * derives visibility and height from the count of rows. The toggle folds the panel without
 * touching the list.
 */
#include "devtools/inspector/FavoriteView.h"

#include <algorithm>

#include "devtools/inspector/CellTree.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorCell.h"
#include "engine/interface/Button.h"
#include "engine/interface/LayoutElement.h"
#include "engine/types/Describe.h"

namespace vantor {

void FavoriteView::Describe(engine::TypeBuilder& type) {
  type.Class<FavoriteView>("Zelkor.InGame.Editor.FavoriteView")
      .Base<Component>()
      .Field("scrollViewRectTransform", &FavoriteView::scrollViewRectTransform)
      .Field("favCellsHolder", &FavoriteView::favCellsHolder)
      .Field("favoriteToggleImgTransform", &FavoriteView::favoriteToggleImgTransform)
      .Field("_toggle", &FavoriteView::_toggle)
      .Field("maxCells", &FavoriteView::maxCells);
}

void FavoriteView::OnWake() { _toggle->onClick.Add(this, &FavoriteView::ToggleFavoriteShrink); }

// Compares the representation by address and not by name, so callers must pass the same shared one
// that was added.
std::vector<FavoriteView::Favorite>::const_iterator FavoriteView::Find(
    const ParentExposedRepresentation& representation, engine::Object* instance) const {
  return std::ranges::find_if(_favorites, [&](const Favorite& favorite) {
    return favorite.representation.Get() == &representation && favorite.instance.Get() == instance;
  });
}

void FavoriteView::AddFavorite(const engine::Ptr<ParentExposedRepresentation>& representation,
                               const engine::Ref<engine::Object>& instance) {
  // A second call for the same member and object does nothing, so rows can ask for it again
  // freely.
  if (Find(*representation, instance.Get()) != _favorites.end()) return;
  const auto cell = CellGroupInstance::CreateGenericCellFor(representation, instance, *favCellsHolder, true);
  // Without a row nothing is remembered, and a later call can try again.
  if (cell) _favorites.push_back({representation, instance, cell});
  UpdateFavoriteView();
}

void FavoriteView::RemoveFavorite(const ParentExposedRepresentation& representation, engine::Object* instance) {
  const auto favorite = Find(representation, instance);
  if (favorite == _favorites.end()) return;
  // Copied out first, since erasing the entry makes the iterator invalid.
  const auto cell = favorite->cell;
  _favorites.erase(favorite);
  if (cell) engine::Destroy(engine::Ref(&cell->Owner()));
  UpdateFavoriteView();
}

void FavoriteView::Clear() {
  // The list is emptied before the rows are destroyed, so whatever their end sets off finds no
  // entries here.
  for (const Favorite& favorite : std::exchange(_favorites, {})) {
    if (favorite.cell) engine::DestroyNow(engine::Ref(&favorite.cell->Owner()));
  }
}

int FavoriteView::GetFavoriteCount() const {
  int count = 0;
  for (const Favorite& favorite : _favorites) {
    // A command with three parameters counts as four rows.
    count += 1 + (favorite.cell ? static_cast<int>(favorite.cell->childrenCells.size()) : 0);
  }
  return count;
}

float FavoriteView::GetCalculatedFavoritescrollViewHeight() const {
  constexpr float kUnknownHeight = 156;
  const auto& row = InGameEditor::Instance()->prefabsRefs.cellPrefab;
  const float height = row ? row->RectTransform()->Size().y : 0;
  // With the fallback height, two rows give 312, and seven are cut to the five of maxCells, which
  // gives 780.
  return (height > 0 ? height : kUnknownHeight) * std::min(static_cast<float>(GetFavoriteCount()), maxCells);
}

void FavoriteView::UpdateFavoriteView() {
  // Without favourites the whole object is switched off, its toggle state kept for the next one.
  Owner().SetActive(GetFavoriteCount() > 0);
  const float height = toogle ? 0 : GetCalculatedFavoritescrollViewHeight();
  // Minimum and preferred height are set alike, so the layout has no room to choose between them.
  scrollViewRectTransform->Get<engine::LayoutElement>()->SetHeight({.minimum = height, .preferred = height});
}

void FavoriteView::ToggleFavoriteShrink() {
  toogle = !toogle;
  favoriteToggleImgTransform->SetLocalRotation(engine::Quaternion::FromEuler({0, 0, toogle ? 90.f : 0.f}));
  UpdateFavoriteView();
}

}  // namespace vantor
