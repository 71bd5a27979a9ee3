/*
 * Chooses between a unit's town and combat model, takes that model from the pool or instantiates
 * it, and puts it back into a neutral state. The choice depends on global state that is read at
 * the moment of the call: the map, the viewed town and a running battle. Nothing here exchanges a
 * model when that state changes later.
 */
#include "client/combat/CreateCitizenObject.h"

#include "assets/AssetCacher.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/town/OwnersColors.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/view/MeshDrawn.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "tutorial/TutorialManager.h"

namespace qorv {

namespace {

// True at home and on the map, except while the player's own town is attacked.
bool WearsTownClothes() {
  // The map is asked first, so an open map means town clothes even while a battle is running.
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map && map->MapIsOpen()) return true;
  const TownClientManager* town = TownClientManager::Instance();
  const GameInstance* game = Current::Game();
  const bool isFighting = game && game->Combat && game->Combat->InCombat();
  return town && !town->ViewingRemoteTown() && !isFighting;
}

bool MayLiveInTown(const UnitTemplate& a_template) {
  const TutorialManager* tutorial = TutorialManager::Instance();
  return a_template.IsCitizen || (tutorial && tutorial->ForceNonCitizensInTown);
}

}  // namespace

UnitOffsetSettings* CreateCitizenObject(const UnitTemplate& a_template, SceneObject* a_parent, bool a_forceTownPrefab,
                                        bool a_allowNonCitizen, bool a_usePool) {
  if (!a_allowNonCitizen && !MayLiveInTown(a_template)) return nullptr;
  int32_t tid = a_forceTownPrefab || WearsTownClothes() ? a_template.TownPrefabID : a_template.CombatPrefabID;
  // With TownPrefabID 0 and CombatPrefabID 7, the result is 7 if non-citizens are allowed, and
  // null otherwise.
  if (tid == 0 && a_allowNonCitizen) tid = a_template.CombatPrefabID;
  if (tid <= 0) return nullptr;

  auto* model = a_usePool ? GameObjectPool::GetFromPool<UnitOffsetSettings>(tid)
                          : AssetCacher::Get().InstantiateComponent<UnitOffsetSettings>(tid);
  if (!model) return nullptr;
  if (a_parent) model->Owner().SetParent(a_parent, Keep::Local);
  model->Owner().SetActive(true);
  ShowOwner(model->Owner(), true);  // resets the color of the team that the pooled model was used for before
  // A pooled model may still be in the state its last user left it in, so its skins and shadow are
  // switched on again.
  for (const Ref<SkinnedDrawn>& skin : model->SkinnedMeshRenderers()) {
    if (skin) skin->SetEnabled(true);
  }
  if (Drawn* shadow = model->ShadowRenderer()) shadow->Owner().SetActive(true);
  return model;
}

}  // namespace qorv
