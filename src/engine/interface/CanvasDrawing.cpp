/*
 * Turns the tree below a canvas into one batch of triangles and finds the graphics at a point.
 * UpdateNodes keeps a flat list of the objects, parents before children, and hands pose, alpha,
 * pointers and clips down along it; the queries and Update all begin with such a pass. Update then
 * writes changed graphics over their old vertices, or lays out the whole batch when they don't fit
 * there. The passes leave word for it in the stale flags of the nodes and in _laidOut.
 */
#include "engine/interface/CanvasDrawing.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/App.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/GraphicMesh.h"
#include "engine/interface/Label.h"
#include "engine/interface/Mask.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"

namespace engine {

namespace {

enum class Kind : uint8_t { Other, Graphic, Group, Canvas, RectMask };

// What a component is to a canvas. Asked for each component of a tree that changed, so each class is looked at once.
Kind KindOf(Component& component) {
  struct Kinds {
    std::unordered_map<const TypeInfo*, Kind> known;
  };
  auto& known = App::Current().Static<Kinds>().known;
  // A new class starts as Other; if several of the casts fit, the last one wins.
  const auto [entry, isNew] = known.try_emplace(&component.Type(), Kind::Other);
  if (isNew) {
    if (dynamic_cast<Graphic*>(&component) != nullptr) entry->second = Kind::Graphic;
    if (dynamic_cast<CanvasGroup*>(&component) != nullptr) entry->second = Kind::Group;
    if (dynamic_cast<Canvas*>(&component) != nullptr) entry->second = Kind::Canvas;
    if (dynamic_cast<RectMask*>(&component) != nullptr) entry->second = Kind::RectMask;
  }
  return entry->second;
}

// Rectangles that don't meet give one without size, not a negative one: for 0 to 100 and 150 to
// 250 the width is max(0, 100 - 150) = 0.
Rect Intersection(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.MaxX(), b.MaxX()) - x), std::max(0.0f, std::min(a.MaxY(), b.MaxY()) - y)};
}

bool IsSame(const Matrix4& a, const Matrix4& b) { return std::equal(&a.m[0][0], &a.m[0][0] + 16, &b.m[0][0]); }

// Alpha is the top byte, and adding 0.5 rounds it: 255 at an alpha of 0.5 becomes 127.5 + 0.5 =
// 128.
uint32_t Faded(uint32_t color, float alpha) {
  const auto faded = static_cast<uint32_t>(static_cast<float>(color >> 24) * alpha + 0.5f);
  return (color & 0x00ffffff) | faded << 24;
}

}  // namespace

// --- the objects ---

void CanvasDrawing::Walk(Transform& transform, int parent) {
  // Adds the object, then what is below it, child by child. That is the order of drawing, and it
  // puts parents before their children, which Inherit relies on.
  SceneObject& object = transform.Owner();
  if (!object.IsActive()) return;
  Node node{.transform = &transform, .parent = parent};
  const bool isRect = &transform.Type() == &TypeInfoOf<RectTransform>();
  for (Component* component : object.Components()) {
    const Kind kind = KindOf(*component);
    // A canvas that is off shows nothing of what is on it, and one with an order of its own is drawn apart.
    if (kind == Kind::Canvas && component != &_canvas &&
        (!component->IsActiveAndEnabled() || static_cast<Canvas*>(component)->OverridesSorting())) {
      // The node isn't in the list yet, so this leaves out the object with all its components and
      // children, wherever the canvas stands among the components.
      return;
    }
    if (!component->IsActiveAndEnabled()) continue;
    switch (kind) {
      case Kind::Graphic:
        if (isRect) node.graphic = static_cast<Graphic*>(component);
        break;
      case Kind::Group:
        node.group = static_cast<CanvasGroup*>(component);
        break;
      case Kind::RectMask:
        node.clips = isRect;
        break;
      case Kind::Canvas:
      case Kind::Other:
        break;
    }
  }
  // Children know their parent by its index, since the list may move in memory as it grows.
  const auto index = static_cast<int>(_nodes.size());
  _nodes.push_back(node);
  for (Transform* child : transform.Children()) Walk(*child, index);
}

