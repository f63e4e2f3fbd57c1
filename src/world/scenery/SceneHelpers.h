#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Animator;
}

namespace vantor {

// Turns its object around the vertical by a random angle, so that the same plant looks like another one.
class RandomizeRotation : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 private:
  float minRotation = 0, maxRotation = 180;  // degrees
  int rotationStep = 0;                      // between the angles that it chooses from; 0 allows all
};

// Lets a bridge open as fast as the time for it demands.
class BridgeView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Open();

 private:
  float _blockDuration = 1, _openDuration = 1;  // seconds
  engine::Ref<engine::Animator> _animator;
};

// Its object is there for developers who edit a scene, and never seen in the game.
class DebugGameObject : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
};

// Logs each time that canvases are about to be drawn.
class CanvasRebuildLogger : public engine::Component {
 public:
  static constexpr const char* LogTag = "[Canvas Rebuild]";
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Log();
};

}  // namespace vantor
