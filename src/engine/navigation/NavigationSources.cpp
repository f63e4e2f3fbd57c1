/*
 * Gathers ground and links for a surface. Rules are made anew for each collection from the agents
 * and modifiers in the navigation world, and they decide what is left out and which area the rest
 * gets. Drawn meshes or colliders then pass through one filter and become a shared shape with a
 * pose. The shapes live in a cache common to all surfaces, and their ids let a surface notice
 * changed geometry without comparing vertices.
 */
#include "engine/navigation/NavigationSources.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/App.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationModifier.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/navigation/NavigationWorld.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// Two boxes meet when on each axis their centers are no further apart than both extents together;
// boxes that just touch count.
bool Touch(const Bounds& a, const Bounds& b) {
  const Vector3 gap = a.center - b.center, reach = a.extents + b.extents;
  return std::abs(gap.x) <= reach.x && std::abs(gap.y) <= reach.y && std::abs(gap.z) <= reach.z;
}

// Copies of meshes that workers may read, made once for each state of a mesh.
class Shapes {
 public:
  std::shared_ptr<const NavigationShape> Of(const Ptr<Mesh>& mesh) {
    Entry& entry = _entries[mesh->InstanceId()];
    const size_t triangles = mesh->Triangles().size();
    // A renewed shape gets a new id, and with it the tiles that use it get another key. Requests
    // that still hold the old shape keep it alive and unchanged through their own pointer.
    if (!entry.shape || entry.revision != mesh->Revision() || entry.shape->triangles.size() != triangles) {
      entry = {Ref<Mesh>(mesh.Get()), mesh->Revision(), Make(mesh->Vertices(), mesh->Triangles())};
    }
    return entry.shape;
  }
  const std::shared_ptr<const NavigationShape>& Cube() {
    if (!_cube) {
      std::vector<Vector3> corners;
      for (int i = 0; i < 8; ++i) {
        // The bits of i choose the sides: 1 for x, 2 for y, 4 for z. Corner 6 is (-0.5, 0.5, 0.5).
        corners.emplace_back((i & 1) != 0 ? 0.5f : -0.5f, (i & 2) != 0 ? 0.5f : -0.5f, (i & 4) != 0 ? 0.5f : -0.5f);
      }
      // The order of corners makes fronts look outwards. The first triangle, 2, 6, 7, is on top
      // and its normal points up, which the slope test needs to take it for ground.
      _cube = Make(std::move(corners), {2, 6, 7, 2, 7, 3, 0, 1, 5, 0, 5, 4, 0, 2, 3, 0, 3, 1,
                                        4, 5, 7, 4, 7, 6, 0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5});
    }
    return _cube;
  }
  void DropUnused() {
    std::erase_if(_entries, [](const auto& entry) { return !entry.second.mesh; });
  }

 private:
  struct Entry {
    Ref<Mesh> mesh;
    uint32_t revision = 0;
    std::shared_ptr<const NavigationShape> shape;
  };
  std::shared_ptr<const NavigationShape> Make(std::vector<Vector3> vertices, std::vector<int> triangles) {
    // Ids count up from 1 and aren't given twice, so equal ids mean equal geometry.
    return std::make_shared<const NavigationShape>(
        NavigationShape{++_lastId, std::move(vertices), std::move(triangles)});
  }
  std::unordered_map<int, Entry> _entries;
  std::shared_ptr<const NavigationShape> _cube;
  uint64_t _lastId = 0;
};

// What modifiers say about objects.
class Rules {
 public:
  struct Rule {
    int area = -1;
    bool ignored = false, links = true;
  };

  explicit Rules(int agentType) {
    const NavigationWorld& world = NavigationWorld::Current();
    // Agents come before modifiers, so a modifier on an agent's own object replaces the agent's
    // rule and can make it count as ground again.
    for (const NavigationAgent* agent : world.agents) _rules[&agent->Transform()].ignored = true;
    for (const NavigationModifier* modifier : world.modifiers) {
      if (modifier->AgentType() >= 0 && modifier->AgentType() != agentType) continue;
      _rules[&modifier->Transform()] = {modifier->Area(), modifier->IsIgnored(), modifier->HasLinks()};
    }
  }
  const Rule& For(const Component& component) const {
    static constexpr Rule kNone;
    if (_rules.empty()) return kNone;
    // The search starts at the component's own object and the first rule found counts whole. A
    // child's rule that isn't ignored therefore wins over an ignored parent, and an area of -1
    // isn't filled in from further up.
    for (const Transform* at = &component.Transform(); at != nullptr; at = at->Parent()) {
      if (const auto found = _rules.find(at); found != _rules.end()) return found->second;
    }
    return kNone;
  }

