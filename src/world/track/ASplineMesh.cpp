#include "world/track/ASplineMesh.h"

#include <algorithm>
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
  _nextScheduledRebuild = engine::Time().time + 1.0 / m_rebuildFrequency;
  if (!_container) return;
  const auto mesh = _meshReplacer ? _meshReplacer->GetBiomeMesh() : nullptr;
  if (_template != mesh) RemoveFrom(0);
  _template = mesh;
  _filled = 0;
  if (_template) {
    FillMesh(*_container->Curves(), *_template->GetMesh());
    Flush();
  } else {
    ZelLog::Error("Biome mesh is not set or missing. Please assign a valid mesh.", this);
  }
  RemoveFrom(_filled);
  UpdateLods();
}

engine::Vector3 ASplineMesh::GetSplinePointDirection(const engine::SplineCurves& spline, float part) {
  return spline.Tangent(part).Normalized();
}

ASplineMesh::Place ASplineMesh::GetSplinePointData(const engine::SplineCurves& spline, float part,
                                                   engine::Vector3 direction) const {
  const engine::Vector3 raw = spline.Up(part);
  engine::Vector3 up = (raw - direction * Dot(raw, direction)).Normalized();
  if (up == engine::Vector3()) up = engine::kUp;
  const engine::Vector3 side = Cross(direction, up).Normalized();
  return {spline.Position(part) + side * _offset + up * _verticalOffset, engine::Quaternion::Look(side, up)};
}

ASplineMesh::MeshData& ASplineMesh::MeshData::Current() { return engine::App::Current().Static<MeshData>(); }

void ASplineMesh::MeshData::Clear() {
  vertices.clear();
  normals.clear();
  uvs.clear();
  colors.clear();
  triangles.clear();
}

bool ASplineMesh::IsSmallMesh(size_t vertices, size_t indices) const {
  return static_cast<float>(vertices) <= _maxVerticesPerMesh && static_cast<float>(indices) <= _maxIndicesPerMesh;
}

void ASplineMesh::InsertToMesh(const engine::Mesh& piece, const engine::Matrix4& start, const engine::Matrix4& end) {
  const std::vector<engine::Vector3>& vertices = piece.Vertices();
  const std::vector<int>& triangles = piece.Triangles();
  MeshData& data = MeshData::Current();
  // A piece that is too large by itself gets a mesh that nothing can keep small any more.
  if (IsSmallMesh(data.vertices.size(), data.triangles.size()) &&
      !IsSmallMesh(data.vertices.size() + vertices.size(), data.triangles.size() + triangles.size())) {
    Flush();
  }
  const int base = static_cast<int>(data.vertices.size());
  const auto matrixOf = [&](size_t vertex) -> const engine::Matrix4& { return vertices[vertex].x < 0 ? start : end; };
  for (size_t i = 0; i < vertices.size(); ++i) data.vertices.push_back(matrixOf(i).Point(vertices[i]));
  for (size_t i = 0; i < piece.Normals().size(); ++i) {
    data.normals.push_back(matrixOf(i).Direction(piece.Normals()[i]).Normalized());
  }
  data.uvs.insert(data.uvs.end(), piece.Uvs().begin(), piece.Uvs().end());
  data.colors.insert(data.colors.end(), piece.Colors().begin(), piece.Colors().end());
  for (const int index : triangles) data.triangles.push_back(base + index);
}

void ASplineMesh::Flush() {
  MeshData& data = MeshData::Current();
  if (data.vertices.empty()) return;
  if (_filled == _meshFilters.size()) {
    const auto child = engine::SceneObject::Instantiate(*_template, &Transform());
    child->Transform().SetLocalPosition({});
    child->Transform().SetLocalRotation({});
    child->Transform().SetLocalScale(engine::kOne);
    child->SetMesh(engine::New<engine::Mesh>());
    _meshFilters.push_back(child);
  }
  const auto& child = _meshFilters[_filled++];
  engine::Mesh& mesh = *child->GetMesh();
  mesh.Clear();
  mesh.SetVertices(data.vertices);
  mesh.SetNormals(data.normals);
  mesh.SetUvs(data.uvs);
  mesh.SetColors(data.colors);
  mesh.SetTriangles(data.triangles);
  data.Clear();
  if (const auto collider = child->Get<engine::MeshCollider>()) collider->SetMesh(child->GetMesh());
}

void ASplineMesh::RemoveFrom(size_t first) {
  for (size_t i = first; i < _meshFilters.size(); ++i) {
    if (_meshFilters[i]) engine::Destroy(engine::Ref(&_meshFilters[i]->Owner()));
  }
  _meshFilters.resize(std::min(first, _meshFilters.size()));
}

void ASplineMesh::UpdateLods() {
  if (!_useLods || !_lodGroup) return;
  std::vector<engine::LodGroup::Level> levels = _lodGroup->Levels();
  if (_currentLodLevel < 0 || static_cast<size_t>(_currentLodLevel) >= levels.size()) return;
  levels[static_cast<size_t>(_currentLodLevel)].renderers = _meshFilters;
  _lodGroup->SetLevels(std::move(levels));
}

}  // namespace vantor
