/*
 * Fills the picture of one reward thing from its RewardVisualData and keeps its plug-ins in step
 * with it. SetData stores the data and calls Refresh, which switches each part on or off, writes
 * it, starts loading both decorations and calls VisualUpdated on the plug-ins last.
 * ShowReplacement swaps the data for its replacement and goes through the same Refresh. The
 * plug-ins read the thing afresh through View()->Data(), so the data and _isReplaced must be set
 * before a refresh. Loads that finish late are told apart by the _refreshes counter.
 */
#include "screens/rewards/RewardResourceView.h"

#include <algorithm>

#include "assets/address/AddressableAssetsUtility.h"
#include "core/motion/FeelHelper.h"
#include "core/objects/StringHelper.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutElement.h"
#include "engine/motion/Tween.h"
#include "engine/types/Describe.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/StylesList.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

namespace {

// A part's container is switched on with a value, and off without one. Answers whether there is something to write.
template <class T>
bool ShowPart(const engine::Ref<T>& part, const engine::Ref<engine::SceneObject>& container, bool hasValue) {
  // Without the part itself the container goes off too, even when there is a value, so the caller
  // may use the part unchecked after true.
  const bool isShown = part && hasValue;
  if (container) {
    container->SetActive(isShown);
  } else if (part) {
    part->Owner().SetActive(isShown);
  }
  return isShown;
}

// Blanks alone count as no text: " \n" gives false, just as an empty string does.
bool HasText(const std::string& text) { return text.find_first_not_of(" \t\r\n") != std::string::npos; }

}  // namespace

void RewardResourceView::Describe(engine::TypeBuilder& type) {
  type.Class<RewardResourceView>()
      .Base<Component>()
      .Field("_canvasGroup", &RewardResourceView::_canvasGroup)
      .Field("_layoutElement", &RewardResourceView::_layoutElement)
      .Field("_count", &RewardResourceView::_count)
      .Field("_countContanier", &RewardResourceView::_countContanier)
      .Field("_countTemplate", &RewardResourceView::_countTemplate)
      .Field("_additionalCounts", &RewardResourceView::_additionalCounts)
      .Field("_icon", &RewardResourceView::_icon)
      .Field("_iconContainer", &RewardResourceView::_iconContainer)
      .Field("_iconIsObligatory", &RewardResourceView::_iconIsObligatory)
      .Field("_name", &RewardResourceView::_name)
      .Field("_nameContainer", &RewardResourceView::_nameContainer)
      .Field("_description", &RewardResourceView::_description)
      .Field("_descriptionContainer", &RewardResourceView::_descriptionContainer)
      .Field("_backgroundContainer", &RewardResourceView::_backgroundContainer)
      .Field("_foregroundContainer", &RewardResourceView::_foregroundContainer)
      .Field("_category", &RewardResourceView::_category)
      .Field("_categoryContainer", &RewardResourceView::_categoryContainer)
      .Field("_replacementStartFeedback", &RewardResourceView::_replacementStartFeedback)
      .Field("_replacementEndFeedback", &RewardResourceView::_replacementEndFeedback);
}

void RewardResourceView::OnWake() {
  if (!_canvasGroup) _canvasGroup = Get<engine::CanvasGroup>();
  if (!_layoutElement) _layoutElement = Get<engine::LayoutElement>();
  // A blank template has no place for the amount, so the count would be lost.
  if (!HasText(_countTemplate)) _countTemplate = "{0}";
  _plugins = Owner().GetAll<ARewardResourceViewPlugin>();
  // Each plug-in needs its view before the refresh below, since VisualUpdated reads the data
  // through it.
  for (const auto& plugin : _plugins) plugin->Init(engine::Ref(this));
  // SetData has already refreshed the parts, but _plugins was still empty then, so this second
  // round is what reaches the plug-ins.
  if (_data) Refresh();  // it was given while it slept
}

RewardResourceView& RewardResourceView::SetData(RewardVisualData data) {
  for (const auto& turn : {_replacementStartFeedback, _replacementEndFeedback}) {
    if (turn) turn->Reset();  // of the last thing
  }
  // Cleared before Refresh, because the count-up and novelty plug-ins ask IsReplaced while they
  // update.
  _isReplaced = false;
  _data = std::move(data);
  Refresh();
  return *this;
}

void RewardResourceView::SetVisible(bool visible) {
  // The object stays active and remains a child of its container; it only gives up its room in the
  // layout and its visibility.
  if (_layoutElement) _layoutElement->SetIgnoresLayout(!visible);
  if (_canvasGroup) _canvasGroup->SetVisible(visible);
}

