#pragma once

#include "devtools/inspector/ExposedRepresentation.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
}

namespace vantor {

class InGameEditorCell;

// Second rows of the members that a developer marked. They stay on the screen when the editor is put away.
class FavoriteView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void AddFavorite(const engine::Ptr<ParentExposedRepresentation>& representation,
                   const engine::Ref<engine::Object>& instance);
  void RemoveFavorite(const ParentExposedRepresentation& representation, engine::Object* instance);
  void Clear();

  // In rows: that of a command and one for each of its parameters.
  int GetFavoriteCount() const;
  // It is as high as its rows, but for a limit, and goes with the last one.
  void UpdateFavoriteView();
  void ToggleFavoriteShrink();
  float GetCalculatedFavoritescrollViewHeight() const;

  void OnWake() override;

 private:
  struct Favorite {
    engine::Ptr<ParentExposedRepresentation> representation;
    engine::Ref<engine::Object> instance;
    engine::Ref<InGameEditorCell> cell;
  };
  std::vector<Favorite>::const_iterator Find(const ParentExposedRepresentation& representation,
                                             engine::Object* instance) const;

  engine::Ref<engine::RectTransform> scrollViewRectTransform, favCellsHolder, favoriteToggleImgTransform;
  engine::Ref<engine::Button> _toggle;
  float maxCells = 5;
  bool toogle = false;  // whether only its head is seen
  std::vector<Favorite> _favorites;
};

}  // namespace vantor
