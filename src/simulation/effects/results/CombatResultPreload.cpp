// CombatResultData: preloading before a fight. Registers the units that a result block may summon, the buildings that
// it may place, and the presentation effects of its status effects with the ICombatPreloader.
#include "foundation/types/TypeInfo.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/presentation/ICombatPreloader.h"
#include "simulation/effects/results/CombatResultData.h"
#include "simulation/effects/results/StatusEffectResults.h"
#include "simulation/effects/status/PeriodicModifyDamage.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/effects/summons/CreateUnitOnDeath.h"
#include "simulation/effects/summons/SpawnResults.h"
#include "simulation/effects/summons/TimedUnitSummons.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

namespace {

void GatherEffects(const std::vector<Ref<PresentationEffectInfo>>& a_effects, ICombatPreloader& a_preloader,
                   IPreloadedAssetOwner& a_owner) {
  CombatEffectsHelper::GatherPreloadStats(a_effects, a_preloader, &a_owner, -1);
}

// Tracks each unit that the summon can create, then gathers the presentation effects of the summon
// itself. The id list is a work buffer that belongs to the preloader and is reused between calls,
// so it is cleared before GetSummonIDs fills it. The loop reads the buffer directly, so nothing
// called from TrackUnit may refill it.
void GatherSummon(UnitSummonEffect& a_summon, ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner) {
  std::vector<int32_t>& ids = a_preloader.m_spawnCreatorWork;
  ids.clear();
  a_summon.GetSummonIDs(ids);
  for (int32_t id : ids) {
    // Each id gets the full maximum of the summon, not a share of it. The negation turns "ignore
    // the owner" into the "depends on owner" flag that TrackAll passes in the same place.
    a_preloader.TrackUnit(id, a_summon.MaxSummonedUnits(), &a_owner, !a_summon.IgnoreOwnerForPreloadCounts(),
                          a_summon.LifetimeSpawnCount());
  }
  GatherEffects(a_summon.AbilityEffects(), a_preloader, a_owner);
  // Generic, so that it accepts both staged types below through their method names alone. With a
  // cap of 3 it gathers stages 0, 1 and 2; with a cap of 0 it gathers nothing.
  const auto gatherStages = [&](auto& a_staged) {
    for (int32_t stage = 0; stage < a_staged.IntervalCap(); ++stage) {
      GatherEffects(a_staged.GetStateEffectsForPreload(stage), a_preloader, a_owner);
    }
  };
  if (auto* reinforcing = As<ReinforceUnitSummon>(&a_summon)) gatherStages(*reinforcing);
  if (auto* onDeath = As<CreateUnitOnDeath>(&a_summon)) {
    gatherStages(*onDeath);
    GatherEffects(onDeath->DeathEffects(), a_preloader, a_owner);
  }
}

// Returns the id of the first presentation collection of the owner's attacks, or 0.
int32_t AttackPresentationOf(const IPreloadedAssetOwner& a_owner) {
  // Points into the template and is used after the local tower or unit variable is gone, so it
  // relies on the manager keeping the template alive. It stays null for other kinds of owner, such
  // as a power, and for an unknown template id.
  const std::vector<Ref<CombatEffectLevelData>>* attacks = nullptr;
  if (a_owner.OwnerType() == IPreloadedAssetOwner::Kind::Tower) {
    const auto tower = BuildingManager::Get().FindTowerData(a_owner.OwnerTemplateID());
    if (tower) attacks = &tower->AttackEffectData;
  } else if (a_owner.OwnerType() == IPreloadedAssetOwner::Kind::Unit) {
    const auto unit = UnitManager::Get().FindUnit(a_owner.OwnerTemplateID());
    if (unit) attacks = &unit->AttackEffectData;
  }
  if (!attacks) return 0;
  for (const Ref<CombatEffectLevelData>& attack : *attacks) {
    const CombatResultEffectInfo* info = attack ? attack->ResultEffectInfo() : nullptr;
    // Attacks without a usable id are skipped, not treated as the end: if the first has no info,
    // the second has id 0 and the third has 700, the result is 700.
    if (info && info->PresentationCollectionID() > 0) return info->PresentationCollectionID();
  }
  return 0;
}

void GatherStatusEffect(StatusEffect& a_effect, ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner) {
  // A summon is finished here; the checks below do not run for it.
  if (auto* summon = As<UnitSummonEffect>(&a_effect)) return GatherSummon(*summon, a_preloader, a_owner);
  if (auto* ramp = As<PeriodicModifyDamage>(&a_effect)) {
    std::vector<Ref<PresentationEffectInfo>>& effects = a_preloader.m_modifedFXWork;
    effects.clear();
    const int32_t collectionID = AttackPresentationOf(a_owner);
    // The stages of a ramp use the collection ids that follow the one of the attack: with id 700
    // and a cap of 4, the loop looks up 701, 702 and 703. Stage 0 is the attack's own collection
    // and is not gathered here. Without the test for a positive id, an owner with no attack
    // presentation would look up 1, 2 and 3.
    for (int32_t stage = 1; collectionID > 0 && stage < ramp->IntervalCap(); ++stage) {
      DelayedEffectManager::Find(collectionID + stage, effects);
      CombatEffectsHelper::PreloadEffect(effects);
      GatherEffects(effects, a_preloader, a_owner);
    }
  }
  if (As<Stunned>(&a_effect)) a_preloader.RegisterStunEffect();
}

// Ids of 0 or less are skipped as empty entries. The limit applies to each id separately. The -1
// stands where GatherSummon passes a lifetime spawn count.
void TrackAll(const std::vector<int32_t>& a_ids, int32_t a_maxSpawnable, bool a_dependsOnOwner,
              ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner) {
  for (int32_t id : a_ids) {
    if (id > 0) a_preloader.TrackUnit(id, a_maxSpawnable, &a_owner, a_dependsOnOwner, -1);
  }
}

}  // namespace

void CombatResultData::GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner,
                                          CombatResultEffectInfo* a_resultEffectInfo) {
  // Object matches each result that is not null, so one pass sees them all, and the chain below
  // handles a result in one branch at most.
  RunOnResultType<Object>([&](Object& a_result) {
    if (auto* apply = As<ResApplyStatusEffect>(&a_result)) {
      if (apply->Prototype()) GatherStatusEffect(*apply->Prototype(), a_preloader, a_owner);
    } else if (auto* creatures = As<ResSpawnCreatureByGoo>(&a_result)) {
      const bool isPower = a_owner.OwnerType() == IPreloadedAssetOwner::Kind::Power;
      // The total goo serves as the upper limit for each creature. The count depends on the owner
      // if that is a unit or tower, but not if it is a power.
      TrackAll(creatures->CreatureIDs(), a_preloader.TotalGoo(), !isPower, a_preloader, a_owner);
    } else if (auto* building = As<ResSpawnBuilding>(&a_result); building && building->BuildingID >= 1) {
      // Without effect info the building counts once, with a scale of 1.
      a_preloader.TrackSpawnedBuilding(*building, a_resultEffectInfo ? a_resultEffectInfo->GetPreloadScale() : 1);
      const auto appearance = BuildingManager::Get().GetAppearanceTemplate(building->AppearanceID);
      if (appearance) appearance->Preload();
    }
  });
  if (m_summonCreature) {
    TrackAll(m_summonCreature->CreatureIDs(), m_summonCreature->MaxSpawnable(), true, a_preloader, a_owner);
  }
}

}  // namespace qorv
