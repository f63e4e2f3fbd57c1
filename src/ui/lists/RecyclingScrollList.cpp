#include "ui/lists/RecyclingScrollList.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

constexpr float kMinPoolCoverage = 1.5f;     // of the view, by all cells together
constexpr int kMinPoolSize = 10;             // cells, unless there are fewer items
constexpr float kRecyclingThreshold = 0.2f;  // of the view, by which a cell has to be outside

}  // namespace

void RecyclingScrollList::Describe(TypeBuilder& type) {
  type.Class<RecyclingScrollList>("Zelkor.UI.RecyclingScrollList")
      .Base<ScrollView>()
      .Field("IsGrid", &RecyclingScrollList::IsGrid)
      .Field("Direction", &RecyclingScrollList::Direction)
      .Field("PrototypeCell", &RecyclingScrollList::PrototypeCell)
      .Field("_segments", &RecyclingScrollList::_segments);
}

void RecyclingScrollList::SetDirections() {
  SetVertical(Direction == EDirectionType::Vertical);
  SetHorizontal(Direction == EDirectionType::Horizontal);
}

void RecyclingScrollList::Initialize(Ref<IScrollListDataSource> dataSource) {
  _dataSource = std::move(dataSource);
  SetDirections();
  CreateCells();
  _moves = onValueChanged.Subscribe(this, [this](Vector2) { Recycle(); });
}

void RecyclingScrollList::RepaintItems() {
  if (!_dataSource) return;
  const int items = _dataSource->GetItemCount();
  if (CellsFor(items) != static_cast<int>(_cells.size())) return CreateCells();
  // The list may have become shorter than the place where it stands.
  const int lines = Lines(static_cast<int>(_cells.size()));
  _firstLine = std::clamp(_firstLine, 0, Lines(items) - lines);
  for (int i = 0; i < lines; ++i) PlaceLine(_firstLine + i, true);
}

int RecyclingScrollList::CellsFor(int items) const {
  const Axis axis = ScrollAxis();
  const float view = Along(Viewport().Size(), axis), length = Along(_cellSize, axis);
  const int covering = length > 0 ? static_cast<int>(std::ceil(view * kMinPoolCoverage / length)) * _across : 0;
  // Whole lines, so that they can move on together.
  return std::min(items, Lines(std::max(covering, kMinPoolSize)) * _across);
}

void RecyclingScrollList::CreateCells() {
  for (const auto& cell : _cells) {
    if (cell) Destroy(Ref(&cell->Owner()));
  }
  _cells.clear();
  _firstLine = 0;
  _across = IsGrid ? std::max(_segments, 2) : 1;

  const Axis axis = ScrollAxis(), side = SideAxis();
  engine::RectTransform& content = *Content();
  // In the middle of the side at which the list begins.
  const Vector2 start = axis == Axis::Vertical ? Vector2{0.5f, 1} : Vector2{0, 0.5f};
  const Vector2 size = _viewSize = Viewport().Size();
  content.SetAnchors(start, start);
  content.SetPivot(start);
  content.SetSizeDelta(size);
  const Vector2 prototype = PrototypeCell->Size();  // which may go along with it
  if (!(Along(prototype, side) > 0)) return;        // there is no room yet
  Along(_cellSize, side) = Along(size, side) / static_cast<float>(_across);
  Along(_cellSize, axis) = Along(prototype, axis) / Along(prototype, side) * Along(_cellSize, side);

  const int count = CellsFor(_dataSource->GetItemCount());
  for (int i = 0; i < count; ++i) {
    const Ref<SceneObject> cell = SceneObject::Instantiate(PrototypeCell->Owner(), &content);
    cell->SetName("Cell");
    _cells.push_back(cell->RectTransform());
    _cells.back()->SetAnchors({0, 1}, {0, 1});
    _cells.back()->SetPivot({0, 1});
    _cells.back()->SetSizeDelta(_cellSize);
  }
  Vector2 whole = size;
  Along(whole, axis) = static_cast<float>(Lines(count)) * Along(_cellSize, axis);
  content.SetSizeDelta(whole);
  content.SetAnchoredPosition({});
  for (int line = 0; line < Lines(count); ++line) PlaceLine(line, true);
  if (PrototypeCell->Owner().Scene()) PrototypeCell->Owner().SetActive(false);
}

// Puts the cells of a line where it belongs, and lets them show its items.
void RecyclingScrollList::PlaceLine(int line, bool isNew) {
  const Axis axis = ScrollAxis(), side = SideAxis();
  const int items = _dataSource->GetItemCount(), cells = static_cast<int>(_cells.size());
  for (int i = 0; i < _across; ++i) {
    const int item = line * _across + i;
    if (item >= items && cells == items) break;  // there are no cells to spare
    engine::RectTransform& cell = *_cells[item % cells];
    Vector2 place;
    Along(place, axis) = static_cast<float>(line - _firstLine) * Along(_cellSize, axis);
    Along(place, side) = static_cast<float>(i) * Along(_cellSize, side);
    cell.SetAnchoredPosition({place.x, -place.y});
    if (!isNew) continue;
    cell.Owner().SetActive(item < items);
    if (item < items) _dataSource->SetCell(cell, item);
  }
}

void RecyclingScrollList::Recycle() {
  if (!_dataSource) return;
  if (Viewport().Size() != _viewSize) return CreateCells();
  if (_cells.empty()) return;
  const Axis axis = ScrollAxis();
  const Vector2 position = Content()->AnchoredPosition();
  const float view = Along(Viewport().Size(), axis), length = Along(_cellSize, axis);
  if (!(length > 0)) return;  // it had no room yet
  const float start = (axis == Axis::Vertical ? position.y : -position.x) - view * kRecyclingThreshold;
  const float end = start + view * (1 + 2 * kRecyclingThreshold);
  const int lines = Lines(static_cast<int>(_cells.size())), all = Lines(_dataSource->GetItemCount());
  // How many lines have left the view at each end. They move on when the other end comes into view.
  const int before = static_cast<int>(std::floor(start / length));
  const int behind = lines - 1 - static_cast<int>(std::floor(end / length));
  int steps = behind <= 0 ? std::max(before, 0) : before <= 0 ? -behind : 0;
  steps = std::clamp(steps, -_firstLine, std::max(all - lines - _firstLine, 0));
  if (steps == 0) return;

  const int oldFirst = std::exchange(_firstLine, _firstLine + steps);
  for (int line = _firstLine; line < _firstLine + lines; ++line) {
    PlaceLine(line, line < oldFirst || line >= oldFirst + lines);
  }
  const float way = static_cast<float>(steps) * length;
  const Vector2 shift = axis == Axis::Vertical ? Vector2{0, -way} : Vector2{way, 0};
  Content()->SetAnchoredPosition(position + shift);
  _dragStartPosition += shift;
}

}  // namespace vantor
