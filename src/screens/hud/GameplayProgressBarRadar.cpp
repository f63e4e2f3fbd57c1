/*
 * Draws the railway as a strip of images that slides below the train, with the part covered as a
 * percentage. Generated railways give the length and fill the strip, and actualized tiles fill it
 * again with markers looked up afresh. On each frame the player's position moves the strip and,
 * through SetPosition, the text. Slots and movement use the same scale factor, which keeps the
 * marks in step with the train. A second component bobs the train's picture by its speed.
 */
#include "screens/hud/GameplayProgressBarRadar.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "railway/RailwaySearcher.h"
#include "world/gameplay/IRunAnalytics.h"
#include "world/level/LevelEvents.h"

namespace vantor {

using P = EntityParameters;

void GameplayProgressBarConfigSO::MarkerData::Describe(engine::TypeBuilder& type) {
  type.Class<MarkerData>("Zelkor.UI.GameplayProgressBarConfigSO.MarkerData")
      .Field("sprite", &MarkerData::sprite)
      .Field("targetBehaviour", &MarkerData::targetBehaviour);
}

void GameplayProgressBarConfigSO::Describe(engine::TypeBuilder& type) {
  using T = GameplayProgressBarConfigSO;
  type.Class<T>("Zelkor.UI.GameplayProgressBarConfigSO")
      .Base<DataAsset>()
      .Field("_progressTextFormat", &T::_progressTextFormat)
      .Field("_markersData", &T::_markersData)
      .Field("_distanceBetweenDefaultWaypoints", &T::_distanceBetweenDefaultWaypoints)
      .Field("_defaultWaypointAfterFinishCount", &T::_defaultWaypointAfterFinishCount)
      .Field("_scaleFactor", &T::_scaleFactor);
}

void GameplayProgressBarRadar::Describe(engine::TypeBuilder& type) {
  using T = GameplayProgressBarRadar;
  type.Class<T>("Zelkor.UI.GameplayProgressBarRadar")
      .Base<Component>()
      .Field("_progressText", &T::_progressText)
      .Option("Required")
      .Field("_progressContent", &T::_progressContent)
      .Option("Required")
      .Field("_markerPrefab", &T::_markerPrefab)
      .Option("Required")
      .Field("_defaultWaypointPrefab", &T::_defaultWaypointPrefab)
      .Option("Required")
      .Field("_config", &T::_config)
      .Option("Required");
}

void GameplayProgressBarRadar::OnWake() {
  _subscriptions.Subscribe(this, &GameplayProgressBarRadar::OnRailwaysGenerated);
  _subscriptions.Subscribe(this, &GameplayProgressBarRadar::OnTilesActualized);
}

void GameplayProgressBarRadar::OnRailwaysGenerated(const RailwaysGenerated&) {
  // The length has to be set first: FillBar takes the finish slot from it, and FindMarkers clamps
  // to it.
  _totalDistance = RailwaysController::Current()->RailwaysLength();
  FillBar();
}

std::vector<GameplayProgressBarRadar::MarkerPosition> GameplayProgressBarRadar::FindMarkers() const {
  std::vector<MarkerPosition> markers;
  const RailwaySearcher searcher(RailwaysController::Current());
  // With no markers FillBar still lays the plain waypoints.
  if (!searcher.IsValid()) return markers;
  for (const auto& data : _config->_markersData) {
    for (const EntityController* entity : data.targetBehaviour.TryGettingTarget({})) {
      const float position = searcher.SearchNearestPoint(entity->TargetPosition()).reference.EvaluateLinearPosition();
      // What lies beyond an end of the track is marked at that end.
      markers.push_back({std::clamp(position, 0.0f, _totalDistance), data.sprite});
    }
  }
  // FillBar goes through the slots in rising order and depends on this. Markers at the same
  // position stay in the order of the config.
  std::ranges::stable_sort(markers, {}, &MarkerPosition::position);
  return markers;
}

// The nearest slot of the strip; halves go to the even one.
int GameplayProgressBarRadar::PositionToIndex(float position) const {
  const float slot = _config->_scaleFactor * position / _config->_distanceBetweenDefaultWaypoints;
  // At a scale of 1 and a distance of 100, 240 is 2.4 and goes to slot 2; 250 goes to 2 and 350 to
  // 4. A distance of zero gives infinity or NaN, which can't be cast to int, so slot 0 is taken.
  return std::isfinite(slot) ? static_cast<int>(std::nearbyint(slot)) : 0;
}

engine::Image& GameplayProgressBarRadar::Place(const engine::Ref<engine::Image>& prefab, int index) {
  const auto image = engine::SceneObject::Instantiate(*prefab, _progressContent.Get());
  image->RectTransform()->SetAnchoredPosition(
      {_config->_distanceBetweenDefaultWaypoints * static_cast<float>(index), 0});
  return *image;
}

void GameplayProgressBarRadar::FillBar() {
  // Walks over a copy, since destroying a child at once changes the list of children.
  for (engine::Transform* old : std::vector(_progressContent->Children())) {
    engine::DestroyNow(engine::Ref(&old->Owner()));
  }
  const int finish = PositionToIndex(_totalDistance);
  int previous = -1;
  // Puts waypoints into the slots between the last one taken and this one, then counts this one as
  // taken. For two markers in slot 2, the first call fills 0 and 1 and the second nothing, so both
  // markers share the slot.
  const auto fillTo = [&](int index) {
    for (int i = previous + 1; i < index; ++i) Place(_defaultWaypointPrefab, i);
    previous = index;
  };
  for (const MarkerPosition& marker : FindMarkers()) {
    const int index = std::clamp(PositionToIndex(marker.position), 0, finish);
    fillTo(index);
    Place(_markerPrefab, index).SetSprite(marker.sprite);
  }
  // The end is exclusive: with the finish at 3 and a count of 2, waypoints go up to slot 4.
  fillTo(finish + _config->_defaultWaypointAfterFinishCount);
}

void GameplayProgressBarRadar::OnFrame() {
  EntityController* train = _entityService->TryGettingPlayerEntity();
  if (train == nullptr) return;
  const float position = train->GetParameterValue(P::CURRENT_POSITION);
  // Only the first position seen is kept, as the zero of the percentage. SetPosition dereferences
  // it, so it must be set before that call.
  if (!_initialPosition) _initialPosition = position;
  SetPosition(position);
}

void GameplayProgressBarRadar::SetPosition(float position) {
  const float way = _totalDistance - *_initialPosition;
  // From a start at 50 on 300 of track, 175 is 125 of 250, or 50 percent. Positions behind the
  // start give 0, and so does a start right at the end, where no way is left to divide by.
  const float percent = way != 0 ? engine::Clamp01((position - *_initialPosition) / way) * 100 : 0;
  const int tenths = static_cast<int>(percent * 10);
  // Text and analytics are touched only when a tenth of a percent has changed. The text has whole
  // percents and stops at 99, even at the finish.
  if (std::exchange(_shownTenths, tenths) != tenths) {
    if (const auto analytics = IRunAnalytics::Find()) analytics->SetCurrentStageProgress(percent);
    _progressText->SetText(engine::Format(_config->_progressTextFormat, std::min(tenths / 10, _maxPercentageValue)));
  }
  // Outside the check above, because the strip also has to move by less than a tenth of a percent.
  _progressContent->SetAnchoredPosition({-_config->_scaleFactor * position, 0});
}

void GameplayProgressBarTrain::Describe(engine::TypeBuilder& type) {
  using T = GameplayProgressBarTrain;
  type.Class<T>("Zelkor.UI.GameplayProgressBarTrain")
      .Base<Component>()
      .Field("_movableAnchor", &T::_movableAnchor)
      .Option("Required")
      .Field("m_amplitude", &T::m_amplitude)
      .Field("m_loopDuration", &T::m_loopDuration)
      .Field("m_curve", &T::m_curve);
}

void GameplayProgressBarTrain::OnFrame() {
  EntityController* train = _entityService->TryGettingPlayerEntity();
  const float maxSpeed = train != nullptr ? train->GetParameterValue(P::MAX_SPEED) : 0;
  // Without a player maxSpeed is 0, so the train isn't dereferenced here.
  const float speed = maxSpeed != 0 ? std::abs(train->GetParameterValue(P::CURRENT_SPEED)) / maxSpeed : 0;
  // Counts in loops: at half speed with a loop of 2 seconds, one second adds 0.25. The next line
  // drops whole loops, so the curve is read from 0 to 1.
  m_time += speed * engine::Time().delta / m_loopDuration;
  m_time -= std::floor(m_time);
  // Speed scales the height too, so a standing train rests at 0 wherever its loop stopped.
  _movableAnchor->SetAnchoredPosition({0, m_curve.Evaluate(m_time) * speed * m_amplitude});
}

}  // namespace vantor
