/*
 * Runs a train along a spline while a fixed set of chasers and a fixed pool of shots move around
 * it. OnStart fills both from templates, and OnFrame moves the train first because chasers and
 * shots take their aims from the wagons and from middle. A shot that touches a chaser reports to
 * Hit, which counts and sends a beaten chaser to a new start instead of destroying it. A tap takes
 * a chaser from its navigation agent and gives it to Fly until it lands.
 */
#include "app/showcase/Chase.h"

#include <cmath>
#include <numbers>

#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/collision/Body.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/RenderSettings.h"
#include "engine/splines/SplineContainer.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

// Measured along the track, from one wagon to the next.
constexpr float kWagonDistance = 5;
// Together they give the reach of a shot: 26 units in its one second.
constexpr float kShotLife = 1, kShotSpeed = 26;
// A jump peaks at about 9 * 9 / (2 * 25) = 1.6 units and lasts about 2 * 9 / 25 = 0.7 seconds.
constexpr float kJump = 9, kGravity = 25;

Random& Dice() { return App::Current().Random(); }

}  // namespace

void Chaser::Describe(TypeBuilder& type) {
  type.Class<Chaser>("Showcase.Chaser").Base<Component>().Field("strength", &Chaser::strength);
}

// A height above zero doubles as the sign that a jump is under way, so further taps in the air are
// ignored.
void Chaser::OnPointerClick(PointerEvent& event) {
  if (_height > 0) return;
  _agent->SetEnabled(false);
  _climb = kJump;
  // Just above zero, so that MoveChasers calls Fly from its next pass on. With zero the chaser
  // would stay down with its agent switched off.
  _height = 0.01f;
}

// Speed changes before height: a first step of 0.02 seconds gives a climb of 8.5 and a height of
// 0.18. The height is written as the world's y, so the jump starts and lands at y = 0 whatever the
// ground there is.
void Chaser::Fly(float seconds) {
  _climb -= kGravity * seconds;
  _height = std::max(0.0f, _height + _climb * seconds);
  Vector3 place = Transform().Position();
  place.y = _height;
  Transform().SetPosition(place);
  Transform().Rotate({0, 720 * seconds, 0});
  // The exact comparison holds because the clamp above yields a true zero on landing.
  if (_height == 0) _agent->SetEnabled(true);
}

void Shot::Describe(TypeBuilder& type) { type.Class<Shot>("Showcase.Shot").Base<Component>(); }

void Shot::OnTriggerEnter(Collider& other) {
  const Ref<Chaser> chaser = other.Owner().Get<Chaser>();
  if (!chaser) return;
  // Ends the shot at the next MoveShots, which switches it off there and not inside the contact
  // callback.
  _left = 0;
  _chase->Hit(*chaser, Transform().Position());
}

void Chase::Describe(TypeBuilder& type) {
  type.Class<Chase>("Showcase.Chase")
      .Base<Component>()
      .Field("track", &Chase::track)
      .Field("ground", &Chase::ground)
      .Field("sparks", &Chase::sparks)
      .Field("down", &Chase::down)
      .Field("burst", &Chase::burst)
      .Field("closeCamera", &Chase::closeCamera)
      .Field("middle", &Chase::middle)
      .Field("wood", &Chase::wood)
      .Field("wagons", &Chase::wagons)
      .Field("chaserTemplates", &Chase::chaserTemplates)
      .Field("shotTemplates", &Chase::shotTemplates)
      .Field("chaserCount", &Chase::chaserCount)
      .Field("shotCount", &Chase::shotCount)
      .Field("speed", &Chase::speed);
}

void Chase::OnStart() {
  RenderSettings& air = RenderSettings::Current();
  air.fogColor = {1, 0.86f, 0.68f, 1};
  air.fogStartDistance = 62;
  air.fogEndDistance = 125;
  // Clears the trees that stand less than 6 units from the nearest point of the track.
  for (const engine::Transform* tree : wood->Children()) {
    const Vector3 place = tree->Position();
    if ((track->Curves()->FindNearest(place).point - place).Length() < 6) Destroy(&tree->Owner());
  }
  // Places the wagons and middle without advancing, since StartOf below measures from middle. It
  // also starts the first build of the ground.
  MoveTrain(0);
  // Templates are taken in turn: with three of them, chaser 4 comes from template 1. The list must
  // not be empty while the count is above zero.
  for (int i = 0; i < chaserCount; ++i) {
    const auto& from = chaserTemplates[static_cast<size_t>(i) % chaserTemplates.size()];
    const Ref<Chaser> chaser = from->Instantiate(&Transform())->Get<Chaser>();
    chaser->_chase = Ref(this);
    chaser->_agent = chaser->Owner().Get<NavigationAgent>();
    chaser->Transform().SetPosition(StartOf(i));
    _chasers.push_back(chaser);
  }
  for (int i = 0; i < shotCount; ++i) {
    const auto& from = shotTemplates[static_cast<size_t>(i) % shotTemplates.size()];
    const Ref<Shot> shot = from->Instantiate(&Transform())->Get<Shot>();
    shot->_chase = Ref(this);
    shot->_body = shot->Owner().Get<Body>();
    // Shots wait switched off until Fire takes them.
    shot->Owner().SetActive(false);
    _shots.push_back(shot);
  }
}