 private:
  std::unordered_map<const Transform*, Rule> _rules;
};

std::vector<Ref<Collider>> CollidersIn(const Bounds& box, LayerMask layers) {
  std::vector<Ref<Collider>> found(4096);
  size_t count = 0;
  // A full list may have been cut short, so it is doubled and asked again: 4096 hits lead to a
  // second try with 8192.
  while ((count = CollisionWorld::Current().OverlapBox(box.center, box.extents, {}, found, layers)) == found.size()) {
    found.resize(found.size() * 2);
  }
  found.resize(count);
  return found;
}

}  // namespace

std::vector<NavigationSource> CollectNavigationSources(const NavigationSurface& surface, const Bounds& box) {
  std::vector<NavigationSource> sources;
  Shapes& shapes = App::Current().Static<Shapes>();
  const Rules rules(surface.AgentType());
  // Without a mesh it is a cube of one unit.
  const auto add = [&](const Component& component, const Bounds& bounds, const Ptr<Mesh>& mesh, const Matrix4& pose) {
    // The box test matters for drawn meshes, which come from the list of all renderers; colliders
    // were already asked for by box and layers.
    if (!surface.Layers().Contains(component.Owner().Layer()) || !Touch(bounds, box)) return;
    const Rules::Rule& rule = rules.For(component);
    if (rule.ignored) return;
    sources.push_back(
        {mesh ? shapes.Of(mesh) : shapes.Cube(), pose, bounds, rule.area < 0 ? surface.Area() : rule.area, !mesh});
  };
  if (surface.Geometry() == NavigationGeometry::DrawnMeshes) {
    for (const MeshRenderer* renderer : Rendering::Current().Renderers()) {
      add(*renderer, renderer->WorldBounds(), renderer->GetMesh(), renderer->Transform().LocalToWorld());
    }
  } else {
    for (const Ref<Collider>& collider : CollidersIn(box, surface.Layers())) {
      if (collider->IsTrigger() || collider->Body() != nullptr) continue;
      const Matrix4& world = collider->Transform().LocalToWorld();
      const Bounds bounds = collider->WorldBounds();
      if (const auto* mesh = dynamic_cast<const MeshCollider*>(collider.Get())) {
        add(*mesh, bounds, mesh->Mesh(), world);
      } else if (const auto* part = dynamic_cast<const BoxCollider*>(collider.Get())) {
        // The unit cube is scaled and moved within the collider's own axes before the object's
        // pose applies. Size (2, 1, 4) around (0, 0.5, 0) reaches from -1 to 1, 0 to 1 and -2 to 2
        // there.
        add(*part, bounds, {}, world * Matrix4::FromPose(part->Center(), {}, part->Size()));
      } else {  // round ones count as the box around them
        // These bounds are in the world already, so the object's pose must not be applied again.
        add(*collider, bounds, {}, Matrix4::FromPose(bounds.center, {}, bounds.Size()));
      }
    }
  }
  shapes.DropUnused();
  return sources;
}

std::vector<NavigationJump> CollectNavigationJumps(const NavigationSurface& surface) {
  std::vector<NavigationJump> jumps;
  const Rules rules(surface.AgentType());
  const float radius = surface.Settings().agentRadius;
  for (const NavigationLink* link : NavigationWorld::Current().links) {
    if (link->AgentType() >= 0 && link->AgentType() != surface.AgentType()) continue;
    if (!rules.For(*link).links) continue;
    const Vector3 start = link->Start(), end = link->End();
    if (!IsPlace(start) || !IsPlace(end)) continue;
    // A wide one is a row of ways, each as wide as an agent.
    const int ways = static_cast<int>(std::min(64.0f, std::max(1.0f, link->Width() / std::max(radius * 2, 0.1f))));
    // The step from one way to the next. A width of 3 with a radius of 0.5 makes 3 ways, 1 apart,
    // at -1, 0 and 1 from the middle; a link without width keeps a single way in the middle.
    const Vector3 across = Cross(kUp, end - start).Normalized() * (link->Width() / static_cast<float>(ways));
    for (int i = 0; i < ways; ++i) {
      const Vector3 offset = across * (static_cast<float>(i) - static_cast<float>(ways - 1) / 2);
      // The ways of one link share its id, so whoever finds one of them can tell which link it
      // belongs to.
      jumps.push_back({start + offset, end + offset, radius * 2 + 0.5f, link->IsBothWays(), link->Area(),
                       static_cast<uint32_t>(link->InstanceId())});
    }
  }
  return jumps;
}

}  // namespace engine
