// Turns an authored effect and a level into a running effect, for attacks, shots, powers, deaths and the bonuses of
// crystal sets; and plays what the presentation shows.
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
class GameInstance;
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

  // An effect index of 0 or more tells which of several effects of one attacker this is; -1 stands for none. a_effects,
  // where it is given, is cleared and gets the effect.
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
  // Every attack effect of the unit's template, each with a participant of its own.
  static EffectList PlayUnitAttackEffects(UnitInstance* a_unit, TargetableInstance* a_target, int32_t a_effectIndex);

  static void PlayActivePowerEffect(CombatEffectParticipant& a_participant,
                                    const Ref<CombatEffectLevelResults>& a_results, CombatResultEffectInfo& a_info);
  static void PlayCrystalSetEffects(CombatEffectParticipant& a_participant,
                                    const Ref<CombatEffectLevelResults>& a_results, CombatResultEffectInfo& a_info);

  // What all of them end in. Nothing happens without results, or when the participant does not fit the effect.
  static void PlayCombatResultEffect(CombatEffectParticipant& a_participant,
                                     const Ref<CombatEffectLevelResults>& a_results, CombatResultEffectInfo& a_info,
                                     int32_t a_effectIndex, EffectList* a_effects = nullptr);
  static void PlayCombatResultEffectNoList(CombatEffectParticipant& a_participant,
                                           const Ref<CombatEffectLevelResults>& a_results,
                                           CombatResultEffectInfo& a_info, int32_t a_effectIndex) {
    PlayCombatResultEffect(a_participant, a_results, a_info, a_effectIndex);
  }

  // Give what was made; nothing when both target and source are missing.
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
