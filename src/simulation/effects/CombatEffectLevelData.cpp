#include "simulation/effects/CombatEffectLevelData.h"

#include <algorithm>
#include <cmath>

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/effects/timing/SerializedCombatEffectInfo.h"

namespace qorv {

QORV_DESCRIBE(CombatEffectLevelResults) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_targetSelectResults, m_baseResults);
}
QORV_DESCRIBE(CombatEffectLevelData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_effectResults, m_internalResultEffectInfo);
}
QORV_DESCRIBE_ENUM(CombatEffectLevelData::CombatEffectType) {
  type.In<CombatEffectLevelData>();
  QORV_MEMBERS(CombatEffectLevelData::CombatEffectType, Instant, Projectile, Cluster, Random, Periodic, Toggle,
               IntervalProjectile, RandomTile, SourceDirection, Expanding, HealthIncrement, UnitGroupPlacement,
               ScalablePeriodic, None);
}

CombatEffectLevelResults::CombatEffectLevelResults() = default;
CombatEffectLevelResults::CombatEffectLevelResults(Ref<TargetSelectCombatResultData> a_targetSelectResults,
                                                   Ref<CombatResultData> a_baseResults)
    : m_targetSelectResults(std::move(a_targetSelectResults)), m_baseResults(std::move(a_baseResults)) {}
CombatEffectLevelResults::~CombatEffectLevelResults() = default;

void CombatEffectLevelResults::LoadLists() {
  if (m_targetSelectResults) m_targetSelectResults->LoadList();
  if (m_baseResults) m_baseResults->LoadList();
}
void CombatEffectLevelResults::ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant) {
  if (m_targetSelectResults) m_targetSelectResults->ExecuteOnPreEffectResults(a_participant);
  if (m_baseResults) m_baseResults->ExecuteOnPreEffectResults(a_participant);
}
void CombatEffectLevelResults::RunResults(CombatEffectParticipant& a_participant) {
  if (m_targetSelectResults) m_targetSelectResults->RunResults(a_participant);
  if (m_baseResults) m_baseResults->RunResults(a_participant);
}
void CombatEffectLevelResults::PreviewTargets(CombatEffectParticipant& a_participant) {
  if (m_targetSelectResults) m_targetSelectResults->PreviewTargets(a_participant);
}
void CombatEffectLevelResults::PopulateTargetingEffectData(CombatEffectParticipant& a_participant) {
  if (m_targetSelectResults) m_targetSelectResults->PopulateTargetingEffectData(a_participant);
}
void CombatEffectLevelResults::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) {
  if (m_baseResults) m_baseResults->PopulateDisplayData(a_displayData);
  if (m_targetSelectResults) m_targetSelectResults->PopulateDisplayData(a_displayData);
}
void CombatEffectLevelResults::GetScalableAmount(int32_t& a_amount) {
  if (m_baseResults) m_baseResults->GetScalableAmount(a_amount);
  if (m_targetSelectResults) m_targetSelectResults->GetScalableAmount(a_amount);
}

int32_t CombatEffectLevelResults::CalculateDamageForTarget(TargetableInstance* a_target) {
  const int32_t base = m_baseResults ? m_baseResults->CalculateDamageForTarget(a_target) : 0;
  const int32_t selected = m_targetSelectResults ? m_targetSelectResults->CalculateDamageForTarget(a_target) : 0;
  return base + std::max(selected, 0);
}
int32_t CombatEffectLevelResults::GetBaseDamage() {
  const int32_t base = m_baseResults ? m_baseResults->GetBaseDamage() : 0;
  if (base > 0) return base;
  return m_targetSelectResults ? m_targetSelectResults->GetBaseDamage() : -1;
}
int32_t CombatEffectLevelResults::GetExpectedDamage(TargetableInstance* a_target, TargetableInstance* a_source) {
  return (m_baseResults ? m_baseResults->GetExpectedDamage(a_target, a_source) : 0) +
         (m_targetSelectResults ? m_targetSelectResults->GetExpectedDamage(a_target, a_source) : 0);
}
void CombatEffectLevelResults::GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner,
                                                  CombatResultEffectInfo* a_info) {
  if (m_baseResults) m_baseResults->GatherPreloadStats(a_preloader, a_owner, a_info);
  if (m_targetSelectResults) m_targetSelectResults->GatherPreloadStats(a_preloader, a_owner, a_info);
}

CombatEffectLevelData::CombatEffectLevelData() : m_internalResultEffectInfo(New<SerializedCombatResultEffectInfo>()) {}
CombatEffectLevelData::CombatEffectLevelData(std::vector<Ref<CombatEffectLevelResults>> a_effectResults,
                                             Ref<SerializedCombatResultEffectInfo> a_info)
    : m_effectResults(std::move(a_effectResults)), m_internalResultEffectInfo(std::move(a_info)) {}
CombatEffectLevelData::~CombatEffectLevelData() = default;

CombatResultEffectInfo* CombatEffectLevelData::ResultEffectInfo() const {
  return m_internalResultEffectInfo ? m_internalResultEffectInfo->ResultEffectInfo() : nullptr;
}

Ref<CombatEffectLevelResults> CombatEffectLevelData::GetResults(int32_t a_level) const {
  if (m_effectResults.empty()) return nullptr;
  const int64_t last = static_cast<int64_t>(m_effectResults.size()) - 1;
  return m_effectResults[static_cast<size_t>(std::clamp<int64_t>(int64_t{a_level} - 1, 0, last))];
}

void CombatEffectLevelData::LoadLists() {
  for (const Ref<CombatEffectLevelResults>& results : m_effectResults) {
    if (results) results->LoadLists();
  }
}

int32_t CombatEffectLevelData::GetDamageForLevel(int32_t a_level, TargetableInstance* a_target) const {
  const Ref<CombatEffectLevelResults> results = GetResults(a_level);
  return results ? results->CalculateDamageForTarget(a_target) : 0;
}

void CombatEffectLevelData::GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner,
                                               int32_t a_useCount) {
  CombatResultEffectInfo* info = ResultEffectInfo();
  GatherPreloadStats(GetResults(1).Get(), a_preloader, a_owner, info);
  if (info) {
    CombatEffectsHelper::GatherPreloadStats(info->PresentationCollection(), a_preloader, &a_owner, a_useCount);
  }
}
void CombatEffectLevelData::GatherAttackPreloadStats(const std::vector<Ref<CombatEffectLevelData>>& a_effects,
                                                     FixedValue a_cooldownInSeconds, FixedValue a_range,
                                                     ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner) {
  constexpr float c_ticksPerSecond = 30.0f;
  const float cooldown = a_cooldownInSeconds.ToFloat();
  const float range = static_cast<float>(a_range.ToInt());
  for (const Ref<CombatEffectLevelData>& effect : a_effects) {
    const CombatResultEffectInfo* info = effect->ResultEffectInfo();
    int32_t useCount = 1;
    if (info && cooldown > 0) {
      useCount = static_cast<int32_t>(std::ceil(info->ComputeLifetime(range) / c_ticksPerSecond / cooldown));
    }
    effect->GatherPreloadStats(a_preloader, a_owner, useCount);
  }
}
void CombatEffectLevelData::GatherPreloadStats(CombatEffectLevelResults* a_results, ICombatPreloader& a_preloader,
                                               IPreloadedAssetOwner& a_owner, CombatResultEffectInfo* a_info) {
  if (a_results) a_results->GatherPreloadStats(a_preloader, a_owner, a_info);
}

}  // namespace qorv
