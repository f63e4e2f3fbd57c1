#pragma once

#include "engine/interface/Graphic.h"
#include "engine/interface/Layout.h"
#include "engine/text/FontMaterial.h"
#include "engine/text/TextLayout.h"

namespace engine {

class Camera;

// Shows a text in its rectangle, with the tags of RichText; a sprite tag names a sprite by its id or address. Colour
// and alpha are the graphic's; those of the style don't count.
class Label : public Graphic, public ILayoutElement {
 public:
  static void Describe(TypeBuilder& type);

  const std::string& Text() const noexcept { return _text; }
  void SetText(std::string text);
  const TextStyle& Style() const noexcept { return _style; }
  void SetStyle(const TextStyle& style);
  void SetFontSize(float size);
  void SetMaximumVisibleCharacters(int count);
  // Outline, shadow and the colour of the faces; none for plain letters.
  const Ptr<engine::FontMaterial>& FontMaterial() const noexcept { return _fontMaterial; }
  void SetFontMaterial(Ptr<engine::FontMaterial> material);

  // The text as it lies in the rectangle now: its font size, lines, letters and links. Works without a screen.
  const TextLayout& Arranged() const;
  float FontSize() const { return Arranged().FontSize(); }
  // The id of the link at a point of the screen, seen with a camera or on an overlay; empty when there's none.
  std::string LinkAt(Vector2 point, const Camera* camera = nullptr) const;
  // The room that it takes when lines may be this long.
  Vector2 PreferredSize(float width = std::numeric_limits<float>::infinity()) const;

  void CalculateLayout(Axis axis) override;
  LayoutSize GetLayoutSize(Axis axis) const override { return _sizes[static_cast<int>(axis)]; }

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  void TextChanged();
  void SetUpLayout() const;

  std::string _text;
  TextStyle _style;
  Ptr<engine::FontMaterial> _fontMaterial;
  mutable TextLayout _layout;
  LayoutSize _sizes[2];
};

}  // namespace engine
