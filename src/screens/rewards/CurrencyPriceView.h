#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"
#include "progress/rewards/CurrencyPrice.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class CurrencyService;
class GameButton;
class Style;
class Stylizer;
struct CurrencyChanged;

ENGINE_ENUM(CurrencyPriceViewMode, PriceAndCurrentAmount, PriceOnly);

// So much of one currency, and whether the player has it.
class CurrencyPriceItemView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetPrice(const CurrencyKey& currency, int price);
  const vantor::CurrencyKey& CurrencyKey() const noexcept { return _currencyKey; }
  int Price() const noexcept { return _price; }
  CurrencyPriceViewMode Mode() const noexcept { return _mode; }
  void SetMode(CurrencyPriceViewMode mode);
  const engine::Ref<vantor::Stylizer>& Stylizer() const noexcept { return _stylizer; }

  void Highlight();
  void HighlightIfNotEnough();

  void OnWake() override;
  void OnDestroy() override { _eventSubscriptions.Clear(); }

 private:
  void OnCurrencyChanged(const CurrencyChanged& change);
  void UpdateText();

  engine::Ref<AddressableImage> _icon;
  engine::Ref<engine::Label> _text;
  engine::Ref<engine::FeedbackPlayer> m_highlightFeedback;
  engine::Ref<vantor::Stylizer> _stylizer;
  engine::Color _enoughColor = engine::kWhite, _notEnoughColor = engine::kWhite;
  CurrencyPriceViewMode _mode = CurrencyPriceViewMode::PriceAndCurrentAmount;
  CachedService<CurrencyService> _currencyService;
  DefaultEventSubscriptions _eventSubscriptions;
  vantor::CurrencyKey _currencyKey;
  int _price = 0;
};

// A price in several currencies, in the order in which currencies are shown.
class CurrencyPriceView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

  const CurrencyPrice& Price() const noexcept { return _price; }
  void SetPrice(CurrencyPrice price);
  void Highlight();
  void HighlightNotEnough();

 private:
  void ApplyStyle(const CurrencyPriceItemView& item) const;

  engine::Ref<CurrencyPriceItemView> _itemViewTemplate;
  CurrencyPriceViewMode _mode = CurrencyPriceViewMode::PriceAndCurrentAmount;
  engine::Ptr<Style> _style;
  std::vector<engine::Ref<CurrencyPriceItemView>> _items;
  CurrencyPrice _price;
};

class CurrencyPriceHelper {
 public:
  // Writes a price in one currency onto a button, in a colour that tells whether the player has enough.
  static void SetPrice(const engine::Ref<GameButton>& button, const CurrencyPrice& price,
                       std::optional<engine::Color> enoughColor = {}, std::optional<engine::Color> notEnoughColor = {});
  // Green and sparkling, or grey; it can be pressed either way.
  static void ShowAffordable(const engine::Ref<GameButton>& button, bool canPay);
};

}  // namespace vantor
