/*
 * Shows short messages from a pool at the place of the component that asks for them.
 * ToasterHolderView::ShowToaster waits for a pooled object, hangs it under itself and hands its
 * text to ToasterView::Show, which fits it into the screen and plays its feedbacks. The holder
 * remembers the toaster it got, to hide it when it is disabled itself.
 */
#include "meta/station/ToasterView.h"

#include <algorithm>

#include "core/objects/TransformHelper.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/Layout.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"

namespace vantor {

void ToasterView::Describe(engine::TypeBuilder& type) {
  type.Class<ToasterView>("Views.UI.Meta.ToasterView")
      .Base<Component>()
      .Field("_text", &ToasterView::_text)
      .Option("Required")
      .Field("_feedbacks", &ToasterView::_feedbacks)
      .Option("Required");
}

void ToasterView::Show(std::string text) {
  Owner().SetActive(true);
  _text->SetText(std::move(text));
  // The size has to follow the new text before ClampToScreen measures the corners.
  engine::RebuildLayout(*RectTransform());
  ClampToScreen();
  _feedbacks->Stop();
  _feedbacks->Play();
}

void ToasterView::Hide() {
  _feedbacks->Stop();
  Owner().SetActive(false);
}

// Only sideways. One that is too wide begins at the left edge, if it would begin before it.
void ToasterView::ClampToScreen() {
  const auto canvas = GetInParents<engine::Canvas>();
  if (!canvas) return;
  float left = std::numeric_limits<float>::max(), right = std::numeric_limits<float>::lowest();
  engine::Vector3 corners[4];
  RectTransform()->WorldCorners(corners);
  for (const engine::Vector3& corner : corners) {
    const float x = canvas->ToScreen(corner).x;
    left = std::min(left, x);
    right = std::max(right, x);
  }
  // Pixels beyond the edge, negative on the left: with left at -30 it is -30, and with right at
  // 1110 on a canvas 1080 wide it is 30. At a scale of 2 the toaster then moves by 15 units to the
  // right or to the left.
  const float beyond = left < 0 ? left : std::max(right - canvas->PixelSize().x, 0.0f);
  const engine::Vector2 place = RectTransform()->AnchoredPosition();
  RectTransform()->SetAnchoredPosition({place.x - beyond / canvas->Scale(), place.y});
}

void ToasterHolderView::Describe(engine::TypeBuilder& type) {
  type.Class<ToasterHolderView>("Views.UI.Meta.ToasterHolderView")
      .Base<Component>()
      .Field("_toaster", &ToasterHolderView::_toaster)
      .Field("_defaultText", &ToasterHolderView::_defaultText)
      .Field("_offset", &ToasterHolderView::_offset)
      .Field("_attachToButton", &ToasterHolderView::_attachToButton)
      .Operation("Show", &ToasterHolderView::Show);
}

void ToasterHolderView::OnStart() {
  const auto button = _attachToButton ? Get<ButtonView>() : engine::Ref<ButtonView>();
  if (button) button->OnClick.Add(this, &ToasterHolderView::Show);
}
void ToasterHolderView::OnDestroy() {
  if (const auto button = Get<ButtonView>()) button->OnClick.Remove(this, &ToasterHolderView::Show);
}
void ToasterHolderView::OnDisable() {
  if (_toasterInstance) _toasterInstance->Hide();
}

engine::Task<> ToasterHolderView::ShowToaster() {
  // The holder may be destroyed during the wait, so it is checked through this reference before a
  // member is touched.
  const engine::Ref<ToasterHolderView> self(this);
  const auto object = co_await _toaster.TryGet({}, Transform().Rotation());
  const auto toaster = object ? object->Get<ToasterView>() : engine::Ref<ToasterView>();
  if (!toaster) co_return;
  if (!self || !IsActiveAndEnabled()) co_return toaster->Hide();  // it was left meanwhile
  _toasterInstance = toaster;
  toaster->Transform().SetParent(&Transform(), false);
  // The reset comes after the new parent and before the offset, which it would otherwise wipe out.
  ResetRectTransform(toaster->Transform());
  toaster->RectTransform()->SetAnchoredPosition(_offset);
  // The text is read after the wait, so a ShowText during it still decides what is said.
  toaster->Show(_defaultText);
}

}  // namespace vantor
