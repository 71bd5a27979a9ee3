#include "client/town/OwnersColors.h"

#include "engine/content/Content.h"
#include "engine/view/Drawn.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

bool IsPlayersTown(const TownInstance& a_town) {
  const GameInstance* game = Current::Game();
  return game && (&a_town == game->PlayerTown.Get() || game->Input->IsAttackedHome(a_town));
}

static bool IsOwn(TargetableInstance::BattleSide a_side) {
  const GameInstance* game = Current::Game();
  if (!game || !game->CurrentTown) return true;
  const bool isPlayersTown = IsPlayersTown(*game->CurrentTown);
  if (a_side == TargetableInstance::BattleSide::Defender) return isPlayersTown;
  return !isPlayersTown || !game->Combat || !game->Combat->InCombat();
}

void ShowOwner(const SceneObject& a_view, TargetableInstance::BattleSide a_side) {
  ShowOwner(a_view, IsOwn(a_side));
}
void ShowOwner(const SceneObject& a_view, bool a_isOwn) {
  const Ref<Material> own = Content::Load<Material>("Looks/World/Own");
  const Ref<Material> foe = Content::Load<Material>("Looks/World/Foe");
  const Ref<Material>& wanted = a_isOwn ? own : foe;
  for (Drawn* drawn : a_view.GetAllInChildren<Drawn>(true)) {
    const Ref<Material>& material = drawn->SharedMaterial();
    if (material && material != wanted && (material == own || material == foe)) drawn->SetSharedMaterial(wanted);
  }
}

}  // namespace qorv
