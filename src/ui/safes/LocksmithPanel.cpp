#include "ui/safes/LocksmithPanel.h"

#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIncreasedUI.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(LocksmithPanel) {
  QORV_FIELDS(m_openMeteorTID, m_safeSlots, m_safeParentSlots, m_safeInfoPanel, m_unlockOtherSafeLT);
  QORV_METHODS(OnRaidButtonClicked, OnMapButtonClicked, CloseScreen, ClickedClose);
}

using SlotStatus = Locksmith::SlotStatus;
constexpr float c_clearSeconds = 2;  // until an opened slot is shown as empty
constexpr const char* c_accessPoint = "UnlockSafe";

LocksmithPanel::LocksmithPanel() = default;
LocksmithPanel::~LocksmithPanel() = default;

Locksmith* LocksmithPanel::Model() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->Locksmith.Get() : nullptr;
}

SafeSlot* LocksmithPanel::GetSafeSlot(int32_t a_idx) const {
  const auto index = static_cast<size_t>(a_idx);
  return a_idx >= 0 && index < m_safeSlots.size() ? m_safeSlots[index].Get() : nullptr;
}

SafeSlot* LocksmithPanel::InfoPanel() const {
  return m_safeInfoPanel ? m_safeInfoPanel->Get<SafeSlot>() : nullptr;
}

// --- Lifecycle ---

void LocksmithPanel::OnCreated() {
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &LocksmithPanel::OnOpenSafeShown);
  auto* blocker = Get<BlockWorldInteractionBehavior>();
  if (!blocker) return;
  blocker->OnHideCallback = [self = Ref(this), others = blocker->OnHideCallback] {
    if (others) others();
    if (self) self->ClickedClose();
  };
}

void LocksmithPanel::OnStarted() {
  for (const Ref<SafeSlot>& slot : m_safeSlots) {
    slot->OnSafeSelected.Add(this, &LocksmithPanel::SafeSelected);
    slot->OnBtnClicked.Add(this, &LocksmithPanel::SafeButtonClicked);
    slot->OnDisabledBtnClicked.Add(this, &LocksmithPanel::DisabledSafeButtonClicked);
    slot->OnUnlockingFinished.Add(this, &LocksmithPanel::SafeUnlockingComplete);
  }
}

void LocksmithPanel::OnEnabled() {
  Refresh(false);
}

void LocksmithPanel::OnDisabled() {
  UIUtils::SetActive(m_safeInfoPanel, false);
}

void LocksmithPanel::OnOpenSafeShown(bool a_shown) {
  if (a_shown) {
    SafeSelected(-1);
    UIUtils::SetActive(m_safeInfoPanel, false);
    return;
  }
  const PlayerData* player = PlayerData::Current();
  TownHUDUI* town = Screens::TownHUD();
  if (town && player && player->Town) town->RefreshMapNotification(player->Town->XP->Level());
}

void LocksmithPanel::ResyncResetLocksmith() {
  m_openingSlot = -1;
  ForceCloseSafeOpeningScreen();
}

void LocksmithPanel::ForceCloseSafeOpeningScreen() {
  OnOpenSafeShown(false);
  SafeOpenUI::CloseSafeOpen();
}

// --- Slots ---

void LocksmithPanel::Refresh(bool a_openRankIncreaseUI) {
  const Locksmith* locksmith = Model();
  if (!locksmith) return;
  for (int32_t i = 0; SafeSlot* slot = GetSafeSlot(i); ++i) {
    slot->SetupSlot(i, locksmith->GetSafe(i), locksmith->GetSlotStatus(i), false, false);
  }
  UpdateUnlockPrompts();
  if (a_openRankIncreaseUI) RankIncreasedUI::OpenRankIncrease();
}

void LocksmithPanel::UpdateUnlockPrompts() {
  const Locksmith* locksmith = Model();
  ShowUnlockPrompts(locksmith && locksmith->CanUnlockSafe());
}

void LocksmithPanel::ShowUnlockPrompts(bool a_show) {
  for (const Ref<SafeSlot>& slot : m_safeSlots) slot->ShowUnlockPrompt(a_show);
}

