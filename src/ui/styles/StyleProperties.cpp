/*
 * Writes the values of a style into the components of a widget, with one small class for each kind
 * of value. Describe binds the fields to the names under which data gives them, and Apply casts
 * the component it gets to the type it can change. A component of another type, or null, fails the
 * cast and stays as it is. Nothing here remembers the old values, so going back means applying
 * another style.
 */
#include "ui/styles/StyleProperties.h"

#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void AlphaStyleProperty::Describe(TypeBuilder& type) {
  type.Class<AlphaStyleProperty>("Game.Core.Styles.AlphaStyleProperty")
      .Base<AStyleProperty>()
      .Field("_alpha", &AlphaStyleProperty::_alpha);
}

// Two casts, because a CanvasGroup is reached through another type than a Graphic. On an image of
// color (1, 0.5, 0, 1), an alpha of 0.25 gives (1, 0.5, 0, 0.25).
void AlphaStyleProperty::Apply(Component* component) const {
  if (auto* graphic = dynamic_cast<Graphic*>(component)) graphic->SetAlpha(_alpha);
  if (auto* group = dynamic_cast<CanvasGroup*>(component)) group->SetAlpha(_alpha);
}

void ColorStyleProperty::Describe(TypeBuilder& type) {
  type.Class<ColorStyleProperty>("Game.Core.Styles.ColorStyleProperty")
      .Base<AStyleProperty>()
      .Field("_color", &ColorStyleProperty::_color);
}

void ColorStyleProperty::Apply(Component* component) const {
  if (auto* graphic = dynamic_cast<Graphic*>(component)) graphic->SetColor(_color);
}

void LayoutElementProperty::Describe(TypeBuilder& type) {
  type.Class<LayoutElementProperty>("Game.Core.Styles.LayoutElementProperty")
      .Base<AStyleProperty>()
      .Field("_ignoreLayout", &LayoutElementProperty::_ignoreLayout)
      .Field("_minWidth", &LayoutElementProperty::_minWidth)
      .Field("_minHeight", &LayoutElementProperty::_minHeight)
      .Field("_preferredWidth", &LayoutElementProperty::_preferredWidth)
      .Field("_preferredHeight", &LayoutElementProperty::_preferredHeight)
      .Field("_flexibleWidth", &LayoutElementProperty::_flexibleWidth)
      .Field("_flexibleHeight", &LayoutElementProperty::_flexibleHeight)
      .Field("_layoutPriority", &LayoutElementProperty::_layoutPriority);
}

void LayoutElementProperty::Apply(Component* component) const {
  auto* element = dynamic_cast<LayoutElement*>(component);
  if (element == nullptr) return;
  // 0 is a size like any other; a negative number means not given. With a width of {10, 20, 30}
  // and just _preferredWidth given as 0, the result is {10, 0, 30}.
  const auto given = [](float size, float present) { return size >= 0 ? size : present; };
  const auto merged = [&](const LayoutSize& size, float minimum, float preferred, float flexible) {
    return LayoutSize{given(minimum, size.minimum), given(preferred, size.preferred), given(flexible, size.flexible)};
  };
  // Unlike the sizes, this and the priority have no value that means not given, so they are
  // written each time.
  element->SetIgnoresLayout(_ignoreLayout);
  // The present sizes fill the gaps, so a size left by an earlier style stays too.
  element->SetWidth(merged(element->Width(), _minWidth, _preferredWidth, _flexibleWidth));
  element->SetHeight(merged(element->Height(), _minHeight, _preferredHeight, _flexibleHeight));
  element->SetLayoutPriority(_layoutPriority);
}

void FontSizeStyleProperty::Describe(TypeBuilder& type) {
  type.Class<FontSizeStyleProperty>("Game.Core.Styles.FontSizeStyleProperty")
      .Base<AStyleProperty>()
      .Field("_autoSize", &FontSizeStyleProperty::_autoSize)
      .Field("_size", &FontSizeStyleProperty::_size)
      .Field("_minSize", &FontSizeStyleProperty::_minSize)
      .Field("_maxSize", &FontSizeStyleProperty::_maxSize);
}

void FontSizeStyleProperty::Apply(Component* component) const {
  auto* label = dynamic_cast<Label*>(component);
  if (label == nullptr) return;
  // A changed copy goes back as a whole, which keeps the rest of the label's text style.
  TextStyle style = label->Style();
  style.bestFit = _autoSize;
  // Just the numbers of the chosen mode are written. With _autoSize on and a _size of 50, a label
  // of size 33 keeps its 33 and gets the two limits.
  if (_autoSize) {
    style.minimumSize = _minSize;
    style.maximumSize = _maxSize;
  } else {
    style.size = _size;
  }
  label->SetStyle(style);
}

