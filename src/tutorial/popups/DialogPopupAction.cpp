/*
 * Fills the speech bubble of a popup and reports when the step is done. Start lets PopupAction set
 * up m_popupInstance, passes the texts and portrait to the bubble and sets m_result. CheckResult
 * returns that value, and the close callback can change it to Succeeded in between. The faction
 * variant prepares m_textFormatting and then runs the same Start.
 */
#include "tutorial/popups/DialogPopupAction.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "tutorial/TutorialTargets.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {

QORV_DESCRIBE(DialogPopupAction) {
  QORV_FIELDS(m_text, m_speakerName, m_flip, m_aboveUnit, m_iconImage, m_waitForClose);
}
QORV_DESCRIBE(DialogPopupExtractFactionAction) {}

DialogPopupAction::DialogPopupAction() : m_text(New<LocalizationText>()), m_speakerName(New<LocalizationText>()) {}
// Defined here because the header only forward-declares the types that the Ref members hold.
DialogPopupAction::~DialogPopupAction() = default;

static TutorialDialogPopup* BubbleOf(const Ref<SceneObject>& a_popup) {
  return a_popup ? a_popup->Get<TutorialDialogPopup>() : nullptr;
}

void DialogPopupAction::Start() {
  constexpr float c_tapDelay = 2;
  PopupAction::Start();
  TutorialDialogPopup* bubble = BubbleOf(m_popupInstance);
  if (!bubble) return;
  if (m_flip) bubble->Flip();
  if (m_aboveUnit) bubble->MovePanelAbovePortrait();
  bubble->InitDialog(m_text, m_speakerName, m_iconImage, false, m_textFormatting, c_tapDelay);
  m_result = m_waitForClose ? InProgress : Succeeded;
  if (m_waitForClose) bubble->del_closeHit.Add(this, &DialogPopupAction::OnPopupClosed);
}

void DialogPopupAction::OnPopupClosed() {
  m_result = Succeeded;
  if (TutorialDialogPopup* bubble = BubbleOf(m_popupInstance)) {
    bubble->del_closeHit.Remove(this, &DialogPopupAction::OnPopupClosed);
  }
}

StatefulAction::ActionResult DialogPopupAction::CheckResult(GameInstance* /*a_game*/) {
  FollowWindow();
  return m_result;
}

void DialogPopupAction::CleanUp() {
  if (TutorialDialogPopup* bubble = BubbleOf(m_popupInstance)) {
    // Also runs if m_waitForClose is off or the bubble was closed before, so Remove must accept a
    // handler that is not registered. It comes before PopupAction::CleanUp because BubbleOf needs
    // m_popupInstance.
    bubble->del_closeHit.Remove(this, &DialogPopupAction::OnPopupClosed);
  }
  PopupAction::CleanUp();
}

bool DialogPopupExtractFactionAction::CanStart() {
  return TutorialTargets::OpenMeteor() != nullptr;
}

void DialogPopupExtractFactionAction::Start() {
  if (const OpenMeteorUI* meteor = TutorialTargets::OpenMeteor()) {
    for (const CrystalRewardEntry* card : meteor->Owner().GetAllInChildren<CrystalRewardEntry>(true)) {
      const CrystalInstance* crystal = card->CrystalInstance();
      if (!crystal || card->State() == CrystalRewardEntry::DisplayState::HIDDEN) continue;
      const Enums::FACTION faction = crystal->AttributeData->Faction;
      if (faction == Enums::FACTION::GENERIC) continue;
      // Each matching card replaces the block, so the last one wins: GENERIC, MILITARY, GENERIC
      // yields MILITARY.
      m_textFormatting = New<MadlibBlock>();
      m_textFormatting->AddArg("FACTION", Value(faction).ToText());
    }
  }
  // Comes last because the base class hands m_textFormatting to InitDialog.
  DialogPopupAction::Start();
}

}  // namespace qorv
