/*
 * Dresses a widget in its styles and keeps it up to date. A new style, given directly or loaded,
 * goes through SetStyle, which puts it into _styles, and then Apply writes the list into the
 * components. Requests are numbered by _lastRequest, and _requests holds the number last accepted
 * for a category, so that a slow load can't replace a newer choice. Listen subscribes to edits of
 * the styles worn, and a StyleTagReference can ask for another pass when its part is new.
 */
#include "ui/styles/Stylizer.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/content/AssetLoader.h"
#include "engine/types/Describe.h"
#include "ui/styles/StyleUtils.h"

namespace vantor {

using namespace engine;

void Stylizer::Describe(TypeBuilder& type) {
  type.Class<Stylizer>("Game.Core.Styles.Stylizer").Base<Component>().Single().Field("_styles", &Stylizer::_styles);
}

bool Stylizer::HasStyle(const Ptr<Style>& style) const { return std::ranges::find(_styles, style) != _styles.end(); }

Ptr<Style> Stylizer::TryGetStyleInCategory(const Ptr<StyleCategory>& category) const {
  const auto found =
      std::ranges::find_if(_styles, [&](const Ptr<Style>& style) { return style && style->Category() == category; });
  return found != _styles.end() ? *found : nullptr;
}

// --- applying ---

void Stylizer::SetStyle(const Ptr<Style>& style, Request request) {
  if (!StyleUtils::IsValid(style)) return ZelLog::Error("Cannot set null style!", this);
  // Equal numbers pass, which ApplyStateStyle relies on. If load 1 ends after load 2 of the same
  // category, 1 is below the 2 stored here and its style is dropped.
  if (Request& worn = _requests[style->Category()]; request >= worn) {
    worn = request;
  } else {
    return;
  }
  const auto place = std::ranges::find_if(_styles, [&](const Ptr<Style>& each) {
    return !StyleUtils::IsValid(each) || each->Category() == style->Category();
  });
  place != _styles.end() ? void(*place = style) : _styles.push_back(style);
  // The list has changed, so the subscriptions are made anew. A disabled widget leaves that to
  // OnEnable.
  if (IsActiveAndEnabled()) Listen();
}

// What a style switches on may dress the widget anew, the widget itself among it.
void Stylizer::Apply(bool triggerEvent) {
  // A call from inside a running pass writes nothing into the components itself: it sets this
  // flag, and the outer loop goes round once more.
  _isOutdated = true;
  if (!_isApplying) {
    _isApplying = true;
    const Subscription end([this] { _isApplying = false; });
    while (std::exchange(_isOutdated, false)) {
      // A copy, since SetStyle may change _styles while they are being applied.
      _applied = _styles;
      _components.TryFillCache(Owner(), _applied);
      _components.ApplyStyles(_applied);
    }
  }
  if (triggerEvent) OnStylesChanged.Raise();
}

void Stylizer::ApplyStyle(const Ptr<Style>& style) { ApplyStyles(std::vector{style}); }

void Stylizer::ApplyStyles(const std::vector<Ptr<Style>>& styles) {
  // One number for the whole list, higher than that of a load already under way, which then gives
  // way in these categories.
  ++_lastRequest;
  for (const Ptr<Style>& style : styles) SetStyle(style, _lastRequest);
  Apply(true);
}

void Stylizer::ApplyStateStyle(const Ptr<Style>& style) {
  // Takes the number already stored, so it doesn't outrank a load under way: with 4 stored and
  // load 5 pending, this style shows until 5 arrives and replaces it.
  if (StyleUtils::IsValid(style)) SetStyle(style, _requests[style->Category()]);
  Apply(true);
}

void Stylizer::ApplyStyleForNewTag() {
  // The cached components were looked up before this tag was there. The styles stay the same,
  // hence no event.
  _components.Invalidate();
  Apply(false);
}

// --- loading ---

std::string Stylizer::Checked(const AssetReference& reference) {
  if (reference.IsEmpty()) ZelLog::Error("AssetReference is invalid!");
  return reference.AssetGuid();
}

Task<> Stylizer::ApplyStyleAsync(AssetReference reference) {
  const std::string address = Checked(reference);
  return address.empty() ? Task<>::From() : ApplyStyleAsync(address);
}

Task<> Stylizer::ApplyStyleAsync(std::string address) {
  // Taken before the wait, so it tells the order of the calls and not the order in which loads
  // end.
  const Request request = ++_lastRequest;
  const auto style = As<Style>(co_await AssetLoader::Current().Load(address)->Done());
  // The widget may be gone after the wait, so this comes before its members are used.
  if (!IsAlive()) co_return;
  if (!style) co_return ZelLog::Error("Style not found at addressable path: " + address, this);
  SetStyle(style, request);
  Apply(true);
}

Task<> Stylizer::ApplyStylesAsync(std::vector<AssetReference> references) {
  std::vector<std::string> addresses;
  for (const AssetReference& reference : references) {
    if (std::string address = Checked(reference); !address.empty()) addresses.push_back(std::move(address));
  }
  return ApplyStylesAsync(std::move(addresses));
}

Task<> Stylizer::ApplyStylesAsync(std::vector<std::string> addresses) {
  const Request request = ++_lastRequest;
  if (std::erase(addresses, "") > 0) ZelLog::Error("Addressable path is empty!", this);
  const auto loads = co_await AssetLoader::Current().LoadAll(std::move(addresses));
  if (!IsAlive()) co_return;
  // All loads have ended by now, so the widget changes in one pass. An asset that isn't a Style is
  // logged by SetStyle, and the others still go in.
  for (const auto& load : loads) SetStyle(As<Style>(load->Asset()), request);
  Apply(true);
}

// --- the component ---

void Stylizer::Listen() {
  _listening.clear();
  for (const Ptr<Style>& style : _styles) {
    if (StyleUtils::IsValid(style)) _listening.push_back(style->OnStyleChanged.Subscribe(this, &Stylizer::StyleEdited));
  }
}

void Stylizer::OnEnable() {
  Listen();
  // Parts may have come or gone while the widget was disabled, so they are looked up again.
  _components.Invalidate();
  Apply(true);
}

std::string Stylizer::ToString() const {
  if (_styles.empty()) return "[" + StyleUtils::ApplyColor("No styles!", StyleUtils::kErrorColor) + "]";
  std::string text = "[";
  for (const Ptr<Style>& style : _styles) {
    if (text.size() > 1) text += ", ";
    text += style ? StyleUtils::ShortName(*style, style->Category())
                  : StyleUtils::ApplyColor("Empty!", StyleUtils::kErrorColor);
  }
  return text + "]";
}

// --- parts ---

void StyleTagReference::Describe(TypeBuilder& type) {
  type.Class<StyleTagReference>("Game.Core.Styles.StyleTagReference")
      .Base<Component>()
      .Field("_tag", &StyleTagReference::_tag)
      .Option("Required");
}

void StyleTagReference::TryApplyStyle() {
  if (!StyleUtils::IsValid(_tag)) return;
  for (const Ref<Stylizer>& stylizer : Owner().GetAllInParents<Stylizer>()) {
    // Widgets can lie within each other, so a Stylizer without this category is passed over, and
    // the search ends at the first that has it.
    if (stylizer->HasCategory(_tag->Category())) return stylizer->ApplyStyleForNewTag();
  }
}

std::string StyleTagReference::ToString() const {
  return _tag ? StyleUtils::ShortName(*_tag, _tag->Category())
              : StyleUtils::ApplyColor("Style tag is empty!", StyleUtils::kErrorColor);
}

}  // namespace vantor
