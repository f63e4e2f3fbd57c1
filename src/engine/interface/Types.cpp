/*
 * Makes the interface's components known to the type registry, so that data can name them, and
 * then starts the services they rely on. A component that content shall name has to be in one of
 * these lists.
 */
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutElement.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/Mask.h"
#include "engine/interface/MeshEffects.h"
#include "engine/interface/RoundedImage.h"
#include "engine/interface/ScreenReading.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Slider.h"
#include "engine/interface/TextField.h"
#include "engine/interface/Toggle.h"

namespace engine {

void RegisterInterfaceTypes() {
  TypeRegistry& types = TypeRegistry::Current();
  types.Add<Canvas, CanvasGroup, RectMask>();
  types.Add<Image, RoundedImage, TextureImage, Label, Shadow, Outline, GradientEffect>();
  types.Add<HorizontalLayout, VerticalLayout, GridLayout, LayoutElement, ContentFitter>();
  types.Add<Button, Toggle, Slider, ScrollView, Dropdown, TextField, PointerTrigger>();
  // These calls are made for what they start; their results aren't needed here.
  Canvases::Current();
  EventSystem::Current();
  ReadScreen();
}

}  // namespace engine
