#pragma once

#include "analytics/consent/ConsentStorage.h"
#include "engine/interface/PointerEvents.h"
#include "engine/interface/ScrollView.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

class GdprPopupBehaviour;
class ToggleButton;
struct PurposeConfig;

// One page of the consent popup.
class AbstractPage : public engine::Component, public engine::IPointerClickHandler {
 public:
  // A label whose text is there in several languages.
  struct LocalizedText {
    static void Describe(engine::TypeBuilder& type);
    engine::Ref<engine::Label> TextLabel;
    std::string TextKey;
  };
  static constexpr const char* TermsKey = "terms";
  static constexpr const char* PrivacyPolicyKey = "privacy";
  static void Describe(engine::TypeBuilder& type);

  // When it is shown for the first time.
  virtual void Init(GdprPopupBehaviour& mainBehaviour);
  void OnPointerClick(engine::PointerEvent& event) override;
  bool AlreadyInitialized() const noexcept { return MainBehaviour != nullptr; }

 protected:
  engine::Ref<GdprPopupBehaviour> MainBehaviour;

 private:
  void MarkLink(std::string& text, const char* key, const char* link) const;

  std::vector<LocalizedText> LocalizedTexts;
  engine::Ref<engine::Label> BodyLabel;
  engine::Ref<engine::ScrollView> _scrollView;
};

// Asks about everything at once.
class FirstPage : public AbstractPage {
 public:
  static void Describe(engine::TypeBuilder& type);
  void AcceptAll();
  void CustomizeConsent();
};

// One purpose on the main page.
class PurposeBehaviour : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(GdprPopupBehaviour& popup, const PurposeConfig& purpose, int userConsent);

  void ClickOnArrow();
  void ClickOnToggle() { SetToggleValue(!_defaultConsent); }
  void ClickOnPartners();
  void SetToggleValue(bool consent);
  int GetConsent() const;
  const std::string& Id() const;

 private:
  engine::Ref<engine::Label> titleLabel, descriptionLabel, partnersLabel, legitimateInterestLabel;
  engine::Ref<ToggleButton> _toggle;
  engine::Ref<engine::SceneObject> arrowUp, arrowDown;
  bool _defaultConsent = false;
  bool _descriptionOpened = false;
  engine::Ref<GdprPopupBehaviour> _popup;
  const PurposeConfig* _purposeConfig = nullptr;
};

// A line for each purpose.
class MainPage : public AbstractPage {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(GdprPopupBehaviour& mainBehaviour) override;
  void AcceptAll();
  void ValidateChoices();

 private:
  static engine::Task<> CloseSoon(engine::Ref<MainPage> self);
  ConsentStorage::ConsentMap Choices() const;

  engine::Ref<engine::Transform> Content;
  engine::Ref<PurposeBehaviour> _purposeTemplate;
  std::vector<engine::Ref<PurposeBehaviour>> _purposeBehaviours;
};

// One partner, with what he says about data.
class PartnerLineBehaviour : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const std::string& partnerName, std::string partnerUrl);
  void ClickOnLink() const;

 private:
  engine::Ref<engine::Label> partnerNameLabel, LinkToUrlLabel;
  std::string _partnerUrl;
};

// The partners of one purpose.
class PartnersPage : public AbstractPage {
 public:
  static void Describe(engine::TypeBuilder& type);
  void UpdateData(const std::vector<std::string>& partners);
  void ClosePage();

 private:
  engine::Ref<engine::Transform> partnersParent;
  engine::Ref<PartnerLineBehaviour> _partnerTemplate;
  std::vector<engine::Ref<PartnerLineBehaviour>> _lines;
};

// The consent popup. It closes with an answer and no other way.
class GdprPopupBehaviour : public engine::Component {
 public:
  using ConsentMap = ConsentStorage::ConsentMap;
  static void Describe(engine::TypeBuilder& type);

  engine::Event<void(const ConsentMap&)> OnClosed;
  void ClosePopup(const ConsentMap& consents) { OnClosed.Raise(consents); }

  // The first page for the first answer, and the main page for others.
  void DisplayPopup();
  void DisplayMainPage() { SwitchPage(*_mainPage); }
  void DisplayPartnersPage(const std::vector<std::string>& partners);

 private:
  void SwitchPage(AbstractPage& page);

  engine::Ref<FirstPage> _firstPage;
  engine::Ref<MainPage> _mainPage;
  engine::Ref<PartnersPage> _partnersPage;
};

}  // namespace vantor
