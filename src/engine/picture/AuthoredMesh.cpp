#include "engine/picture/AuthoredMesh.h"

#include <algorithm>
#include <array>
#include <bit>
#include <unordered_map>

#include "engine/base/Error.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

// Faces with their corners clockwise, seen from outside.
struct Solid {
  std::vector<std::array<Vector3, 3>> faces;

  void Triangle(Vector3 a, Vector3 b, Vector3 c) {
    if (Cross(b - a, c - a).SquaredLength() > 1e-12f) faces.push_back({a, b, c});
  }
  void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }
};

// Turns a line of (distance from the axis, height), from the bottom up, around the axis.
void Turn(Solid& solid, const std::vector<Vector2>& line, int segments) {
  const auto at = [segments](Vector2 point, int segment) {
    const float angle = static_cast<float>(segment % segments) * 2 * std::numbers::pi_v<float> / segments;
    return Vector3{point.x * std::cos(angle), point.y, point.x * std::sin(angle)};
  };
  for (size_t i = 0; i + 1 < line.size(); ++i) {
    for (int s = 0; s < segments; ++s) {
      solid.Quad(at(line[i], s), at(line[i + 1], s), at(line[i + 1], s + 1), at(line[i], s + 1));
    }
  }
}

void AddSphere(Solid& solid, int segments) {
  std::vector<Vector2> line;
  const int rings = std::max(2, segments / 2);
  for (int i = 0; i <= rings; ++i) {
    const float angle = std::numbers::pi_v<float> * (static_cast<float>(i) / static_cast<float>(rings) - 0.5f);
    line.push_back({0.5f * std::cos(angle), 0.5f * std::sin(angle)});
  }
  line.front().x = line.back().x = 0;
  Turn(solid, line, segments);
}

// The size matters here: edges are cut at the same width on all sides.
void AddBox(Solid& solid, Vector3 size, float bevel) {
  const Vector3 half = size / 2;
  const float cut = std::clamp(bevel, 0.0f, std::min({half.x, half.y, half.z}));
  const auto axis = [](Vector3& v, int i) -> float& { return i == 0 ? v.x : i == 1 ? v.y : v.z; };
  // The corner of the face across `normal`, moved inwards along the other two axes.
  const auto corner = [&](int normal, Vector3 sign) {
    Vector3 point = sign * half;
    for (int i = 0; i < 3; ++i) {
      if (i != normal) axis(point, i) -= axis(sign, i) * cut;
    }
    return point;
  };
  const auto outwards = [&solid](std::vector<Vector3> ring) {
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
        const Vector3 a = signs(n, side, u, next, v, -1), b = signs(n, side, u, next, v, 1);
        outwards({corner(n, a), corner(n, b), corner(u, b), corner(u, a)});
      }
    }
  }
  if (cut == 0) return;
  for (int i = 0; i < 8; ++i) {
    const Vector3 sign{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
    outwards({corner(0, sign), corner(1, sign), corner(2, sign)});
  }
}

float Area(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// Cuts ears off an outline that goes counterclockwise, until nothing is left.
std::vector<std::array<Vector2, 3>> Triangulate(std::vector<Vector2> outline) {
  std::vector<std::array<Vector2, 3>> triangles;
  while (outline.size() > 2) {
    const size_t count = outline.size();
    const auto isEar = [&](size_t i) {
      const Vector2 a = outline[(i + count - 1) % count], b = outline[i], c = outline[(i + 1) % count];
      if (Area(a, b, c) < 0) return false;
      return std::none_of(outline.begin(), outline.end(), [&](Vector2 p) {
        return p != a && p != b && p != c && Area(a, b, p) >= 0 && Area(b, c, p) >= 0 && Area(c, a, p) >= 0;
      });
    };
    size_t ear = 0;
    while (ear < count && !isEar(ear)) ++ear;
    if (ear == count) throw ArgumentError("The outline crosses itself.", "outline");
    triangles.push_back({outline[(ear + count - 1) % count], outline[ear], outline[(ear + 1) % count]});
    outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(ear));
  }
  return triangles;
}

