#pragma once

#include "ui/lists/APooledScroller.h"

namespace vantor {

// Entries in one column or row, each of its own size.
class LinearPooledScroller : public APooledScroller {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Vector2 GetContentSize(engine::Vector2 viewportSize) override;
  void RecomputeItemPosition(ScrollerItem& item, Placed& previous) override;
};

}  // namespace vantor
