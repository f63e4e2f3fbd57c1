/*
 * Checks that properties change what they are made for and leave the rest of a component alone.
 * The tests put components on a test screen, read a property from a short JSON text over its
 * defaults and apply it, so a text names just the fields that matter. Nothing here goes through a
 * Style or a Stylizer.
 */
#include "ui/styles/StyleProperties.h"

#include <gtest/gtest.h>

#include "engine/interface/Testing.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using namespace engine;

template <class T>
void Apply(const std::string& json, Component& component) {
  T property;
  FromJsonOver(json, property);
  property.Apply(&component);
}

struct StylePropertiesTest : testing::Test {
  template <class T>
  T& Add() {
    return test.Add<T>("part", {0, 0, 200, 50});
  }
  TestScreen test;
};

TEST_F(StylePropertiesTest, ChangeWhatTheyKnowAndNothingElse) {
  auto& image = Add<Image>();
  auto& group = image.Owner().Add<CanvasGroup>();
  image.SetColor({1, 0.5f, 0, 1});
  Apply<AlphaStyleProperty>(R"({"_alpha": 0.25})", image);
  Apply<AlphaStyleProperty>(R"({"_alpha": 0.5})", group);
  EXPECT_EQ(image.Color(), (Color{1, 0.5f, 0, 0.25f}));
  EXPECT_EQ(group.Alpha(), 0.5f);
  // Neither this property nor the next fits its component, so the casts fail and nothing is
  // written.
  Apply<ColorStyleProperty>(R"({"_color": "#0000FF"})", group);
  Apply<CornersStyleProperty>(R"({"_radius": 9})", image);
  EXPECT_EQ(ColorStyleProperty().Clone()->Kind().ShortName(), "ColorStyleProperty");

  // With its defaults the property has no sprite, which switches the object off.
  SpriteStyleProperty().Apply(&image);
  EXPECT_FALSE(image.Owner().IsActive());

  auto& shadow = image.Owner().Add<Outline>();
  Apply<ShadowColorStyleProperty>(R"({"_color": "#FF0000"})", shadow);
  EXPECT_EQ(shadow.Color(), (Color{1, 0, 0, 1}));
}

TEST_F(StylePropertiesTest, SizesThatArentGivenStay) {
  auto& element = Add<LayoutElement>();
  element.SetWidth({10, 20, 30});
  // The 0 counts as given and replaces the 20, while the widths left out are -1 and keep the 10
  // and the 30.
  Apply<LayoutElementProperty>(R"({"_preferredWidth": 0, "_minHeight": 7, "_ignoreLayout": true})", element);
  EXPECT_EQ(element.Width(), (LayoutSize{10, 0, 30}));
  EXPECT_EQ(element.Height(), (LayoutSize{7, -1, -1}));
  EXPECT_TRUE(element.IgnoresLayout());

  auto& label = Add<Label>();
  label.SetFontSize(33);
  // _size is given too but has no say while _autoSize is on, so the 33 stays.
  Apply<FontSizeStyleProperty>(R"({"_autoSize": true, "_size": 50, "_minSize": 10, "_maxSize": 60})", label);
  EXPECT_TRUE(label.Style().bestFit);
  EXPECT_EQ(label.Style().size, 33);
  EXPECT_EQ(label.Style().maximumSize, 60);
  Apply<FontSizeStyleProperty>(R"({"_size": 50})", label);
  EXPECT_FALSE(label.Style().bestFit);
  EXPECT_EQ(label.Style().size, 50);
}

TEST_F(StylePropertiesTest, GradientsAreMultiplied) {
  auto& effect = Add<Image>().Owner().Add<GradientEffect>();
  Apply<UIGradientColorsStyleProperty>(R"({"_linearColor1": "#FFFFFF", "_linearColor2": "#FF0000",
                                            "_hasMultipliedColor": true, "_multipliedColor": "#00FF00"})",
                                       effect);
  // White times green is green, and red times green leaves no color, which is black.
  EXPECT_EQ(effect.First(), (Color{0, 1, 0, 1}));
  EXPECT_EQ(effect.Second(), (Color{0, 0, 0, 1}));
}

TEST_F(StylePropertiesTest, SkewsSetTheirOwnValues) {
  auto& skew = Add<Image>().Owner().Add<UISkew>();
  Apply<SkewStyleProperty>(R"({"_skew": 3})", skew);
  // The 5 is not written for FourCorners, so the 3 of the first call stays.
  Apply<SkewStyleProperty>(R"({"_type": "FourCorners", "_skew": 5, "_skewCorners": {"topRight": [10, 0]}})", skew);
  EXPECT_EQ(skew.Skew(), 3);
  EXPECT_EQ(skew.SkewCorners().topRight, (Vector2{10, 0}));
}

}  // namespace
}  // namespace vantor
