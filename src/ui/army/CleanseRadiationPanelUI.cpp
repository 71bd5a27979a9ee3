#include "ui/army/CleanseRadiationPanelUI.h"

#include <charconv>

#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {

QORV_DESCRIBE(CleanseRadiationPanelUI) {
  QORV_FIELDS(m_animator, m_clearAllRadiationButton, m_clearAllRadiationCostIcon, m_clearAllRadiationCostText,
              m_clearAllTimeUntilRefreshText, m_cleanseAllPromptLT);
  QORV_METHODS(OnCleanseAllClicked);
}

CleanseRadiationPanelUI::CleanseRadiationPanelUI()
    : m_cantAffordCleanseLT(New<LocalizationText>("Combat", "CantAffordCleanse")) {}
CleanseRadiationPanelUI::~CleanseRadiationPanelUI() = default;

// Showing the panel does not enable its button; ArsenalUI::UpdateRadiatedPanelVisibility does.
void CleanseRadiationPanelUI::Show(bool a_show) {
  if (!a_show) SetButtonInteractive(false);
  UIUtils::SetBool(m_animator, "Show", a_show);
}

void CleanseRadiationPanelUI::SetButtonInteractive(bool a_interactive) {
  UIUtils::SetInteractive(m_clearAllRadiationButton, a_interactive);
}
void CleanseRadiationPanelUI::SetCostText(const std::string& a_text) {
  if (m_clearAllRadiationCostText) m_clearAllRadiationCostText->SetText(a_text);
}
void CleanseRadiationPanelUI::SetTimeText(const std::string& a_text) {
  if (m_clearAllTimeUntilRefreshText) m_clearAllTimeUntilRefreshText->SetText(a_text);
}
std::string CleanseRadiationPanelUI::TimeText() const {
  return m_clearAllTimeUntilRefreshText ? m_clearAllTimeUntilRefreshText->Text() : "";
}

void CleanseRadiationPanelUI::EmitCantAffordCleansePrompt() {
  if (!m_clearAllRadiationButton) return;
  HUDFloatyTxt::EmitFloatyTextFromObject(m_cantAffordCleanseLT, &m_clearAllRadiationButton->Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

static int32_t WholeNumber(const std::string& a_text) {
  int32_t number = 0;
  const char* end = a_text.data() + a_text.size();
  const auto [rest, error] = std::from_chars(a_text.data(), end, number);
  return error == std::errc() && rest == end ? number : 0;
}

// The confirmation displays the price that is on the button. ArsenalUI calculates the price that is charged.
void CleanseRadiationPanelUI::OnCleanseAllClicked() {
  if (m_parent) m_parent->OnCleanseAllClicked();
  const int32_t cost = m_clearAllRadiationCostText ? WholeNumber(m_clearAllRadiationCostText->Text()) : 0;
  const Ref<CleanseRadiationPanelUI> self = this;
  ConfirmUI::CreateConfirmUICurrencyNormal(
      m_cleanseAllPromptLT, ConfirmUI::ConfirmType::Cleanse, Enums::RTYPE::TP, cost,
      [self](Enums::RTYPE a_type, int32_t a_amount) {
        if (self) self->OnCleanseConfirmButtonClicked(a_type, a_amount);
      },
      [self] {
        if (self) self->OnCleanseAllDeclined();
      },
      "CleanseUnitsFromArsenal");
}

void CleanseRadiationPanelUI::OnCleanseConfirmButtonClicked(Enums::RTYPE a_costType, int32_t a_amountPaid) {
  if (m_parent) m_parent->OnCleanseConfirmButtonClicked(a_costType, a_amountPaid);
}

void CleanseRadiationPanelUI::OnCleanseAllDeclined() {
  if (Owner().ChildCount() > 0) Owner().Child(0)->SetLocalAngles({0.5f, 0, 0});
  Start(ActivateClearRadsPanelNextFrame());
}

Routine CleanseRadiationPanelUI::ActivateClearRadsPanelNextFrame() {
  co_await EndOfFrame();
  Show(true);
}

}  // namespace qorv
