/*
 * Builds meshes from simple parts such as boxes, turned outlines and extrusions. Make() turns a
 * part into loose triangles, Normals() gives each of their corners a normal, and
 * MeshBuilder::Add() colours, rotates, repeats and mirrors them. Corners pile up in the builder
 * over all parts until Fill() merges equal ones into vertices and hands them to the mesh. The
 * order of a triangle's corners matters throughout, as it says which side is outside.
 */
#include "engine/picture/AuthoredMesh.h"

#include <algorithm>
#include <array>
#include <bit>

#include "engine/base/Error.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

// Faces with their corners clockwise, seen from outside.
struct Solid {
  std::vector<std::array<Vector3, 3>> faces;

  void Triangle(Vector3 a, Vector3 b, Vector3 c) {
    // Leaves out triangles without area. They come up where corners fall together, as at the poles
    // of a sphere, and would have no normal.
    if (Cross(b - a, c - a).SquaredLength() > 1e-12f) faces.push_back({a, b, c});
  }
  // The corners go around in a ring. Where two neighbours are the same point, one of the halves
  // vanishes and a triangle remains.
  void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }
};

// Turns a line of (distance from the axis, height), from the bottom up, around the axis.
void Turn(Solid& solid, const std::vector<Vector2>& line, int segments) {
  const auto at = [segments](Vector2 point, int segment) {
    // The last segment ends at angle 0 again rather than at a full turn, whose sine isn't exactly
    // 0. So both sides of the seam have the very same corners.
    const float angle = static_cast<float>(segment % segments) * 2 * std::numbers::pi_v<float> / segments;
    return Vector3{point.x * std::cos(angle), point.y, point.x * std::sin(angle)};
  };
  for (size_t i = 0; i + 1 < line.size(); ++i) {
    for (int s = 0; s < segments; ++s) {
      // Clockwise from outside only because the line goes upwards. Where it goes down, the faces
      // look towards the axis.
      solid.Quad(at(line[i], s), at(line[i + 1], s), at(line[i + 1], s + 1), at(line[i], s + 1));
    }
  }
}

void AddSphere(Solid& solid, int segments) {
  std::vector<Vector2> line;
  // Half as many rings as segments, since they share half a circle. 3 segments would give a single
  // ring, too few for any volume.
  const int rings = std::max(2, segments / 2);
  for (int i = 0; i <= rings; ++i) {
    const float angle = std::numbers::pi_v<float> * (static_cast<float>(i) / static_cast<float>(rings) - 0.5f);
    line.push_back({0.5f * std::cos(angle), 0.5f * std::sin(angle)});
  }
  // The cosine leaves a tiny rest at the poles. Exactly 0 puts all their corners on one point.
  line.front().x = line.back().x = 0;
  Turn(solid, line, segments);
}

