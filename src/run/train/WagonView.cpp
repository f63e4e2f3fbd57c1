/*
 * Describes the parts of a wagon's template and plays its reactions: celebrating, nodding and
 * being selected. Only the collider and the railway follower are marked as required; a reaction
 * whose feedback isn't set is skipped, so a template can do without it.
 */
#include "run/train/WagonView.h"

#include "engine/collision/Collider.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/picture/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/look/EntityMaterialReplacer.h"

namespace vantor {

void WagonView::Describe(engine::TypeBuilder& type) {
  type.Class<WagonView>()
      .Base<Component>()
      .Requires<vantor::EntityWagonView>()
      .Field("Collider", &WagonView::_collider)
      .Option("Required")
      .Field("_railwayFollower", &WagonView::_railwayFollower)
      .Option("Required")
      .Field("_vfxRoot", &WagonView::_vfxRoot)
      .Field("_selectionFeedback", &WagonView::_selectionFeedback)
      .Field("_celebrationFeedback", &WagonView::_celebrationFeedback)
      .Field("_celebrationMaterial", &WagonView::_celebrationMaterial)
      .Field("_nodFeedback", &WagonView::_nodFeedback)
      .Field("_frontCoupling", &WagonView::_frontCoupling)
      .Field("_backCoupling", &WagonView::_backCoupling)
      .Field("_isLocomotive", &WagonView::_isLocomotive);
}

void WagonView::Celebrate() {
  if (_celebrationFeedback) _celebrationFeedback->Play();
  // The replacer is looked for up the parents, where several wagons may share it, so the wagon's
  // own object goes along with the material.
  const auto look = GetInParents<EntityMaterialReplacer>();
  if (look && _celebrationMaterial) {
    look->SetMaterial(_celebrationMaterial, EntityMaterialLayer::Damage, engine::Ref(&Owner()));
  }
}

void WagonView::Nod() {
  if (_nodFeedback) _nodFeedback->Play();
}

void WagonView::MarkAsSelected(bool isSelected) {
  if (!_selectionFeedback) return;
  // One feedback serves both ways, played in one direction for selecting and in the other for
  // deselecting. The direction has to be set before it plays.
  _selectionFeedback->SetDirection(isSelected ? engine::FeedbackDirection::TopToBottom
                                              : engine::FeedbackDirection::BottomToTop);
  _selectionFeedback->Play();
}

}  // namespace vantor
