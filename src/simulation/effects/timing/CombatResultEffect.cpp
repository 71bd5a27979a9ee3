/*
 * Carries an effect from its start to the application of its results, and gives subclasses the
 * helpers for targets, positions and presentation. The constructor puts target data into the
 * participant, which serves as the shared store for records and positions. OnStart runs the
 * pre-effect results and then plays the presentation, IsComplete compares the elapsed time with
 * start plus duration, and OnComplete applies the main results.
 */
#include "simulation/effects/timing/CombatResultEffect.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

CombatResultEffect::CombatResultEffect(Ref<CombatResultEffectInfo> a_info, CombatEffectParticipant& a_participant,
                                       Ref<CombatEffectLevelResults> a_results)
    : CombatEffect(std::move(a_info)), m_participant(&a_participant), m_results(std::move(a_results)) {
  m_participant->AddCombatEffectData(New<CombatEffectTargetData>());
}
CombatResultEffect::~CombatResultEffect() = default;

const CombatResultEffectInfo& CombatResultEffect::ResultInfo() const {
  // The cast holds because the constructor accepts no other kind of info.
  return static_cast<const CombatResultEffectInfo&>(*m_info);
}

CombatResultTargetData* CombatResultEffect::TargetRecord() const {
  return m_participant->GetDataByType<CombatResultTargetData>();
}

TargetableInstance* CombatResultEffect::Source() const {
  const CombatResultTargetData* record = TargetRecord();
  return record ? record->m_source.Get() : nullptr;
}

void CombatResultEffect::AddPositions(const TargetableInstance* a_origin, const TargetableInstance* a_target) {
  // Position data that is already there wins over the position of the unit, so an aim chosen
  // earlier is kept.
  if (a_target && !m_participant->GetDataByType<TargetPositionData>()) {
    m_participant->AddCombatEffectData(New<TargetPositionData>(a_target->Position()));
  }
  if (a_origin && !m_participant->GetDataByType<OriginPositionData>()) {
    m_participant->AddCombatEffectData(New<OriginPositionData>(a_origin->Position()));
  }
}

void CombatResultEffect::OnStart() {
  // Runs before the catch-up test, because these results change the battle while the rest of the
  // method serves the display.
  m_results->ExecuteOnPreEffectResults(*m_participant);
  // Ticks that catch up after a suspension are not displayed.
  if (m_participant->Game->Logic->PerformingCatchUp()) return;
  m_results->PopulateTargetingEffectData(*m_participant);
  if (!TargetRecord()) return;
  const auto* modification = m_participant->GetDataByType<CombatResultModificationData>();
  const int32_t authored = ResultInfo().PresentationCollectionID();
  const int32_t id = modification ? modification->GetPresentationID(authored) : authored;
  // An id of 0 or less, authored or modified, means that nothing is played.
  if (id > 0) {
    m_presentationEffects = CombatEffectsHelper::PlayPresentationEffects(*m_participant, PresentationCollection(id));
  }
}

bool CombatResultEffect::IsComplete() {
  // The sum is widened to 64 bits so that a very long duration cannot overflow it. With a start of
  // 10 and a duration of 20, the effect is complete from 30 on.
  return m_effectState != CombatEffectState::Initialized &&
         m_elapsedTime >= int64_t{ResultInfo().m_frameStart} + ResultInfo().m_frameDuration;
}

bool CombatResultEffect::IsCompleteOrSourceDied() {
  // The qualified call avoids virtual dispatch. Subclasses call this method from their own
  // IsComplete, which would otherwise recurse without end. With a negative duration and no source,
  // the result is false.
  if (ResultInfo().m_frameDuration >= 0) return CombatResultEffect::IsComplete();
  const TargetableInstance* source = Source();
  return source && !source->IsAlive();
}

void CombatResultEffect::OnComplete() {
  m_results->RunResults(*m_participant);
}

void CombatResultEffect::StopPresentation() {
  // Lets UpdateEffect of the periodic effect call this on each tick of a stun; after the first
  // call the list is empty.
  if (m_presentationEffects.empty()) return;
  CombatOf(*m_participant).m_combatEffects->DestroyEffects(m_presentationEffects);
  m_presentationEffects.clear();
}

const std::vector<Ref<PresentationEffectInfo>>& CombatResultEffect::PresentationCollection(int32_t a_collectionID) {
  // The info is cast to non-const because its collection is loaded on first use. The returned
  // reference can point to the override member, whose content changes when another id is loaded.
  auto& info = static_cast<CombatResultEffectInfo&>(*m_info);
  if (a_collectionID == info.PresentationCollectionID()) return info.PresentationCollection();
  LoadOverridePresentationCollection(a_collectionID);
  return m_overridePresentationCollection;
}

void CombatResultEffect::LoadOverridePresentationCollection(int32_t a_collectionID) {
  // Remembers just the last id, so switching between two modified ids loads again each time. The
  // initial -1 cannot match an id from OnStart, which passes positive ones.
  if (a_collectionID == m_overridePresentationCollectionId) return;
  DelayedEffectManager::Find(a_collectionID, m_overridePresentationCollection);
  CombatEffectsHelper::PreloadEffect(m_overridePresentationCollection);
  m_overridePresentationCollectionId = a_collectionID;
}

void CombatResultEffect::PopulateInitialTarget(CombatEffectParticipant& a_participant) {
  auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  // A target position counts as a chosen aim, so no unit is selected in that case.
  if (!record || record->m_target || a_participant.GetDataByType<TargetPositionData>()) return;
  // A source that is not a unit leaves the target empty, and the caller's validation then decides
  // whether the effect can exist.
  if (auto unit = As<UnitInstance>(record->m_source)) {
    record->m_target = unit->FindPotentialTarget(unit->Template()->PathTolerance);
  }
}

}  // namespace qorv
