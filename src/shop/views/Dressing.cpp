/*
 * Fills optional parts of an offer's view, and does nothing for a part that is null.
 */
#include "shop/views/Dressing.h"

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

void ShowText(const engine::Ref<engine::Label>& label, const std::string& text) {
  if (!label) return;
  label->SetText(text);
  label->Owner().SetActive(!text.empty());
}

void ShowPicture(const engine::Ref<AddressableImage>& image, const std::string& address) {
  if (!image) return;
  image->Owner().SetActive(!address.empty());
  // An empty address never reaches the loader; the hidden image keeps its last sprite.
  if (!address.empty()) image->SetSprite(address);
}

void PaintUnlessEmpty(const engine::Ref<engine::Image>& image, engine::Color color) {
  // All four channels must be zero to be skipped, so opaque black, {0, 0, 0, 1}, is still painted.
  if (image && color != engine::Color{0, 0, 0, 0}) image->SetColor(color);
}

}  // namespace vantor
