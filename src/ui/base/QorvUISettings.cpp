#include "ui/base/QorvUISettings.h"

#include "foundation/math/Chance.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/hud/ResourceShowerSettings.h"

namespace qorv {

QORV_DESCRIBE(QorvUISettings) {
#define QORV_TID(Name, field, preset) type.Add(#field, &Self::field);
  QORV_UI_TIDS(QORV_TID)
#undef QORV_TID
#define QORV_TEXT(Name, field) type.Add(#field, &Self::field);
  QORV_UI_TEXTS(QORV_TEXT)
#undef QORV_TEXT
  type.Add("m_crystalAlreadyEquippedText", &Self::m_crystalAlreadyEquippedText);
  type.Add("m_loadingScreenTipTexts", &Self::m_loadingScreenTipTexts);
  type.Add("m_specialTokenShowerSettings", &Self::m_specialTokenShowerSettings);
  type.Add("m_xPBarNormalColor", &Self::m_xPBarNormalColor);
  type.Add("m_xPBarFullColor", &Self::m_xPBarFullColor);
  type.Add("m_xPBarMaxedColor", &Self::m_xPBarMaxedColor);
  type.Add("m_generalMessageColor", &Self::m_generalMessageColor);
  type.Add("m_negativeMessageColor", &Self::m_negativeMessageColor);
  type.Add("m_cinematicDialogSideOffset", &Self::m_cinematicDialogSideOffset);
  type.Add("m_cinematicDialogTopOffset", &Self::m_cinematicDialogTopOffset);
  type.Add("m_cinematicDialogBottomOffset", &Self::m_cinematicDialogBottomOffset);
}

// A text that the content leaves out has an empty key, not none.
QorvUISettings::QorvUISettings() {
#define QORV_TEXT(Name, field) field = New<LocalizationText>(LocalizationText::DEFAULT_SECTION, "");
  QORV_UI_TEXTS(QORV_TEXT)
#undef QORV_TEXT
  m_crystalAlreadyEquippedText = New<LocalizationText>(LocalizationText::DEFAULT_SECTION, "");
  m_locksmithFullTitleText = New<LocalizationText>("Combat", "LocksmithFull_Title");
  m_locksmithFullPromptText = New<LocalizationText>("Combat", "LocksmithFull_Prompt");
  m_returnToTownPopupText = New<LocalizationText>("WorldMap", "ReturnToTownToEnterMoveModePrompt");
}
QorvUISettings::~QorvUISettings() = default;

int32_t QorvUISettings::GetShowerTID(Enums::RTYPE a_type, bool a_isTownXP, Enums::RARITY a_tokenRarity) const {
  if (a_isTownXP) return XPShowerTID();
  if (a_tokenRarity != Enums::RARITY::NONE) return TokenShowerTID();
  switch (a_type) {
    case Enums::RTYPE::GOLD:
      return CoinShowerTID();
    case Enums::RTYPE::TP:
      return TPShowerTID();
    case Enums::RTYPE::DUST:
      return DustShowerTID();
    default:
      return 0;
  }
}

std::string QorvUISettings::GetRandomLoadingScreenTip() const {
  if (m_loadingScreenTipTexts.empty()) return "";
  const int32_t tip = Chance::Whole(0, static_cast<int>(m_loadingScreenTipTexts.size()));
  const Ref<LocalizationText>& text = m_loadingScreenTipTexts[static_cast<size_t>(tip)];
  return text ? text->Text() : "";
}

}  // namespace qorv
