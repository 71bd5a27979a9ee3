/*
 * Resolves the objects an effect needs by following pointers from its participant to the game,
 * then to the town, battle or random source. No link is tested for null, so call these only while
 * the game has a current town and a battle.
 */
#include "simulation/effects/EffectContext.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/ports/TowerViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

TownInstance& TownOf(const GameInstance& a_game) {
  return *a_game.CurrentTown;
}
TownInstance& TownOf(const GameEventParticipant& a_participant) {
  return TownOf(*a_participant.Game);
}
TownData& TownDataOf(const GameEventParticipant& a_participant) {
  return *TownOf(a_participant).Data;
}
GridData& GridOf(const GameEventParticipant& a_participant) {
  return *TownDataOf(a_participant).Grid;
}
CombatManager& CombatOf(const GameEventParticipant& a_participant) {
  return *a_participant.Game->Combat;
}
RandomManager& RandomOf(const GameEventParticipant& a_participant) {
  return *a_participant.Game->Random;
}

// One grid column is 11 world units wide, so a town of 40 columns gives 440.
FixedValue TownWidth(const GameEventParticipant& a_participant) {
  return static_cast<float>(TownDataOf(a_participant).Columns()) * 11.0f;
}

void ShowTowerStage(TargetableInstance* a_instance, int32_t a_stage) {
  auto* building = As<BuildingInstance>(a_instance);
  if (!building) return;
  // The stage is used directly as the animator's state index, so both must be numbered alike.
  const InterfaceRef<TowerView> view = TowerViewPort::Get().FindView(*building);
  if (view) view->SetAnimatorStateIndex(a_stage);
}

}  // namespace qorv
