/*
 * Runs particle systems from the birth of a particle to its drawing. Play, Pause, Stop and Clear
 * reach the active systems of the whole tree below the object, while each system moves, emits and
 * draws for itself. A step ages and moves the particles, adds new ones by rate and burst and then
 * measures the bounds by which Draw decides whether they are seen. Prepare samples the course and
 * readies the material, so it has to run before anything is drawn.
 */
#include "engine/particles/ParticleSystem.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/particles/Particles.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

Particles& Particles::Current() { return App::Current().Static<Particles>(); }

void ParticleBurst::Describe(TypeBuilder& type) {
  type.Class<ParticleBurst>().Field("time", &ParticleBurst::time).Field("count", &ParticleBurst::count);
}

void ParticleSystem::Describe(TypeBuilder& type) {
  type.Class<ParticleSystem>()
      .Base<Component>()
      .Field("stopped", &ParticleSystem::stopped)
      .Field("playAutomatically", &ParticleSystem::playAutomatically)
      .Field("duration", &ParticleSystem::duration)
      .Field("rate", &ParticleSystem::rate)
      .Field("rateMultiplier", &ParticleSystem::rateMultiplier)
      .Field("bursts", &ParticleSystem::bursts)
      .Field("limit", &ParticleSystem::limit)
      .Field("area", &ParticleSystem::area)
      .Field("direction", &ParticleSystem::direction)
      .Field("spread", &ParticleSystem::spread)
      .Field("speed", &ParticleSystem::speed)
      .Field("gravity", &ParticleSystem::gravity)
      .Field("drag", &ParticleSystem::drag)
      .Field("space", &ParticleSystem::space)
      .Field("unscaled", &ParticleSystem::unscaled)
      .Field("life", &ParticleSystem::life)
      .Field("size", &ParticleSystem::size)
      .Field("rotation", &ParticleSystem::rotation)
      .Field("spin", &ParticleSystem::spin)
      .Field("sizeOverLife", &ParticleSystem::sizeOverLife)
      .Field("colors", &ParticleSystem::colors)
      .Field("color", &ParticleSystem::color)
      .Field("look", &ParticleSystem::look)
      .Field("glow", &ParticleSystem::glow)
      .Field("stretch", &ParticleSystem::stretch)
      .Field("flat", &ParticleSystem::flat)
      .Field("mesh", &ParticleSystem::mesh)
      .Field("material", &ParticleSystem::material)
      .Operation("Play", &ParticleSystem::Play)
      .Operation("Pause", &ParticleSystem::Pause)
      .Operation("Stop", &ParticleSystem::Stop)
      .Operation("Clear", &ParticleSystem::Clear)
      .Operation("Emit", static_cast<void (ParticleSystem::*)(int)>(&ParticleSystem::Emit), {"count"})
      .Single();
}

// --- playing ---

namespace {

// Calls the function for the systems of a tree until it answers true.
template <class F>
bool AnyIn(const Transform& at, F&& function) {
  // An inactive object ends the search for its whole branch, whereas a system that is only
  // disabled is passed over and its children are still visited.
  if (!at.Owner().IsActive()) return false;
  if (const Ref<ParticleSystem> system = at.Owner().Get<ParticleSystem>()) {
    if (system->IsActiveAndEnabled() && function(*system)) return true;
  }
  for (const Transform* child : at.Children()) {
    if (AnyIn(*child, function)) return true;
  }
  return false;
}

}  // namespace

template <class F>
void ParticleSystem::ForEach(F&& function) {
  AnyIn(Transform(), [&](ParticleSystem& system) {
    function(system);
    return false;
  });
}

void ParticleSystem::Play() {
  ForEach([](ParticleSystem& system) {
    // A paused system goes on where it was. Another one begins anew, with its time and bursts
    // reset but the particles it already has kept.
    if (!std::exchange(system._isPaused, false)) system.Begin();
  });
}

void ParticleSystem::Pause() {
  // A system with nothing alive is not marked, so that a later Play begins it instead of merely
  // lifting the pause.
  ForEach([](ParticleSystem& system) { system._isPaused = system.IsAliveAlone(); });
}

void ParticleSystem::Resume() {
  ForEach([](ParticleSystem& system) { system._isPaused = false; });
}

void ParticleSystem::Stop() {
  // This ends only the emission; living particles move on until their age is over.
  ForEach([](ParticleSystem& system) { system._isPlaying = system._isPaused = false; });
}

