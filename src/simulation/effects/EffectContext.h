// Shortcuts from an effect to the town and battle in which it runs.
#pragma once

#include "foundation/math/FixedValue.h"

namespace qorv {

class CombatManager;
class GameEventParticipant;
class GameInstance;
class GridData;
class RandomManager;
class TargetableInstance;
class TownData;
class TownInstance;

TownInstance& TownOf(const GameInstance& a_game);
TownInstance& TownOf(const GameEventParticipant& a_participant);
TownData& TownDataOf(const GameEventParticipant& a_participant);
GridData& GridOf(const GameEventParticipant& a_participant);
CombatManager& CombatOf(const GameEventParticipant& a_participant);
RandomManager& RandomOf(const GameEventParticipant& a_participant);
FixedValue TownWidth(const GameEventParticipant& a_participant);  // in world units

// Displays the stage that a tower has reached in its preparation. Does nothing for instances without a TowerView.
void ShowTowerStage(TargetableInstance* a_instance, int32_t a_stage);

}  // namespace qorv
