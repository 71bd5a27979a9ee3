// Part of QorvUICentralizer for the end of a fight: shows the summary and returns to the town, the map or the event.
// Every change of view happens behind a LoadingScreen. Access it with Screens::Summary().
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

  static Event<> OnWonLostDisplaysClosed;  // raised when the summary is closed and the next view is set up

  CombatSummaryUI* CombatSummary() const;  // may be null
  void DisplayCombatResults(const CombatCompletionState& a_state);
  void ShowCombatSummary(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army);
  void ShowCombatSummaryPanel();
  bool IsSummaryActive() const;
  void HideCombatSummary();
  // Calls a_callback once the summary's background has faded in, or immediately if there is no summary. Not called
  // after a test of the player's own defences: RestartTestDefenses sets the camera there.
  void WaitForCombatSummaryPanelFade(std::function<void()> a_callback);
  void CloseWonLostDisplays(bool a_isRetry, CombatMode a_mode);
  void ConcludeQuest(CitizenData& a_citizen, QuestTemplate* a_quest);

  // --- Returning to the town, the map or the event ---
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