void ParticleSystem::Clear() {
  ForEach([](ParticleSystem& system) {
    system._particles.clear();
    // Otherwise the next particles would be spread along the way from the old place.
    system._lastPosition = system.Transform().Position();
  });
}

void ParticleSystem::Shift(Vector3 way) {
  // The last position is in the world for either space, but local particles are stored relative to
  // the object and move along with it.
  _lastPosition += way;
  if (space == ParticleSpace::Local) return;
  for (Particle& particle : _particles) particle.position += way;
  _bounds.center += way;
}

bool ParticleSystem::IsAlive() const {
  return AnyIn(Transform(), [](const ParticleSystem& system) { return system.IsAliveAlone(); });
}

void ParticleSystem::OnEnable() {
  Prepare();
  Show();
  // Begin touches this system alone, where Play would also restart those below it.
  if (playAutomatically) Begin();
}

void ParticleSystem::OnDisable() {
  Hide();
  StopMoving();
  _particles.clear();
  _isPlaying = _isPaused = false;
}

void ParticleSystem::Begin() {
  Prepare();
  _isPlaying = true;
  _time = 0;
  _owed = 1;  // the first comes at once
  // Sized here once; EmitFor passes over bursts added after the beginning.
  _burstsDone.assign(bursts.size(), false);
  _lastPosition = Transform().Position();
  StartMoving();
}

void ParticleSystem::Prepare() {
  _course.Set(sizeOverLife, colors);
  if (material) return;
  const char* shader = mesh ? "Lit" : "Spot";
  // The own material is kept as long as its shader fits, and replaced when a mesh was set or
  // removed since.
  if (!_ownMaterial || _ownMaterial->GetShader()->Name() != shader) _ownMaterial = New<Material>(shader);
  constexpr Vector4 kSpots[] = {{0, 0.4f, 0, 1}, {0, 1, 0, 0}, {0, 0, 0, 0}, {0.72f, 0.14f, 0, 0}};
  // The look is an index into the table, so its values have to keep the order of the rows.
  Vector4 spot = kSpots[static_cast<int>(look)];
  spot.z = glow;
  _ownMaterial->SetVector("_Spot", spot);
}

// --- moving ---

void ParticleSystem::Move(const MotionStep& step) {
  if (_isPaused || (Particles::Current().paused && !unscaled)) return;
  const float seconds = step.Seconds(unscaled);
  // Old particles move before new ones are added, because Emit already places the new ones where
  // they are at the end of the step.
  MoveParticles(seconds);
  if (_isPlaying) EmitFor(seconds);
  Measure();
  // A system goes on moving while one below it is alive, so its event comes after the last of the
  // tree.
  if (IsAliveAlone() || IsAlive()) return;
  StopMoving();
  // A listener may destroy the system. As the motion has already stopped, it may also play it
  // again.
  const Ptr<ParticleSystem> pin(this);
  stopped.Raise();
}

void ParticleSystem::MoveParticles(float seconds) {
  Vector3 fall{0, -gravity * seconds, 0};
  // Gravity points down in the world, so it is turned into the object's frame for local particles.
  if (space == ParticleSpace::Local) fall = Transform().Rotation().Inverse() * fall;
  // Dividing keeps the factor between 0 and 1 however long the step is: a drag of 2 over 0.1
  // seconds leaves 0.83 of the velocity.
  const float kept = 1 / (1 + drag * seconds);
  size_t alive = 0;
  for (Particle& particle : _particles) {
    particle.age += particle.pace * seconds;
    if (particle.age >= 1) continue;
    particle.velocity = (particle.velocity + fall) * kept;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
    // Survivors close the gaps in place and in order; the place written to is never ahead of the
    // one being read.
    _particles[alive++] = particle;
  }
  _particles.resize(alive);
}