// The size matters here: edges are cut at the same width on all sides.
void AddBox(Solid& solid, Vector3 size, float bevel) {
  const Vector3 half = size / 2;
  // No more than half of the shortest side: a box of 4 by 1 by 2 with a bevel of 0.8 is cut by
  // 0.5. Its faces then shrink to nothing in that direction, and Triangle() drops them.
  const float cut = std::clamp(bevel, 0.0f, std::min({half.x, half.y, half.z}));
  const auto axis = [](Vector3& v, int i) -> float& { return i == 0 ? v.x : i == 1 ? v.y : v.z; };
  // The corner of the face across `normal`, moved inwards along the other two axes.
  const auto corner = [&](int normal, Vector3 sign) {
    // For a cube of size 2 with a cut of 0.25, the corner (1, 1, 1) of the face across x becomes
    // (1, 0.75, 0.75).
    Vector3 point = sign * half;
    for (int i = 0; i < 3; ++i) {
      if (i != normal) axis(point, i) -= axis(sign, i) * cut;
    }
    return point;
  };
  const auto outwards = [&solid](std::vector<Vector3> ring) {
    // Callers needn't care about the direction of the ring. The box is convex and lies around the
    // origin, so a normal that points against the ring's own corners looks inwards.
    if (Dot(Cross(ring[1] - ring[0], ring[2] - ring[0]), ring[0] + ring[1] + ring[2]) < 0) {
      std::reverse(ring.begin(), ring.end());
    }
    for (size_t i = 2; i < ring.size(); ++i) solid.Triangle(ring[0], ring[i - 1], ring[i]);
  };
  const auto signs = [&axis](int a, float sa, int b, float sb, int c, float sc) {
    Vector3 sign;
    axis(sign, a) = sa;
    axis(sign, b) = sb;
    axis(sign, c) = sc;
    return sign;
  };
  for (int n = 0; n < 3; ++n) {
    const int u = (n + 1) % 3, v = (n + 2) % 3;
    for (const float side : {-1.0f, 1.0f}) {
      outwards({corner(n, signs(n, side, u, -1, v, -1)), corner(n, signs(n, side, u, -1, v, 1)),
                corner(n, signs(n, side, u, 1, v, 1)), corner(n, signs(n, side, u, 1, v, -1))});
      if (cut == 0) continue;
      // The edge between this face and the next axis' face.
      for (const float next : {-1.0f, 1.0f}) {
        // The two ends of the edge, each taken once on either face. Going only to the next axis
        // makes 3 * 2 * 2 = 12 edges, each of them once.
        const Vector3 a = signs(n, side, u, next, v, -1), b = signs(n, side, u, next, v, 1);
        outwards({corner(n, a), corner(n, b), corner(u, b), corner(u, a)});
      }
    }
  }
  if (cut == 0) return;
  for (int i = 0; i < 8; ++i) {
    // Each bit of i is the side on one axis: 5 is right, below, and positive in z. The triangle
    // closes the gap between three cut edges.
    const Vector3 sign{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
    outwards({corner(0, sign), corner(1, sign), corner(2, sign)});
  }
}

// Twice the area, positive if the corners go counterclockwise: (0, 0), (1, 0), (0, 1) gives 1.
float Area(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// Cuts ears off an outline that goes counterclockwise, until nothing is left.
std::vector<std::array<Vector2, 3>> Triangulate(std::vector<Vector2> outline) {
  std::vector<std::array<Vector2, 3>> triangles;
  while (outline.size() > 2) {
    const size_t count = outline.size();
    const auto isEar = [&](size_t i) {
      const Vector2 a = outline[(i + count - 1) % count], b = outline[i], c = outline[(i + 1) % count];
      // A corner that bends inwards is no ear. One on a straight line may be cut off; its empty
      // triangle is dropped later by Triangle().
      if (Area(a, b, c) < 0) return false;
      return std::none_of(outline.begin(), outline.end(), [&](Vector2 p) {
        // Compared by value, so that another point at the same place as a corner doesn't stand in
        // the way. Points on the rim do.
        return p != a && p != b && p != c && Area(a, b, p) >= 0 && Area(b, c, p) >= 0 && Area(c, a, p) >= 0;
      });
    };
    size_t ear = 0;
    while (ear < count && !isEar(ear)) ++ear;
    // Each round takes away a point or ends here, so the loop can't go on forever.
    if (ear == count) throw ArgumentError("The outline crosses itself.", "outline");
    triangles.push_back({outline[(ear + count - 1) % count], outline[ear], outline[(ear + 1) % count]});
    outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(ear));
  }
  return triangles;
}

void Extrude(Solid& solid, std::vector<Vector2> outline) {
  if (outline.size() < 3) throw ArgumentError("An outline has at least three points.", "outline");
  float area = 0;
  // Adds up signed triangles from the first point. Those outside a hollow outline count negative,
  // so the sign of the sum tells the direction of the whole.
  for (size_t i = 2; i < outline.size(); ++i) area += Area(outline[0], outline[i - 1], outline[i]);
  if (area < 0) std::reverse(outline.begin(), outline.end());
  const auto front = [](Vector2 p) { return Vector3(p, -0.5f); };
  const auto back = [](Vector2 p) { return Vector3(p, 0.5f); };
  for (const auto& [a, b, c] : Triangulate(outline)) {
    // Counterclockwise in the plane is also counterclockwise for someone in front, so two corners
    // change places. From behind the plane is seen mirrored, and the order stays.
    solid.Triangle(front(a), front(c), front(b));
    solid.Triangle(back(a), back(b), back(c));
  }
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
    solid.Quad(front(a), front(b), back(b), back(a));
  }
}

