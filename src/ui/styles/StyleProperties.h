/*
 * Holds the settings that a style can be made of, with the values they have when data doesn't
 * mention them. A class passes itself and the component types it is meant for to StyleProperty,
 * and overrides Apply to write its fields into one component. A new kind of setting needs both,
 * plus a Describe that names its fields.
 */
#pragma once

#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutElement.h"
#include "engine/interface/MeshEffects.h"
#include "engine/interface/RoundedImage.h"
#include "ui/styles/AStyleProperty.h"
#include "ui/styles/UISkew.h"

// What styles can set.
namespace vantor {

class AlphaStyleProperty
    : public StyleProperty<AlphaStyleProperty, engine::Graphic, engine::Label, engine::CanvasGroup> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  float _alpha = 1;
};

class ColorStyleProperty : public StyleProperty<ColorStyleProperty, engine::Graphic, engine::Label> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  engine::Color _color = engine::kWhite;
};

// Sizes below 0 leave the element's as they are.
class LayoutElementProperty : public StyleProperty<LayoutElementProperty, engine::LayoutElement> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  // Written in every case, so a property that just gives sizes also puts the element back into the
  // layout.
  bool _ignoreLayout = false;
  // 0 is a real size and can't mark a missing one, hence -1.
  float _minWidth = -1, _minHeight = -1, _preferredWidth = -1, _preferredHeight = -1;
  float _flexibleWidth = -1, _flexibleHeight = -1;
  int _layoutPriority = 1;
};

class FontSizeStyleProperty : public StyleProperty<FontSizeStyleProperty, engine::Label> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  bool _autoSize = false;
  // _size counts with _autoSize off, the other two with it on. If data leaves out one that its
  // mode uses, 0 is written.
  float _size = 0, _minSize = 0, _maxSize = 0;
};

class CornersStyleProperty : public StyleProperty<CornersStyleProperty, engine::RoundedImage> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  float _radius = 0;
};

class ShadowColorStyleProperty : public StyleProperty<ShadowColorStyleProperty, engine::Shadow> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  engine::Color _color = engine::kBlack;
};

// Also switches the image's object on, or off when there is no sprite.
class SpriteStyleProperty : public StyleProperty<SpriteStyleProperty, engine::Image> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  engine::Ptr<engine::Sprite> _sprite;
};

class UIGradientColorsStyleProperty : public StyleProperty<UIGradientColorsStyleProperty, engine::GradientEffect> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  // Works channel by channel: red (1, 0, 0) times green (0, 1, 0) gives black, and white times
  // green gives green.
  engine::Color Final(engine::Color color) const { return _hasMultipliedColor ? color * _multipliedColor : color; }

  // Decides which of the fields below are used: the linear pair, the four corners or the gradient.
  engine::GradientKind _GradientType = engine::GradientKind::Linear;
  engine::Color _linearColor1{1, 0.92156863f, 0.015686275f, 1}, _linearColor2{1, 0, 0, 1};
  // Clockwise from the upper left, the defaults are red, yellow, green and blue.
  engine::Color _cornerColorUpperLeft{1, 0, 0, 1}, _cornerColorUpperRight{1, 0.92156863f, 0.015686275f, 1};
  engine::Color _cornerColorLowerRight{0, 1, 0, 1}, _cornerColorLowerLeft{0, 0, 1, 1};
  engine::Gradient _linearGradient;
  bool _hasMultipliedColor = false;  // not for ComplexLinear
  engine::Color _multipliedColor = engine::kWhite;
};

class SkewStyleProperty : public StyleProperty<SkewStyleProperty, UISkew> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Apply(engine::Component* component) const override;

 private:
  // FourCorners makes Apply use _skewCorners; with another type it uses _skew.
  SkewType _type = SkewType::Horisontal;
  SkewMode _mode = SkewMode::Absolute;
  float _skew = 0;
  FourCornersSkew _skewCorners;
};

}  // namespace vantor
