#include "ui/army/InspectionCleansePanelUI.h"

#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {

QORV_DESCRIBE(InspectionCleansePanelUI) {
  QORV_FIELDS(m_radiatedCleanseCostText, m_radiatedTimeLeft, m_cleanseButton);
  QORV_METHODS(OnClickedCleanse);
}

InspectionCleansePanelUI::InspectionCleansePanelUI()
    : m_cantAffordCleanseLT(New<LocalizationText>("Combat", "CantAffordCleanse")) {}
InspectionCleansePanelUI::~InspectionCleansePanelUI() = default;

void InspectionCleansePanelUI::Init(UnitDetailsUI* a_parent) {
  m_parent = a_parent;
}

void InspectionCleansePanelUI::SetCleanseCost(int32_t a_cost) {
  UIUtils::SetMadlibArgs(m_radiatedCleanseCostText, LocSettings::GENERIC_NUMBER_MADLIB, a_cost, true);
}

void InspectionCleansePanelUI::SetTimeLeftText(TimeSpan a_timeLeft) {
  LocSettings::Current().FormatWithTime(m_radiatedTimeLeft, a_timeLeft);
}

void InspectionCleansePanelUI::SetCleanseButtonInteractive(bool a_interactive) {
  UIUtils::SetInteractive(m_cleanseButton, a_interactive);
}

void InspectionCleansePanelUI::EmitCantAffordCleansePrompt() {
  if (!m_cleanseButton) return;
  HUDFloatyTxt::EmitFloatyTextFromObject(m_cantAffordCleanseLT, &m_cleanseButton->Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

void InspectionCleansePanelUI::OnClickedCleanse() {
  if (m_parent) m_parent->ClickedOnCleanse();
}

}  // namespace qorv