void LocksmithPanel::OpenNextSafe() {
  Refresh(false);
  const Locksmith* locksmith = Model();
  for (int32_t i = 0; locksmith && GetSafeSlot(i); ++i) {
    const SafeData* safe = locksmith->GetSafe(i);
    if (!safe || !safe->IsUnlocked()) continue;
    SafeButtonClicked(i);
    return;
  }
}

void LocksmithPanel::ReparentSlots() {
  for (size_t i = 0; i < m_safeSlots.size() && i < m_safeParentSlots.size(); ++i) {
    m_safeSlots[i]->Owner().SetParent(m_safeParentSlots[i].Get(), Keep::Local);
    m_safeSlots[i]->ShowGlowFX(false);
  }
}

void LocksmithPanel::SafeSelected(int32_t a_slotNum) {
  if (SafeSlot* previous = GetSafeSlot(m_currentlySelectedSlot)) previous->SetSelected(false);
  m_currentlySelectedSlot = a_slotNum;
  if (SafeSlot* selected = GetSafeSlot(a_slotNum)) selected->SetSelected(true);
}

void LocksmithPanel::UnselectSafeIfSelected(int32_t a_slotNum) {
  if (a_slotNum == m_currentlySelectedSlot) SafeSelected(a_slotNum);
}

void LocksmithPanel::UnselectSafe() {
  if (SafeSlot* selected = GetSafeSlot(m_currentlySelectedSlot)) selected->Unselect();
}

void LocksmithPanel::SafeUnlockingComplete(int32_t a_slotNum) {
  SafeSlot* panel = InfoPanel();
  if (panel && panel->Owner().Shown() && panel->SlotNum() != a_slotNum) {
    // The prompts in the info panel depend on whether another safe is being unlocked.
    if (SafeSlot* slot = GetSafeSlot(panel->SlotNum())) {
      panel->Clear(false);
      panel->SetupSlot(slot->SlotNum(), slot->SafeData(), slot->State(), true, false);
    }
  }
  UpdateUnlockPrompts();
}

// --- Unlocking and opening ---

void LocksmithPanel::SafeButtonClicked(int32_t a_slotNum) {
  Locksmith* locksmith = Model();
  SafeSlot* slot = GetSafeSlot(a_slotNum);
  const SafeData* safe = locksmith ? locksmith->GetSafe(a_slotNum) : nullptr;
  if (SafeSlot* panel = InfoPanel()) panel->Hide();
  if (!slot || !safe) return;
  const SlotStatus status = locksmith->GetSlotStatus(a_slotNum);
  const bool isInstant = safe->AmountsTemplate()->m_unlockTime < 1;
  if (status == SlotStatus::Locked && !isInstant) {
    BeginUnlock(*slot);
  } else if (status == SlotStatus::Unlocking && !isInstant) {
    UnlockEarly(a_slotNum);
  } else if (m_openingSlot == -1 && !locksmith->IsOpeningSafe()) {
    OpenSafe(a_slotNum);
  }
}

void LocksmithPanel::BeginUnlock(SafeSlot& a_slot) {
  Locksmith& locksmith = *Model();
  if (locksmith.CanUnlockSafe()) {
    locksmith.BeginUnlock(a_slot.SlotNum());
    a_slot.SetState(SlotStatus::Unlocking, false);
    UpdateUnlockPrompts();
  } else {
    HUDFloatyTxt::EmitFloatyTextFromObject(New<LocalizationText>("Locksmith", "AlreadyUnlockingASafe"),
                                           m_safeInfoPanel.Get(), {}, 2,
                                           HUDFloatyTxt::MsgType::ONLY_ONE_CONSTRUCTION_AT_A_TIME);
  }
  UnselectSafe();
}

void LocksmithPanel::UnlockEarly(int32_t a_slotNum) {
  const auto pay = [self = Ref(this), a_slotNum](Enums::RTYPE a_type, int32_t) {
    if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->OverlayResourceForSecs(a_type, false, true, 2, false);
    if (!Model() || !Model()->UnlockEarly(a_slotNum)) return;
    self->GetSafeSlot(a_slotNum)->SetState(SlotStatus::Unlocked, false);
    if (a_slotNum == self->m_currentlySelectedSlot) self->UnselectSafe();
    self->UpdateUnlockPrompts();
  };
  RMTPurchasePrompt::QueryPurchaseNormal(Enums::RTYPE::TP, GetSafeSlot(a_slotNum)->CurrentUnlockEarlyCost(),
                                         c_accessPoint, pay, nullptr);
}

