#pragma once

#include "analytics/inhouse/AnalyticsEvent.h"
#include "core/json/JSONNode.h"
#include "engine/base/Shared.h"

namespace vantor {

class PubSubClient;

// How records travel.
class ZelalyticsController : public engine::Shared {
 public:
  // One message. Its attributes are limited in number and length, as the message queue wants it; its data isn't.
  static JSONObject GenerateMessageAttributesFromList(AnalyticsRecord record);
  static JSONObject MessageOf(const ParametersList& attributes, const ParametersList& data);
  // What a request publishes.
  static std::string BodyOf(const JSONArray& messages);

 protected:
  explicit ZelalyticsController(engine::Ptr<PubSubClient> client) : pubSubClient(std::move(client)) {}
  const engine::Ptr<PubSubClient> pubSubClient;
};

}  // namespace vantor
