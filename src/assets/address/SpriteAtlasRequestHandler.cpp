/*
 * Answers requests for textures that are raised through an event. Initialize subscribes
 * OnAtlasRequested, which starts a task that loads the address and passes the texture to the
 * callback. Event and subscription are kept with the current App and not in globals.
 */
#include "assets/address/SpriteAtlasRequestHandler.h"

#include "engine/base/App.h"
#include "engine/content/AssetLoader.h"
#include "engine/picture/Texture.h"

namespace vantor {

namespace {

struct Requests {
  engine::Event<void(const std::string&, const SpriteAtlasRequestHandler::Callback&)> raised;
  engine::Subscription answered;
};

}  // namespace

engine::Event<void(const std::string&, const SpriteAtlasRequestHandler::Callback&)>&
SpriteAtlasRequestHandler::AtlasRequested() {
  return engine::App::Current().Static<Requests>().raised;
}

void SpriteAtlasRequestHandler::Initialize() {
  engine::Subscription& answered = engine::App::Current().Static<Requests>().answered;
  if (!answered) answered = AtlasRequested().Subscribe(&OnAtlasRequested);
}

void SpriteAtlasRequestHandler::OnAtlasRequested(const std::string& assetName, const Callback& callback) {
  Answer(assetName, callback).Forget();
}

// Both are taken by value, since the task may still be waiting when the caller's references have
// gone.
engine::Task<> SpriteAtlasRequestHandler::Answer(std::string assetName, Callback callback) {
  const engine::Ptr<engine::AssetLoad> load = engine::AssetLoader::Current().Load(std::move(assetName));
  if (!load->IsDone()) co_await load->Done();
  // An asset that is no texture reaches the callback as none, too.
  callback(engine::As<engine::Texture>(load->Asset()));
}

}  // namespace vantor