Solid Make(const MeshPart& part) {
  Solid solid;
  const int segments = std::clamp(part.segments, 3, 128);
  // A share of the outer radius, which is 0.5: an inner of 0.6 gives 0.3. Below 1, some wall is
  // left.
  const float inner = std::clamp(part.inner, 0.0f, 0.99f) / 2;
  switch (part.shape) {
    case MeshShape::Box:
      AddBox(solid, part.size, part.bevel);
      // Already in its full size, so it must not reach the scaling below.
      return solid;
    case MeshShape::Cylinder:
      // The points on the axis close both ends. A taper of 1 keeps the radius of 0.5 at the top, 0
      // makes a cone.
      Turn(solid, {{0, -0.5f}, {0.5f, -0.5f}, {part.taper / 2, 0.5f}, {0, 0.5f}}, segments);
      break;
    case MeshShape::Cone:
      Turn(solid, {{0, -0.5f}, {0.5f, -0.5f}, {0, 0.5f}}, segments);
      break;
    case MeshShape::Sphere:
      AddSphere(solid, segments);
      break;
    case MeshShape::Wedge:  // high in front, seen from the side
      Extrude(solid, {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}});
      for (auto& face : solid.faces) {
        // A quarter turn around the upright axis, not a mirroring, so the corners stay clockwise.
        // The high side goes from x = 0.5 to z = 0.5.
        for (Vector3& p : face) p = {-p.z, p.y, p.x};
      }
      break;
    case MeshShape::Ring:
      // Comes back to its first point: up along the outside, down along the inside, which
      // therefore looks towards the axis.
      Turn(solid, {{inner, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {inner, 0.5f}, {inner, -0.5f}}, segments);
      break;
    case MeshShape::Lathe:
      if (part.outline.size() < 2) throw ArgumentError("An outline has at least two points.", "outline");
      Turn(solid, part.outline, segments);
      break;
    case MeshShape::Extrusion:
      Extrude(solid, part.outline);
      break;
  }
  for (auto& face : solid.faces) {
    for (Vector3& p : face) p = p * part.size;
  }
  // Of a flat one, what stood upright has gone.
  std::erase_if(solid.faces, [](const auto& f) { return !(Cross(f[1] - f[0], f[2] - f[0]).SquaredLength() > 0); });
  return solid;
}

size_t HashOf(std::initializer_list<uint32_t> numbers) {
  uint64_t hash = 0;
  for (const uint32_t number : numbers) hash = std::rotl(hash ^ number, 23) * 0x9E3779B97F4A7C15u;
  // Brings the upper half into the lower bits, the ones by which Numbering picks a slot.
  return hash ^ hash >> 32;
}
uint32_t BitsOf(float value) { return std::bit_cast<uint32_t>(value + 0.0f); }  // both zeros are equal

// Numbers different things in the order in which they come.
template <class T>
class Numbering {
 public:
  // A power of two, so that a mask can wrap the index: at most 3 things get 8 slots. More than
  // half of them stay free, which ends each search, as long as no more than `most` different
  // things come.
  explicit Numbering(size_t most) : _slots(std::bit_ceil(2 * most + 1), -1) {}
  size_t NumberOf(const T& thing) {
    // From the slot of its hash onwards until the thing itself or a free slot is found.
    for (size_t i = thing.Hash();; ++i) {
      int& slot = _slots[i & (_slots.size() - 1)];
      if (slot < 0) {
        slot = static_cast<int>(things.size());
        things.push_back(thing);
      }
      if (things[static_cast<size_t>(slot)] == thing) return static_cast<size_t>(slot);
    }
  }

