/*
 * Joins one authored step to one runner and ties it to the life of a component: enabling may start
 * the step, disabling stops it. Playing again replaces the running tween.
 */
#pragma once

#include "engine/scene/Component.h"
#include "ui/components/ZelTweenSequence.h"

namespace vantor {

// Plays one step by itself.
class ZelTweenerComponent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Play() { _tweenRunner.Play(_data); }
  void Stop() { _tweenRunner.Stop(); }

  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  ZelTweenData _data;
  bool _showOnEnable = true;
  ZelTweenRunner _tweenRunner;
};

}  // namespace vantor
