/*
 * Builds the row of stops anew each time the component is enabled, with one instance per stage of
 * the current chapter and a prefab of its own for the last. Two bars are then stretched by their
 * anchors, one along the whole way and one as far as the present stage.
 */
#include "meta/station/ChapterWayView.h"

#include "configuration/game/GameConfigDTO.h"
#include "core/objects/TransformHelper.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "screens/stages/StageSequenceView.h"

namespace vantor {

void ChapterWayView::Describe(engine::TypeBuilder& type) {
  type.Class<ChapterWayView>()
      .Base<Component>()
      .Field("_chapterNameText", &ChapterWayView::_chapterNameText)
      .Option("Required")
      .Field("_stops", &ChapterWayView::_stops)
      .Option("Required")
      .Field("_rail", &ChapterWayView::_rail)
      .Option("Required")
      .Field("_ridden", &ChapterWayView::_ridden)
      .Option("Required")
      .Field("_stopPrefab", &ChapterWayView::_stopPrefab)
      .Option("Required")
      .Field("_lastPrefab", &ChapterWayView::_lastPrefab)
      .Option("Required");
}

void ChapterWayView::OnEnable() {
  const StageInfo present = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  const auto& stages = _stagesService->GetStagesInChapter(present.chapterIndex);
  _chapterNameText->SetText(present.chapterConfig->name);
  // The stops of an earlier enabling are still in the holder; without this each enabling would add
  // another row.
  DestroyAllChildren(*_stops);
  for (size_t i = 0; i < stages.size(); ++i) {
    const bool isLast = i + 1 == stages.size();
    const auto stop = engine::SceneObject::Instantiate(*(isLast ? _lastPrefab : _stopPrefab), _stops.Get());
    // A prefab without a label is allowed, and its stop just stays without a number.
    if (const auto number = stop->Owner().GetInChildren<engine::Label>()) number->SetText(std::to_string(i + 1));
    stop->Initialize(present.chapterConfig->id, stages[i]->stageId);
    stop->Show(EStageVisibility::Actual);
  }
  // From the middle of the first stop to that of the last, and of the present one.
  const auto middle = [&](size_t stop) {
    // With 5 stages, stop 0 has its middle at 0.5 / 5 = 0.1 and stop 4 at 4.5 / 5 = 0.9.
    return (static_cast<float>(stop) + 0.5f) / static_cast<float>(stages.size());
  };
  _rail->SetAnchors({middle(0), 0.5f}, {middle(stages.size() - 1), 0.5f});
  _ridden->SetAnchors({middle(0), 0.5f}, {middle(static_cast<size_t>(present.index)), 0.5f});
}

}  // namespace vantor
