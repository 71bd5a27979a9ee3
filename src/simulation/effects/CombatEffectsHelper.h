// Creates running effects from an authored effect and a level, for attacks, shots, powers, deaths and the bonuses of
// crystal sets. Also plays presentation effects.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class BuildingInstance;
class CombatEffect;
class CombatEffectLevelData;
class CombatEffectLevelResults;
class CombatEffectParticipant;
class CombatResultEffectInfo;
class GameEventParticipant;
class ICombatPreloader;
class IPreloadedAssetOwner;
class LogSubSystem;
class PresentationEffectInfo;
class TargetableInstance;
class UnitInstance;

class CombatEffectsHelper {
 public:
  using EffectList = std::vector<Ref<CombatEffect>>;
  using PresentationCollection = std::vector<Ref<PresentationEffectInfo>>;

  static LogSubSystem& SubSys;

  // a_effectIndex identifies one of several effects of the same attacker; -1 if there is only one. If a_effects is not
  // null, it is cleared and receives the created effect.
  static void PlayTowerCombatEffects(CombatEffectParticipant& a_participant,
                                     const Ref<CombatEffectLevelData>& a_levelData, BuildingInstance& a_tower,
                                     TargetableInstance* a_target, int32_t a_towerLevel, int32_t a_effectIndex,
                                     EffectList* a_effects = nullptr);
  static void PlayUnitCombatEffects(CombatEffectParticipant& a_participant,
                                    const Ref<CombatEffectLevelData>& a_levelData, UnitInstance* a_unit,
                                    TargetableInstance* a_target, int32_t a_unitLevel, int32_t a_effectIndex,
                                    EffectList* a_effects = nullptr);
  static void PlayUnitCombatEffectsNoList(CombatEffectParticipant& a_participant,
                                          const Ref<CombatEffectLevelData>& a_levelData, UnitInstance* a_unit,
                                          TargetableInstance* a_target, int32_t a_unitLevel, int32_t a_effectIndex) {
    PlayUnitCombatEffects(a_participant, a_levelData, a_unit, a_target, a_unitLevel, a_effectIndex);
  }
  // Plays all attack effects of the unit's template, each with its own participant.
  static EffectList PlayUnitAttackEffects(UnitInstance* a_unit, TargetableInstance* a_target, int32_t a_effectIndex);

  static void PlayActivePowerEffect(CombatEffectParticipant& a_participant,
                                    const Ref<CombatEffectLevelResults>& a_results, CombatResultEffectInfo& a_info);
  static void PlayCrystalSetEffects(CombatEffectParticipant& a_participant,
                                    const Ref<CombatEffectLevelResults>& a_results, CombatResultEffectInfo& a_info);

  // Creates the effect and adds it to the battle. Does nothing if there are no results, or if the participant lacks
  // data that the effect needs.
  static void PlayCombatResultEffect(CombatEffectParticipant& a_participant,
                                     const Ref<CombatEffectLevelResults>& a_results, CombatResultEffectInfo& a_info,
                                     int32_t a_effectIndex, EffectList* a_effects = nullptr);
  static void PlayCombatResultEffectNoList(CombatEffectParticipant& a_participant,
                                           const Ref<CombatEffectLevelResults>& a_results,
                                           CombatResultEffectInfo& a_info, int32_t a_effectIndex) {
    PlayCombatResultEffect(a_participant, a_results, a_info, a_effectIndex);
  }

  // Return the created effects. Nothing is played if both a_target and a_source are null.
  static EffectList PlayPresentationEffects(TargetableInstance* a_target, TargetableInstance* a_source,
                                            const PresentationCollection& a_collection);
  static EffectList PlayPresentationEffects(GameEventParticipant& a_participant,
                                            const PresentationCollection& a_collection) {
    return CreatePresentationEffects(a_collection, a_participant);
  }
  static EffectList CreatePresentationEffects(const PresentationCollection& a_collection,
                                              GameEventParticipant& a_participant);

  static void PreloadEffect(const PresentationCollection& a_collection);
  static void GatherPreloadStats(const PresentationCollection& a_collection, ICombatPreloader& a_preloader,
                                 IPreloadedAssetOwner* a_owner, int32_t a_useCount);
};

}  // namespace qorv
