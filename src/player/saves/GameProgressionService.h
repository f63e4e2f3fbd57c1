#pragma once

#include <optional>

#include "core/services/ServicesManager.h"
#include "engine/base/Cancellation.h"
#include "engine/content/DataAsset.h"
#include "player/saves/GameProgression.h"

namespace vantor {

// Makes the saves that a game has.
class AGameProgressionProvider : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual GameProgression::Progressions GetGameProgressions() const = 0;
};

// All that the rooms of the game have listed.
class GameProgressionProvider : public AGameProgressionProvider {
 public:
  static void Describe(engine::TypeBuilder& type);
  GameProgression::Progressions GetGameProgressions() const override;
};

// The settings asset "ZelkorServices/Data/GameProgressionServiceSettings".
class GameProgressionServiceSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Ptr<AGameProgressionProvider> progressionProvider;  // none for a game without saves
};

// Loads the saves at the start, and writes what has changed every second, when the application loses focus, and at its
// end.
class GameProgressionService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  template <class T>
  engine::Ref<T> GetProgression() const {
    return gameProgression->Get<T>();
  }

  engine::Ptr<GameProgressionServiceSettings> settings;
  engine::Ptr<GameProgression> gameProgression;  // from the first start on

 private:
  static engine::Task<> TimerSave(engine::Ref<GameProgression> progression, engine::CancellationToken token);
  void OnFocusChanged(bool focused);

  std::optional<engine::CancellationTokenSource> _flushCancellationToken;
  engine::Subscription _focusChanged, _quitting, _savedTogether;
};

}  // namespace vantor
