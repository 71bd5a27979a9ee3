// Part of CrystalInspectionUI: upgrading the crystal, and the animations of the result.
#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "foundation/logging/Guarded.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalRequests.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/CitizenData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/crystals/CrystalInspectionStatEntry.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInspectionUnitPanel.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/EquippedCrystalsPanel.h"

namespace qorv {

void CrystalInspectionUI::SetRequestingUpgrade(bool a_requesting) {
  m_requestingUpgrade = a_requesting;
  OnUpgradeRequested.Raise(a_requesting);
}

// --- Request ---

void CrystalInspectionUI::OnUpgradeCrystalClicked() {
  OnShowingNextUpgradeStatsChanged(false);
  CrystalUpgradeRequested();
}

void CrystalInspectionUI::CrystalUpgradeRequested() {
  const bool isLeft = m_listeningForClose && (!m_uiToClose || m_uiToClose->Closing());
  if (!m_crystalInstance || m_requestingUpgrade || isLeft) return;
  UIUtils::SetActive(m_clickBlocker, true);
  SetRequestingUpgrade(true);
  const Ref<CrystalInspectionUI> self = this;
  RMTPurchasePrompt::QueryPurchasePayThrough(
      Enums::RTYPE::DUST, m_crystalInstance->GetCurrencyCostToLevelUp(), true, "CrystalUpgrade",
      [self](PayThroughTemplate& a_template, int32_t a_primary, int32_t a_secondary) {
        if (self) self->CompleteCrystalUpgrade(a_template.m_primaryResourceType, a_primary, &a_template, a_secondary);
      },
      [self](Enums::RTYPE a_type, int32_t a_cost) {
        if (self) self->CompleteCrystalUpgrade(a_type, a_cost, nullptr, 0);
      },
      [self] {
        if (self) self->CrystalUpgradeFailed();
      });
}

void CrystalInspectionUI::CompleteCrystalUpgrade(Enums::RTYPE a_primaryType, int32_t a_primaryAmount,
                                                 Ref<PayThroughTemplate> a_payThroughTemplate,
                                                 int32_t a_secondaryAmount) {
  ShowNextLevelStats(false);
  const auto onAnswer = [self = Ref<CrystalInspectionUI>(this),
                         crystal = m_crystalInstance](const QVServiceClient::ServiceResponse* a_response) {
    if (self && !self->IsClosing()) return self->OnUpgradeRequestResponse(a_response);
    // The screen has been closed in the meantime. The screens behind it must display the new level.
    self.Peek()->del_CrystalUpgraded.Raise(crystal.Get());
    if (CrystalInventoryUI* screen = CrystalInventoryUI::Instance()) {
      screen->InventoryPanel()->Refresh();
      screen->UnitPanel()->Refresh(false);
    }
  };
  bool isSent = false;
  if (m_inventoryData && !HasOwner()) {
    isSent = m_crystalInstance->RequestLevelUp(*m_inventoryData, a_primaryType, a_primaryAmount, a_payThroughTemplate,
                                               a_secondaryAmount, onAnswer);
  } else if (const Ref<CrystalSlotData> slots = m_SlotData   ? m_SlotData
                                                : HasOwner() ? GetOwner()->CrystalSlotData
                                                             : nullptr) {
    PrepareUnitPanel();
    isSent = m_crystalInstance->RequestLevelUp(*slots, a_primaryType, a_primaryAmount, a_payThroughTemplate,
                                               a_secondaryAmount, onAnswer);
  }
  if (isSent) {
    UIUtils::SetTrigger(m_baseAnimator, "tWait");
  } else {
    CrystalUpgradeFailed();
  }
}

// Creates the panel of the unit. It remains hidden until the response arrives.
void CrystalInspectionUI::PrepareUnitPanel() {
  if (!HasOwner()) return;
  if (!m_crystalInspectionUnitPanel) {
    m_crystalInspectionUnitPanel =
        AssetCacher::Get().InstantiateComponent<CrystalInspectionUnitPanel>(m_unitPanelTID, m_unitPanelParent.Get());
    UIUtils::SetActive(m_crystalInspectionUnitPanel, false);
  }
  if (m_primaryStatEntry) m_primaryStatEntry->EndMove();  // its target, a row of the panel, is replaced
  if (m_crystalInspectionUnitPanel) m_crystalInspectionUnitPanel->Init(GetOwner(), m_crystalInstance.Get());
}

void CrystalInspectionUI::CrystalUpgradeFailed() {
  UIUtils::SetActive(m_clickBlocker, false);
  m_requestingUpgrade = false;
  if (m_uiToClose) UIUtils::SetInteractive(m_uiToClose->CloseButton(), true);
}

// --- Response ---

void CrystalInspectionUI::OnUpgradeRequestResponse(const QVServiceClient::ServiceResponse* a_response) {
  SetRequestingUpgrade(false);
  const bool isAnswered = a_response && a_response->StatusCode == 0;
  const auto result = isAnswered ? a_response->Get<Ref<CrystalUpgradeResponse>>() : nullptr;
  if (!result) {
    const bool isPriceOld = a_response && a_response->Error() == ErrorCodes::CostMessageError;  // VTSRequest reports it
    if (!isAnswered && !isPriceOld) MessageBox::OK(QorvSimClient::Get().ServerConnectErrorMsg());
    UIUtils::SetTrigger(m_baseAnimator, "tReset");
    return UpgradeFinished();
  }
  const CrystalAttributeData& attributes = *m_crystalInstance->AttributeData;
  SetCrystalMesh(attributes.Slot, attributes.Faction, attributes.SetIndex);
  OnShowUpgradeScreen.Raise(m_crystalInstance.Get());
  AnimatePanel(result->Success, !m_crystalInstance->GetCanUpgrade());
  AnimateSecondaryStats(false);
  if (!m_crystalInspectionUnitPanel) return;
  UIUtils::SetActive(m_crystalInspectionUnitPanel, true);
  m_crystalInspectionUnitPanel->AnimateUpgrade(result->Success);
  m_panelPosition = Enums::Position::Right;
  UIUtils::SetActive(m_fadeBG, true);
}

void CrystalInspectionUI::OnCrystalUpgradeCallback(Crystal* a_crystal) {
  if (a_crystal != m_crystalInstance.Get() && a_crystal->Owner()) Destroy();
}

// --- Animation ---

void CrystalInspectionUI::AnimatePanel(bool a_success, bool a_max) {
  m_isSuccess = a_success;
  m_allowAnimationAdvance = true;
  UIUtils::SetTrigger(m_baseAnimator, a_success ? "tSucceed" : "tFail");
  UIUtils::SetBool(m_baseAnimator, "bMax", a_max);
  if (HasOwner()) {
    UIUtils::SetActive(m_fadeBG, m_panelPosition == Enums::Position::Center);
    UIUtils::SetBool(m_baseAnimator, LEFT_ANIM, false);
    UIUtils::SetBool(m_baseAnimator, CENTER_ANIM, false);
    UIUtils::SetBool(m_baseAnimator, RIGHT_ANIM, true);
  } else {
    ShowPosition();
  }
}

void CrystalInspectionUI::AnimateSecondaryStats(bool a_unlockFail) {
  for (const Ref<CrystalInspectionStatEntry>& row : m_statEntries) {
    if (!row->NextLevelUnlocks) continue;
    if (a_unlockFail) {
      row->AnimateUnlockFailed();
    } else {
      row->AnimatePreUnlock();
    }
  }
}

void CrystalInspectionUI::Animator_UpdateAllStatValues() {
  if (m_primaryStatEntry) m_primaryStatEntry->AnimateUpgrade();
  for (const Ref<CrystalInspectionStatEntry>& row : m_statEntries) row->AnimateUpgrade();
}
void CrystalInspectionUI::Animator_UpdateStatValuesWithDelay(float a_delay) {
  Start(UpdateStatValuesCR(a_delay));
}
Routine CrystalInspectionUI::UpdateStatValuesCR(float a_delay) {
  if (m_primaryStatEntry) m_primaryStatEntry->AnimateUpgrade();
  for (size_t i = 0; i < m_statEntries.size(); ++i) {
    co_await Seconds(a_delay);
    if (i < m_statEntries.size()) m_statEntries[i]->AnimateUpgrade();
  }
  co_await Seconds(a_delay);
}
void CrystalInspectionUI::Animator_ShowNextUpgradeValues() {
  m_animatingUpdates = false;
  if (const Ref<Crystal> next = m_nextCrystalInstance) UpdateView(next.Get(), m_panelPosition);
}
void CrystalInspectionUI::Animator_ShowNextLevelValue() {
  if (m_nextCrystalInstance)
    LocSettings::Current().SetAsNumberText(m_levelValueText, m_nextCrystalInstance->Level, false);
}
void CrystalInspectionUI::Animator_OnShowNewStoreModel() {
  if (!m_crystalInstance) return;
  const CrystalAttributeData& attributes = *m_crystalInstance->AttributeData;
  SetCrystalMesh(attributes.Slot, attributes.Faction, attributes.SetIndex);
  // The crystal belongs to the player now, so all its values can be displayed.
  UpdateView(m_crystalInstance.Get(), Ref<CrystalInventory>(CrystalServices::Inventory()), m_panelPosition);
  UIUtils::SetActive(m_clickBlocker, false);
}

// Skips the rest of the animation when the player taps. After a failure, the animation itself calls
// Animator_OnUpgradeFailFinished.
void CrystalInspectionUI::AdvanceAnimation() {
  if (!m_allowAnimationAdvance) return;
  if (!m_seenOutcome) {
    const ArtifactHUDFloatyTxt* text = ArtifactHUDFloatyTxt::EmitCenteredArtifactFloatyText(
        m_isSuccess ? m_successSkipText : m_failSkipText, 1, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
    if (text) UIUtils::SetTrigger(text->GetAnimator(), m_isSuccess ? "tSuccess" : "tFail");
  }
  if (m_isSuccess) {
    SetLevelText();
    Animator_OnUpgradeSucceedFinished();
  }
  UIUtils::SetTrigger(m_baseAnimator, "tReset");
  m_isSuccess = false;
}

// --- End of the animation ---

void CrystalInspectionUI::Animator_OnUpgradeSucceedFinished() {
  if (m_baseAnimator) m_baseAnimator->speed = 1;
  m_allowAnimationAdvance = false;
  m_seenOutcome = false;
  // Read before UpdateView() replaces it.
  const FixedValue gain = m_primaryStatEntry ? m_primaryStatEntry->GainOfNextLevel() : FixedValue();
  Guarded(this, "showing the upgraded crystal", [this] {
    CrystalUpgradeSuccess();
    UpdateView(m_crystalInstance.Get(), m_panelPosition);
  });
  UpgradeFinished();  // allows taps again
  if (!m_crystalInspectionUnitPanel) return;
  const CrystalInspectionStatEntry* target = m_crystalInspectionUnitPanel->PrimaryStatBlock();
  if (!target || !m_primaryStatEntry) return OnMoveUpgradeFinished();
  m_primaryStatEntry->MoveUpgradeValueToPosition(gain, &target->Owner(), m_upgradeTextMoveTime,
                                                 [self = Ref<CrystalInspectionUI>(this)] {
                                                   if (self) self->OnMoveUpgradeFinished();
                                                 });
}
void CrystalInspectionUI::OnMoveUpgradeFinished() {
  if (m_crystalInspectionUnitPanel) m_crystalInspectionUnitPanel->UpdateStats();
}

void CrystalInspectionUI::Animator_OnUpgradeFailFinished() {
  m_allowAnimationAdvance = false;
  m_seenOutcome = false;
  AnimateSecondaryStats(false);
  UpgradeFinished();
}

void CrystalInspectionUI::CrystalUpgradeSuccess() {
  AnimateUpdates(m_crystalInstance.Get());
  if (m_slots) m_slots->CrystalUpdatedFromDetails(m_crystalInstance.Get());
  del_CrystalUpgraded.Raise(m_crystalInstance.Get());
}
void CrystalInspectionUI::AnimateUpdates(Crystal* a_crystal) {
  m_animatingUpdates = true;
  for (const Ref<Button>& button : {m_upgradeButton, m_sellButton, m_showUpgradeInfoBtn, m_hideUpgradeInfoBtn}) {
    UIUtils::SetInteractive(button, false);
  }
  if (m_baseAnimator) {
    m_nextCrystalInstance = a_crystal;
  } else {
    UpdateView(a_crystal, m_panelPosition);
  }
}

void CrystalInspectionUI::UpgradeFinished() {
  SetRequestingUpgrade(false);
  m_seenOutcome = false;
  UIUtils::SetActive(m_clickBlocker, false);
  const bool canUpgrade = m_crystalInstance->GetCanUpgrade();
  for (const Ref<Button>& button : {m_upgradeButton, m_showUpgradeInfoBtn, m_hideUpgradeInfoBtn}) {
    UIUtils::SetInteractive(button, canUpgrade);
  }
  RefreshSellButton();
  UpdateButtons();
}

}  // namespace qorv
