#pragma once

#include <vector>

#include "engine/collision/Collider.h"
#include "engine/content/DataAsset.h"
#include "engine/interface/PointerEvents.h"
#include "engine/scene/Component.h"

namespace engine {
class Body;
class FeedbackPlayer;
class NavigationAgent;
class NavigationSurface;
class ParticleSystem;
class SplineContainer;
class VirtualCamera;
}  // namespace engine

namespace vantor {

class Chase;

// Walks after the train until it was hit too often. Who taps it makes it jump.
class Chaser : public engine::Component, public engine::IPointerClickHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnPointerClick(engine::PointerEvent& event) override;

  int strength = 6;  // hits that it stands

 private:
  friend class Chase;
  void Fly(float seconds);

  engine::Ref<Chase> _chase;
  engine::Ref<engine::NavigationAgent> _agent;
  int _hits = 0;
  float _height = 0, _climb = 0;  // while it jumps
};

class Shot : public engine::Component, public engine::IContactHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  friend class Chase;
  engine::Ref<Chase> _chase;
  engine::Ref<engine::Body> _body;
  float _left = 0;  // seconds
};

// All that the engine can do for a run, at once: a train on a curved track, hundreds who run after it over ground that
// is built anew around it, and thousands of shots.
class Chase : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Ref<engine::SplineContainer> track;
  engine::Ref<engine::NavigationSurface> ground;
  engine::Ref<engine::ParticleSystem> sparks, down;
  engine::Ref<engine::FeedbackPlayer> burst;
  engine::Ref<engine::VirtualCamera> closeCamera;
  engine::Ref<engine::Transform> middle;  // of the train
  engine::Ref<engine::Transform> wood;    // whose trees leave the track free
  std::vector<engine::Ref<engine::Transform>> wagons;
  std::vector<engine::Ptr<engine::Template>> chaserTemplates;
  std::vector<engine::Ptr<engine::Template>> shotTemplates;
  int chaserCount = 500, shotCount = 2000;
  float speed = 6.5f;

  void OnStart() override;
  void OnFrame() override;

 private:
  friend class Chaser;
  friend class Shot;
  void MoveTrain(float seconds);
  void MoveChasers(float seconds);
  void MoveShots(float seconds);
  void Fire(Shot& shot);
  void Hit(Chaser& chaser, engine::Vector3 point);
  // Somewhere around the train, out of sight where it can be.
  engine::Vector3 StartOf(int chaser) const;

  std::vector<engine::Ref<Chaser>> _chasers;
  std::vector<engine::Ref<Shot>> _shots;
  float _way = 0, _untilGround = 0, _time = 0;
  size_t _nextShot = 0;
  float _owedShots = 0;
};

}  // namespace vantor
