// Part of TownEditHUDUI: the three layouts, and the lists of biomes and themes. Selecting one does not change the town,
// so they are hidden in the .tree file.
#include <array>

#include "engine/screen/Button.h"
#include "engine/screen/Layout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/town/TownEditHUDUI.h"
#include "ui/town/TownSelectorView.h"

namespace qorv {

static constexpr float c_foldedHeight = 56;
static constexpr float c_unfoldedHeight = 300;

static Ref<LocalizationText> Text(const char* a_key) {
  return New<LocalizationText>("MoveMode", a_key);
}

void TownEditHUDUI::UpdateActivatedTownUI() {
  UIUtils::SetInteractive(m_activateButton, m_currentViewedTownIndex != m_currentActivatedTownIndex);
  int32_t index = 0;
  for (const Ref<Picture>& back : {m_town0BGImage, m_town1BGImage, m_town2BGImage}) {
    if (back) back->SetSprite(index == m_currentActivatedTownIndex ? m_activatedTownBG : m_nonActivatedTownBG);
    ++index;
  }
}
void TownEditHUDUI::OnLoadTownButtonClicked(int32_t a_index) {
  if (a_index == m_currentViewedTownIndex) return;
  m_currentViewedTownIndex = a_index;
  UIUtils::SetInteractive(m_activateButton, m_currentViewedTownIndex != m_currentActivatedTownIndex);
}
void TownEditHUDUI::OnActivateClicked() {
  if (m_currentViewedTownIndex == m_currentActivatedTownIndex) {
    return HUDFloatyTxt::EmitFloatyTextFromObject(Text("TownIsAlreadyActive"),
                                                  m_activateButton ? &m_activateButton->Owner() : nullptr, {}, 2,
                                                  HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  }
  const auto number = New<MadlibBlock>();
  number->AddArg("NUM", m_currentViewedTownIndex + 1);
  const Ref<TownEditHUDUI> self(this);
  const auto activate = [self] {
    if (self) self->OnActivateConfirmed();
  };
  QorvPlatformMessageBox::QorvYesNo(Text("LayoutActivationTitle"), Text("LayoutActivationMessage"), activate, nullptr,
                                    nullptr, number, nullptr, false);
}
void TownEditHUDUI::OnActivateConfirmed() {
  m_currentActivatedTownIndex = m_currentViewedTownIndex;
  UpdateActivatedTownUI();
}

// --- Copying a layout: first the source is selected, then the target ---

void TownEditHUDUI::ShowLayoutDialog(void (TownEditHUDUI::*a_onYes)()) {
  const Ref<TownEditHUDUI> self(this);
  m_msgBox = QorvPlatformMessageBox::QorvYesNo(Text("LayoutCopyTitle"), Text("LayoutCopyMessage"), [self, a_onYes] {
    if (self) (*self.*a_onYes)();
  });
  if (!m_msgBox) return;
  m_msgBox->SetButtonsEnabled(false);  // until a layout is selected
  m_townSelector = m_msgBox->AddInlinePrefab<TownSelectorView>(m_townSelectorTID);
  if (!m_townSelector) return;
  m_townSelector->del_onSelection.Add(this, &TownEditHUDUI::OnCopySelectionMade);
  m_townSelector->Reset(m_currentActivatedTownIndex);
}
void TownEditHUDUI::OnCopyClicked() {
  m_fromIndex = -1;
  ShowLayoutDialog(&TownEditHUDUI::OnCopyFromChoiceSelected);
}
void TownEditHUDUI::OnCopySelectionMade(int32_t /*a_selection*/) {
  if (m_townSelector) m_townSelector->del_onSelection.Remove(this, &TownEditHUDUI::OnCopySelectionMade);
  if (m_msgBox) m_msgBox->SetButtonsEnabled(true);
}
void TownEditHUDUI::OnCopyFromChoiceSelected() {
  m_fromIndex = m_townSelector ? m_townSelector->selectedIndex : -1;
  ShowLayoutDialog(&TownEditHUDUI::OnCopyToChoiceSelected);
  if (m_townSelector) m_townSelector->DisableChoice(m_fromIndex);
}
void TownEditHUDUI::OnCopyToChoiceSelected() {
  m_townSelector = nullptr;
  m_msgBox = nullptr;
}

// --- Biomes and themes: only one list is open at a time ---

void TownEditHUDUI::SetListOpen(const Ref<SceneObject>& a_list, const Ref<ScreenRect>& a_button, bool a_open) {
  UIUtils::SetActive(a_list, a_open);
  if (a_button) a_button->SetSize(Axis::Vertical, a_open ? c_unfoldedHeight : c_foldedHeight);
  if (m_leftButtonsRect) Layout::MarkForRebuild(*m_leftButtonsRect);
}
void TownEditHUDUI::OnBiomesButtonClicked() {
  SetListOpen(m_themesListGO, m_themesButtonRect, false);
  SetListOpen(m_biomesListGO, m_biomesButtonRect, m_biomesListGO && !m_biomesListGO->Active());
}
void TownEditHUDUI::OnThemesButtonClicked() {
  SetListOpen(m_biomesListGO, m_biomesButtonRect, false);
  SetListOpen(m_themesListGO, m_themesButtonRect, m_themesListGO && !m_themesListGO->Active());
}

}  // namespace qorv
