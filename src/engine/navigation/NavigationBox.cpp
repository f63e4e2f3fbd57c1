/*
 * Keeps enabled boxes in the navigation world's list: enabling adds one, disabling takes it out.
 */
#include "engine/navigation/NavigationBox.h"

#include "engine/navigation/NavigationWorld.h"
#include "engine/types/Describe.h"

namespace engine {

void NavigationBox::Describe(TypeBuilder& type) {
  type.Class<NavigationBox>()
      .Base<Component>()
      .Field("center", &NavigationBox::_center)
      .Field("size", &NavigationBox::_size);
}

void NavigationBox::OnEnable() { NavigationWorld::Current().boxes.push_back(this); }
// The list holds plain pointers, so none may outlast its box.
void NavigationBox::OnDisable() { std::erase(NavigationWorld::Current().boxes, this); }

}  // namespace engine