void CornersStyleProperty::Describe(TypeBuilder& type) {
  type.Class<CornersStyleProperty>("Game.Core.Styles.CornersStyleProperty")
      .Base<AStyleProperty>()
      .Field("_radius", &CornersStyleProperty::_radius);
}

void CornersStyleProperty::Apply(Component* component) const {
  if (auto* image = dynamic_cast<RoundedImage*>(component)) image->SetRadius(_radius);
}

void ShadowColorStyleProperty::Describe(TypeBuilder& type) {
  type.Class<ShadowColorStyleProperty>("Game.Core.Styles.ShadowColorStyleProperty")
      .Base<AStyleProperty>()
      .Field("_color", &ShadowColorStyleProperty::_color);
}

// The cast also takes classes derived from Shadow, such as Outline.
void ShadowColorStyleProperty::Apply(Component* component) const {
  if (auto* shadow = dynamic_cast<Shadow*>(component)) shadow->SetColor(_color);
}

void SpriteStyleProperty::Describe(TypeBuilder& type) {
  type.Class<SpriteStyleProperty>("Game.Core.Styles.SpriteStyleProperty")
      .Base<AStyleProperty>()
      .Field("_sprite", &SpriteStyleProperty::_sprite);
}

void SpriteStyleProperty::Apply(Component* component) const {
  auto* image = dynamic_cast<Image*>(component);
  if (image == nullptr) return;
  image->SetSprite(_sprite);
  // Comes after the sprite, so the object appears with the new one already in place. Switching it
  // on can make a Stylizer apply its styles again in the middle of a pass, which Stylizer::Apply
  // allows for.
  image->Owner().SetActive(static_cast<bool>(_sprite));
}

void UIGradientColorsStyleProperty::Describe(TypeBuilder& type) {
  using Self = UIGradientColorsStyleProperty;
  type.Class<Self>("Game.Core.Styles.UIGradientColorsStyleProperty")
      .Base<AStyleProperty>()
      .Field("_GradientType", &Self::_GradientType)
      .Field("_linearColor1", &Self::_linearColor1)
      .Field("_linearColor2", &Self::_linearColor2)
      .Field("_cornerColorUpperLeft", &Self::_cornerColorUpperLeft)
      .Field("_cornerColorUpperRight", &Self::_cornerColorUpperRight)
      .Field("_cornerColorLowerRight", &Self::_cornerColorLowerRight)
      .Field("_cornerColorLowerLeft", &Self::_cornerColorLowerLeft)
      .Field("_linearGradient", &Self::_linearGradient)
      .Field("_hasMultipliedColor", &Self::_hasMultipliedColor)
      .Field("_multipliedColor", &Self::_multipliedColor);
}

void UIGradientColorsStyleProperty::Apply(Component* component) const {
  auto* effect = dynamic_cast<GradientEffect*>(component);
  if (effect == nullptr) return;
  effect->SetKind(_GradientType);
  // Just the colors of the chosen kind are handed over; the fields for the other kinds are not
  // read.
  switch (_GradientType) {
    case GradientKind::Linear:
      return effect->SetColors(Final(_linearColor1), Final(_linearColor2));
    case GradientKind::Corner:
      return effect->SetCorners(Final(_cornerColorUpperLeft), Final(_cornerColorUpperRight),
                                Final(_cornerColorLowerRight), Final(_cornerColorLowerLeft));
    case GradientKind::ComplexLinear:
      // The gradient goes in as it is, because Final works on single colors.
      return effect->SetGradient(_linearGradient);
  }
}

void SkewStyleProperty::Describe(TypeBuilder& type) {
  type.Class<SkewStyleProperty>("Game.Core.Styles.SkewStyleProperty")
      .Base<AStyleProperty>()
      .Field("_type", &SkewStyleProperty::_type)
      .Field("_mode", &SkewStyleProperty::_mode)
      .Field("_skew", &SkewStyleProperty::_skew)
      .Field("_skewCorners", &SkewStyleProperty::_skewCorners);
}

void SkewStyleProperty::Apply(Component* component) const {
  auto* skew = dynamic_cast<UISkew*>(component);
  if (skew == nullptr) return;
  skew->SetType(_type);
  skew->SetMode(_mode);
  // Either the corners or the single number is written. A component with a skew of 3 still has it
  // after a FourCorners property whose _skew is 5.
  _type == SkewType::FourCorners ? skew->SetSkewCorners(_skewCorners) : skew->SetSkew(_skew);
}

}  // namespace vantor
