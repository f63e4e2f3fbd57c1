/*
 * Ties the saves to the life of the application. AsyncInit takes the list of saves from the
 * provider in the settings asset, loads them from the DataCache, and then starts a loop and three
 * subscriptions that write them back. ResetService ends all of these, writes what is left and puts
 * the old saves on hold, so that a new AsyncInit can start from the store.
 */
#include "player/saves/GameProgressionService.h"

#include "core/services/ConfigGetter.h"
#include "core/types/TypeReflection.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/storage/SavedTogether.h"
#include "player/store/DataCache.h"

namespace vantor {

using engine::Task;

void AGameProgressionProvider::Describe(engine::TypeBuilder& type) {
  type.Class<AGameProgressionProvider>("Zelkor.GameProgressionNS.AGameProgressionProvider").Base<engine::DataAsset>();
}

void GameProgressionProvider::Describe(engine::TypeBuilder& type) {
  type.Class<GameProgressionProvider>().Base<AGameProgressionProvider>();
}

GameProgression::Progressions GameProgressionProvider::GetGameProgressions() const {
  return GetClassesThatInheritFrom<AGameProgression>();
}

void GameProgressionServiceSettings::Describe(engine::TypeBuilder& type) {
  type.Class<GameProgressionServiceSettings>("Zelkor.GameProgressionNS.GameProgressionServiceSettings")
      .Base<engine::DataAsset>()
      .Field("progressionProvider", &GameProgressionServiceSettings::progressionProvider);
}

void GameProgressionService::Describe(engine::TypeBuilder& type) {
  type.Class<GameProgressionService>("Zelkor.GameProgressionNS.GameProgressionService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> GameProgressionService::GetDependencyClasses() const {
  // AsyncInit reads from the DataCache at once, so it has to be ready first.
  return ServiceTypes<DataCache>();
}

Task<ServiceInitializationResponse> GameProgressionService::AsyncInit() {
  ResetService();  // there is only ever one loop
  engine::Ref<DataCache> dataCache;
  BindService(dataCache);
  settings = ConfigGetter::GetConfigOrCreateInEditor<GameProgressionServiceSettings>("ZelkorServices/Data",
                                                                                     "GameProgressionServiceSettings");
  // On this path nothing has been started, and ResetService has nothing to undo.
  if (!settings) co_return ServiceInitializationResponse::Failure;
  const auto& provider = settings->progressionProvider;
  // Without a provider the list is empty, and Load merely brings the stored version up to date.
  gameProgression = engine::New<GameProgression>(
      provider ? provider->GetGameProgressions() : GameProgression::Progressions(), dataCache);
  gameProgression->Load();

  _flushCancellationToken.emplace();
  // The loop gets its own ref to these saves, so it never moves on to those of a later start; it
  // ends with its token.
  TimerSave(gameProgression, _flushCancellationToken->Token()).Forget();
  engine::App& app = engine::App::Current();
  _focusChanged = app.FocusChanged.Subscribe(this, &GameProgressionService::OnFocusChanged);
  // This subscription and the next call the GameProgression directly, not the service, so they
  // must be disposed before another one takes its place.
  _quitting = app.Quitting.Subscribe(gameProgression.Get(), &GameProgression::SaveProgressions);
  // Marked saves are written when a SavedTogether ends and not at the next round of the timer, so
  // that they belong to that step.
  _savedTogether = SavedTogether::Ending().Subscribe(gameProgression.Get(), &GameProgression::SaveDirtyProgressions);
  co_return ServiceInitializationResponse::Success;
}

void GameProgressionService::ResetService() {
  // The token exists only between a successful load and the next reset, so a first start or a
  // second reset does nothing here.
  if (!_flushCancellationToken) return;
  _flushCancellationToken->Cancel();
  _flushCancellationToken.reset();
  _focusChanged.Dispose();
  _quitting.Dispose();
  _savedTogether.Dispose();
  // Before Hold, which would make this write return without doing anything.
  gameProgression->SaveDirtyProgressions();  // what has changed since the last round
  gameProgression->Hold();                   // whoever still holds an old save can't replace the new one's
}

Task<> GameProgressionService::TimerSave(engine::Ref<GameProgression> progression, engine::CancellationToken token) {
  for (;;) {
    co_await engine::Delay(1, token);
    progression->SaveDirtyProgressions();
  }
}

void GameProgressionService::OnFocusChanged(bool focused) {
  // Writes all saves, marked or not, since the application may not come back from the background.
  if (!focused) gameProgression->SaveProgressions();
}

}  // namespace vantor
