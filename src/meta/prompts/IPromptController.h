#pragma once

#include <string>

#include "engine/base/Task.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Something to show: the settings document has rewards for it, by its id.
class PromptItem : public engine::Shared {
 public:
  explicit PromptItem(std::string itemId) : _itemId(std::move(itemId)) {}
  const std::string& ItemId() const { return _itemId; }

 private:
  std::string _itemId;
};

// Knows one type of prompts, such as an offer that comes up by itself. The service makes one of each class that its
// room lists. It answers once all services have started.
class IPromptController : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  virtual std::string Type() const = 0;  // by which the settings document names it
  void Initialize();
  engine::Task<engine::Ptr<PromptItem>> GetNextItemToShow();  // none when there is nothing to show
  // Whether the player did what he was asked to. Then nothing more comes.
  engine::Task<bool> ShowItem(engine::Ptr<PromptItem> item);

 protected:
  // The time to find them.
  virtual void OnServicesInitialized() { _initialized = true; }

 private:
  virtual engine::Task<engine::Ptr<PromptItem>> FindNextItem() = 0;
  virtual engine::Task<bool> ShowFoundItem(engine::Ptr<PromptItem> item) = 0;
  void TellTooEarly(const char* operation) const;

  bool _initialized = false;
};

}  // namespace vantor