// Alphas multiply on the way down: 0.6 above and 0.5 here give 0.3. A group that ignores its
// parents starts from 1 again, and can also take pointers where one above lets them through.
void CanvasDrawing::InheritGroup(Node& node, const CanvasGroup& group, const Node& parent) {
  const bool alone = group.IgnoresParents();
  node.alpha = (alone ? 1 : parent.alpha) * group.Alpha();
  node.takesPointers = (alone || parent.takesPointers) && group.BlocksPointers();
}

// Only alpha and pointers come from above. The clip stays off and moved is false, so masks and
// movements above the canvas don't reach its nodes.
CanvasDrawing::Node CanvasDrawing::Above() const {
  Node above{.transform = nullptr, .parent = -1, .moved = false};
  if (_canvas.IsRoot()) return above;
  const auto groups = _canvas.Transform().Parent()->Owner().GetAllInParents<CanvasGroup>();
  // Backwards, as each result is the parent of the next group; this counts on a list that begins
  // with the nearest.
  for (size_t i = groups.size(); i-- > 0;) {
    if (groups[i]->IsActiveAndEnabled()) InheritGroup(above, *groups[i], Node(above));
  }
  return above;
}

void CanvasDrawing::Inherit(Node& node, const Node& parent) {
  const Transform& at = *node.transform;
  node.moved = false;
  // Of the canvas itself nothing counts.
  if (node.parent >= 0 && (parent.moved || at.LocalPosition() != node.position || at.LocalScale() != node.scale ||
                           at.LocalRotation() != node.rotation)) {
    // The scale of a new node is NaN, which equals nothing, so its first pass gets here and makes
    // the matrix.
    node.position = at.LocalPosition();
    node.scale = at.LocalScale();
    node.rotation = at.LocalRotation();
    const Matrix4 matrix = parent.matrix * Matrix4::FromPose(node.position, node.rotation, node.scale);
    node.moved = !IsSame(matrix, node.matrix);
    node.matrix = matrix;
  }

  const float alpha = node.alpha;
  node.alpha = parent.alpha;
  node.takesPointers = parent.takesPointers;
  if (node.group != nullptr) InheritGroup(node, *node.group, parent);
  Clip clip = parent.clip;
  if (node.clips) {
    // Worked out in every pass, because the rectangle can change its size while the pose stays. Of
    // nested masks the common part remains.
    const Rect own = BoundsOf(node.matrix, static_cast<const RectTransform*>(node.transform)->Rect());
    clip = {true, clip.on ? Intersection(clip.area, own) : own};
  }
  // Collected until the batch takes it over. FindAt and the other queries make passes between two
  // Updates, and each pass resets moved; without this a move first seen by a query would be lost
  // to the batch.
  node.stale |= node.moved || alpha != node.alpha;
  if (clip == node.clip) return;
  // Kept also without a graphic, for the children to read. With one, the batch must be laid out,
  // as clips belong to the pieces and Replace writes only vertices.
  node.clip = clip;
  if (node.graphic != nullptr) _laidOut = false;
}

void CanvasDrawing::UpdateNodes() {
  Transform& top = _canvas.Transform();
  // Nodes hold plain pointers, so whatever changes the set of active objects and components has to
  // count as a change of structure. New nodes have no place in the batch yet, hence the new
  // layout.
  if (_nodes.empty() || top.StructureRevision() != _structure) {
    _structure = top.StructureRevision();
    _nodes.clear();
    Walk(top, -1);
    _laidOut = false;
  }
  const Node above = Above();
  for (Node& node : _nodes) Inherit(node, node.parent >= 0 ? _nodes[static_cast<size_t>(node.parent)] : above);
}

