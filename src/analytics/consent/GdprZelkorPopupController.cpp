#include "analytics/consent/GdprZelkorPopupController.h"

#include "analytics/consent/GdprPopupBehaviour.h"
#include "engine/base/Waits.h"
#include "engine/content/Content.h"

namespace vantor {

engine::Task<GdprZelkorPopupController::ConsentMap> GdprZelkorPopupController::ShowPopup(std::string noticeName) {
  // When the game begins anew, the popup goes without an answer.
  if (_popupDisplayTcs && _popup) co_return co_await _popupDisplayTcs->GetTask();
  const auto original = engine::Content::Current().Load<engine::Template>("GDPRInternal", noticeName);
  if (!original) {
    throw engine::FileError("[GDPRManager] " + noticeName + " not found in the Resources folder of the Package.");
  }
  _popup = engine::SceneObject::Instantiate(original->Root());
  const auto behaviour = _popup->GetInChildren<GdprPopupBehaviour>(true);
  behaviour->OnClosed.Add(this, &GdprZelkorPopupController::Close);
  behaviour->DisplayPopup();
  const auto answered = _popupDisplayTcs.emplace();  // only now: a popup that fails to open is no open one
  const ConsentMap answer = co_await answered.GetTask();
  co_return answer;
}

void GdprZelkorPopupController::Close(const ConsentMap& newConsentMap) {
  Destroy(std::exchange(_popup, {}));
  if (const auto answered = std::exchange(_popupDisplayTcs, std::nullopt)) answered->TrySetResult(newConsentMap);
}

}  // namespace vantor
