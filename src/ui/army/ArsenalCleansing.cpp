// Part of ArsenalUI: exhausted units, and the panel that cleanses all of them at once.
#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/sound/SoundGroup.h"
#include "foundation/time/Clock.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/CleanseRadiationPanelUI.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

static constexpr const char* c_accessPoint = "CleanseUnitsFromArsenal";

static PlayerExhaustionData* Exhaustion() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->PlayerExhaustionData.Get() : nullptr;
}

// --- Marking exhausted units ---

void ArsenalUI::OnFrame() {
  if (!m_initialized || m_currentTab != ArsenalTab::Units || m_showingCrystals) return;
  m_radiationCheckTimer += Clock::Step();
  if (m_radiationCheckTimer < 1 || TutorialManager::ActiveTutorial()) return;
  m_radiationCheckTimer -= 1;
  CheckExhaustion();
}

void ArsenalUI::CheckExhaustion() {
  int32_t radiated = 0;
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    radiated += entry->IsRadiated();
    const bool isUnit = entry->GetCitizenData() != nullptr;
    if (ArsenalSelectedUnitEntry* seat = isUnit ? GetUnitSlotByID(entry->GetUnitID()) : nullptr) {
      seat->SetRadiatedObject(entry->IsRadiated());
    }
  }
  // The cards keep the state that they were loaded with.
  const bool hasRecovered = radiated > 0 && Exhaustion() && !Exhaustion()->GetFirstActiveExhaustionData();
  if (hasRecovered) return RefreshLibrary(false);
  UpdateRadiatedPanelVisibility(radiated);
}

// --- CleanseRadiationPanelUI ---

void ArsenalUI::ShowCleanseAllPanel(bool a_show) {
  m_showingCleanseAll = a_show;
  if (!a_show || !m_showExhaustion) {
    if (m_cleansRadiationPanelUI) m_cleansRadiationPanelUI->Show(false);
    return;
  }
  if (!m_cleansRadiationPanelUI) {
    m_cleansRadiationPanelUI = AssetCacher::Get().InstantiateComponent<CleanseRadiationPanelUI>(
        m_cleanseRadiationPanelUITID, m_cleanseRaditionPanelParent.Get());
    if (m_cleansRadiationPanelUI) m_cleansRadiationPanelUI->Init(this);
  }
  if (!m_cleansRadiationPanelUI) return;
  UIUtils::SetActive(m_cleansRadiationPanelUI, true);
  m_cleansRadiationPanelUI->Show(true);
}

void ArsenalUI::UpdateRadiatedPanelVisibility(int32_t a_radiatedCount) {
  ShowCleanseAllPanel(a_radiatedCount > 0 && !m_showingCrystals);
  if (!m_showingCleanseAll) return m_updateCleanseTimeCR.Stop();

  int32_t cost = 0;
  const ExhaustionData* current = Exhaustion() ? Exhaustion()->GetFirstActiveExhaustionData() : nullptr;
  if (current) {
    const ExhaustionTemplate* kind = ExhaustionTemplateManager::Find(current->ExhaustionTemplateID);
    cost = kind ? kind->GetLibraryResetCost(current->InstancesExhausted()) : 0;
    if (current->GetUTCResetTime().Ticks() == DateTime::c_maxTicks) {
      if (m_cleansRadiationPanelUI) m_cleansRadiationPanelUI->SetTimeText("NEVER");
    } else if (!m_updateCleanseTimeCR.Running()) {
      m_updateCleanseTimeCR = Start(UpdateCleanseTime());
    }
  }
  if (!m_cleansRadiationPanelUI) return;
  m_cleansRadiationPanelUI->SetCostText(std::to_string(cost));
  // In town, a player without enough TP can buy more in the shop. During a fight the shop is unavailable.
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  const bool mustAfford = bar && bar->HiddenForCombat();
  m_cleansRadiationPanelUI->SetButtonInteractive(!mustAfford || PlayerData::Current()->Info->TP() >= cost);
}

TimeSpan ArsenalUI::GetTimeTilCleanse() {
  const ExhaustionData* current = Exhaustion() ? Exhaustion()->GetFirstActiveExhaustionData() : nullptr;
  return current ? current->GetUTCResetTime() - TimeUtility::Server() : TimeSpan();
}

Routine ArsenalUI::UpdateCleanseTime() {
  while (m_showingCleanseAll && m_cleansRadiationPanelUI) {
    m_cleansRadiationPanelUI->SetTimeText(LocSettings::Current().GetTimeString(GetTimeTilCleanse()));
    co_await NextFrame();
  }
}

// --- Cleansing one unit ---

void ArsenalUI::CleanseUnit(ArsenalTokenEntry* a_entry) {
  m_unitIDToCleanse = a_entry->GetUnitID();
  const Ref<ArsenalUI> self = this;
  ConfirmUI::CreateConfirmUICurrencyNormal(
      m_cleanseUnitPromptLT, ConfirmUI::ConfirmType::Cleanse, Enums::RTYPE::TP, a_entry->CleanseCost(),
      [self](Enums::RTYPE a_type, int32_t a_amount) {
        if (self) self->OnCleanseConfirmButtonClicked(a_type, a_amount);
      },
      nullptr, c_accessPoint);
}

