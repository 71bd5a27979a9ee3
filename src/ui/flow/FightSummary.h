// After the fight: its summary, and the way back to where it was started. Every change of place happens behind a
// loading screen. Screens::Summary() finds it.
#pragma once

#include <functional>
#include <string>

#include "foundation/events/Event.h"
#include "simulation/combat/CombatLocation.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class CitizenData;
class CombatSummaryUI;
class Component;
class QuestTemplate;
class RegionData;
class Routine;
class TownArmyList;
struct CombatCompletionState;

class FightSummary {
 public:
  explicit FightSummary(Component* a_flow) : m_flow(*a_flow) {}

  static Event<> OnWonLostDisplaysClosed;  // the summary is gone, and what follows it is set up

  CombatSummaryUI* CombatSummary() const;  // may be none
  void DisplayCombatResults(const CombatCompletionState& a_state);
  void ShowCombatSummary(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army);
  void ShowCombatSummaryPanel();
  bool IsSummaryActive() const;
  void HideCombatSummary();
  // Once its background has come. For a test of the own defences, which has none, the restart places the camera.
  void WaitForCombatSummaryPanelFade(std::function<void()> a_callback);
  void CloseWonLostDisplays(bool a_isRetry, CombatMode a_mode);
  void ConcludeQuest(CitizenData& a_citizen, QuestTemplate* a_quest);

  // --- The way back ---
  void ReturnToTown();
  void ReturnToTownHUD();
  void ReturnFromEvent();
  void ReturnFromEventHUD();
  void ReturnHomeAfterReplay();
  void RestartTestDefenses();
  void ReturnFromTest();

 private:
  Routine WaitForCombatSummaryAnimatorState(std::function<void()> a_callback, std::string a_stateName);
  Routine ContinueCloseWonLostDisplaysAfterGooCR();
  Routine CompleteCloseWonLostDisplays(bool a_isRetry);
  void ShowFollowUpView(Location::LOCATIONTYPE a_type);
  Routine WaitToShowNewRegionView(Ref<RegionData> a_region);
  Routine RestartTestDefensesCR();

  Component& m_flow;
  Ref<CombatSummaryUI> m_combatSummary;
};

}  // namespace qorv
