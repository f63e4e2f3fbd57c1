#pragma once

#include <vector>

#include "engine/interface/ScrollView.h"

namespace vantor {

// What a recycling list shows.
class IScrollListDataSource {
 public:
  virtual ~IScrollListDataSource() = default;
  virtual int GetItemCount() const = 0;
  virtual void SetCell(engine::Transform& cell, int index) = 0;
};

ENGINE_ENUM(EDirectionType, Vertical, Horizontal);

// A scroll view for long lists of equal cells. It has somewhat more of them than are seen, and moves those that leave
// the view to its other end. The content keeps its length: it's shifted back as the cells move on.
class RecyclingScrollList : public engine::ScrollView {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Initialize(engine::Ref<IScrollListDataSource> dataSource);
  // After a change of the data.
  void RepaintItems();

  // Cells side by side in a grid; at least 2.
  int Segments() const { return _segments; }
  void SetSegments(int segments) { _segments = std::max(segments, 2); }

  void OnStart() override { SetDirections(); }

 private:
  engine::Axis ScrollAxis() const {
    return Direction == EDirectionType::Vertical ? engine::Axis::Vertical : engine::Axis::Horizontal;
  }
  engine::Axis SideAxis() const {
    return Direction == EDirectionType::Vertical ? engine::Axis::Horizontal : engine::Axis::Vertical;
  }
  int Lines(int cells) const { return (cells + _across - 1) / _across; }
  void SetDirections();
  // How many cells there have to be.
  int CellsFor(int items) const;
  void CreateCells();
  void PlaceLine(int line, bool isNew);
  void Recycle();

  bool IsGrid = false;
  EDirectionType Direction = EDirectionType::Vertical;
  engine::Ref<engine::RectTransform> PrototypeCell;
  int _segments = 2;

  engine::Ref<IScrollListDataSource> _dataSource;
  engine::Subscription _moves;
  std::vector<engine::Ref<engine::RectTransform>> _cells;  // item i is shown by the cell at i, modulo their number
  engine::Vector2 _cellSize;
  engine::Vector2 _viewSize;  // for which they were made
  int _across = 1;            // cells in a line
  int _firstLine = 0;         // of items, at the start of the content
};

}  // namespace vantor
