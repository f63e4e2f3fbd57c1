/*
 * Shows prices through single items, through a view that keeps one item for each currency of a
 * price, and through helpers that write onto a button. The view hands its items their currency,
 * amount and mode; each item then asks the currency service for the balance and follows its
 * changes by itself. The helpers keep nothing, so a button stays as it was written until the
 * caller does it again.
 */
#include "screens/rewards/CurrencyPriceView.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "core/log/ZelLog.h"
#include "core/objects/StringHelper.h"
#include "core/services/GetService.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/buttons/GameButton.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/StylesList.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

namespace {

SpriteSource IconOf(const CurrencyService& currencies, const CurrencyKey& currency) {
  const CurrencyConfigDTO* config = currencies.GetConfig(currency);
  // A currency without a configuration gets an empty source.
  return config != nullptr ? SpriteSource(config->iconId) : SpriteSource();
}

}  // namespace

// --- one currency ---

void CurrencyPriceItemView::Describe(engine::TypeBuilder& type) {
  type.Class<CurrencyPriceItemView>()
      .Base<Component>()
      .Field("_icon", &CurrencyPriceItemView::_icon)
      .Option("Required")
      .Field("_text", &CurrencyPriceItemView::_text)
      .Option("Required")
      .Field("m_highlightFeedback", &CurrencyPriceItemView::m_highlightFeedback)
      .Field("_stylizer", &CurrencyPriceItemView::_stylizer)
      .Field("_enoughColor", &CurrencyPriceItemView::_enoughColor)
      .Field("_notEnoughColor", &CurrencyPriceItemView::_notEnoughColor)
      .Field("_mode", &CurrencyPriceItemView::_mode);
}

// Lasts until OnDestroy; disabling doesn't end it.
void CurrencyPriceItemView::OnWake() { _eventSubscriptions.Subscribe(this, &CurrencyPriceItemView::OnCurrencyChanged); }

void CurrencyPriceItemView::SetPrice(const vantor::CurrencyKey& currency, int price) {
  _currencyKey = currency;
  // A negative price is held as zero, so Price() gives 0 after -5 was set.
  _price = std::max(price, 0);
  _icon->SetSprite(IconOf(*_currencyService, currency));
  UpdateText();
}

void CurrencyPriceItemView::SetMode(CurrencyPriceViewMode mode) {
  // The same mode again writes no text, so in a view an item is usually written once for each
  // price.
  if (std::exchange(_mode, mode) != mode) UpdateText();
}

void CurrencyPriceItemView::OnCurrencyChanged(const CurrencyChanged& change) {
  // The event just tells that something changed; UpdateText reads the balance from the service.
  if (change.currency == _currencyKey) UpdateText();
}

void CurrencyPriceItemView::UpdateText() {
  const std::string price = AmountText(_price);
  const int balance = _currencyService->Get(_currencyKey);
  // A balance equal to the price is enough. With 30 of 50, the 30 takes the colour for too little
  // and the price after the slash stays plain; with PriceOnly the price itself is coloured.
  const engine::Color color = balance < _price ? _notEnoughColor : _enoughColor;
  _text->SetText(_mode == CurrencyPriceViewMode::PriceOnly
                     ? TextMeshProColor(color, price)
                     : TextMeshProColor(color, AmountText(balance)) + "/" + price);
}

void CurrencyPriceItemView::Highlight() {
  // The feedback isn't a required field, so an item may have none.
  if (m_highlightFeedback) m_highlightFeedback->Play();
}

void CurrencyPriceItemView::HighlightIfNotEnough() {
  if (!_currencyService->IsEnough(_currencyKey, _price)) Highlight();
}

// --- several ---

void CurrencyPriceView::Describe(engine::TypeBuilder& type) {
  type.Class<CurrencyPriceView>()
      .Base<Component>()
      .Field("_itemViewTemplate", &CurrencyPriceView::_itemViewTemplate)
      .Option("Required")
      .Field("_mode", &CurrencyPriceView::_mode)
      .Field("_style", &CurrencyPriceView::_style);
}

void CurrencyPriceView::OnWake() {
  if (!_items.empty()) return;  // it was given a price while it slept
  // Items that already stand below the view are taken over, and SetPrice reuses them before it
  // makes new ones.
  _items = Owner().GetAllInChildren<CurrencyPriceItemView>();
  for (const auto& item : _items) ApplyStyle(*item);
}

void CurrencyPriceView::ApplyStyle(const CurrencyPriceItemView& item) const {
  if (_style && item.Stylizer()) item.Stylizer()->ApplyStyle(_style);
}

void CurrencyPriceView::SetPrice(CurrencyPrice price) {
  _price = std::move(price);
  const std::vector<CurrencyKey> currencies = _price.GetSortedKeys();
  // Brings the row to one item for each currency: two currencies after one add an item, one after
  // three destroys the last two, and an empty price leaves none.
  while (_items.size() < currencies.size()) {
    _items.push_back(engine::SceneObject::Instantiate(*_itemViewTemplate, &Transform()));
    ApplyStyle(*_items.back());
  }
  // Destroys the object first and drops the reference after it, since back() is what leads to the
  // object.
  for (; _items.size() > currencies.size(); _items.pop_back()) engine::Destroy(engine::Ref(&_items.back()->Owner()));
  for (size_t i = 0; i < currencies.size(); ++i) {
    // The price goes first, or a changed mode would write a text for the old one.
    _items[i]->SetPrice(currencies[i], _price.Get(currencies[i]));
    _items[i]->SetMode(_mode);
  }
}

void CurrencyPriceView::Highlight() {
  for (const auto& item : _items) item->Highlight();
}

void CurrencyPriceView::HighlightNotEnough() {
  // Each item judges its own currency, so of two only the one that is lacking stands out.
  for (const auto& item : _items) item->HighlightIfNotEnough();
}

// --- buttons ---

void CurrencyPriceHelper::SetPrice(const engine::Ref<GameButton>& button, const CurrencyPrice& price,
                                   std::optional<engine::Color> enoughColor,
                                   std::optional<engine::Color> notEnoughColor) {
  if (!button) return;
  // The front() below needs at least one currency. An empty price also clears the text and icon
  // that the button had before.
  if (price.IsEmpty()) {
    button->SetText({});
    return button->SetIcon({});
  }
  if (price.Count() > 1) {
    ZEL_LOG(WARNING,
            "CurrencyPriceHelper.SetPrice: Price contains multiple currencies, only the first one will be displayed.");
  }
  const auto currencies = GetService<CurrencyService>();
  const CurrencyKey currency = price.GetSortedKeys().front();
  const int amount = price.Get(currency);
  // A colour that wasn't given leaves the text without a colour tag, so a caller may mark just the
  // prices that are too high.
  const auto& color = currencies->IsEnough(currency, amount) ? enoughColor : notEnoughColor;
  const std::string text = AmountText(amount);
  button->SetText(color ? TextMeshProColor(*color, text) : text);
  button->SetIcon(IconOf(*currencies, currency));
}

// Needs a button that exists and has a stylizer. One action style and one spark style are applied
// whichever way it goes, so a button that turned grey gets both back once the player can pay.
void CurrencyPriceHelper::ShowAffordable(const engine::Ref<GameButton>& button, bool canPay) {
  namespace Actions = StylesList::ButtonActions;
  namespace Sparks = StylesList::ButtonSparks;
  button->Stylizer()->ApplyStyles(std::vector<std::string>{canPay ? Actions::action : Actions::cantPay,
                                                           canPay ? Sparks::hasSparks : Sparks::noSparks});
}

}  // namespace vantor
