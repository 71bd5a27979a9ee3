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
  QORV_FIELDS(m_crystalAlreadyEquippedText, m_loadingScreenTipTexts, m_specialTokenShowerSettings, m_xPBarNormalColor,
              m_xPBarFullColor, m_xPBarMaxedColor, m_generalMessageColor, m_negativeMessageColor,
              m_cinematicDialogSideOffset, m_cinematicDialogTopOffset, m_cinematicDialogBottomOffset);
}

// Texts that the content does not set have an empty key instead of being null. Three of them have a default key.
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
  const int32_t tip = Chance::Integer(0, static_cast<int>(m_loadingScreenTipTexts.size()));
  const Ref<LocalizationText>& text = m_loadingScreenTipTexts[static_cast<size_t>(tip)];
  return text ? text->Text() : "";
}

}  // namespace qorv
