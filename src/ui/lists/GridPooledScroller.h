#pragma once

#include "ui/lists/APooledScroller.h"

namespace vantor {

// Entries in cells, all as large as the largest of them: row after row, or column after column in a horizontal list.
class GridPooledScroller : public APooledScroller {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Vector2 GetContentSize(engine::Vector2 viewportSize) override;
  void RecomputeItemPosition(ScrollerItem& item, Placed& previous) override;

 private:
  bool _autoColumnsOrRowsCount = true;  // as many cells side by side as there is room for
  int _fixedColumnsOrRowsCount = 2;
  int _cellsAcross = 1;
  engine::Vector2 _cachedMaxItemSize;
};

}  // namespace vantor
