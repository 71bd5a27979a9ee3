// An effect that changes the battle. It waits for its start, plays its presentation, and applies the results of its
// level when its time is over. CombatResultEffectInfo creates the subclass for its timing.
#pragma once

#include <vector>

#include "simulation/effects/CombatEffect.h"

namespace qorv {

class CombatEffectLevelResults;
class CombatEffectParticipant;
class CombatResultEffectInfo;
class CombatResultTargetData;
class PresentationEffectInfo;
class TargetableInstance;

class CombatResultEffect : public CombatEffect {
 public:
  ~CombatResultEffect() override;

  void OnStart() override;
  bool IsComplete() override;
  void OnComplete() override;

  // If an attack has no target, selects the one that its unit would choose.
  static void PopulateInitialTarget(CombatEffectParticipant& a_participant);

 protected:
  CombatResultEffect(Ref<CombatResultEffectInfo> a_info, CombatEffectParticipant& a_participant,
                     Ref<CombatEffectLevelResults> a_results);

  const CombatResultEffectInfo& ResultInfo() const;
  CombatResultTargetData* TargetRecord() const;  // may be null
  TargetableInstance* Source() const;            // may be null
  // Adds the positions of both to the participant, unless it has such positions already. Both may be null.
  void AddPositions(const TargetableInstance* a_origin, const TargetableInstance* a_target);
  // Implements IsComplete for effects that last as long as their source if the duration is negative.
  bool IsCompleteOrSourceDied();
  void StopPresentation();

  const Ref<CombatEffectParticipant> m_participant;
  const Ref<CombatEffectLevelResults> m_results;

 private:
  const std::vector<Ref<PresentationEffectInfo>>& PresentationCollection(int32_t a_collectionID);
  void LoadOverridePresentationCollection(int32_t a_collectionID);

  std::vector<Ref<CombatEffect>> m_presentationEffects;  // those started last
  // Used instead of the authored collection if a modifier has changed the id.
  std::vector<Ref<PresentationEffectInfo>> m_overridePresentationCollection;
  int32_t m_overridePresentationCollectionId = -1;
};

}  // namespace qorv