  std::vector<T> things;

 private:
  std::vector<int> _slots;
};

// Corners less than a quarter of a millimetre apart stand in one place.
struct Place {
  explicit Place(Vector3 p) : x(Whole(p.x)), y(Whole(p.y)), z(Whole(p.z)) {}
  // Steps of 1/4096: 0.5 and 0.5001 both become 2048. Unlike a plain cast, floor rounds the same
  // way on both sides of 0.
  static int Whole(float value) { return static_cast<int>(std::floor(value * 4096 + 0.5f)); }
  size_t Hash() const { return HashOf({static_cast<uint32_t>(x), static_cast<uint32_t>(y), static_cast<uint32_t>(z)}); }
  friend bool operator==(const Place&, const Place&) = default;
  int x, y, z;
};

// About 40 degrees. The sides of a cylinder with 16 segments differ by 22.5 degrees and look
// round; with 8 they differ by 45 and keep their edges.
constexpr float kSmoothAngle = 0.77f;  // cosine of what still counts as little

// A normal for each corner: that of its face, or the middle of those around the corner that differ little from it.
std::vector<std::array<Vector3, 3>> Normals(const Solid& solid, bool smooth) {
  std::vector<Vector3> flat;
  // Not yet of length 1: the length is twice the face's area, so large faces weigh more in the
  // sums below.
  for (const auto& [a, b, c] : solid.faces) flat.push_back(Cross(b - a, c - a));
  std::vector<std::array<Vector3, 3>> normals;
  for (const Vector3 normal : flat) normals.emplace_back().fill(normal / normal.Length());
  if (!smooth) return normals;

  Numbering<Place> places(3 * flat.size());
  std::vector<std::array<size_t, 3>> placeOf;
  for (const auto& [a, b, c] : solid.faces) {
    placeOf.push_back({places.NumberOf(Place(a)), places.NumberOf(Place(b)), places.NumberOf(Place(c))});
  }
  std::vector<std::vector<size_t>> around(places.things.size());
  for (size_t i = 0; i < flat.size(); ++i) {
    for (const size_t place : placeOf[i]) around[place].push_back(i);
  }
  for (size_t i = 0; i < flat.size(); ++i) {
    const Vector3 own = normals[i][0];
    for (size_t c = 0; c < 3; ++c) {
      Vector3 sum;
      for (const size_t other : around[placeOf[i][c]]) {
        // `own` has length 1, so only the other's length is needed to compare the cosine. The face
        // itself passes too, and the sum is never zero.
        if (Dot(flat[other], own) >= kSmoothAngle * flat[other].Length()) sum += flat[other];
      }
      normals[i][c] = sum / sum.Length();
    }
  }
  return normals;
}

}  // namespace

void MeshPart::Describe(TypeBuilder& type) {
  type.Class<MeshPart>()
      .Field("shape", &MeshPart::shape)
      .Field("position", &MeshPart::position)
      .Field("rotation", &MeshPart::rotation)
      .Field("size", &MeshPart::size)
      .Field("color", &MeshPart::color)
      .Field("topColor", &MeshPart::topColor)
      .Field("smooth", &MeshPart::smooth)
      .Field("segments", &MeshPart::segments)
      .Field("bevel", &MeshPart::bevel)
      .Field("taper", &MeshPart::taper)
      .Field("inner", &MeshPart::inner)
      .Field("outline", &MeshPart::outline)
      .Field("count", &MeshPart::count)
      .Field("step", &MeshPart::step)
      .Field("mirrored", &MeshPart::mirrored);
}

