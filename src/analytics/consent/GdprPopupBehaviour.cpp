/*
 * Runs the consent popup, of which one page is active at a time. DisplayPopup picks the page to
 * start with, and SwitchPage activates it and initialises it at its first showing. The main page
 * makes a row for each purpose from a template, and each row keeps its own answer until the page
 * gathers them by purpose id. Accepting all or confirming the choices hands such a map to
 * ClosePopup, which raises OnClosed; the partners page only leads back to the main page.
 */
#include "analytics/consent/GdprPopupBehaviour.h"

#include <algorithm>

#include "analytics/consent/GdprConfig.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Waits.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Application.h"
#include "engine/text/Font.h"
#include "engine/types/Describe.h"
#include "ui/buttons/ToggleButton.h"

namespace vantor {

namespace {

int ConsentOf(const PurposeConfig& purpose, bool isOn) {
  // A mandatory purpose gets its own value whatever the toggle says, so it can be told from a yes
  // that the player gave.
  return static_cast<int>(purpose.Mandatory ? Consent::Mandatory : isOn ? Consent::Accepted : Consent::Declined);
}

// In the device's language, as far as it is there.
void Translate(const engine::Ref<engine::Label>& label, std::string_view key) {
  if (!label) return;
  // Without a translation the label keeps the text it has. The font is set all the same, as it
  // depends on the culture and not on the key.
  if (const std::string* text = GdprConfig::Instance()->GetTranslation(key)) label->SetText(*text);
  if (const auto font = GdprConfig::GetFontAsset()) {
    // The style is copied, changed and set again, so everything in it but the font stays.
    engine::TextStyle style = label->Style();
    style.font = font;
    label->SetStyle(style);
  }
}

void Show(const engine::Ref<engine::Label>& label, bool isShown) { label->Owner().SetActive(isShown); }

}  // namespace

// --- pages ---

void AbstractPage::LocalizedText::Describe(engine::TypeBuilder& type) {
  type.Class<LocalizedText>().Field("TextLabel", &LocalizedText::TextLabel).Field("TextKey", &LocalizedText::TextKey);
}

void AbstractPage::Describe(engine::TypeBuilder& type) {
  type.Class<AbstractPage>("Zelkor.GDPR.AbstractPage")
      .Base<engine::Component>()
      .Field("LocalizedTexts", &AbstractPage::LocalizedTexts)
      .Field("BodyLabel", &AbstractPage::BodyLabel)
      .Field("VerticalScrollbar", &AbstractPage::_scrollView);
}

// The labels are translated before the links are marked, as MarkLink looks for translated words in
// the body's text. Setting MainBehaviour is what makes AlreadyInitialized true, so an override has
// to call this one.
void AbstractPage::Init(GdprPopupBehaviour& mainBehaviour) {
  MainBehaviour = engine::Ref(&mainBehaviour);
  for (const LocalizedText& text : LocalizedTexts) Translate(text.TextLabel, text.TextKey);
  if (BodyLabel) {
    std::string text = BodyLabel->Text();
    MarkLink(text, "FIRST_PAGE_LINKS_TERMS", TermsKey);
    MarkLink(text, "FIRST_PAGE_LINKS_PRIVACY", PrivacyPolicyKey);
    BodyLabel->SetText(std::move(text));
  }
  if (_scrollView) _scrollView->SetVerticalNormalizedPosition(1);
}

void AbstractPage::MarkLink(std::string& text, const char* key, const char* link) const {
  const std::string* word = GdprConfig::Instance()->GetTranslation(key);
  // An empty word is found at every position, and as the text would grow as fast as the search
  // moves on, the loop would never end.
  if (word == nullptr || word->empty()) return;
  const std::string marked = "<u><link=\"" + std::string(link) + "\">" + *word + "</link></u>";
  // The search goes on behind the inserted piece, which contains the word itself and would
  // otherwise be marked again without end. With the link "terms", the 5 characters of "Terms" at
  // position 10 become 33, and the next search starts at 43.
  for (size_t at = 0; (at = text.find(*word, at)) != text.npos; at += marked.size()) {
    text.replace(at, word->size(), marked);
  }
}

void AbstractPage::OnPointerClick(engine::PointerEvent& event) {
  // Without a body label the link is empty, which equals neither key, so nothing opens.
  const std::string link = BodyLabel ? BodyLabel->LinkAt(event.position, event.pressCamera.Get()) : "";
  const auto config = GdprConfig::Instance();
  if (link == TermsKey) engine::Application::Current().OpenLink(config->GetTermsUrl());
  if (link == PrivacyPolicyKey) engine::Application::Current().OpenLink(config->GetPrivacyPolicyUrl());
}

void FirstPage::Describe(engine::TypeBuilder& type) {
  type.Class<FirstPage>("Zelkor.GDPR.FirstPage")
      .Base<AbstractPage>()
      .Operation("AcceptAll", &FirstPage::AcceptAll)
      .Operation("CustomizeConsent", &FirstPage::CustomizeConsent);
}

void FirstPage::AcceptAll() {
  ConsentStorage::ConsentMap all;
  for (const PurposeConfig& purpose : GdprConfig::Purposes())
    all.insert_or_assign(purpose.Id, ConsentOf(purpose, true));
  MainBehaviour->ClosePopup(all);
}

void FirstPage::CustomizeConsent() { MainBehaviour->DisplayMainPage(); }

// --- purposes ---

void PurposeBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<PurposeBehaviour>("Zelkor.GDPR.PurposeBehaviour")
      .Base<engine::Component>()
      .Field("titleLabel", &PurposeBehaviour::titleLabel)
      .Field("descriptionLabel", &PurposeBehaviour::descriptionLabel)
      .Field("partnersLabel", &PurposeBehaviour::partnersLabel)
      .Field("legitimateInterestLabel", &PurposeBehaviour::legitimateInterestLabel)
      .Field("toggleHolder", &PurposeBehaviour::_toggle)
      .Field("arrowUp", &PurposeBehaviour::arrowUp)
      .Field("arrowDown", &PurposeBehaviour::arrowDown)
      .Operation("ClickOnArrow", &PurposeBehaviour::ClickOnArrow)
      .Operation("ClickOnToggle", &PurposeBehaviour::ClickOnToggle)
      .Operation("ClickOnPartners", &PurposeBehaviour::ClickOnPartners);
}

