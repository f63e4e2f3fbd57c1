#pragma once

#include "core/services/GetService.h"
#include "meta/prompts/IPromptController.h"
#include "ui/views/UIService.h"

namespace vantor {

// Prompts with items of their own class.
template <class TItem>
class APromptController : public IPromptController {
 protected:
  virtual engine::Task<engine::Ptr<TItem>> GetNextTypedItemToShow() = 0;
  virtual engine::Task<bool> ShowTypedItem(engine::Ptr<TItem> item) = 0;

 private:
  engine::Task<engine::Ptr<PromptItem>> FindNextItem() override { co_return co_await GetNextTypedItemToShow(); }
  engine::Task<bool> ShowFoundItem(engine::Ptr<PromptItem> item) override {
    auto typed = engine::As<TItem>(item);
    if (item && !typed) {
      const PromptItem& other = *item;
      throw engine::ArgumentError("Item type mismatch. Expected " + engine::TypeNameOf<TItem>() + " but got " +
                                  typeid(other).name());
    }
    return ShowTypedItem(std::move(typed));
  }
};

template <class TViewConfig>
class PopupPromptItem : public PromptItem {
 public:
  PopupPromptItem(std::string itemId, engine::Ptr<TViewConfig> viewConfig)
      : PromptItem(std::move(itemId)), ViewConfig(std::move(viewConfig)) {}
  const engine::Ptr<TViewConfig> ViewConfig;
};

// Prompts that are popups, whose result is whether the player did it.
template <class TPopup>
class APopupPromptController : public APromptController<PopupPromptItem<typename TPopup::Config>> {
 protected:
  using Config = typename TPopup::Config;
  using Item = PopupPromptItem<Config>;

  void OnServicesInitialized() override {
    _uiService = GetService<UIService>();
    IPromptController::OnServicesInitialized();
  }
  engine::Task<bool> ShowTypedItem(engine::Ptr<Item> item) override {
    if (!item) return engine::Task<bool>::From(false);
    return _uiService->PromptPopupAsync<TPopup>(item->ViewConfig);
  }
  // None while such a popup waits or is on the screen. Without an id the item has the key of the configuration.
  engine::Ptr<Item> TryGetPromptItemIfNotInQueue(engine::Ptr<Config> viewConfig, std::string itemId = {}) const {
    const std::string key = viewConfig->Key();
    if (_uiService->IsPopupInQueue(key)) return nullptr;
    return engine::New<Item>(itemId.empty() ? key : std::move(itemId), std::move(viewConfig));
  }

 private:
  engine::Ref<UIService> _uiService;
};

}  // namespace vantor
