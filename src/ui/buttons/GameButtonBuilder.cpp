/*
 * Collects the text, icon, ad sign and styles of a button through setters that return the builder,
 * so that calls can be chained. Nothing is applied here; GameButton::ApplyBuilder reads the
 * result.
 */
#include "ui/buttons/GameButtonBuilder.h"

#include <algorithm>

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void GameButtonBuilder::Describe(TypeBuilder& type) {
  type.Class<GameButtonBuilder>("Game.Core.Components.GameButtonBuilder")
      .Field("_text", &GameButtonBuilder::_text)
      .Field("_icon", &GameButtonBuilder::_icon)
      .Field("_isAd", &GameButtonBuilder::_isAd)
      .Field("_styles", &GameButtonBuilder::_styles);
}

GameButtonBuilder& GameButtonBuilder::Text(std::string text) {
  _text = std::move(text);
  return *this;
}
GameButtonBuilder& GameButtonBuilder::Icon(SpriteSource icon) {
  _icon = std::move(icon);
  return *this;
}
GameButtonBuilder& GameButtonBuilder::IsAd(bool isAd) {
  _isAd = isAd;
  return *this;
}

GameButtonBuilder& GameButtonBuilder::Style(const Ptr<vantor::Style>& style) {
  if (!style) return *this;
  // A style takes the place of an earlier one of its category, so two from one category leave one
  // entry, the later. Null entries are passed over, since the list can also be filled through its
  // described field.
  const auto place = std::ranges::find_if(
      _styles, [&](const Ptr<vantor::Style>& each) { return each && each->Category() == style->Category(); });
  place != _styles.end() ? void(*place = style) : _styles.push_back(style);
  return *this;
}

GameButtonBuilder& GameButtonBuilder::Style(const std::string& address) {
  if (!address.empty() && std::ranges::find(_addressableStyles, address) == _addressableStyles.end()) {
    _addressableStyles.push_back(address);
  }
  return *this;
}

}  // namespace vantor
