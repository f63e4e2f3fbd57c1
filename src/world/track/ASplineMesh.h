#pragma once

#include "engine/picture/MeshRenderer.h"
#include "engine/splines/SplineContainer.h"

namespace engine {
class LodGroup;
}

namespace vantor {

class BiomeMeshReplacer;

// Makes geometry along a spline from a small mesh that the biome has for it: x of that mesh goes along the spline, y
// up. The geometry is spread over children of limited size, which are copies of the small mesh's object.
class ASplineMesh : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisable() override;

  void Rebuild();

  bool RebuildOnSplineChange() const noexcept { return m_RebuildOnSplineChange; }
  void SetRebuildOnSplineChange(bool on) { m_RebuildOnSplineChange = on; }
  // How often a second changes of the spline are followed at most.
  int RebuildFrequency() const noexcept { return m_rebuildFrequency; }
  void SetRebuildFrequency(int frequency) { m_rebuildFrequency = std::max(frequency, 1); }

 protected:
  struct Place {
    engine::Vector3 position;
    engine::Quaternion rotation;
  };
  // The spline is told by the part of its length, from 0 to 1.
  static engine::Vector3 GetSplinePointDirection(const engine::SplineCurves& spline, float part);
  Place GetSplinePointData(const engine::SplineCurves& spline, float part, engine::Vector3 direction) const;

  // Puts all pieces in.
  virtual void FillMesh(const engine::SplineCurves& spline, const engine::Mesh& piece) = 0;
  // Vertices with x below 0 are moved by the first matrix, others by the second.
  void InsertToMesh(const engine::Mesh& piece, const engine::Matrix4& start, const engine::Matrix4& end);

 private:
  // Tracks that run alike share their meshes: most tiles have the same one.
  static engine::Ptr<engine::Mesh> MeshOf(const engine::Ptr<engine::Mesh>& piece,
                                          const std::vector<engine::Matrix4>& places);

  void SplineChanged() { _rebuildRequested = _rebuildRequested || m_RebuildOnSplineChange; }
  bool IsSmallMesh(size_t vertices, size_t indices) const;
  void Flush();
  void RemoveFrom(size_t first);
  void UpdateLods();

  engine::Ref<engine::SplineContainer> _container;
  engine::Ref<BiomeMeshReplacer> _meshReplacer;
  bool m_RebuildOnSplineChange = false;
  int m_rebuildFrequency = 30;
  float _offset = 0, _verticalOffset = 0;  // sideways and upwards from the spline
  float _maxVerticesPerMesh = 300, _maxIndicesPerMesh = 300;
  bool _useLods = false;
  int _currentLodLevel = 0;
  engine::Ref<engine::LodGroup> _lodGroup;

  engine::Ref<engine::MeshRenderer> _template;  // of the present children
  std::vector<engine::Ref<engine::MeshRenderer>> _meshFilters;
  size_t _filled = 0;                    // of them, in this rebuild
  std::vector<engine::Matrix4> _places;  // of the next one's pieces: start and end of each
  bool _rebuildRequested = false;
  double _nextScheduledRebuild = 0;
};

}  // namespace vantor
