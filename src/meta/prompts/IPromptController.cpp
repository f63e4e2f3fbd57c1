/*
 * Puts a gate before the two requests that a controller takes. Until the event that services have
 * started sets _initialized, a call logs an error and gets a ready answer; after that it goes on
 * to FindNextItem or ShowFoundItem of the derived class.
 */
#include "meta/prompts/IPromptController.h"

#include "core/log/ZelLog.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Ptr;
using engine::Task;

void IPromptController::Describe(engine::TypeBuilder& type) {
  type.Class<IPromptController>("Zelkor.Prompt.IPromptController");
}

void IPromptController::Initialize() {
  // An override of OnServicesInitialized is reached too. Since _initialized is private, it has to
  // call the base version, or the gate stays shut.
  ServicesManagerEvents::OnServicesInitialized().Add(this, &IPromptController::OnServicesInitialized);
}

Task<Ptr<PromptItem>> IPromptController::GetNextItemToShow() {
  if (_initialized) return FindNextItem();
  TellTooEarly("GetItemsToShow");
  return Task<Ptr<PromptItem>>::From(nullptr);
}

Task<bool> IPromptController::ShowItem(Ptr<PromptItem> item) {
  if (_initialized) return ShowFoundItem(std::move(item));
  TellTooEarly("ShowItem");
  // True is the answer after which nothing more comes, so a call that was too early isn't followed
  // by others.
  return Task<bool>::From(true);
}

void IPromptController::TellTooEarly(const char* operation) const {
  ZelLog::Error(engine::Format("Called {0} on {1} before initialization. Something is wrong with your game flow.",
                               operation, engine::TypeRegistry::Current().TypeOfObject(*this)->FullName()));
}

}  // namespace vantor
