#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// On an object that was made by address: gives its template back when the object is destroyed.
class InstanceReleaser : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnDestroy() override;
};

}  // namespace vantor