bool CanvasDrawing::IsIn(const Node& node, Vector2 point) const {
  const auto local = PointOnPlane(node.matrix, point);
  return local && node.graphic->Contains(*local);
}

bool CanvasDrawing::IsMasked(const Node& node, Vector2 point) {
  return node.graphic->IsMaskable() && node.clip.on && !node.clip.area.Contains(point);
}

// The check for a graphic must stay in front: IsIn and IsMasked use it without asking.
bool CanvasDrawing::TakesPointer(const Node& node, Vector2 point) const {
  return node.graphic != nullptr && node.graphic->TakesPointers() && node.takesPointers && !node.graphic->IsDying() &&
         IsIn(node, point) && !IsMasked(node, point);
}

void CanvasDrawing::FindAt(Vector2 point, const std::function<void(Graphic&)>& found) {
  UpdateNodes();
  // Backwards, since what is drawn last is on top. The function must not set off another pass of
  // this drawing, which could clear the list during the loop.
  for (size_t i = _nodes.size(); i-- > 0;) {
    if (TakesPointer(_nodes[i], point)) found(*_nodes[i].graphic);
  }
}

std::optional<bool> CanvasDrawing::Shows(const Graphic& graphic, Vector2 point) {
  // Ornaments take no pointers, and letters leave much free.
  const auto hides = [&](const Node& node) {
    // Both alphas count together: 0.8 of the groups and 0.6 of the graphic give 0.48, which hides
    // nothing.
    return IsShown(node) && TakesPointer(node, point) && node.alpha * node.graphic->Alpha() > 0.5f &&
           dynamic_cast<const Label*>(node.graphic) == nullptr;
  };
  UpdateNodes();
  for (size_t i = _nodes.size(); i-- > 0;) {
    // Comes before the test for hiding, or the graphic could hide itself.
    if (_nodes[i].graphic == &graphic) return !IsMasked(_nodes[i], point);
    if (hides(_nodes[i])) return false;
  }
  return std::nullopt;
}

void CanvasDrawing::ForEachShown(const std::function<void(Graphic&)>& function) {
  UpdateNodes();
  for (const Node& node : _nodes) {
    if (!IsShown(node) || node.graphic->Alpha() <= 0 || node.graphic->IsDying()) continue;
    const Rect place = BoundsOf(node.matrix, node.graphic->RectTransform()->Rect());
    if (node.clip.on && node.graphic->IsMaskable() && !node.clip.area.Overlaps(place)) continue;
    function(*node.graphic);
  }
}

// --- the triangles ---

InterfaceBatch& CanvasDrawing::Update() {
  UpdateNodes();
  // Stops at the first graphic that doesn't fit, because LayOut then writes all of them anyway.
  for (size_t i = 0; _laidOut && i < _nodes.size(); ++i) {
    Node& node = _nodes[i];
    if (node.graphic != nullptr && (node.stale || node.graphic->_changed || node.mesh != node.graphic->_meshRevision)) {
      _laidOut = Replace(node);
    }
  }
  if (!_laidOut) LayOut();
  return *_batch;
}

InterfaceBatch::Piece CanvasDrawing::PieceOf(const Node& node, const GraphicMesh& mesh, size_t part) const {
  const GraphicMesh::Part& from = mesh.parts[part];
  // A part ends where the next begins, the last one with the mesh: parts from 0 and 6 of 18
  // indices have 6 and 12.
  const size_t end = part + 1 < mesh.parts.size() ? mesh.parts[part + 1].firstIndex : mesh.indices.size();
  InterfaceBatch::Piece piece{.indexCount = end - from.firstIndex, .picture = from.picture, .glyphs = from.glyphs};
  piece.material = node.graphic->Material();
  if (node.clip.on && node.graphic->IsMaskable()) piece.clip = node.clip.area;
  return piece;
}