void PurposeBehaviour::Init(GdprPopupBehaviour& popup, const PurposeConfig& purpose, int userConsent) {
  _popup = engine::Ref(&popup);
  _purposeConfig = &purpose;
  // A stored value above 0 counts as yes. MainPage passes -1 when nothing is stored, so a purpose
  // that isn't mandatory then starts switched off.
  _defaultConsent = purpose.Mandatory || userConsent > 0;
  Translate(titleLabel, purpose.TitleKey);
  Translate(descriptionLabel, purpose.DescriptionKey);
  Translate(partnersLabel, "MAIN_PAGE_PARTNERS_LIST");
  Translate(legitimateInterestLabel, "MAIN_PAGE_LEGITIMATE_INTEREST");
  Show(legitimateInterestLabel, purpose.Mandatory);
  _toggle->Owner().SetActive(!purpose.Mandatory);
  _toggle->SetState(_defaultConsent);
  // ClickOnArrow flips this at once, so the row starts closed, with its arrows and labels set in
  // one place. It reads _purposeConfig, which must be set by then.
  _descriptionOpened = true;
  ClickOnArrow();
}

void PurposeBehaviour::ClickOnArrow() {
  _descriptionOpened = !_descriptionOpened;
  arrowUp->SetActive(_descriptionOpened);
  arrowDown->SetActive(!_descriptionOpened);
  Show(descriptionLabel, _descriptionOpened);
  Show(partnersLabel, _descriptionOpened && !_purposeConfig->Partners.empty());
}

void PurposeBehaviour::ClickOnPartners() { _popup->DisplayPartnersPage(_purposeConfig->Partners); }

void PurposeBehaviour::SetToggleValue(bool consent) {
  // The answer is kept here and the toggle only shows it, so GetConsent doesn't depend on how far
  // the animation has got.
  _defaultConsent = consent;
  _toggle->SetAnimatedState(consent);
}

int PurposeBehaviour::GetConsent() const { return ConsentOf(*_purposeConfig, _defaultConsent); }
const std::string& PurposeBehaviour::Id() const { return _purposeConfig->Id; }

void MainPage::Describe(engine::TypeBuilder& type) {
  type.Class<MainPage>("Zelkor.GDPR.MainPage")
      .Base<AbstractPage>()
      .Field("Content", &MainPage::Content)
      .Field("PurposeTemplate", &MainPage::_purposeTemplate)
      .Operation("AcceptAll", &MainPage::AcceptAll)
      .Operation("ValidateChoices", &MainPage::ValidateChoices);
}

// What one can choose comes first.
void MainPage::Init(GdprPopupBehaviour& mainBehaviour) {
  AbstractPage::Init(mainBehaviour);
  std::vector<const PurposeConfig*> purposes;
  for (const PurposeConfig& purpose : GdprConfig::Purposes()) purposes.push_back(&purpose);
  // Pointers are sorted, as the shared list is constant. False comes before true, and equal ones
  // go by id: "in_app_monetisation" and "third_party_analytics" lead, and "debug_maintain" is the
  // first of the mandatory ones.
  std::ranges::sort(purposes, {},
                    [](const PurposeConfig* purpose) { return std::tie(purpose->Mandatory, purpose->Id); });
  const auto& consents = ServicesManager::Instance().GetService<ConsentStorage>(true)->GetConsentMap();
  for (const PurposeConfig* purpose : purposes) {
    const auto row = engine::SceneObject::Instantiate(*_purposeTemplate, Content.Get());
    row->Owner().SetActive(true);
    const auto found = consents.find(purpose->Id);
    row->Init(mainBehaviour, *purpose, found != consents.end() ? found->second : -1);
    _purposeBehaviours.push_back(row);
  }
}