void ParticleSystem::EmitFor(float seconds) {
  _time += seconds;
  const bool ends = duration > 0 && _time >= duration;
  const float each = rate * rateMultiplier;
  if (each > 0) {
    _owed += each * seconds;
    // At a rate of 20 and a step of 0.12 seconds, the 1 owed at the beginning grows to 3.4. Three
    // particles come, 0.02, 0.07 and 0.12 seconds ago, and 0.4 stays owed.
    const int count = static_cast<int>(std::min(static_cast<float>(limit), _owed));
    // The bound drops what the limit held back, so that no flood follows later.
    _owed = std::min(1.0f, _owed - static_cast<float>(count));
    // Each began at its own moment, also between the places of two frames.
    const Vector3 way = _lastPosition - Transform().Position();
    for (int i = 0; i < count; ++i) {
      const float ago = std::min((static_cast<float>(i) + _owed) / each, seconds);
      Emit(1, ago, seconds > 0 ? way * (ago / seconds) : kZero);
    }
  }
  _lastPosition = Transform().Position();

  // A rate whose multiplier is 0 for now still counts as waiting, so an endless system doesn't end
  // while it is turned down.
  bool waits = each > 0 || rate > 0;
  for (size_t i = 0; i < std::min(bursts.size(), _burstsDone.size()); ++i) {
    const ParticleBurst& burst = bursts[i];
    // A burst within the duration still comes if the last step runs past the end; one set later
    // than the duration never does.
    if (!_burstsDone[i] && burst.time <= _time && !(duration > 0 && burst.time > duration)) {
      Emit(static_cast<int>(std::lround(Particles::Current().random.Range(burst.count.min, burst.count.max))), 0, {});
      _burstsDone[i] = true;
    }
    waits = waits || !_burstsDone[i];
  }
  // With a duration only the time decides. Without one, playing ends when there is no rate and
  // each burst is done.
  if (duration > 0 ? ends : !waits) _isPlaying = false;
}

void ParticleSystem::Emit(int count) {
  if (!IsActiveAndEnabled()) return;
  Emit(count, 0, {});
  // The system may be idle, so the bounds are renewed here and the motion is started, without
  // turning on the emission by rate.
  Measure();
  StartMoving();
}

void ParticleSystem::Emit(int count, float ago, Vector3 offset) {
  const engine::Transform& transform = Transform();
  const bool isLocal = space == ParticleSpace::Local;
  // Only the x scale counts, so objects are taken to be scaled evenly. World particles get the
  // object's scale, turn and place at birth, local ones when they are drawn.
  const float scale = isLocal ? 1 : transform.LossyScale().x;
  const Matrix4 world = isLocal ? Matrix4() : transform.LocalToWorld();
  const Quaternion rotation = isLocal ? Quaternion() : transform.Rotation();
  Random& random = Particles::Current().random;
  const auto pick = [&](NumberRange range) {
    return range.min == range.max ? range.min : random.Range(range.min, range.max);
  };
  // The limit counts the living particles too; when it is reached, nothing is added.
  for (count = std::min(count, limit - static_cast<int>(_particles.size())); count > 0; --count) {
    const Vector3 begin = area == kZero ? kZero : random.InsideUnitSphere() * area;
    Vector3 way = direction;
    // Without a direction particles fly away from the middle of the area, or anywhere if they
    // begin in the middle itself.
    if (way == kZero) way = begin != kZero ? begin : random.OnUnitSphere();
    if (spread > 0) {
      // Drawing the cosine evenly, not the angle, spreads the ways evenly over the cone. A spread
      // of 60 degrees draws from 0.5 to 1.
      const float along = random.Range(std::cos(spread * kRadians), 1.0f), aside = std::sqrt(1 - along * along);
      const float turn = random.Range(0.0f, 360 * kRadians);
      way = Quaternion::Look(way) * Vector3{aside * std::cos(turn), aside * std::sin(turn), along};
    }
    Particle particle;
    particle.velocity = rotation * way.Normalized() * (pick(speed) * scale);
    particle.position = world.Point(begin) + (isLocal ? kZero : offset) + particle.velocity * ago;
    // The pace is the share of its life that passes in a second, and the bound avoids a division
    // by zero.
    particle.pace = 1 / std::max(pick(life), 0.001f);
    particle.age = ago * particle.pace;
    particle.size = pick(size) * scale;
    particle.rotation = pick(this->rotation);
    particle.spin = pick(spin);
    particle.axis = random.OnUnitSphere();
    // One whose whole life fits into the time since its birth is left out.
    if (particle.age < 1) _particles.push_back(particle);
  }
}

void ParticleSystem::Measure() {
  if (_particles.empty()) return;
  Vector3 min = _particles.front().position, max = min;
  float largest = 0, fastest = 0;
  for (const Particle& particle : _particles) {
    const Vector3& at = particle.position;
    min = {std::min(min.x, at.x), std::min(min.y, at.y), std::min(min.z, at.z)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y), std::max(max.z, at.z)};
    largest = std::max(largest, particle.size);
    fastest = std::max(fastest, particle.velocity.SquaredLength());
  }
  // The largest size and the highest speed may belong to different particles, so the reach is
  // rather too wide than too narrow.
  const float reach = largest * _course.LargestSize() * (mesh ? mesh->LocalBounds().extents.Length() : 0.75f) +
                      std::sqrt(fastest) * stretch;
  _bounds = {(min + max) / 2, (max - min) / 2 + Vector3{reach, flat ? 0 : reach, reach}};
}

