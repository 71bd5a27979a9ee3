// The two colours of the owners. Models are made in the player's; whoever makes a view, or takes one from its pool,
// lets it show whose it is:
//
//   ShowOwner(view->Owner(), TargetableInstance::BattleSide::Defender);   // buildings, walls, guards
//   ShowOwner(model->Owner(), unit.Side());
#pragma once

#include "simulation/units/TargetableInstance.h"

namespace qorv {

class SceneObject;
class TownInstance;

// The town that is shown is the player's, or a picture of it: the replay of an attack on him.
bool IsPlayersTown(const TownInstance& a_town);

// Exchanges the material of all parts below the object that have one of the owners' two. Those who walk the player's
// town are his; once a fight goes on there, who attacks it is not.
void ShowOwner(const SceneObject& a_view, TargetableInstance::BattleSide a_side);
void ShowOwner(const SceneObject& a_view, bool a_isOwn);

}  // namespace qorv