ConsentStorage::ConsentMap MainPage::Choices() const {
  ConsentStorage::ConsentMap choices;
  for (const auto& row : _purposeBehaviours) choices.insert_or_assign(row->Id(), row->GetConsent());
  return choices;
}

void MainPage::ValidateChoices() { MainBehaviour->ClosePopup(Choices()); }

// The player sees what he has said yes to.
void MainPage::AcceptAll() {
  for (const auto& row : _purposeBehaviours) row->SetToggleValue(true);
  CloseSoon(engine::Ref(this)).Forget();
}

// Static and given a Ref, since the page may be destroyed during the wait and a plain this would
// then dangle.
engine::Task<> MainPage::CloseSoon(engine::Ref<MainPage> self) {
  co_await engine::RealSeconds(0.3);
  // The rows are read only now, so a toggle changed during the 0.3 seconds still counts.
  if (self) self->ValidateChoices();
}

// --- partners ---

void PartnerLineBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<PartnerLineBehaviour>("Zelkor.GDPR.PartnerLineBehaviour")
      .Base<engine::Component>()
      .Field("partnerNameLabel", &PartnerLineBehaviour::partnerNameLabel)
      .Field("LinkToUrlLabel", &PartnerLineBehaviour::LinkToUrlLabel)
      .Operation("ClickOnLink", &PartnerLineBehaviour::ClickOnLink);
}

void PartnerLineBehaviour::Init(const std::string& partnerName, std::string partnerUrl) {
  _partnerUrl = std::move(partnerUrl);
  partnerNameLabel->SetText(partnerName);
  Translate(LinkToUrlLabel, "DETAIL_PAGE_PRIVACY_POLICY");
}

void PartnerLineBehaviour::ClickOnLink() const { engine::Application::Current().OpenLink(_partnerUrl); }

void PartnersPage::Describe(engine::TypeBuilder& type) {
  type.Class<PartnersPage>("Zelkor.GDPR.PartnersPage")
      .Base<AbstractPage>()
      .Field("partnersParent", &PartnersPage::partnersParent)
      .Field("PartnerTemplate", &PartnersPage::_partnerTemplate)
      .Operation("ClosePage", &PartnersPage::ClosePage);
}

void PartnersPage::UpdateData(const std::vector<std::string>& partners) {
  // Adds to the lines that are there, so ClosePage has to run before another purpose's partners
  // are shown.
  for (const std::string& name : partners) {
    std::string url = GdprConfig::Instance()->GetPartnerUrl(name);
    if (url.empty()) continue;
    const auto line = engine::SceneObject::Instantiate(*_partnerTemplate, partnersParent.Get());
    line->Owner().SetActive(true);
    line->Init(name, std::move(url));
    _lines.push_back(line);
  }
}

void PartnersPage::ClosePage() {
  MainBehaviour->DisplayMainPage();
  // The exchange empties _lines before the objects go, so the next UpdateData begins with an empty
  // list.
  for (const auto& line : std::exchange(_lines, {})) Destroy(engine::Ref(&line->Owner()));
}

// --- the popup ---

void GdprPopupBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<GdprPopupBehaviour>("Zelkor.GDPR.GdprPopupBehaviour")
      .Base<engine::Component>()
      .Field("FirstPage", &GdprPopupBehaviour::_firstPage)
      .Field("MainPage", &GdprPopupBehaviour::_mainPage)
      .Field("Partners", &GdprPopupBehaviour::_partnersPage);
}

void GdprPopupBehaviour::DisplayPopup() {
  const bool isFirst = ServicesManager::Instance().GetService<ConsentStorage>(true)->NeedsStartPopup();
  isFirst ? SwitchPage(*_firstPage) : DisplayMainPage();
}

void GdprPopupBehaviour::DisplayPartnersPage(const std::vector<std::string>& partners) {
  // At the first showing this runs Init, which gives the page the MainBehaviour that ClosePage
  // needs to go back.
  SwitchPage(*_partnersPage);
  _partnersPage->UpdateData(partners);
}

void GdprPopupBehaviour::SwitchPage(AbstractPage& page) {
  for (AbstractPage* other : {static_cast<AbstractPage*>(_firstPage.Get()), static_cast<AbstractPage*>(_mainPage.Get()),
                              static_cast<AbstractPage*>(_partnersPage.Get())}) {
    other->Owner().SetActive(other == &page);
  }
  // Init may run once per page: on the main page a second run would add all rows again. Choices
  // not yet confirmed also survive a visit to the partners page this way.
  if (!page.AlreadyInitialized()) page.Init(*this);
}

}  // namespace vantor