void Chase::OnFrame() {
  const float seconds = Time().delta;
  _time += seconds;
  MoveTrain(seconds);
  MoveChasers(seconds);
  MoveShots(seconds);
  // In each 16 seconds the close camera has priority 0 for the first 10 and 20 for the last 6; at
  // 27 seconds the remainder is 11, so it is 20.
  closeCamera->SetPriority(std::fmod(_time, 16.0f) < 10 ? 0 : 20);
}

// Each wagon trails the one before it by kWagonDistance and wraps at the start of the track. On a
// track of 100 with _way at 3, wagon 1 is at -2, thus at 98, and Place gets 0.98. One wrap is
// enough while the train is no longer than the track.
void Chase::MoveTrain(float seconds) {
  const auto& curves = track->Curves();
  _way = std::fmod(_way + speed * seconds, curves->Length());
  for (size_t i = 0; i < wagons.size(); ++i) {
    const float way = _way - kWagonDistance * static_cast<float>(i);
    track->Place(*wagons[i], (way < 0 ? way + curves->Length() : way) / curves->Length());
  }
  middle->SetPosition(wagons[wagons.size() / 2]->Position());
  // The ground is rebuilt around the train every half second and not each frame. The build runs on
  // its own, and its failure is dropped without a word.
  _untilGround -= seconds;
  if (_untilGround > 0) return;
  _untilGround = 0.5f;
  ground->Build(Bounds{middle->Position(), {60, 10, 60}}, 2).Forget([](const std::exception_ptr&) {});
}

// Flying chasers move each frame; the others get a new destination on every twentieth, staggered
// by index, so that 500 chasers make 25 requests a frame.
void Chase::MoveChasers(float seconds) {
  const auto frame = static_cast<size_t>(Time().frame);
  for (size_t i = 0; i < _chasers.size(); ++i) {
    Chaser& chaser = *_chasers[i];
    if (chaser._height > 0) {
      chaser.Fly(seconds);
    } else if ((frame + i) % 20 == 0) {
      const engine::Transform& wagon = *wagons[i % wagons.size()];
      // Even indexes run on one side of their wagon, odd ones on the other, in the wagon's own
      // space so that the sides turn with it.
      const float side = i % 2 == 0 ? 2.6f : -2.6f;
      chaser._agent->SetDestination(wagon.TransformPoint({side, 0, 0}));
      // Those left too far behind start anew. StartOf gives at most 49 units, which is inside this
      // limit.
      if ((chaser.Transform().Position() - middle->Position()).Length() > 55) {
        chaser._agent->Warp(StartOf(static_cast<int>(i)));
      }
    }
  }
}

void Chase::MoveShots(float seconds) {
  // Spent shots are switched off first, so the loop below can fire them again in the same frame.
  for (const Ref<Shot>& shot : _shots) {
    if (!shot->Owner().IsActive()) continue;
    shot->_left -= seconds;
    if (shot->_left <= 0) shot->Owner().SetActive(false);
  }
  // Spreads the whole pool over one shot's life: 2000 shots at 0.016 seconds a frame owe 32. The
  // fraction is carried over, so the rate doesn't depend on the frame rate. An empty pool owes
  // nothing and never reaches the modulo.
  _owedShots += seconds * static_cast<float>(_shots.size()) / kShotLife;
  for (; _owedShots >= 1; --_owedShots) {
    Shot& shot = *_shots[_nextShot++ % _shots.size()];
    // A shot still under way is left alone, and its turn is used up all the same.
    if (!shot.Owner().IsActive()) Fire(shot);
  }
}

void Chase::Fire(Shot& shot) {
  const engine::Transform& wagon = *wagons[_nextShot % wagons.size()];
  const float angle = Dice().Range(0.0f, 2 * std::numbers::pi_v<float>);
  // A random direction all round, slightly downwards: over a full life the shot sinks by about
  // 0.11 * 26 = 2.9 units from its start above the wagon.
  const Vector3 way{std::cos(angle), -0.11f, std::sin(angle)};
  shot.Transform().SetPosition(wagon.Position() + Vector3{0, 3.4f, 0} + way * 1.5f);
  shot.Transform().LookAt(shot.Transform().Position() + way);
  shot.Owner().SetActive(true);
  shot._body->SetVelocity(way * kShotSpeed);
  // Without a fresh time the next MoveShots would switch the shot off at once.
  shot._left = kShotLife;
}

void Chase::Hit(Chaser& chaser, Vector3 point) {
  sparks->Transform().SetPosition(point);
  sparks->Emit(3);
  // The count goes up before the height is looked at, so hits in the air count too, but the chaser
  // falls only to a hit after landing. With strength 6 that is the sixth hit at the earliest.
  if (++chaser._hits < chaser.strength || chaser._height > 0) return;
  chaser._hits = 0;
  down->Transform().SetPosition(chaser.Transform().Position() + kUp);
  down->Emit(14);
  if (chaser.strength > 20) {
    burst->Transform().SetPosition(point);
    burst->Play();
  }
  // The running shot number picks the place, so a chaser isn't bound to the start of its own
  // index.
  chaser._agent->Warp(StartOf(static_cast<int>(_nextShot)));
}

// The same number gives the same place relative to middle. Number 3 gets the angle 7.2 and the
// distance 30 + 21 % 20 = 31; distances stay within 30 to 49 for numbers from zero up.
Vector3 Chase::StartOf(int chaser) const {
  const float angle = static_cast<float>(chaser) * 2.4f;
  const float distance = 30 + static_cast<float>(chaser * 7 % 20);
  return middle->Position() + Vector3{std::cos(angle), 0, std::sin(angle)} * distance;
}

}  // namespace vantor
