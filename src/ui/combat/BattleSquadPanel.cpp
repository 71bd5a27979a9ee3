#include "ui/combat/BattleSquadPanel.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(BattleSquadPanel) {
  QORV_FIELDS(m_battleSquadEntryTID);
}

static constexpr size_t c_replaySeats = 4;

// --- Lifecycle ---

void BattleSquadPanel::OnCreated() {
  if (CombatManager* combat = Current::Combat())
    combat->OnCurrentStageChanged.Add(this, &BattleSquadPanel::OnCombatStateChange);
}

void BattleSquadPanel::OnDisabled() {
  DeleteArmyLists();
}

void BattleSquadPanel::OnCombatStateChange(CombatManager::Stage a_stage) {
  if (a_stage == CombatManager::Stage::PostCombat) Cleanup();
}

void BattleSquadPanel::SetAttachPoints(CombatHUDUI* a_hud, SceneObject* a_node) {
  m_parentScript = a_hud;
  m_armyAttachPoint = a_node;
}

void BattleSquadPanel::SetInScoutingMode(bool a_scouting) {
  m_ScoutingMode = a_scouting;
  if (!a_scouting) EnableArmyBar();
}

// --- Content ---

void BattleSquadPanel::UpdateArmyList() {
  DeleteArmyLists();
  FindArmyList();
}

void BattleSquadPanel::DeleteArmyLists() {
  for (const Ref<BattleSquadEntry>& entry : m_entries) {
    if (!entry) continue;
    StopListening(*entry);
    Destroy(&entry->Owner());
  }
  m_entries.clear();
}

void BattleSquadPanel::FindArmyList() {
  const CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  if (!hud || !hud->Running()) return;
  m_townArmy = Screens::Fight()->ArmyList();
  if (m_loadArmyCR.Running()) {
    m_loadArmyCR.Stop();
    DeleteArmyLists();
  }
  m_loadArmyCR = Start(LoadArmyCR());
  m_listsAreStable = true;
}

// Waits a frame on the first call, because the HUD is still being set up.
Routine BattleSquadPanel::LoadArmyCR() {
  co_await While([this] { return !m_listsAreStable; });
  if (m_combatType == CombatMode::REPLAY) {
    LoadReplayArmy();
    Cleanup();
  } else {
    LoadArmy();
  }
  for (size_t i = 0; i < m_entries.size(); ++i) m_entries[i]->SetIndex(static_cast<int32_t>(i));
}

BattleSquadEntry* BattleSquadPanel::AddEntry() {
  auto* entry =
      AssetCacher::Get().InstantiateComponent<BattleSquadEntry>(m_battleSquadEntryTID, m_armyAttachPoint.Get());
  if (!entry) return nullptr;
  entry->Owner().SetActive(true);
  m_entries.push_back(entry);
  CombatHUDUI::OnDeployEnergyChange.Add(entry, &BattleSquadEntry::PlayerEnergyUpdate);
  entry->del_SatBtnClicked.Add(this, &BattleSquadPanel::ClickedOnCitizenInArmyBar);
  return entry;
}

void BattleSquadPanel::StopListening(BattleSquadEntry& a_entry) {
  CombatHUDUI::OnDeployEnergyChange.Remove(&a_entry, &BattleSquadEntry::PlayerEnergyUpdate);
  a_entry.del_SatBtnClicked.Remove(this, &BattleSquadPanel::ClickedOnCitizenInArmyBar);
}

// Empty slots of the army are skipped.
void BattleSquadPanel::LoadArmy() {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Town || !m_townArmy) return;
  std::vector<Ref<CitizenData>> units;
  for (int32_t seat = 0; seat < m_townArmy->NumSeats(); ++seat) {
    CitizenData* unit = player->Town->GetCitizenDataByID(m_townArmy->GetOccupant(seat));
    if (unit) units.push_back(unit);
  }
  const auto count = static_cast<int32_t>(units.size());
  if (FightScreens* fight = Screens::Fight()) fight->SetCitizensInArmyList(count);

  const bool tires = As<TownArmyExhaustionList>(m_townArmy.Get()) != nullptr;
  const std::vector<int32_t> towers = m_parentScript ? m_parentScript->GetLocationTowerList() : std::vector<int32_t>();
  for (int32_t i = 0; i < count; ++i) {
    CitizenData* unit = units[static_cast<size_t>(i)].Get();
    BattleSquadEntry* entry = AddEntry();
    if (!entry) continue;
    entry->LoadCitizenData(unit, towers, i);
    entry->SetRadiated(tires && PlayerExhaustionData::IsExhausted(unit));
  }
  FitTo(count);
  m_recoveryCR.Stop();
  if (tires) m_recoveryCR = Start(ShowRecoveryCR());
}

// Exhausted units recover at the daily reset, which may happen during scouting.
Routine BattleSquadPanel::ShowRecoveryCR() {
  while (m_ScoutingMode) {
    co_await RealSeconds(1);
    for (const Ref<BattleSquadEntry>& entry : m_entries) {
      const CitizenData* unit = entry->GetCitizenData().Get();
      if (unit && !PlayerExhaustionData::IsExhausted(unit)) entry->SetRadiated(false);
    }
  }
}

