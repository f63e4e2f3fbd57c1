#pragma once

#include <functional>
#include <optional>

#include "engine/picture/InterfaceBatch.h"
#include "engine/scene/Transform.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
struct GraphicMesh;

// What one canvas draws: the objects below it in their order, with what they inherit, and the triangles of their
// graphics in one batch. A pass over the objects sees what has changed, and only that is made anew.
class CanvasDrawing {
 public:
  explicit CanvasDrawing(Canvas& canvas) : _canvas(canvas) {}

  InterfaceBatch& Update();
  // What all triangles lie in, since the last Update; it may be larger than they need.
  Bounds Area() const { return {(_min + _max) / 2, (_max - _min) / 2}; }
  // The graphics that take pointers at a point of the canvas's coordinates, the topmost first.
  void FindAt(Vector2 point, const std::function<void(Graphic&)>& found);
  // Whether a graphic is seen at a point of the canvas's coordinates: no mask and nothing that is drawn later hides it
  // there. None when another canvas draws it, and this one hides nothing.
  std::optional<bool> Shows(const Graphic& graphic, Vector2 point);
  // Those of which something can be seen, as far as alpha and masks say, from the lowest to the topmost.
  void ForEachShown(const std::function<void(Graphic&)>& function);

 private:
  struct Clip {
    bool on = false;
    Rect area;  // in the canvas's coordinates
    friend bool operator==(const Clip&, const Clip&) = default;
  };

  struct Node {
    // What it is; valid until the structure changes.
    Transform* transform;
    int parent;          // the first node has none
    bool clips = false;  // its rectangle bounds what is below
    CanvasGroup* group = nullptr;
    Graphic* graphic = nullptr;

    // What holds there. The pose is the local one: that in the world changes with every step of who carries the canvas.
    Vector3 position, scale{NAN, NAN, NAN};  // none seen yet
    Quaternion rotation;
    float alpha = 1;
    bool takesPointers = true;
    bool moved = true;  // since the last pass
    bool stale = true;  // since it was put into the batch
    Clip clip;
    Matrix4 matrix;  // to the canvas's coordinates

    // Its place in the batch.
    uint32_t mesh = 0;
    size_t firstVertex = 0, vertexCount = 0;
    size_t firstIndex = 0, indexCount = 0;
    size_t firstPiece = 0, pieceCount = 0;
  };

  void UpdateNodes();
  static void InheritGroup(Node& node, const CanvasGroup& group, const Node& parent);
  void Walk(Transform& transform, int parent);
  void Inherit(Node& node, const Node& parent);
  // What groups above the canvas hand down to it.
  Node Above() const;

  bool IsIn(const Node& node, Vector2 point) const;
  static bool IsMasked(const Node& node, Vector2 point);
  bool TakesPointer(const Node& node, Vector2 point) const;

  static bool IsShown(const Node& node) { return node.graphic != nullptr && node.alpha > 0; }
  void LayOut();
  void Append(Node& node);
  // Puts new triangles in the place of the old ones. False when they don't fit there.
  bool Replace(Node& node);
  void PutVertices(const Node& node, const GraphicMesh& mesh);
  InterfaceBatch::Piece PieceOf(const Node& node, const GraphicMesh& mesh, size_t part) const;

  Canvas& _canvas;
  uint32_t _structure = 0;
  std::vector<Node> _nodes;
  bool _laidOut = false;
  Vector3 _min, _max;
  Ptr<InterfaceBatch> _batch = New<InterfaceBatch>();
};

}  // namespace engine
