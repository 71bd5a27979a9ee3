// Shows who owns a building or unit, using two colors. Models have the player's color by default. Call ShowOwner for
// each view that is created or taken from an object pool:
//
//   ShowOwner(view->Owner(), TargetableInstance::BattleSide::Defender);   // buildings, walls, guards
//   ShowOwner(model->Owner(), unit.Side());
#pragma once

#include "simulation/units/TargetableInstance.h"

namespace qorv {

class SceneObject;
class TownInstance;

// Returns true for the player's own town, and for a copy of it in the replay of an attack.
bool IsPlayersTown(const TownInstance& a_town);

// Changes the color of all parts of a_view that use one of the two owner materials. In the player's own town, units on
// the attacker's side belong to the player unless there is a battle.
void ShowOwner(const SceneObject& a_view, TargetableInstance::BattleSide a_side);
void ShowOwner(const SceneObject& a_view, bool a_isOwn);

}  // namespace qorv
