// Before a battle: the target is loaded behind a loading screen and shown, with the army bar ready, and the player
// decides. Screens::Scouting() finds it.
#pragma once

#include "foundation/events/Event.h"
#include "simulation/combat/CombatLocation.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class Component;
class POINode;
class Routine;
class TownData;
enum class CinematicResponse : int32_t;

class ScoutingPhase {
 public:
  explicit ScoutingPhase(Component* a_flow) : m_flow(*a_flow) {}

  void ScoutButtonClickedPVE(Ref<POINode> a_node);
  void GenerateSupplyRunLocations(POINode& a_node, const Ref<TownData>& a_town);
  void ScoutEventClicked(Ref<POINode> a_node);
  bool RetryLastLocation(CombatMode a_mode);  // false: there is nothing to repeat
  void CombatSelected(const Location& a_location);
  void SetupScoutingPhase(const Location& a_location);
  static CombatMode GetCombatModeForLocation(const Location& a_location);
  void SetPVPTown(Ref<TownData> a_town);
  void ClearPvPTown();
  void OnPvPScoutingConceded() {}
  void HandleIntroCinematicComplete(CinematicResponse a_response);
  void ExitWhileInScouting();  // also out of a replay

 private:
  Routine ScoutButtonClickedPVELoadingScreen(Ref<POINode> a_node, Ref<TownData> a_town);
  Routine ScoutButtonClickedEventLoadingScreen(Ref<POINode> a_node);
  void IntroduceQuest();
  Routine CreateDialogPanelAfterGooTransitionComplete();

  Component& m_flow;
  Ref<TownData> m_lastPvPTown;
  bool m_loadingScouting = false;
  EventToken m_introEnds;
};

}  // namespace qorv
