/*
 * Shows text with letters from glyph pages and sprites in between. Setters only mark what is out
 * of date: the mesh alone, or the layout as well when the size of the text may change. Whoever
 * needs the arranged text, be it for drawing, links or sizes, first hands the current text and
 * style to the one layout object through SetUpLayout.
 */
#include "engine/interface/Label.h"

#include "engine/base/App.h"
#include "engine/content/Content.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/GraphicMesh.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/TextDrawing.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

class SpritesOfContent final : public TextSprites {
 public:
  static const SpritesOfContent& Current() { return App::Current().Static<SpritesOfContent>(); }
  static Ptr<Sprite> Find(std::string_view name) { return Content::Current().Load<Sprite>(name); }
  // Width by height, so 64 x 32 gives 2; a sprite that isn't found or has no height gives 0.
  float AspectOf(std::string_view name) const override {
    const Ptr<Sprite> sprite = Find(name);
    return sprite && sprite->Size().y > 0 ? sprite->Size().x / sprite->Size().y : 0;
  }
};

// One material, kept by the App, serves all labels that have none of their own.
const FontMaterial& PlainLetters() {
  struct Holder {
    Ptr<FontMaterial> material = New<FontMaterial>();
  };
  return *App::Current().Static<Holder>().material;
}

// Texts that change often mostly keep their number of letters, or nearly: with some room to spare, the triangles behind
// them stay where they are.
constexpr size_t kSpareLetters = 4;

// Fills up with empty letters to a multiple of 16 vertices: 5 letters have 20 and get 3 empty
// ones, which makes 32. The vertices counted must come in fours, or the loop would step past every
// multiple.
void AddSpare(GraphicMesh& mesh, size_t firstVertex) {
  while ((mesh.vertices.size() - firstVertex) % (4 * kSpareLetters) != 0) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    // The four corners are equal, so the triangles have no area and nothing is seen of them.
    mesh.vertices.resize(first + 4, InterfaceVertex{.color = 0});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
  }
}

}  // namespace

void Label::Describe(TypeBuilder& type) {
  type.Class<Label>()
      .Base<Graphic>()
      .Field("text", &Label::_text)
      .Field("style", &Label::_style)
      .Field("fontMaterial", &Label::_fontMaterial)
      .Operation("SetText", &Label::SetText, {"text"})
      .AfterRead(&Label::TextChanged);
}

void Label::TextChanged() {
  MarkChanged();
  MarkForLayout(*this);
}

void Label::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  TextChanged();
}

void Label::SetStyle(const TextStyle& style) {
  _style = style;
  TextChanged();
}

void Label::SetFontSize(float size) {
  if (size == _style.size) return;
  _style.size = size;
  TextChanged();
}

void Label::SetMaximumVisibleCharacters(int count) {
  if (count == _style.maximumVisibleCharacters) return;
  _style.maximumVisibleCharacters = count;
  // Hiding letters marks no new layout: the label keeps its size while its text appears letter by
  // letter.
  MarkChanged();
}

void Label::SetFontMaterial(Ptr<engine::FontMaterial> material) {
  if (material == _fontMaterial) return;
  _fontMaterial = std::move(material);
  MarkChanged();
}

void Label::SetUpLayout() const {
  TextStyle style = _style;
  // The tint is included here, which is why a change of colour has to draw the text anew.
  style.color = DrawnColor();
  style.sprites = &SpritesOfContent::Current();
  _layout.Set(_text, style);
}

const TextLayout& Label::Arranged() const {
  SetUpLayout();
  _layout.Arrange(RectTransform()->Rect());
  return _layout;
}

std::string Label::LinkAt(Vector2 point, const Camera* camera) const {
  // The layout works in the label's own coordinates. A point that can't be brought there gives an
  // empty string, as does one without a link.
  const auto local = ScreenToLocal(Transform(), point, camera);
  const std::string* link = local ? Arranged().LinkAt(*local) : nullptr;
  return link != nullptr ? *link : std::string();
}

Vector2 Label::PreferredSize(float width) const {
  SetUpLayout();
  return _layout.PreferredSize(width);
}

void Label::CalculateLayout(Axis axis) {
  // The height depends on where lines wrap, so the width must be settled before the vertical pass.
  // The horizontal pass asks without a limit and gets the width of the unwrapped text.
  const float width = axis == Axis::Vertical ? RectTransform()->Size().x : std::numeric_limits<float>::infinity();
  _sizes[static_cast<int>(axis)] = {.preferred = Along(PreferredSize(width), axis)};
}

void Label::Draw(GraphicMesh& mesh) {
  const TextLayout& layout = Arranged();
  const engine::FontMaterial& look = _fontMaterial ? *_fontMaterial : PlainLetters();
  // Stays -1 without letters, and then the loop over the pages doesn't run.
  int lastPage = -1;
  for (const TextQuad& quad : layout.Quads()) lastPage = std::max(lastPage, quad.page);
  for (int page = 0; page <= lastPage; ++page) {
    const size_t first = mesh.vertices.size();
    // Each page is a texture of its own and so needs its own part; the spare letters are counted
    // for each page separately.
    mesh.Use(nullptr, GlyphPage(page));
    AddText(layout.Quads(), page, look, mesh.vertices, mesh.indices);
    AddSpare(mesh, first);
  }
  // Sprites come after the letters and lie over them where they overlap.
  for (const TextSprite& place : layout.Sprites()) {
    const Ptr<Sprite> sprite = SpritesOfContent::Find(place.name);
    if (!sprite) continue;
    mesh.Use(sprite->GetTexture());
    mesh.AddRect(place.area, place.color, sprite->Uv());
  }
}

}  // namespace engine
