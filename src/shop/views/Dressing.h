#pragma once

#include <string>

#include "engine/base/Shared.h"

namespace engine {
struct Color;
class Image;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;

// What the views of offers have in common. Parts that a template doesn't have are left out.

// Hidden without a text.
void ShowText(const engine::Ref<engine::Label>& label, const std::string& text);
// Hidden without an address.
void ShowPicture(const engine::Ref<AddressableImage>& image, const std::string& address);
// A colour of nothing but zeros leaves that of the template.
void PaintUnlessEmpty(const engine::Ref<engine::Image>& image, engine::Color color);

}  // namespace vantor
