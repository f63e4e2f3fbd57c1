#pragma once

#include <string>

#include "engine/base/Task.h"

namespace engine {
class Animator;
class Image;
class Label;
class MeshRenderer;
class SpriteRenderer;
}  // namespace engine

// Give a component something to show, by address. Its object keeps the asset until it is destroyed. When there is no
// such asset, or the component is gone by then, nothing changes; the task fails only for a component that is absent
// from the beginning.
namespace vantor {

engine::Task<> SetSpriteFromAddressAsync(engine::Ref<engine::Image> image, std::string address);
engine::Task<> SetMaterialFromAddressAsync(engine::Ref<engine::Image> image, std::string address);
// Both side by side; an empty address of the material leaves the image's own.
engine::Task<> SetupImageFromAddressesAsync(engine::Ref<engine::Image> image, std::string spriteAddress,
                                            std::string materialAddress);

engine::Task<> SetSpriteFromAddressAsync(engine::Ref<engine::SpriteRenderer> spriteRenderer, std::string address);
engine::Task<> SetMaterialFromAddressAsync(engine::Ref<engine::MeshRenderer> renderer, std::string address);
engine::Task<> SetAnimatorControllerFromAddressAsync(engine::Ref<engine::Animator> animator, std::string address);

// What a text is painted with is its font material, which all who use it share: the three are the same.
engine::Task<> SetFontMaterialFromAddressAsync(engine::Ref<engine::Label> textView, std::string address);
engine::Task<> SetFontSharedMaterialFromAddressAsync(engine::Ref<engine::Label> textView, std::string address);
engine::Task<> SetMaterialFromAddressAsync(engine::Ref<engine::Label> textView, std::string address);

}  // namespace vantor
