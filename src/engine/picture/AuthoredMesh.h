#pragma once

#include <optional>

#include "engine/picture/Mesh.h"
#include "engine/types/Enum.h"

namespace engine {

// Each fills a cube of one unit around the origin; round ones stand upright.
ENGINE_ENUM(MeshShape, Box, Cylinder, Cone, Sphere, Wedge, Ring, Lathe, Extrusion);

// One coloured solid of a mesh.
struct MeshPart {
  static void Describe(TypeBuilder& type);

  MeshShape shape = MeshShape::Box;
  Vector3 position, rotation;  // rotation in degrees
  Vector3 size = kOne;
  Color color = kWhite;
  std::optional<Color> topColor;  // colours fade to it towards the part's upper end
  bool smooth = true;             // where the surface bends little; otherwise every face is flat
  int segments = 12;              // around a round shape
  float bevel = 0;                // width of a box's cut edges
  float taper = 1;                // of a cylinder: the upper radius in relation to the lower one
  float inner = 0.6f;             // of a ring: the hole's radius in relation to the outer one
  // The outline of a lathe's right half (distance from the axis, height), from the bottom up, or of an extrusion seen
  // from the front, in any direction.
  std::vector<Vector2> outline;
  // Repeated, each moved by the step from the one before; and once more as in a mirror at the plane between left and
  // right.
  int count = 1;
  Vector3 step;
  bool mirrored = false;
};

// Puts solids together.
class MeshBuilder {
 public:
  // Throws ArgumentError when its outline isn't one, or when it is repeated for ever.
  void Add(const MeshPart& part);
  void Fill(Mesh& mesh) const;

 private:
  struct Corner {
    Vector3 position, normal;
    Color color;
    size_t Hash() const;
    friend bool operator==(const Corner&, const Corner&) = default;
  };
  std::vector<Corner> _corners;  // three for each triangle
};

// A mesh that is described in content/ as Name.mesh.json: {"parts": [{"shape": "Box", "color": "#c0ffee"}, ...]}.
class AuthoredMesh : public Mesh {
 public:
  static void Describe(TypeBuilder& type);

 private:
  void Build();
  std::vector<MeshPart> _parts;
};

}  // namespace engine
