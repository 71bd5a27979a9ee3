// The army bar of the combat HUD: the units of the army, the selected unit, and which units the player can afford. It
// does not deploy units; CombatHUDUI deploys the selected one. Recorded battles list the units in the order of the bar.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "simulation/combat/CombatManager.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class BattleSquadEntry;
class CitizenData;
class CombatHUDUI;
class TownArmyList;

class BattleSquadPanel final : public Component {
  QORV_TYPE(BattleSquadPanel, Component)
 public:
  void SetAttachPoints(CombatHUDUI* a_hud, SceneObject* a_node);
  CombatMode CombatType() const { return m_combatType; }
  void SetCombatType(CombatMode a_type) { m_combatType = a_type; }
  bool InScoutingMode() const { return m_ScoutingMode; }
  void SetInScoutingMode(bool a_scouting);
  void UpdateArmyList();

  const std::vector<Ref<BattleSquadEntry>>& Entries() const { return m_entries; }
  BattleSquadEntry* GetArmyElementScript(int32_t a_index) const;  // null if the index is invalid
  const Ref<BattleSquadEntry>& Selected() const { return m_selectedEntry; }
  void SetSelected(BattleSquadEntry* a_entry);  // selecting the selected entry deselects it
  int32_t SelectedIndex() const;
  CitizenData* SelectedCitizen() const;
  void SelectByIndex(int32_t a_index);
  void ClearSelection();
  void UnSelect();
  void SelectLastUnit();
  void SelectFirstEntry();

  void EnableArmyBar();
  void DisableArmyBar();
  void Cleanup();
  void RemoveEmptiesAndShowPower();
  void HandleCombatEnding();
  void ResetArmyBackgroundInteractive();
  bool NoCitizenSoldiers() const;
  void ClickedOnCitizenInArmyBar(BattleSquadEntry* a_entry);
  void OnCombatStateChange(CombatManager::Stage a_stage);

  bool NeedsButtonReset = false;  // entries are disabled because something is dragged

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void DeleteArmyLists();
  void FindArmyList();
  Routine LoadArmyCR();
  void LoadArmy();
  void LoadReplayArmy();
  Routine ShowRecoveryCR();
  BattleSquadEntry* AddEntry();
  void StopListening(BattleSquadEntry& a_entry);
  void FitTo(int32_t a_count);

  int32_t m_battleSquadEntryTID = 0;

  Ref<TownArmyList> m_townArmy;
  std::vector<Ref<BattleSquadEntry>> m_entries;
  Ref<BattleSquadEntry> m_selectedEntry;
  Ref<BattleSquadEntry> m_lastSelectedEntry;
  bool m_ScoutingMode = false;
  CombatMode m_combatType = CombatMode::REPLAY;
  Ref<SceneObject> m_armyAttachPoint;
  bool m_listsAreStable = false;
  Ref<CombatHUDUI> m_parentScript;
  RoutineHandle m_loadArmyCR;
  RoutineHandle m_recoveryCR;
};

}  // namespace qorv