void BattleSquadPanel::LoadReplayArmy() {
  const Ref<BattleRecordPvP> record = CombatHUDUI::PvPReplayRecord;
  if (!record) return;
  const auto count = static_cast<int32_t>(record->m_citizenIDs.size());
  if (FightScreens* fight = Screens::Fight()) fight->SetCitizensInArmyList(count);
  const UnitManager& units = UnitManager::Get();
  const size_t seats = std::min({c_replaySeats, record->m_citizenIDs.size(), record->m_citizenLevels.size()});
  for (size_t seat = 0; seat < seats; ++seat) {
    const Ref<UnitTemplate> unit = units.FindUnit(record->m_citizenIDs[seat]);
    BattleSquadEntry* entry = unit ? AddEntry() : nullptr;
    if (!entry) continue;
    entry->LoadReplayCitizenTemplate(unit.Get(), record->m_citizenLevels[seat], static_cast<int32_t>(seat));
    entry->SetRadiated(false);
  }
  FitTo(count);
}

// Resizes the bar for a_count entries.
void BattleSquadPanel::FitTo(int32_t a_count) {
  ScreenRect* layout = m_armyAttachPoint && m_armyAttachPoint->Parent() ? m_armyAttachPoint->Parent()->Rect() : nullptr;
  if (!layout) return;
  const ScreenRect* cell = m_entries.empty() ? nullptr : m_entries.front()->Owner().Rect();
  layout->SetSize(Axis::Horizontal, cell ? static_cast<float>(a_count * static_cast<int32_t>(cell->Width())) : 0);
  layout->SetSize(Axis::Vertical, cell ? static_cast<float>(static_cast<int32_t>(cell->Height())) : 0);
}

BattleSquadEntry* BattleSquadPanel::GetArmyElementScript(int32_t a_index) const {
  const auto index = static_cast<size_t>(a_index);
  return index < m_entries.size() ? m_entries[index].Get() : nullptr;
}

bool BattleSquadPanel::NoCitizenSoldiers() const {
  return std::ranges::none_of(m_entries, [](const auto& a_entry) { return a_entry->GetCitizenData() != nullptr; });
}

// --- Selection ---

void BattleSquadPanel::SetSelected(BattleSquadEntry* a_entry) {
  const Ref<BattleSquadEntry> before = m_selectedEntry;
  if (!before && !a_entry) return;
  if (before) before->SetSelected(false);
  if (before == a_entry) {
    m_selectedEntry = nullptr;
    m_lastSelectedEntry = nullptr;
    return;
  }
  m_lastSelectedEntry = before;
  m_selectedEntry = a_entry;
  if (a_entry) a_entry->SetSelected(true);
}

int32_t BattleSquadPanel::SelectedIndex() const {
  const auto found = std::ranges::find(m_entries, m_selectedEntry);
  return m_selectedEntry && found != m_entries.end() ? static_cast<int32_t>(found - m_entries.begin()) : -1;
}

CitizenData* BattleSquadPanel::SelectedCitizen() const {
  return m_selectedEntry ? m_selectedEntry->GetCitizenData().Get() : nullptr;
}

void BattleSquadPanel::SelectByIndex(int32_t a_index) {
  BattleSquadEntry* entry = GetArmyElementScript(a_index);
  SetSelected(entry ? entry : m_selectedEntry.Get());
}

void BattleSquadPanel::ClearSelection() {
  SetSelected(m_selectedEntry.Get());
}

void BattleSquadPanel::UnSelect() {
  SetSelected(nullptr);
}

void BattleSquadPanel::SelectLastUnit() {
  if (m_lastSelectedEntry) m_lastSelectedEntry->ClickOnArmyElement();
}

void BattleSquadPanel::SelectFirstEntry() {
  const BattleSquadEntry* first = GetArmyElementScript(0);
  if (first && first->GetCitizenData()) SelectByIndex(0);
}

// A tap on the selected entry does not deselect it.
void BattleSquadPanel::ClickedOnCitizenInArmyBar(BattleSquadEntry* a_entry) {
  if (m_selectedEntry != a_entry) SelectByIndex(a_entry->Index());
}

// --- During the fight ---

void BattleSquadPanel::EnableArmyBar() {
  for (const Ref<BattleSquadEntry>& entry : m_entries) entry->SetGrayscale(false, false);
}

void BattleSquadPanel::DisableArmyBar() {
  Cleanup();
}

void BattleSquadPanel::Cleanup() {
  m_selectedEntry = nullptr;
  for (const Ref<BattleSquadEntry>& entry : m_entries) {
    entry->SetGrayscale(true, false);
    entry->Cleanup();
  }
  if (InputManager::HasInstance()) InputManager::Instance()->SetExternalDraggedObject(nullptr);
}

void BattleSquadPanel::RemoveEmptiesAndShowPower() {
  for (const Ref<BattleSquadEntry>& entry : m_entries) {
    if (entry->GetCitizenData() || entry->ReplayUnitTemplate()) {
      entry->ShowCitizenAbility();
    } else {
      entry->Owner().SetActive(false);
    }
  }
}

void BattleSquadPanel::HandleCombatEnding() {
  for (size_t i = m_entries.size(); i-- > 0;) {
    StopListening(*m_entries[i]);
    m_entries[i]->HandleCombatEnding();
  }
}

void BattleSquadPanel::ResetArmyBackgroundInteractive() {
  if (!NeedsButtonReset) return;
  NeedsButtonReset = false;
  for (const Ref<BattleSquadEntry>& entry : m_entries) entry->CheckInteractiveState();
}

}  // namespace qorv
