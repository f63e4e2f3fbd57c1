#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Label;
}

namespace vantor {

class StageSequenceWaypoint;
class StagesService;

// The way through the chapter, from stop to stop, and how far the player has come.
class ChapterWayView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  engine::Ref<engine::Label> _chapterNameText;
  engine::Ref<engine::RectTransform> _stops, _rail, _ridden;    // the stops have equal shares of their holder's width
  engine::Ref<StageSequenceWaypoint> _stopPrefab, _lastPrefab;  // a label below gets the stop's number
  CachedService<StagesService> _stagesService;
};

}  // namespace vantor
