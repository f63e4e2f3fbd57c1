/*
 * Gathers the batches of world canvases and draws neighbours together in as few calls as their
 * order allows. Add only keeps a pointer, so a batch has to live unchanged until End draws it. End
 * belongs after the last Add, before Begin sets another view.
 */
#include "engine/interface/WorldBatch.h"

#include <algorithm>

#include "engine/picture/Material.h"
#include "engine/picture/RenderFeature.h"
#include "engine/picture/Texture.h"

namespace engine {

namespace {

constexpr size_t kSmall = 1000;  // vertices that are sooner copied than drawn by themselves

// Clips and materials may count on the canvas's own coordinates.
bool CanJoin(const InterfaceBatch& batch) {
  return batch.vertices.size() <= kSmall &&
         std::none_of(batch.pieces.begin(), batch.pieces.end(),
                      [](const InterfaceBatch::Piece& piece) { return piece.clip || piece.material; });
}

}  // namespace

void WorldBatch::Add(const RenderContext& context, InterfaceBatch& batch, const Matrix4& toWorld) {
  if (batch.indices.empty()) return;
  const bool joins = CanJoin(batch);
  // What waits is drawn first and this batch right after it by itself, so the order of the
  // canvases is kept.
  if (!joins) End(context);
  _parts.push_back({&batch, toWorld});
  if (!joins) End(context);
}

void WorldBatch::End(const RenderContext& context) {
  // A single part needs no copy: its matrix goes into the draw instead of into its vertices.
  if (_parts.size() == 1) {
    context.Draw(*_parts[0].batch, _viewProjection * _parts[0].toWorld, true);
  } else if (!_parts.empty()) {
    _together->vertices.clear();
    _together->indices.clear();
    _together->pieces.clear();
    for (const Part& part : _parts) Append(part);
    _together->Changed();
    context.Draw(*_together, _viewProjection, true);
  }
  _parts.clear();
}

void WorldBatch::Append(const Part& part) {
  const auto& m = part.toWorld.m;
  const auto first = static_cast<uint32_t>(_together->vertices.size());
  for (const InterfaceVertex& vertex : part.batch->vertices) {
    InterfaceVertex& moved = _together->vertices.emplace_back(vertex);
    const Vector3 p = vertex.position;
    // Joined parts share one matrix, so each vertex is taken to the world here. The translation is
    // in m[3].
    moved.position = {m[0][0] * p.x + m[1][0] * p.y + m[2][0] * p.z + m[3][0],
                      m[0][1] * p.x + m[1][1] * p.y + m[2][1] * p.z + m[3][1],
                      m[0][2] * p.x + m[1][2] * p.y + m[2][2] * p.z + m[3][2]};
  }
  // Indices count from their own batch's first vertex: behind 4 vertices, index 2 becomes 6.
  for (const uint32_t index : part.batch->indices) _together->indices.push_back(first + index);
  _together->pieces.insert(_together->pieces.end(), part.batch->pieces.begin(), part.batch->pieces.end());
}

}  // namespace engine