void MeshBuilder::Add(const MeshPart& part) {
  if (part.count > 10000) throw ArgumentError("A part is repeated at most 10,000 times.", "count");
  // Whatever Make() rejects is thrown before the builder has changed.
  const Solid solid = Make(part);
  const auto normals = Normals(solid, part.smooth);
  float bottom = 0, top = 0;
  for (const auto& face : solid.faces) {
    for (const Vector3 p : face) {
      bottom = std::min(bottom, p.y);
      top = std::max(top, p.y);
    }
  }
  const auto colorAt = [&](float height) {
    // By the height before the rotation, so colours tilt along with the part. The lower bound
    // avoids dividing by 0 for a flat one.
    return part.topColor ? Lerp(part.color, *part.topColor, (height - bottom) / std::max(top - bottom, 1e-6f))
                         : part.color;
  };
  const Quaternion rotation = Quaternion::FromEuler(part.rotation);
  std::vector<Corner> corners;
  corners.reserve(3 * solid.faces.size());
  for (size_t i = 0; i < solid.faces.size(); ++i) {
    for (size_t c = 0; c < 3; ++c) {
      const Vector3 p = solid.faces[i][c];
      corners.push_back({rotation * p, rotation * normals[i][c], colorAt(p.y)});
    }
  }
  for (int copy = 0; copy < part.count; ++copy) {
    const Vector3 position = part.position + part.step * static_cast<float>(copy);
    // Shape, normals and colours are worked out once; copies are only moved.
    for (const Corner& corner : corners) _corners.push_back({position + corner.position, corner.normal, corner.color});
    if (!part.mirrored) continue;
    constexpr Vector3 kMirror{-1, 1, 1};
    for (size_t i = 0; i < corners.size(); ++i) {
      // Mirroring turns the outside in, which the reversed order makes up for: corners 3, 4, 5 are
      // taken as 5, 4, 3. The mirror stands at x = 0 of the mesh, not of the part.
      const Corner& corner = corners[i - i % 3 + 2 - i % 3];  // of each triangle the last one first
      _corners.push_back({(position + corner.position) * kMirror, corner.normal * kMirror, corner.color});
    }
  }
}

size_t MeshBuilder::Corner::Hash() const {
  // Through BitsOf(), since 0 and -0 compare equal and equal corners need equal hashes.
  return HashOf({BitsOf(position.x), BitsOf(position.y), BitsOf(position.z), BitsOf(normal.x), BitsOf(normal.y),
                 BitsOf(normal.z), BitsOf(color.r), BitsOf(color.g), BitsOf(color.b), BitsOf(color.a)});
}

void MeshBuilder::Fill(Mesh& mesh) const {
  // Corners that look the same become one vertex.
  Numbering<Corner> different(_corners.size());
  std::vector<int> triangles;
  triangles.reserve(_corners.size());
  // Normal and colour count as well, so sharp edges keep separate vertices: the 36 corners of an
  // unrotated plain cube of size 1 become 24 vertices.
  for (const Corner& corner : _corners) triangles.push_back(static_cast<int>(different.NumberOf(corner)));
  std::vector<Vector3> vertices, normals;
  std::vector<Color> colors;
  for (const Corner& corner : different.things) {
    vertices.push_back(corner.position);
    normals.push_back(corner.normal);
    colors.push_back(corner.color);
  }
  // First of all, as the old triangles would point into the new vertices.
  mesh.Clear();
  mesh.SetVertices(std::move(vertices));
  mesh.SetNormals(std::move(normals));
  mesh.SetColors(std::move(colors));
  mesh.SetTriangles(std::move(triangles));
}

void AuthoredMesh::Describe(TypeBuilder& type) {
  type.Class<AuthoredMesh>().Base<Mesh>().Field("parts", &AuthoredMesh::_parts).AfterRead(&AuthoredMesh::Build);
}

void AuthoredMesh::Build() {
  MeshBuilder builder;
  for (const MeshPart& part : _parts) builder.Add(part);
  // Comes last, so the mesh stays as it was if a part throws.
  builder.Fill(*this);
}

}  // namespace engine
