/*
 * Runs the completion step of CombatResultEffect twice through RunResults, once from OnStart and
 * once from OnComplete. Both runs use the target data fetched in the constructor and pass their
 * targets on to one list, which OnStart obtains before the first run.
 */
#include "simulation/effects/timing/CombatToggleResultEffect.h"

#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

// Needs both ends, as this class does not fill in a missing one from the other.
bool CombatToggleResultEffect::ValidateContext(CombatEffectParticipant& a_participant) {
  PopulateInitialTarget(a_participant);
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  return (a_participant.GetDataByType<OriginPositionData>() || (record && record->m_source)) &&
         (a_participant.GetDataByType<TargetPositionData>() || (record && record->m_target));
}

// The base is initialized first, so m_participant can be used for the lookup. OnStart uses the
// result without a check, so the participant must already hold CombatEffectTargetData.
CombatToggleResultEffect::CombatToggleResultEffect(Ref<CombatToggleEffectInfo> a_info,
                                                   CombatEffectParticipant& a_participant,
                                                   Ref<CombatEffectLevelResults> a_results)
    : CombatResultEffect(std::move(a_info), a_participant, std::move(a_results)),
      m_impactTargetData(m_participant->GetDataByType<CombatEffectTargetData>()) {
  m_participant->AddCombatEffectData(New<PositionSelectTimeData>(PositionSelectTime::Start));
}
CombatToggleResultEffect::~CombatToggleResultEffect() = default;

void CombatToggleResultEffect::OnStart() {
  const CombatResultTargetData* record = TargetRecord();
  AddPositions(Source(), record ? record->m_target.Get() : nullptr);
  m_participant->AddCombatEffectData(New<CombatEffectTimeData>(ResultInfo().m_frameDuration));
  CombatResultEffect::OnStart();
  // RunResults dereferences this list, so it must be set before the first run.
  m_presentationImpactList = m_impactTargetData->BeginAnew();
  RunResults();
}

void CombatToggleResultEffect::RunResults() {
  CombatResultEffect::OnComplete();
  m_impactTargetData->MoveTo(*m_presentationImpactList);
}

}  // namespace qorv
