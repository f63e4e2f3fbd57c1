/*
 * Bends copies of a small biome mesh along a spline and keeps the result in child objects. A
 * spline change at most sets a flag, which OnFrame turns into a Rebuild when the rate limit
 * allows; OnStart and a biome change rebuild directly. Rebuild lets the derived class's FillMesh
 * hand in pieces through InsertToMesh, which collects pairs of matrices in _places until Flush
 * makes one child's mesh of them. _filled counts the children used so far, so existing ones are
 * refilled in order and the surplus is removed at the end.
 */
#include "world/track/ASplineMesh.h"

#include <algorithm>
#include <cstring>
#include <ranges>

#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/collision/Collider.h"
#include "engine/picture/LodGroup.h"
#include "engine/types/Describe.h"
#include "world/biomes/BiomeMeshReplacer.h"

namespace vantor {

void ASplineMesh::Describe(engine::TypeBuilder& type) {
  type.Class<ASplineMesh>()
      .Base<engine::Component>()
      .Field("_container", &ASplineMesh::_container)
      .Option("Required")
      .Field("_meshReplacer", &ASplineMesh::_meshReplacer)
      .Option("Required")
      .Field("m_RebuildOnSplineChange", &ASplineMesh::m_RebuildOnSplineChange)
      .Field("m_rebuildFrequency", &ASplineMesh::m_rebuildFrequency)
      .Field("_offset", &ASplineMesh::_offset)
      .Field("_verticalOffset", &ASplineMesh::_verticalOffset)
      .Field("_maxVerticesPerMesh", &ASplineMesh::_maxVerticesPerMesh)
      .Field("_maxIndicesPerMesh", &ASplineMesh::_maxIndicesPerMesh)
      .Field("_useLods", &ASplineMesh::_useLods)
      .Field("_currentLodLevel", &ASplineMesh::_currentLodLevel)
      .Field("_lodGroup", &ASplineMesh::_lodGroup);
}

void ASplineMesh::OnEnable() {
  _rebuildRequested = true;
  // Children whose renderer isn't in _meshFilters are destroyed, so nothing else can be kept below
  // this object. Going backwards, a removed child doesn't shift those still to come.
  for (engine::Transform* child : std::views::reverse(Transform().Children())) {
    const auto renderer = child->Get<engine::MeshRenderer>();
    if (std::ranges::find(_meshFilters, renderer) == _meshFilters.end()) engine::Destroy(engine::Ref(&child->Owner()));
  }
  if (_container) _container->Changed.Add(this, &ASplineMesh::SplineChanged);
  if (!_meshReplacer) return;
  _meshReplacer->Init();
  _meshReplacer->OnBiomeChanged.Add(this, &ASplineMesh::Rebuild);
}

void ASplineMesh::OnDisable() {
  if (_container) _container->Changed.Remove(this, &ASplineMesh::SplineChanged);
  if (_meshReplacer) _meshReplacer->OnBiomeChanged.Remove(this, &ASplineMesh::Rebuild);
}

void ASplineMesh::OnStart() {
  if (!_container) return engine::LogError("There is no valid spline container set.", InstanceId());
  Rebuild();
}

void ASplineMesh::OnFrame() {
  if (_rebuildRequested && engine::Time().time >= _nextScheduledRebuild) Rebuild();
}

void ASplineMesh::Rebuild() {
  _rebuildRequested = false;
  // At 30 per second the next requested rebuild waits about 0.033 s. Direct calls don't wait, but
  // they move this time too.
  _nextScheduledRebuild = engine::Time().time + 1.0 / m_rebuildFrequency;
  if (!_container) return;
  const auto mesh = _meshReplacer ? _meshReplacer->GetBiomeMesh() : nullptr;
  // The children are copies of the old template's object, so they can't be refilled for another
  // one.
  if (_template != mesh) RemoveFrom(0);
  _template = mesh;
  _filled = 0;
  if (_template) {
    FillMesh(*_container->Curves(), *_template->GetMesh());
    // FillMesh leaves its last pieces in _places, since InsertToMesh flushes only when a further
    // piece would not fit.
    Flush();
  } else {
    ZelLog::Error("Biome mesh is not set or missing. Please assign a valid mesh.", this);
  }
  // Without a template _filled is still 0, and all children go.
  RemoveFrom(_filled);
  UpdateLods();
}

engine::Vector3 ASplineMesh::GetSplinePointDirection(const engine::SplineCurves& spline, float part) {
  return spline.Tangent(part).Normalized();
}

ASplineMesh::Place ASplineMesh::GetSplinePointData(const engine::SplineCurves& spline, float part,
                                                   engine::Vector3 direction) const {
  const engine::Vector3 raw = spline.Up(part);
  // Takes the part along the direction out of up: for direction (0,0,1), an up of (0,1,1) becomes
  // (0,1,0). If nothing is left, the world's up is used.
  engine::Vector3 up = (raw - direction * Dot(raw, direction)).Normalized();
  if (up == engine::Vector3()) up = engine::kUp;
  const engine::Vector3 side = Cross(direction, up).Normalized();
  // The rotation looks sideways, which leaves the piece's x axis to run along the spline.
  return {spline.Position(part) + side * _offset + up * _verticalOffset, engine::Quaternion::Look(side, up)};
}

bool ASplineMesh::IsSmallMesh(size_t vertices, size_t indices) const {
  return static_cast<float>(vertices) <= _maxVerticesPerMesh && static_cast<float>(indices) <= _maxIndicesPerMesh;
}

void ASplineMesh::InsertToMesh(const engine::Mesh& piece, const engine::Matrix4& start, const engine::Matrix4& end) {
  // A piece that is too large by itself gets a mesh that nothing can keep small any more.
  const size_t vertices = piece.Vertices().size(), indices = piece.Triangles().size(), count = _places.size() / 2;
  // With limits of 300, a piece of 100 vertices and 150 indices goes in twice: a third would make
  // 450 indices. For an oversized first piece, Flush finds _places empty and does nothing.
  if (IsSmallMesh(count * vertices, count * indices) && !IsSmallMesh((count + 1) * vertices, (count + 1) * indices)) {
    Flush();
  }
  _places.push_back(start);
  _places.push_back(end);
}

void ASplineMesh::Flush() {
  if (_places.empty()) return;
  if (_filled == _meshFilters.size()) {
    const auto child = engine::SceneObject::Instantiate(*_template, &Transform());
    // The copy brings the template's own pose along. Without the reset it would be applied on top
    // of the matrices, which already place the vertices.
    child->Transform().SetLocalPosition({});
    child->Transform().SetLocalRotation({});
    child->Transform().SetLocalScale(engine::kOne);
    _meshFilters.push_back(child);
  }
  const auto& child = _meshFilters[_filled++];
  child->SetMesh(MeshOf(_template->GetMesh(), _places));
  if (const auto collider = child->Get<engine::MeshCollider>()) collider->SetMesh(child->GetMesh());
  _places.clear();
}

engine::Ptr<engine::Mesh> ASplineMesh::MeshOf(const engine::Ptr<engine::Mesh>& piece,
                                              const std::vector<engine::Matrix4>& places) {
  struct Made {
    engine::Ref<engine::Mesh> mesh, piece;
    uint32_t revision;  // of the piece
    std::vector<engine::Matrix4> places;
  };
  struct AllMade {
    std::vector<Made> meshes;
  };
  std::vector<Made>& made = engine::App::Current().Static<AllMade>().meshes;
  // The list doesn't keep meshes alive; entries whose mesh has gone are dropped here.
  std::erase_if(made, [](const Made& each) { return !each.mesh; });
  for (const Made& each : made) {
    // The revision rules out meshes made before the piece was edited. Sizes are compared first, so
    // that memcmp stays within both arrays. A mesh found here is shared with other children and
    // must not be changed in place.
    if (each.piece == piece && each.revision == piece->Revision() && each.places.size() == places.size() &&
        std::memcmp(each.places.data(), places.data(), places.size() * sizeof(engine::Matrix4)) == 0) {
      return each.mesh.Lock();
    }
  }

  std::vector<engine::Vector3> vertices, normals;
  std::vector<engine::Vector2> uvs;
  std::vector<engine::Color> colors;
  std::vector<int> triangles;
  for (size_t at = 0; at < places.size(); at += 2) {
    const int base = static_cast<int>(vertices.size());
    const auto matrixOf = [&](size_t vertex) -> const engine::Matrix4& {
      // A vertex at x = -0.5 follows the start matrix and one at 0.5 the end matrix, so the
      // triangles between them stretch over the piece's length.
      return places[piece->Vertices()[vertex].x < 0 ? at : at + 1];
    };
    for (size_t i = 0; i < piece->Vertices().size(); ++i) vertices.push_back(matrixOf(i).Point(piece->Vertices()[i]));
    for (size_t i = 0; i < piece->Normals().size(); ++i) {
      normals.push_back(matrixOf(i).Direction(piece->Normals()[i]).Normalized());
    }
    uvs.insert(uvs.end(), piece->Uvs().begin(), piece->Uvs().end());
    colors.insert(colors.end(), piece->Colors().begin(), piece->Colors().end());
    // Indices count from the piece's first vertex: in the second piece of a 4-vertex mesh, index 2
    // becomes 6.
    for (const int index : piece->Triangles()) triangles.push_back(base + index);
  }
  const auto mesh = engine::New<engine::Mesh>();
  mesh->SetVertices(std::move(vertices));
  mesh->SetNormals(std::move(normals));
  mesh->SetUvs(std::move(uvs));
  mesh->SetColors(std::move(colors));
  mesh->SetTriangles(std::move(triangles));
  made.push_back({engine::Ref(mesh.Get()), engine::Ref(piece.Get()), piece->Revision(), places});
  return mesh;
}

void ASplineMesh::RemoveFrom(size_t first) {
  for (size_t i = first; i < _meshFilters.size(); ++i) {
    if (_meshFilters[i]) engine::Destroy(engine::Ref(&_meshFilters[i]->Owner()));
  }
  // The minimum keeps resize from adding empty entries.
  _meshFilters.resize(std::min(first, _meshFilters.size()));
}

// Has to run after RemoveFrom, so that the level lists only the children that remain.
void ASplineMesh::UpdateLods() {
  if (!_useLods || !_lodGroup) return;
  std::vector<engine::LodGroup::Level> levels = _lodGroup->Levels();
  if (_currentLodLevel < 0 || static_cast<size_t>(_currentLodLevel) >= levels.size()) return;
  levels[static_cast<size_t>(_currentLodLevel)].renderers = _meshFilters;
  _lodGroup->SetLevels(std::move(levels));
}

}  // namespace vantor
