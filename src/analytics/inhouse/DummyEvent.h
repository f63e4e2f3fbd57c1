#pragma once

#include "engine/base/Task.h"

namespace vantor {

class ExponentialBackOffAsync;
class PubSubClient;
enum class AsyncResult;

// An event that each start of the program sends as early as it can, past all batches. It proves that the way to the
// server is open, and tells who started even when nothing else works.
class DummyEvent : public engine::Shared {
 public:
  explicit DummyEvent(engine::Ptr<PubSubClient> client) : _pubSubClient(std::move(client)) {}
  // Again and again until it has arrived once.
  void Send();

 private:
  static std::string Body();
  engine::Task<AsyncResult> Publish(std::string body, std::string topic);

  const engine::Ptr<PubSubClient> _pubSubClient;
  std::vector<engine::Ptr<ExponentialBackOffAsync>> _senders;
};

}  // namespace vantor