void CanvasDrawing::PutVertices(const Node& node, const GraphicMesh& mesh) {
  const auto& m = node.matrix.m;
  InterfaceVertex* to = &_batch->vertices[node.firstVertex];
  for (const InterfaceVertex& vertex : mesh.vertices) {
    *to = vertex;
    const Vector3 p = vertex.position;
    to->position = {m[0][0] * p.x + m[1][0] * p.y + m[2][0] * p.z + m[3][0],
                    m[0][1] * p.x + m[1][1] * p.y + m[2][1] * p.z + m[3][1],
                    m[0][2] * p.x + m[1][2] * p.y + m[2][2] * p.z + m[3][2]};
    // The bounds only grow here. LayOut sets them back to the origin, which therefore always lies
    // within them.
    _min = {std::min(_min.x, to->position.x), std::min(_min.y, to->position.y), std::min(_min.z, to->position.z)};
    _max = {std::max(_max.x, to->position.x), std::max(_max.y, to->position.y), std::max(_max.z, to->position.z)};
    if (node.alpha < 1) to->color = Faded(vertex.color, node.alpha);
    ++to;
  }
}

void CanvasDrawing::Append(Node& node) {
  node.firstVertex = _batch->vertices.size();
  node.firstIndex = _batch->indices.size();
  node.firstPiece = _batch->pieces.size();
  node.vertexCount = node.indexCount = node.pieceCount = 0;
  node.stale = false;
  if (!IsShown(node)) return;
  const GraphicMesh& mesh = node.graphic->Mesh();
  // Read after Mesh(), which may have raised it.
  node.mesh = node.graphic->_meshRevision;
  if (mesh.indices.empty()) return;
  node.vertexCount = mesh.vertices.size();
  node.indexCount = mesh.indices.size();
  node.pieceCount = mesh.parts.size();
  _batch->vertices.resize(node.firstVertex + node.vertexCount);
  PutVertices(node, mesh);
  for (const uint32_t index : mesh.indices) {
    // Meshes count from their own first vertex: index 2 of a mesh put at vertex 8 becomes 10.
    _batch->indices.push_back(index + static_cast<uint32_t>(node.firstVertex));
  }
  for (size_t i = 0; i < mesh.parts.size(); ++i) _batch->pieces.push_back(PieceOf(node, mesh, i));
}

void CanvasDrawing::LayOut() {
  _batch->vertices.clear();
  _batch->indices.clear();
  _batch->pieces.clear();
  _min = _max = {};
  for (Node& node : _nodes) Append(node);
  _batch->Changed();
  _laidOut = true;
}

bool CanvasDrawing::Replace(Node& node) {
  node.stale = false;
  // A graphic that has faded out but still has vertices goes on: they are written with an alpha of
  // 0 and keep their place, so fading in again needs no layout.
  if (node.vertexCount == 0 && !IsShown(node)) return true;
  const GraphicMesh& mesh = node.graphic->Mesh();
  if (std::exchange(node.mesh, node.graphic->_meshRevision) != node.mesh || node.vertexCount == 0) {
    // The next node's data follows directly, so other counts can't be fitted in. Nothing before
    // and nothing now is fine.
    if (mesh.vertices.size() != node.vertexCount || mesh.indices.size() != node.indexCount ||
        mesh.parts.size() != node.pieceCount) {
      return mesh.indices.empty() && node.vertexCount == 0;
    }
    for (size_t i = 0; i < node.indexCount; ++i) {
      // Only vertices are written below, so indices and pieces have to be the same already.
      if (_batch->indices[node.firstIndex + i] != mesh.indices[i] + node.firstVertex) return false;
    }
    for (size_t i = 0; i < node.pieceCount; ++i) {
      const InterfaceBatch::Piece &old = _batch->pieces[node.firstPiece + i], piece = PieceOf(node, mesh, i);
      if (piece.indexCount != old.indexCount || piece.picture != old.picture || piece.glyphs != old.glyphs)
        return false;
    }
  }
  PutVertices(node, mesh);
  _batch->VerticesChanged(node.firstVertex, node.vertexCount);
  return true;
}

}  // namespace engine
