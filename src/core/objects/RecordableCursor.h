#pragma once

#include "engine/scene/SceneObject.h"

namespace vantor {

// A mark that scenes may put on an object.
class RecordableCursor : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor
