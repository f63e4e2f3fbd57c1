/*
 * Makes tweens that read the interface's values through their getters and write them through their
 * setters, so that the setters' effects, such as marking a mesh as changed, come with each new
 * value.
 */
#pragma once

#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/motion/Tween.h"

// Tweens of what the interface shows.
namespace engine {

inline TweenOf<float> TweenAlpha(CanvasGroup& group, float to, float seconds) {
  return TweenTo<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(group, to, seconds);
}
// Alpha is a part of the colour, so this and TweenColor write the same value when both run on one
// graphic.
inline TweenOf<float> TweenAlpha(Graphic& graphic, float to, float seconds) {
  return TweenTo<&Graphic::Alpha, &Graphic::SetAlpha>(graphic, to, seconds);
}
inline TweenOf<Color> TweenColor(Graphic& graphic, Color to, float seconds) {
  return TweenTo<&Graphic::Color, &Graphic::SetColor>(graphic, to, seconds);
}
inline TweenOf<float> TweenFillAmount(Image& image, float to, float seconds) {
  return TweenTo<&Image::FillAmount, &Image::SetFillAmount>(image, to, seconds);
}

}  // namespace engine