void RewardResourceView::ShowCount(int count) {
  // Leaves _data alone, so the next Refresh writes the real count again.
  const std::string text = engine::Format(_countTemplate, AmountText(count));
  if (_count) _count->SetText(text);
  for (const auto& label : _additionalCounts) {
    if (label) label->SetText(text);
  }
}

void RewardResourceView::Refresh() {
  // Raised before the return for hidden things, so that hiding also makes loads still under way
  // out of date.
  ++_refreshes;
  SetVisible(!_data->hidden);
  if (_data->hidden) return;
  if (ShowPart(_count, _countContanier, _data->count.has_value())) ShowCount(*_data->count);
  // An obligatory icon stays on even when the data brings no valid sprite.
  if (ShowPart(_icon, _iconContainer, _data->icon.IsValid() || _iconIsObligatory)) _icon->SetSprite(_data->icon);
  if (ShowPart(_name, _nameContainer, HasText(_data->name))) _name->SetText(_data->name);
  if (ShowPart(_description, _descriptionContainer, HasText(_data->description))) {
    _description->SetText(_data->description);
  }
  if (ShowPart(_category, _categoryContainer, _data->category.IsValid())) _category->SetSprite(_data->category);
  // Nobody waits for the decorations, so the plug-ins below may run before they are there. The
  // asset and styles are passed by value, which lets _data change while they load.
  Decorate(_backgroundContainer, _data->background, _data->backgroundStyles).Forget();
  Decorate(_foregroundContainer, _data->foreground, _data->foregroundStyles).Forget();
  // Last, so that a plug-in may write over what was set above, as the count-up does when it puts 0
  // in place of the count.
  for (const auto& plugin : _plugins) plugin->VisualUpdated();
}

engine::Task<> RewardResourceView::Decorate(engine::Ref<engine::RectTransform> container, engine::AssetReference asset,
                                            std::vector<std::string> styles) {
  if (!container) co_return;
  // The old decoration goes before the asset is looked at, so data without one leaves the
  // container empty.
  for (engine::Transform* old : container->Children()) engine::Destroy(engine::Ref(&old->Owner()));
  if (asset.IsEmpty()) co_return;
  // The view may be destroyed during the load. The reference tells that afterwards, and it is
  // tested first, before _refreshes is read. If refresh 1 loads slowly and refresh 2 has begun
  // meanwhile, 1 differs from 2 and the late arrival is destroyed.
  const engine::Ref<RewardResourceView> self(this);
  const int refresh = _refreshes;
  const auto added = co_await AddressableAssetsUtility::InstantiateAssetAsync<engine::RectTransform>(
      std::move(asset), engine::Ref<engine::Transform>(container), false);
  if (!added) co_return;
  // It may come after that of a later refresh.
  if (!self || refresh != _refreshes) co_return engine::Destroy(engine::Ref(&added->Owner()));
  // Anchors in opposite corners with no offset and no extra size stretch it over the whole
  // container.
  added->SetAnchors({0, 0}, {1, 1});
  added->SetAnchoredPosition({});
  added->SetSizeDelta({});
  const auto stylizer = added->Get<Stylizer>();
  if (stylizer && !styles.empty()) stylizer->ApplyStyles(std::move(styles));
}

engine::Task<> RewardResourceView::ShowReplacement(engine::CancellationToken token) {
  if (!HasReplacement()) co_return;
  // Playing the feedback takes time in which the view may go, so it is checked before any member
  // is touched again.
  const engine::Ref<RewardResourceView> self(this);
  co_await PlayFeedbacksTask(_replacementStartFeedback, token);
  if (!self) co_return;
  _isReplaced = true;
  // The replacement is held by the very data that is overwritten here, so it is copied out first.
  // SetData won't do instead: it would reset the feedbacks and clear _isReplaced.
  _data = RewardVisualData(*_data->replacement);
  Refresh();
  co_await PlayFeedbacksTask(_replacementEndFeedback, token);
}

// --- plug-ins ---

void ARewardResourceViewPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<ARewardResourceViewPlugin>().Base<Component>();
}

void RewardCountUpPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<RewardCountUpPlugin>()
      .Base<ARewardResourceViewPlugin>()
      .Field("_delay", &RewardCountUpPlugin::_delay)
      .Field("_duration", &RewardCountUpPlugin::_duration);
}

void RewardCountUpPlugin::VisualUpdated() {
  // A growth left from the last refresh would go on writing its old count over the new one.
  _growth.Kill();
  const std::optional<int> count = View()->Data()->count;
  if (!count || View()->IsReplaced()) return;  // what something turns into is clear at once
  // Zero is written at once, because the tween may first wait for _delay and the full count would
  // be seen until then.
  View()->ShowCount(0);
  _growth = engine::TweenBetween(*this, 0.0f, 1.0f, _duration,
                                 [view = View(), count = *count](float part) {
                                   // Rounded to the nearest whole: 50 at a part of 0.25 is 12.5
                                   // and shows 13. The product is taken in double, since a float
                                   // can't hold every large int and the last step must give the
                                   // exact count.
                                   if (view)
                                     view->ShowCount(static_cast<int>(std::lround(static_cast<double>(count) * part)));
                                 })
                .SetDelay(_delay)
                .SetUnscaled();
}

void RewardOwnedPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<RewardOwnedPlugin>()
      .Base<ARewardResourceViewPlugin>()
      .Field("_owned", &RewardOwnedPlugin::_owned)
      .Option("Required")
      .Field("_ownedTemplate", &RewardOwnedPlugin::_ownedTemplate);
}

void RewardOwnedPlugin::VisualUpdated() {
  const RewardKey& key = View()->Data()->key;
  // Returns for other groups before their id could be taken for a currency's.
  if (!ShowPart(_owned, {}, key.group == RewardGroup::Currency)) return;
  // Read once for each refresh; a later change of the balance isn't followed.
  _owned->SetText(engine::Format(_ownedTemplate, AmountText(GetService<CurrencyService>()->Get(CurrencyKey(key.id)))));
}

void RewardGroupsPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<RewardGroupsPlugin>()
      .Base<ARewardResourceViewPlugin>()
      .Field("_groups", &RewardGroupsPlugin::_groups)
      .Field("_shown", &RewardGroupsPlugin::_shown)
      .Option("Required");
}

void RewardGroupsPlugin::VisualUpdated() {
  // With no groups listed it stays off for everything.
  _shown->SetActive(std::ranges::find(_groups, View()->Data()->key.group) != _groups.end());
}

void RewardNoveltyPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<RewardNoveltyPlugin>()
      .Base<ARewardResourceViewPlugin>()
      .Field("_new", &RewardNoveltyPlugin::_new)
      .Option("Required")
      .Field("_second", &RewardNoveltyPlugin::_second)
      .Option("Required")
      .Field("_secondTemplate", &RewardNoveltyPlugin::_secondTemplate);
}

void RewardNoveltyPlugin::VisualUpdated() {
  const RewardVisualData& data = *View()->Data();
  _new->SetActive(data.pips > 0 && !data.replacement);
  // The data is now that of the replacement, which would switch the text off or rename it. Leaving
  // early keeps the words about the first thing until SetData brings another.
  if (View()->IsReplaced()) return;
  if (ShowPart(_second, {}, data.replacement != nullptr)) {
    _second->SetText(engine::Format(_secondTemplate, data.name));
  }
}

void RewardRarityPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<RewardRarityPlugin>()
      .Base<ARewardResourceViewPlugin>()
      .Field("_stylizer", &RewardRarityPlugin::_stylizer)
      .Option("Required")
      .Field("_name", &RewardRarityPlugin::_name)
      .Field("_nameContainer", &RewardRarityPlugin::_nameContainer)
      .Field("_pips", &RewardRarityPlugin::_pips)
      .Field("_fanfare", &RewardRarityPlugin::_fanfare)
      .Option("Required")
      .Field("_fanfareFrom", &RewardRarityPlugin::_fanfareFrom)
      .Operation("LandPip", &RewardRarityPlugin::LandPip);
}

void RewardRarityPlugin::VisualUpdated() {
  const RewardVisualData& data = *View()->Data();
  // A thing without styles gets the style for none, since skipping it would leave the stylizer as
  // the last thing dressed it.
  _stylizer->ApplyStyles(data.backgroundStyles.empty() ? std::vector<std::string>{StylesList::EquipmentRarity::none}
                                                       : data.backgroundStyles);
  if (ShowPart(_name, _nameContainer, !data.rarity.empty() && !data.replacement)) _name->SetText(data.rarity);
  // Three pips switch on indices 0, 1 and 2 and switch off the rest.
  for (size_t i = 0; i < _pips.size(); ++i) _pips[i]->Owner().SetActive(static_cast<int>(i) < Pips());
}

// None while a replacement is still to come. Once it has turned, the data is the replacement's and
// its own pips count.
int RewardRarityPlugin::Pips() const { return View()->HasReplacement() ? 0 : View()->Data()->pips; }

void RewardRarityPlugin::LandPip(int number) {
  const int last = Pips();
  // One clip can serve things of differing rarity: it may announce more pips than this one has,
  // and the surplus is ignored.
  if (number > last) return;
  _pips.at(static_cast<size_t>(number) - 1)->Play();
  // With _fanfareFrom at 4, a thing of three pips ends without a fanfare, and one of six has it
  // with the sixth only.
  if (number == last && last >= _fanfareFrom) _fanfare->Play();
}

}  // namespace vantor
