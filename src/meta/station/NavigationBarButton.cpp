/*
 * Keeps the state of one button in the bar and passes it on to its pictures. The setters touch the
 * pictures just when a flag changes, so OnStart has to show the starting state by itself. While
 * the component is enabled, clicks of the button view go out again as one of two events, chosen by
 * the lock.
 */
#include "meta/station/NavigationBarButton.h"

#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"
#include "ui/images/ADualStateView.h"

namespace vantor {

// The state view is required because UpdateActivity uses it unchecked. The icons and the amount
// text may be left out, as they are tested before use.
void NavigationBarButton::Describe(engine::TypeBuilder& type) {
  type.Class<NavigationBarButton>("Views.UI.Meta.NavigationBarButton")
      .Base<Component>()
      .Field("_pageType", &NavigationBarButton::_pageType)
      .Field("_buttonView", &NavigationBarButton::_buttonView)
      .Field("_attentionIcon", &NavigationBarButton::_attentionIcon)
      .Field("_newIcon", &NavigationBarButton::_newIcon)
      .Field("_selectedUnselected", &NavigationBarButton::_selectedUnselected)
      .Option("Required")
      .Field("_locked", &NavigationBarButton::_locked)
      .Field("_isSelected", &NavigationBarButton::_isSelected)
      .Field("_hasAttention", &NavigationBarButton::_hasAttention)
      .Field("_hasNew", &NavigationBarButton::_hasNew)
      .Field("_amountText", &NavigationBarButton::_amountText);
}

void NavigationBarButton::OnStart() {
  // The flags can be set through the described fields, which no setter notices, so the first
  // display is forced.
  UpdateActivity(true);
  UpdateAttentions();
}

void NavigationBarButton::OnEnable() {
  // The reference that is found is kept, so later enablings don't search again.
  if (!_buttonView) _buttonView = Get<ButtonView>();
  _clicks = _buttonView->OnClick.Subscribe(this, &NavigationBarButton::Clicked);
}

void NavigationBarButton::SetIsTabSelected(bool selected) {
  // The exchange gives back the old value: true after true changes nothing, true after false
  // updates the view.
  if (std::exchange(_isSelected, selected) != selected) UpdateActivity(false);
}
void NavigationBarButton::SetHasAttention(bool hasAttention) {
  if (std::exchange(_hasAttention, hasAttention) != hasAttention) UpdateAttentions();
}
void NavigationBarButton::SetHasNew(bool hasNew) {
  if (std::exchange(_hasNew, hasNew) != hasNew) UpdateAttentions();
}
void NavigationBarButton::SetAmount(int amount) {
  if (_amountText) _amountText->SetText(std::to_string(amount));
}

void NavigationBarButton::UpdateActivity(bool forced) { _selectedUnselected->Set(_isSelected, forced); }
void NavigationBarButton::UpdateAttentions() {
  if (_newIcon) _newIcon->SetActive(_hasNew);
  // The attention flag is kept while the new mark hides it, so its icon comes back once nothing is
  // new.
  if (_attentionIcon) _attentionIcon->SetActive(_hasAttention && !_hasNew);
}

}  // namespace vantor
