#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class RequirementsCommand : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Tells the log the answers of all requirements and groups.
  static void TestAllRequirements();
};

}  // namespace vantor
