// Part of QorvUICentralizer for the time before a battle: loads the target behind a LoadingScreen and shows it with the
// army bar, until the player attacks or leaves. Access it with Screens::Scouting().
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
  bool RetryLastLocation(CombatMode a_mode);  // returns false if there is nothing to retry
  void CombatSelected(const Location& a_location);
  void SetupScoutingPhase(const Location& a_location);
  static CombatMode GetCombatModeForLocation(const Location& a_location);
  void SetPVPTown(Ref<TownData> a_town);
  void ClearPvPTown();
  void OnPvPScoutingConceded() {}
  void HandleIntroCinematicComplete(CinematicResponse a_response);
  void ExitWhileInScouting();  // also used to leave a replay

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