void ArsenalUI::OnCleanseConfirmButtonClicked(Enums::RTYPE /*a_costType*/, int32_t /*a_amountPaid*/) {
  const int32_t unit = std::exchange(m_unitIDToCleanse, -1);
  if (unit == -1) {
    OnCleanseAllConfirmed();
  } else {
    CleanseUnit(unit);
  }
}

void ArsenalUI::CleanseUnit(int32_t a_unitTemplateID) {
  const std::vector<int32_t> kinds =
      Exhaustion() ? Exhaustion()->GetAllCurrentExhaustionForInstance(a_unitTemplateID) : std::vector<int32_t>();
  const ExhaustionTemplate* kind = kinds.empty() ? nullptr : ExhaustionTemplateManager::Find(kinds.front());
  if (!kind) return RefreshLibrary(false);  // no longer exhausted
  const int32_t cost = kind->m_unitResetCost;
  RMTPurchasePrompt::QueryPurchaseNormal(
      Enums::RTYPE::TP, cost, c_accessPoint,
      [cost, id = kinds.front(), a_unitTemplateID](Enums::RTYPE, int32_t) {
        ExhaustionRequestManager::Get().RequestClearUnitExhaustion(cost, id, a_unitTemplateID,
                                                                   LoadingPopupUI::ShowWhileHeld());
      },
      nullptr);
}

void ArsenalUI::OnSingleUnitExhaustionCleared(int32_t a_unitTemplateID) {
  TryAutoFillExhaustionTownArmy();
  RefreshLibrary(false);
  Start(TriggerCleanseFXOnLibrary({a_unitTemplateID}));
  UpdateCleanseAchievement();
  if (ArsenalSelectedUnitEntry* seat = GetUnitSlotByID(a_unitTemplateID)) seat->TriggerRadiationCleansedFX();
  if (m_cleanseSound) m_cleanseSound->Play();
}

// --- Cleansing all units ---

void ArsenalUI::OnCleanseAllClicked() {
  m_unitIDToCleanse = -1;
}

void ArsenalUI::OnCleanseAllConfirmed() {
  const std::vector<int32_t> kinds = Exhaustion() ? Exhaustion()->GetAllCurrentExhaustionIDs() : std::vector<int32_t>();
  const ExhaustionTemplate* kind = kinds.empty() ? nullptr : ExhaustionTemplateManager::Find(kinds.front());
  const ExhaustionData* current = kind ? Exhaustion()->TryGetExhaustionData(kinds.front()) : nullptr;
  if (!current) return RefreshLibrary(false);
  const int32_t cost = kind->GetLibraryResetCost(current->InstancesExhausted());
  RMTPurchasePrompt::QueryPurchaseNormal(
      Enums::RTYPE::TP, cost, c_accessPoint,
      [cost, id = kinds.front()](Enums::RTYPE, int32_t) {
        ExhaustionRequestManager::Get().RequestClearAllExhaustion(cost, id, LoadingPopupUI::ShowWhileHeld());
      },
      nullptr);
}

void ArsenalUI::OnAllExhaustionCleared() {
  for (const Ref<ArsenalSelectedUnitEntry>& seat : m_unitManagementSlots) {
    if (seat->IsShowingRadiation()) seat->TriggerRadiationCleansedFX();
  }
  std::vector<int32_t> cleansed;
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    if (entry->IsShowingRadiation()) cleansed.push_back(entry->GetUnitID());
  }
  TryAutoFillExhaustionTownArmy();
  RefreshLibrary(false);
  UpdateCleanseAchievement();
  if (!cleansed.empty()) Start(TriggerCleanseFXOnLibrary(std::move(cleansed)));
  if (m_cleanseSound) m_cleanseSound->Play();
}

// Waits one frame, because the library has just been rebuilt.
Routine ArsenalUI::TriggerCleanseFXOnLibrary(std::vector<int32_t> a_unitIDs) {
  co_await NextFrame();
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    if (!entry->Owner().Shown()) continue;  // in a slot; the effect would play when the card is shown again
    if (std::ranges::count(a_unitIDs, entry->GetUnitID()) > 0) entry->TriggerRadiationCleansedFX();
  }
}

// --- After cleansing ---

void ArsenalUI::TryAutoFillExhaustionTownArmy() {
  if (m_currentTab == ArsenalTab::Units && RequiresRestedUnits()) RefreshSlotsData();
}

void ArsenalUI::UpdateCleanseAchievement() {
  ServerActionManager::SendAction(New<CleanseUnitAction>());
  TellMissions({New<MissionCleanseUnitData>()}, ToldTo::Missions);
}

}  // namespace qorv
