/*
 * Keeps the user properties and their attributes as two stored lists and publishes both as one
 * message. A change is merged, stored and marked in _isDirty, and only then is the flusher
 * started, so a change that couldn't be sent is still there in the next run. A new controller
 * begins dirty and so publishes the stored set once even without a change. Requests go one after
 * the other, each with the lists as they are at that moment.
 */
#include "analytics/inhouse/ZelalyticsUserPropertiesController.h"

#include "analytics/inhouse/Keys.h"
#include "analytics/inhouse/PubSubClient.h"
#include "backend/clients/ApplicationIdStatic.h"
#include "engine/base/App.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/StringHarmonization.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

constexpr const char* USER_PROPERTIES_CACHE_KEY = "Zelalytics.UserProperties";
constexpr const char* USER_PROPERTIES_ATTRIBUTES_CACHE_KEY = "Zelalytics.UserProperties.Attributes";
constexpr const char* OLD_USER_PROPERTIES_CACHE_KEY = "GoogleZelalyticsUserProps";

// Gives an empty list when nothing is stored, so the callers may use the result without a check.
std::shared_ptr<ParametersList> Load(DataCacheLocal& dataCache, const char* key) {
  auto list = dataCache.GetObject<ParametersList>(key);
  return list ? list : std::make_shared<ParametersList>();
}

void AddInstallation(ParametersList& list) {
  // Both values belong to the first run that sets them: a stored date is left alone, and
  // KEEP_EXISTING does the same for the version after an update.
  if (!ContainsParameter(list, Keys::INSTALL_DATE)) AddParameter(list, Keys::INSTALL_DATE, AnalyticsDateNow());
  AddParameter(list, Keys::INSTALL_VERSION, ApplicationIdStatic::Version(), MODE::KEEP_EXISTING);
}

// Whether the list changed.
bool Merge(const ParametersList& from, ParametersList& to) {
  bool isChanged = false;
  for (const auto& [key, value] : from) {
    // Empty values are passed over, so a property can be replaced but not blanked. The |= lets
    // AddParameter run for each pair even after a change was found.
    if (!key.empty() && !value.empty()) isChanged |= AddParameter(to, key, value);
  }
  return isChanged;
}

}  // namespace

ZelalyticsUserPropertiesController::ZelalyticsUserPropertiesController(engine::Ref<DataCacheLocal> dataCache,
                                                                       engine::Ptr<PubSubClient> client)
    : ZelalyticsController(std::move(client)),
      _dataCache(std::move(dataCache)),
      _userPropsFlusher(engine::New<ExponentialBackOffAsync>([this](auto&&...) { return FlushUserProperties(); }, 5000,
                                                             5000, 1.0f, 4000)) {
  // Must come before Load, which reads the key that Migrate writes. The installation is added
  // after loading, so that stored values take precedence.
  Migrate();
  _userProps = Load(*_dataCache, USER_PROPERTIES_CACHE_KEY);
  _userPropsAttributes = Load(*_dataCache, USER_PROPERTIES_ATTRIBUTES_CACHE_KEY);
  HarmonizeKeys();
  AddInstallation(*_userProps);
  AddInstallation(*_userPropsAttributes);
  _focusChanged =
      engine::App::Current().FocusChanged.Subscribe(this, &ZelalyticsUserPropertiesController::OnFocusChanged);
}
ZelalyticsUserPropertiesController::~ZelalyticsUserPropertiesController() = default;

void ZelalyticsUserPropertiesController::Dispose() {
  // First the triggers go, then the retries. What is still unsent has been stored, and the next
  // controller publishes it.
  _focusChanged.Dispose();
  _userPropsFlusher->Reset();
  _isDirty = false;  // an attempt that still waits for its turn has nothing to do any more
}

