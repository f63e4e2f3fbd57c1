#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace vantor {

class EntityService;

// The health of the train, whose colour tells how good it is. What was lost stays visible for a moment.
class TrainHealthView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  engine::Color ColorFor(float fraction) const;

  engine::Ref<engine::Image> _fill, _lost;
  engine::Ref<engine::Label> _amount;
  engine::Color _color, _colorBelowHalf, _colorBelowQuarter;
  float _smoothTime = 0.25f;

  CachedService<EntityService> _entityService;
  int _shownAmount = -1;
  float _lostSpeed = 0;
};

}  // namespace vantor