Bounds ParticleSystem::WorldBounds() const {
  if (space == ParticleSpace::World) return _bounds;
  // The object may be turned, so the diagonal of the local box serves as its reach in every
  // direction.
  const float reach = _bounds.extents.Length() * Transform().LossyScale().x;
  return {Transform().TransformPoint(_bounds.center), kOne * reach};
}

// --- drawing ---

namespace {

struct Axes {
  Vector3 x, y, z;
};

// Facing the camera, longer along its way.
Axes Stretched(const View& view, Vector3 velocity, float size, float stretch) {
  // Only the motion across the picture stretches a particle; what goes towards or away from the
  // camera is taken out.
  const Vector3 way = velocity - view.forward * Dot(velocity, view.forward);
  const float speed = way.Length();
  // Seen head-on there is no direction to divide by the speed, so it stays a plain square.
  if (speed < 1e-4f) return {view.right * size, view.up * size, view.forward * size};
  const Vector3 y = way / speed;
  return {Cross(y, view.forward) * size, y * (size + speed * stretch), view.forward * size};
}

Axes Turned(const View& view, float size, float degrees) {
  if (degrees == 0) return {view.right * size, view.up * size, view.forward * size};
  const float cosine = std::cos(degrees * kRadians) * size, sine = std::sin(degrees * kRadians) * size;
  return {view.right * cosine + view.up * sine, view.up * cosine - view.right * sine, view.forward * size};
}

}  // namespace

void ParticleSystem::Draw(View& view) const {
  if (_particles.empty()) return;
  const bool isLocal = space == ParticleSpace::Local;
  const Matrix4 world = isLocal ? Transform().LocalToWorld() : Matrix4();
  const float scale = isLocal ? Transform().LossyScale().x : 1;
  const Bounds bounds = WorldBounds();
  if (!view.Sees(Owner(), bounds)) return;

  // For each particle come three rows of a matrix, with the axes as columns and the place as the
  // fourth, and then the material's numbers.
  const Material& drawn = material ? *material : *_ownMaterial;
  const std::vector<Vector4>& numbers = drawn.Numbers();
  const auto colorPlace = static_cast<size_t>(drawn.GetShader()->IndexOf("_BaseColor"));
  const bool fades = drawn.IsTranslucent();
  Vector4* to = view.Add(mesh ? *mesh : UnitSquare(), drawn, _particles.size(), bounds.center);
  for (const Particle& particle : _particles) {
    const Course::Point now = _course.At(particle.age);
    const float size = particle.size * now.size * scale;
    const Vector3 at = isLocal ? world.Point(particle.position) : particle.position;
    Axes axes;
    // A mesh goes before flat, and flat before stretch. The rotation shows only on meshes and on
    // plain squares.
    if (mesh) {
      const Quaternion turn = Quaternion::FromAxis(particle.axis, particle.rotation);
      axes = {turn * (kRight * size), turn * (kUp * size), turn * (kForward * size)};
    } else if (flat) {
      axes = {kRight * size, kForward * size, -kUp * size};
    } else if (stretch > 0) {
      axes = Stretched(view, isLocal ? world.Direction(particle.velocity) : particle.velocity, size, stretch);
    } else {
      axes = Turned(view, size, particle.rotation);
    }
    *to++ = {axes.x.x, axes.y.x, axes.z.x, at.x};
    *to++ = {axes.x.y, axes.y.y, axes.z.y, at.y};
    *to++ = {axes.x.z, axes.y.z, axes.z.z, at.z};
    for (size_t i = 0; i < numbers.size(); ++i) to[i] = numbers[i];
    // Without a place for the base colour among the numbers, they stay as the material has them.
    if (colorPlace < numbers.size()) {
      const Color shown = now.color * color;
      const Vector4& base = numbers[colorPlace];
      // A material that is not translucent gets an alpha of 1, whatever the colours say.
      to[colorPlace] = {shown.r * base.x, shown.g * base.y, shown.b * base.z, fades ? shown.a * base.w : 1};
    }
    to += numbers.size();
  }
}

}  // namespace engine