void LocksmithPanel::OpenSafe(int32_t a_slotNum) {
  m_openingSlot = a_slotNum;  // set first: the callback may run before OpenSafe returns
  UnselectSafe();
  Model()->OpenSafe(a_slotNum, nullptr, [self = Ref(this), a_slotNum](LootTableRewards* a_rewards) {
    if (!self) return;
    self->m_openingSlot = a_slotNum;  // ResyncResetLocksmith may have reset it
    self->SafeRewardsRetrieved(a_rewards);
  });
  UpdateUnlockPrompts();
}

Routine LocksmithPanel::ClearOpenedSafeAfterDelayCR(Ref<SafeSlot> a_slot) {
  co_await Seconds(c_clearSeconds);
  if (a_slot) a_slot->Clear(false);
}

void LocksmithPanel::SafeRewardsRetrieved(LootTableRewards* a_rewards) {
  SafeSlot* slot = GetSafeSlot(std::exchange(m_openingSlot, -1));
  // Locksmith has already removed the safe from its slot. Only the view still refers to it.
  const Ref<SafeData> safe = slot ? slot->SafeData() : nullptr;
  if (!a_rewards && safe) {
    HUDFloatyTxt::EmitCenteredFloatyText(New<LocalizationText>("Locksmith", "Stuck"), 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  }
  if (!a_rewards || !safe || !safe->Template) return;
  Runnable::Run(ClearOpenedSafeAfterDelayCR(slot), "ClearOpenedSafeAfterDelay");
  if (!safe->Template->IsMeteorSafe()) {
    const LootAmountsTemplate* amounts = safe->AmountsTemplate();
    SafeOpenUI::OpenSafeOpen(a_rewards, safe->Template, nullptr, safe->Template->OpenSafePrefabType,
                             amounts ? amounts->m_level : -1);
    return;
  }
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!m_openMeteorUI && canvas) m_openMeteorUI = canvas->LoadAndInstantiateTID<OpenMeteorUI>(m_openMeteorTID);
  if (m_openMeteorUI) m_openMeteorUI->Show(a_rewards, safe->Template, nullptr);
}

// Called when the player tries to unlock a second safe. Offers to finish the first one immediately, for a price.
void LocksmithPanel::DisabledSafeButtonClicked(int32_t a_slotNum) {
  SafeSlot* unlocking = nullptr;
  for (const Ref<SafeSlot>& slot : m_safeSlots) {
    if (!unlocking && slot->State() == SlotStatus::Unlocking) unlocking = slot.Get();
  }
  if (!unlocking || unlocking->SlotNum() == a_slotNum) return;
  const auto finish = [slot = Ref(unlocking)] {
    const auto pay = [slot](Enums::RTYPE, int32_t) {
      if (Model() && Model()->UnlockEarly(slot->SlotNum())) slot->SetState(SlotStatus::Unlocked, false);
    };
    RMTPurchasePrompt::QueryPurchaseNormal(Enums::RTYPE::TP, slot->CurrentUnlockEarlyCost(), c_accessPoint, pay,
                                           nullptr);
  };
  QorvPlatformMessageBox* box =
      QorvPlatformMessageBox::GreenRed(nullptr, m_unlockOtherSafeLT, New<LocalizationText>("Buttons", "Open"),
                                       New<LocalizationText>("Buttons", "Decline"), finish);
  if (box) box->SetGreenButtonCurrency(ResourceData(Enums::RTYPE::TP, unlocking->CurrentUnlockEarlyCost()));
}

// --- Buttons ---

void LocksmithPanel::OnRaidButtonClicked() {
  CloseScreen();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->PvPButtonClicked();
}
void LocksmithPanel::OnMapButtonClicked() {
  CloseScreen();
  if (TownHUDUI* town = Screens::TownHUD()) town->MapButtonClicked();
}
void LocksmithPanel::CloseScreen() {
  del_closedWindow.Raise();
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->ClickedInspectorCloseButton(false);
}
void LocksmithPanel::ClickedClose() {
  UnselectSafe();
}

}  // namespace qorv