// Earlier versions kept a dictionary.
void ZelalyticsUserPropertiesController::Migrate() {
  // The new key is the sign that the move is done; once it exists, old data can't overwrite newer
  // values.
  if (_dataCache->HasDataKey(USER_PROPERTIES_CACHE_KEY) || !_dataCache->HasDataKey(OLD_USER_PROPERTIES_CACHE_KEY)) {
    return;
  }
  const auto old = _dataCache->GetDictionary<std::string, std::string>(OLD_USER_PROPERTIES_CACHE_KEY);
  const auto list = std::make_shared<ParametersList>();
  if (old) {
    for (const auto& [key, value] : *old) AddParameter(*list, key, value);
  }
  // Stored before the old key is deleted, so a stop in between doesn't lose the properties. An
  // unreadable dictionary leaves an empty list, and the old key goes all the same.
  _dataCache->SetObject(USER_PROPERTIES_CACHE_KEY, list);
  _dataCache->DeleteKey(OLD_USER_PROPERTIES_CACHE_KEY);
}

// Names of earlier versions had blanks and capital letters.
void ZelalyticsUserPropertiesController::HarmonizeKeys() {
  // Goes backwards because entries are erased on the way: that moves only later ones, which are
  // already done.
  for (size_t i = _userProps->size(); i-- > 0;) {
    const auto at = _userProps->begin() + static_cast<std::ptrdiff_t>(i);
    const std::string key = ToLowerSnakeCase(at->key);
    if (key == at->key) continue;
    // Copied first, as the erasure ends the entry that at points to. If the new key exists
    // already, this value replaces the other: "Last Stage" 4 wins over "last_stage" 3.
    const std::string value = at->value;
    _userProps->erase(at);
    AddParameter(*_userProps, key, value);
  }
  _dataCache->SetObject(USER_PROPERTIES_CACHE_KEY, _userProps);
}

void ZelalyticsUserPropertiesController::SetUserProperty(const AnalyticsObject& properties) {
  const bool isChanged = Merge(properties.Parameters(), *_userProps);
  // The first merge has its own line so that both run in any case. Behind a short-circuit, a
  // changed property could keep the attributes from being merged.
  if (!Merge(properties.Attributes(), *_userPropsAttributes) && !isChanged) return;
  _dataCache->SetObject(USER_PROPERTIES_CACHE_KEY, _userProps);
  _dataCache->SetObject(USER_PROPERTIES_ATTRIBUTES_CACHE_KEY, _userPropsAttributes);
  _isDirty = true;
  TriggerFlusher();
}

void ZelalyticsUserPropertiesController::TriggerFlusher() {
  if (_isDirty) _userPropsFlusher->Start().Forget();
}

// One request after the other: an older set mustn't overtake a newer one.
engine::Task<AsyncResult> ZelalyticsUserPropertiesController::FlushUserProperties() {
  while (_request && !_request.IsCompleted()) co_await engine::Settled(_request);
  // Asked again after the wait: if several attempts waited, the first to go on sends the newest
  // lists, and the others find nothing left to do.
  if (!_isDirty) co_return AsyncResult::SUCCEEDED;
  // Cleared before the request, not after it, so that a change made while it is on its way sets
  // the mark again and gets a request of its own.
  _isDirty = false;
  JSONArray messages;
  messages.Add(GenerateMessageAttributesFromList(AnalyticsUserProperties(*_userProps, *_userPropsAttributes)));
  _request = pubSubClient->PushMessage(BodyOf(messages), "user_properties");
  const PUB_SUB_RESPONSE response = co_await _request;
  if (response == PUB_SUB_RESPONSE::SUCCESS) co_return AsyncResult::SUCCEEDED;
  // Also after a definite failure: the retries end then, but the next change or change of focus
  // tries again.
  _isDirty = true;
  co_return response == PUB_SUB_RESPONSE::LOCAL_FATAL_FAILURE ? AsyncResult::FAILED_DEFINITE
                                                              : AsyncResult::FAILED_RETRYABLE;
}

}  // namespace vantor
