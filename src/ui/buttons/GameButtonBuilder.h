#pragma once

#include "ui/images/SpriteSource.h"
#include "ui/styles/Style.h"

namespace vantor {

// What a button shows, for those who describe one before it is there, such as the caller of a popup:
//
//   GameButtonBuilder().Text("Leave").Style(StylesList::ButtonActions::cancellation)
class GameButtonBuilder {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::string& Text() const noexcept { return _text; }
  GameButtonBuilder& Text(std::string text);
  GameButtonBuilder& NoText() { return Text({}); }
  const SpriteSource& Icon() const noexcept { return _icon; }
  GameButtonBuilder& Icon(SpriteSource icon);
  GameButtonBuilder& NoIcon() { return Icon({}); }
  bool IsAd() const noexcept { return _isAd; }
  GameButtonBuilder& IsAd(bool isAd);

  // One of each category; the last one counts. Those with an address come over the others when they have loaded.
  GameButtonBuilder& Style(const engine::Ptr<vantor::Style>& style);
  GameButtonBuilder& Style(const std::string& address);
  GameButtonBuilder& Style(const char* address) { return Style(std::string(address)); }
  const std::vector<engine::Ptr<vantor::Style>>& Styles() const noexcept { return _styles; }
  const std::vector<std::string>& AddressableStyles() const noexcept { return _addressableStyles; }
  bool HasStyles() const noexcept { return !_styles.empty() || !_addressableStyles.empty(); }

 private:
  std::string _text;
  SpriteSource _icon;
  bool _isAd = false;
  std::vector<engine::Ptr<vantor::Style>> _styles;
  std::vector<std::string> _addressableStyles;  // each once
};

}  // namespace vantor
