#include "ui/options/LanguagePopupUI.h"

#include "assets/AssetFactory.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerTrigger.h"
#include "foundation/types/Describe.h"
#include "localisation/LocaleRegistry.h"
#include "localisation/QVLocale.h"

namespace qorv {

QORV_DESCRIBE(LanguagePopupUI) {
  QORV_FIELDS(m_langToggleGroup, m_langToggle_en, m_langToggle_fr, m_langToggle_it, m_langToggle_ge, m_langToggle_sp,
              m_langToggle_jp, m_langToggle_ch);
  QORV_METHODS(OnLanguageSelectionChanged, CloseUI);
}

const LanguagePopupUI::Language LanguagePopupUI::c_languages[7] = {
    {&Self::m_langToggle_en, "en_US"}, {&Self::m_langToggle_fr, "fr_FR"}, {&Self::m_langToggle_it, "it_IT"},
    {&Self::m_langToggle_ge, "de_DE"}, {&Self::m_langToggle_sp, "es_ES"}, {&Self::m_langToggle_jp, "ja_JP"},
    {&Self::m_langToggle_ch, "zh_CN"},
};

static std::string CurrentCode() {
  return QVLocale::Get().LocIsoCode().value_or(LocIsoCode::English).QVIsoCode();
}

// Also loads the files of the language and saves the choice, if the content supports the language.
static void ChangeLanguage(const std::string& a_code) {
  const LocaleRegistry choices = AssetFactory::GetLocaleChoices();
  const LocIsoCode* chosen = choices.FindByIsoCode(a_code);
  if (!chosen || !AssetFactory::Get().SetLocalePreference(chosen->CultureCode())) {
    QVLocale::Get().SetLocale(LocIsoCode::FromCultureCode(a_code));
  }
}

// A tap on the current language changes no toggle, but must also close the popup.
void LanguagePopupUI::OnCreated() {
  const auto tap = New<PointerEntry>(PointerEvent::PointerClick);
  tap->onEvent.Add(this, [this](PointerData*) { CloseUI(false); });
  for (const auto& [toggle, code] : c_languages) {
    if (this->*toggle) (this->*toggle)->Owner().Add<PointerTrigger>()->entries.push_back(tap);
  }
}

void LanguagePopupUI::Init(InterfaceRef<ILanguageImage> a_parent) {
  m_parent = std::move(a_parent);
  RefreshButtonStates();
}

void LanguagePopupUI::RefreshButtonStates() {
  for (const auto& [toggle, code] : c_languages) UpdateActiveToggle((this->*toggle).Get(), code);
}

void LanguagePopupUI::UpdateActiveToggle(Toggle* a_toggle, const std::string& a_code) {
  if (!a_toggle) return;
  const bool isCurrent = CurrentCode() == a_code;
  a_toggle->SetQuietly(isCurrent);  // an event would count as a selection and close the popup
  if (isCurrent) ShowImage(*a_toggle);
}

void LanguagePopupUI::ShowImage(const Toggle& a_toggle) {
  for (int i = 0; i < a_toggle.Owner().ChildCount(); ++i) {
    const Picture* picture = a_toggle.Owner().Child(i)->GetInChildren<Picture>(true);
    if (!picture) continue;
    if (m_parent) m_parent->SetLanguageImage(picture->GetSprite());
    return;
  }
}

void LanguagePopupUI::OnLanguageSelectionChanged(bool a_value) {
  const Ref<Toggle> active = a_value && m_langToggleGroup ? m_langToggleGroup->FirstOn() : nullptr;
  if (!active) return;
  for (const auto& [toggle, code] : c_languages) {
    if (!(this->*toggle) || !(this->*toggle)->On()) continue;
    if (CurrentCode() != code) ChangeLanguage(code);
    break;
  }
  ShowImage(*active);
  CloseUI(false);
}

void LanguagePopupUI::CloseUI(bool /*a_force*/) {
  Destroy(&Owner());
}

}  // namespace qorv
