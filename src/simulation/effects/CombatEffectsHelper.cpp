#include "simulation/effects/CombatEffectsHelper.h"

#include "foundation/logging/Log.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

LogSubSystem& CombatEffectsHelper::SubSys = LogSubSystem::Create("CombatEffectsHelper", LogLevel::All);

void CombatEffectsHelper::PlayTowerCombatEffects(CombatEffectParticipant& a_participant,
                                                 const Ref<CombatEffectLevelData>& a_levelData,
                                                 BuildingInstance& a_tower, TargetableInstance* a_target,
                                                 int32_t a_towerLevel, int32_t a_effectIndex, EffectList* a_effects) {
  if (a_effects) a_effects->clear();
  CombatResultEffectInfo* info = a_levelData ? a_levelData->ResultEffectInfo() : nullptr;
  if (!info) return;

  a_participant.AddCombatEffectData(New<CombatResultTargetData>(a_target, &a_tower));
  if (const auto satellite = As<BuildingDataSatelliteTower>(a_tower.Data)) {
    a_participant.AddCombatEffectData(New<SatelliteTargetData>(*satellite));
  }
  a_participant.AddCombatEffectData(New<CombatResultModificationData>(a_tower));
  if (a_tower.TowerControl) {
    const TowerDataTemplate& tower = a_tower.TowerControl->Template();
    a_participant.AddCombatEffectData(New<CombatImpactTintCurveData>(tower.AttackTintCurveName, tower.m_cooldown));
  }
  PlayCombatResultEffect(a_participant, a_levelData->GetResults(a_towerLevel), *info, a_effectIndex, a_effects);
}

void CombatEffectsHelper::PlayUnitCombatEffects(CombatEffectParticipant& a_participant,
                                                const Ref<CombatEffectLevelData>& a_levelData, UnitInstance* a_unit,
                                                TargetableInstance* a_target, int32_t a_unitLevel,
                                                int32_t a_effectIndex, EffectList* a_effects) {
  if (a_effects) a_effects->clear();
  CombatResultEffectInfo* info = a_levelData ? a_levelData->ResultEffectInfo() : nullptr;
  if (!info || !a_unit) return;

  a_participant.AddCombatEffectData(New<CombatResultTargetData>(a_target, a_unit));
  a_participant.AddCombatEffectData(New<CombatResultModificationData>(*a_unit));
  if (const UnitTemplate* unit = a_unit->Template()) {
    a_participant.AddCombatEffectData(
        New<CombatImpactTintCurveData>(unit->AttackTintCurveName, unit->AttackTintCurveDuration));
  }
  PlayCombatResultEffect(a_participant, a_levelData->GetResults(a_unitLevel), *info, a_effectIndex, a_effects);
}

CombatEffectsHelper::EffectList CombatEffectsHelper::PlayUnitAttackEffects(UnitInstance* a_unit,
                                                                           TargetableInstance* a_target,
                                                                           int32_t a_effectIndex) {
  EffectList all;
  if (!a_unit || !a_unit->Template()) return all;
  EffectList made;
  for (const Ref<CombatEffectLevelData>& levelData : a_unit->Template()->AttackEffectData) {
    const Ref<CombatEffectParticipant> participant = a_unit->Game->Combat->CreateNewCombatEffectParticipant();
    PlayUnitCombatEffects(*participant, levelData, a_unit, a_target, a_unit->Level(), a_effectIndex, &made);
    all.insert(all.end(), made.begin(), made.end());
  }
  return all;
}

void CombatEffectsHelper::PlayActivePowerEffect(CombatEffectParticipant& a_participant,
                                                const Ref<CombatEffectLevelResults>& a_results,
                                                CombatResultEffectInfo& a_info) {
  PlayCombatResultEffect(a_participant, a_results, a_info, 0);
}
void CombatEffectsHelper::PlayCrystalSetEffects(CombatEffectParticipant& a_participant,
                                                const Ref<CombatEffectLevelResults>& a_results,
                                                CombatResultEffectInfo& a_info) {
  PlayCombatResultEffect(a_participant, a_results, a_info, -1);
}

void CombatEffectsHelper::PlayCombatResultEffect(CombatEffectParticipant& a_participant,
                                                 const Ref<CombatEffectLevelResults>& a_results,
                                                 CombatResultEffectInfo& a_info, int32_t a_effectIndex,
                                                 EffectList* a_effects) {
  if (a_effects) a_effects->clear();
  if (!a_results) return;  // authored without levels
  if (a_effectIndex >= 0) a_participant.AddCombatEffectData(New<CombatEffectIndexData>(a_effectIndex));
  const Ref<CombatEffect> effect = a_info.CreateResultEffect(a_participant, a_results);
  if (!effect) return;
  if (a_effects) a_effects->push_back(effect);
  a_participant.Game->Combat->AddCombatEffect(effect);
}

CombatEffectsHelper::EffectList CombatEffectsHelper::PlayPresentationEffects(
    TargetableInstance* a_target, TargetableInstance* a_source, const PresentationCollection& a_collection) {
  if (!a_target && !a_source) return {};
  const Ref<GameEventParticipant> participant = New<GameEventParticipant>();
  participant->Game = (a_target ? a_target : a_source)->Game;
  participant->AddData(New<CombatResultTargetData>(a_target, a_source));
  return CreatePresentationEffects(a_collection, *participant);
}

CombatEffectsHelper::EffectList CombatEffectsHelper::CreatePresentationEffects(
    const PresentationCollection& a_collection, GameEventParticipant& a_participant) {
  EffectList effects;
  for (const Ref<PresentationEffectInfo>& info : a_collection) {
    const Ref<CombatEffect> effect = info->CreateInstance(a_participant);
    if (!effect) continue;
    a_participant.Game->Combat->AddCombatEffect(effect);
    effects.push_back(effect);
  }
  return effects;
}

void CombatEffectsHelper::PreloadEffect(const PresentationCollection& a_collection) {
  for (const Ref<PresentationEffectInfo>& info : a_collection) info->Preload();
}
void CombatEffectsHelper::GatherPreloadStats(const PresentationCollection& a_collection, ICombatPreloader& a_preloader,
                                             IPreloadedAssetOwner* a_owner, int32_t a_useCount) {
  for (const Ref<PresentationEffectInfo>& info : a_collection)
    info->GatherPreloadStats(a_preloader, a_owner, a_useCount);
}

}  // namespace qorv