void Extrude(Solid& solid, std::vector<Vector2> outline) {
  if (outline.size() < 3) throw ArgumentError("An outline has at least three points.", "outline");
  float area = 0;
  for (size_t i = 2; i < outline.size(); ++i) area += Area(outline[0], outline[i - 1], outline[i]);
  if (area < 0) std::reverse(outline.begin(), outline.end());
  const auto front = [](Vector2 p) { return Vector3(p, -0.5f); };
  const auto back = [](Vector2 p) { return Vector3(p, 0.5f); };
  for (const auto& [a, b, c] : Triangulate(outline)) {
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
  const float inner = std::clamp(part.inner, 0.0f, 0.99f) / 2;
  switch (part.shape) {
    case MeshShape::Box:
      AddBox(solid, part.size, part.bevel);
      return solid;
    case MeshShape::Cylinder:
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
        for (Vector3& p : face) p = {-p.z, p.y, p.x};
      }
      break;
    case MeshShape::Ring:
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
  return solid;
}

size_t HashOf(std::initializer_list<uint32_t> numbers) {
  uint64_t hash = 0;
  for (const uint32_t number : numbers) hash = std::rotl(hash ^ number, 23) * 0x9E3779B97F4A7C15u;
  return hash ^ hash >> 32;
}
uint32_t BitsOf(float value) { return std::bit_cast<uint32_t>(value + 0.0f); }  // both zeros are equal

constexpr float kSmoothAngle = 0.77f;  // cosine of what still counts as little

// A normal for each corner: that of its face, or the middle of those around the corner that differ little from it.
std::vector<std::array<Vector3, 3>> Normals(const Solid& solid, bool smooth) {
  std::vector<Vector3> flat;
  using Place = std::array<uint32_t, 3>;
  const auto hash = [](const Place& p) { return HashOf({p[0], p[1], p[2]}); };
  std::unordered_map<Place, std::vector<size_t>, decltype(hash)> around(solid.faces.size());
  const auto key = [](Vector3 p) {
    const auto whole = [](float value) { return static_cast<uint32_t>(std::lround(value * 4096)); };
    return Place{whole(p.x), whole(p.y), whole(p.z)};
  };
  for (const auto& [a, b, c] : solid.faces) {
    flat.push_back(Cross(b - a, c - a));
    if (!smooth) continue;
    for (const Vector3 corner : {a, b, c}) around[key(corner)].push_back(flat.size() - 1);
  }
  std::vector<std::array<Vector3, 3>> normals;
  for (size_t i = 0; i < flat.size(); ++i) {
    const Vector3 own = flat[i] / flat[i].Length();
    std::array<Vector3, 3>& corners = normals.emplace_back();
    for (size_t c = 0; c < 3; ++c) {
      Vector3 sum;
      if (smooth) {
        for (const size_t other : around[key(solid.faces[i][c])]) {
          if (Dot(flat[other], own) >= kSmoothAngle * flat[other].Length()) sum += flat[other];
        }
      }
      corners[c] = smooth ? sum / sum.Length() : own;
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
    return part.topColor ? Lerp(part.color, *part.topColor, (height - bottom) / std::max(top - bottom, 1e-6f))
                         : part.color;
  };
  const Quaternion rotation = Quaternion::FromEuler(part.rotation);
  for (int copy = 0; copy < part.count; ++copy) {
    const Vector3 position = part.position + part.step * static_cast<float>(copy);
    for (const float side : {1.0f, -1.0f}) {
      if (side < 0 && !part.mirrored) continue;
      for (size_t i = 0; i < solid.faces.size(); ++i) {
        for (size_t c = 0; c < 3; ++c) {
          const size_t corner = side > 0 ? c : 2 - c;
          const Vector3 p = solid.faces[i][corner];
          const Vector3 mirror{side, 1, 1};
          _corners.push_back(
              {(position + rotation * p) * mirror, rotation * normals[i][corner] * mirror, colorAt(p.y)});
        }
      }
    }
  }
}

void MeshBuilder::Fill(Mesh& mesh) const {
  // Corners that look the same become one vertex.
  const auto hash = [](const Corner& c) {
    return HashOf({BitsOf(c.position.x), BitsOf(c.position.y), BitsOf(c.position.z), BitsOf(c.normal.x),
                   BitsOf(c.normal.y), BitsOf(c.normal.z), BitsOf(c.color.r), BitsOf(c.color.g), BitsOf(c.color.b),
                   BitsOf(c.color.a)});
  };
  std::unordered_map<Corner, int, decltype(hash)> known(_corners.size());
  std::vector<Vector3> vertices, normals;
  std::vector<Color> colors;
  std::vector<int> triangles;
  triangles.reserve(_corners.size());
  for (const Corner& corner : _corners) {
    const auto [place, isNew] = known.try_emplace(corner, static_cast<int>(vertices.size()));
    if (isNew) {
      vertices.push_back(corner.position);
      normals.push_back(corner.normal);
      colors.push_back(corner.color);
    }
    triangles.push_back(place->second);
  }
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
  builder.Fill(*this);
}

}  // namespace engine
