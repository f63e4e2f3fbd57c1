/*
 * Tells what lies under a point of the screen and brings labels to one font size. Both questions
 * about the pointer go through the hits of the event system.
 */
#include "core/objects/UIHelper.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Label.h"

namespace vantor {

bool IsPointerOverUI(engine::Vector2 screenPosition) {
  return !engine::EventSystem::Current().FindAt(screenPosition).empty();
}

void SyncTextSizes(std::span<const engine::Ref<engine::Label>> texts) {
  if (texts.size() < 2) return;
  float maximum = 0, common = std::numeric_limits<float>::max();
  for (const auto& text : texts) {
    if (text) maximum = std::max(maximum, text->Style().maximumSize);
  }
  engine::TextLayout layout;
  for (const auto& text : texts) {
    if (!text) continue;
    // Each text is tried in a separate layout with the shared maximum, so the labels stay
    // untouched until the smallest fitting size is known.
    engine::TextStyle style = text->Arranged().Style();  // which knows the pictures in the text
    style.bestFit = true;
    style.maximumSize = maximum;
    layout.Set(text->Text(), style);
    layout.Arrange(text->RectTransform()->Rect());
    common = std::min(common, layout.FontSize());
  }
  for (const auto& text : texts) {
    // A label that already has the common size is not set again.
    if (!text || (!text->Style().bestFit && text->Style().size == common)) continue;
    engine::TextStyle style = text->Style();
    // Otherwise the label would go on choosing a size of its own.
    style.bestFit = false;
    style.size = common;
    text->SetStyle(style);
  }
}

bool IsTouchOverUIObject() {
  const auto hits = engine::EventSystem::Current().FindAt(engine::Input::Current().CurrentPointer().position);
  // Looks through all the hits, as the button may be covered.
  return std::ranges::any_of(hits, [](const engine::PointerHit& hit) {
    return hit.object && hit.object->IsActiveSelf() && hit.object->Get<engine::Button>();
  });
}

}  // namespace vantor
