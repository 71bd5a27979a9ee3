/*
 * Plays the bonus of a crystal set when its trigger occurs in battle. Initialize picks the tier
 * for SetPieceCount, creates the listener for the set's trigger and subscribes it to the combat
 * manager. The listener ignores events that do not concern units of the owner's template, and for
 * the others RunEffects rolls the chance and plays the results of the tier. SetPieceCount must be
 * set before Initialize and GatherPreloadStats, because both choose the tier from it. The
 * destructors do not unsubscribe; this is done by CleanUp.
 */
#include "simulation/economy/crystals/CrystalSetResultHandler.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/summons/UnitSummonEffect.h"
#include "simulation/effects/targets/CombatTargetRequirement.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

using CrystalSetListener = CrystalSetResultHandler::CrystalSetListener;

QORV_DESCRIBE(CrystalSetResultHandler) {}
QORV_DESCRIBE(CrystalSetResultHandler::CrystalSetListener) {
  type.In<CrystalSetResultHandler>();
}

CrystalSetListener::~CrystalSetListener() = default;

bool CrystalSetListener::IsTargetValid(TargetableInstance* a_instance) const {
  // The cast comes first, so an instance that is not a unit fails whatever its template ID is.
  return As<UnitInstance>(a_instance) && a_instance->TemplateID() == m_ownerTemplateID;
}

void CrystalSetListener::RunEffects(CombatEffectParticipant& a_event, TargetableInstance* a_target,
                                    TargetableInstance* a_source) {
  // The bonus gets a participant of its own. Its target, source and presentation data are thus not
  // added to the event's participant, which belongs to the event that is still being handled.
  const Ref<CombatEffectParticipant> participant = a_event.Game->Combat->CreateNewCombatEffectParticipant();
  participant->AddCombatEffectData(New<CombatResultTargetData>(a_target, a_source));
  RunEffects(*participant);
}

void CrystalSetListener::RunEffects(CombatEffectParticipant& a_participant) {
  const FixedValue roll = a_participant.Game->Random->NextFixed(FixedValue::ZERO, FixedValue::ONE);
  // The comparison is strict. A chance of 0 never succeeds, and a chance of 0.25 succeeds for a
  // roll of 0.2 but not for 0.25.
  if (!(roll < m_setEffectData->EffectChance)) return;
  a_participant.AddCombatEffectData(New<SummonCreatueLevelOverrideData>());
  for (const Ref<CrystalSetResultData>& result : m_setEffectData->SetResultData) {
    if (!result) continue;
    // Icon and tint have to be added before the effects are played, because the participant is
    // what hands them over.
    a_participant.AddCombatEffectData(New<CombatEffectIconData>(CombatIconTID));
    a_participant.AddCombatEffectData(New<CombatEffectTintCurveData>("SetBonus"));
    // A result without effect info is skipped here, but the results after it are still played.
    if (CombatResultEffectInfo* info = result->ResultEffectInfo()) {
      CombatEffectsHelper::PlayCrystalSetEffects(a_participant, result->EffectResults, *info);
    }
  }
}

namespace {

// Subscribes to one battle event and passes its target and source to Handle.
template <CombatManager::CombatEvent CombatManager::* TheEvent>
class EventListener : public CrystalSetListener {
 public:
  void Join(CombatManager& a_combatManager) override {
    (a_combatManager.*TheEvent).Add(this, &EventListener::HandleEvent);
  }
  // Must name the same event, object and method as Join, or the subscription would not be matched.
  void CleanUp(CombatManager& a_combatManager) override {
    (a_combatManager.*TheEvent).Remove(this, &EventListener::HandleEvent);
  }

 protected:
  virtual void Handle(CombatEffectParticipant& a_event, TargetableInstance* a_target, TargetableInstance* a_source) = 0;

 private:
  void HandleEvent(CombatEffectParticipant& a_event) {
    // Holds the data while Handle runs. Events without a target and source are ignored.
    const Ref<CombatResultTargetData> data{a_event.GetDataByType<CombatResultTargetData>()};
    if (data) Handle(a_event, data->m_target.Get(), data->m_source.Get());
  }
};

// For events that happen to the owner's unit itself. The unit is passed as both target and source,
// so the source named by the event plays no part in the bonus.
template <CombatManager::CombatEvent CombatManager::* TheEvent>
class OwnTargetListener final : public EventListener<TheEvent> {
  void Handle(CombatEffectParticipant& a_event, TargetableInstance* a_target, TargetableInstance*) override {
    // The base class depends on the template parameter, so its members are only found through
    // this.
    if (this->IsTargetValid(a_target)) this->RunEffects(a_event, a_target, a_target);
  }
};
using ActivateListener = OwnTargetListener<&CombatManager::OnInstanceActivate>;
using OnDeathListener = OwnTargetListener<&CombatManager::OnUnitDeath>;

// For events that the owner's unit causes. The target stays the one from the event, such as the
// instance that is attacked.
template <CombatManager::CombatEvent CombatManager::* TheEvent>
class OwnSourceListener final : public EventListener<TheEvent> {
  void Handle(CombatEffectParticipant& a_event, TargetableInstance* a_target, TargetableInstance* a_source) override {
    if (this->IsTargetValid(a_source)) this->RunEffects(a_event, a_target, a_source);
  }
};
using OnAttackListener = OwnSourceListener<&CombatManager::OnInstanceAttack>;
using OnInstanceSpawnedListener = OwnSourceListener<&CombatManager::OnInstanceSpawned>;

// Uses the same event as OnAttackListener but checks the other side: the owner's unit is the
// target, and the attacker is passed on as the source.
class OnAttackedListener final : public EventListener<&CombatManager::OnInstanceAttack> {
  void Handle(CombatEffectParticipant& a_event, TargetableInstance* a_target, TargetableInstance* a_source) override {
    if (IsTargetValid(a_target)) RunEffects(a_event, a_target, a_source);
  }
};

// Does not use EventListener, because this handler reads the power from the event instead of a
// target and source.
class OnPowerUsedListener final : public CrystalSetListener {
 public:
  void Join(CombatManager& a_combatManager) override {
    a_combatManager.OnCombatPowerUsed.Add(this, &OnPowerUsedListener::HandlePowerUsed);
  }
  void CleanUp(CombatManager& a_combatManager) override {
    a_combatManager.OnCombatPowerUsed.Remove(this, &OnPowerUsedListener::HandlePowerUsed);
  }

 private:
  void HandlePowerUsed(CombatEffectParticipant& a_event) {
    const Ref<CombatPowerData> data{a_event.GetDataByType<CombatPowerData>()};
    // Without this check, front would be called on an empty list.
    if (!data || !data->m_combatPower || !data->m_combatPower->HasSources()) return;
    // Only the first source counts. If a power has sources of templates 5 and 7, in this order, it
    // triggers the set of template 5 but not that of template 7.
    const Ref<TargetableInstance> carrier = data->m_combatPower->AbilitySources().front();
    if (carrier->TemplateID() != m_ownerTemplateID) return;
    const Ref<CombatEffectParticipant> participant = a_event.Game->Combat->CreateNewCombatEffectParticipant();
    // The power data is passed on, so that the effects can still find the power in the new
    // participant.
    participant->AddCombatEffectData(data);
    // Effects take their position from this data.
    participant->AddCombatEffectData(New<CombatResultTargetData>(carrier, carrier));
    RunEffects(*participant);
  }
};

// Keeps a list of the owner's units, because the death event does not contain the units that were fighting the target.
class OnTargetDeathListener final : public CrystalSetListener {
 public:
  explicit OnTargetDeathListener(Ref<ServerShared::RequirementList> a_targetRequirements = nullptr)
      : m_targetRequirements(std::move(a_targetRequirements)) {}

  void Join(CombatManager& a_combatManager) override {
    // Units enter the list only through this event, so those activated before Join are not known
    // here.
    a_combatManager.OnInstanceActivate.Add(this, &OnTargetDeathListener::RegisterActivatedUnit);
    a_combatManager.OnUnitDeath.Add(this, &OnTargetDeathListener::HandleTargetDeath);
    a_combatManager.OnBuildingDestroyed.Add(this, &OnTargetDeathListener::HandleTargetDeath);
  }
  void CleanUp(CombatManager& a_combatManager) override {
    a_combatManager.OnInstanceActivate.Remove(this, &OnTargetDeathListener::RegisterActivatedUnit);
    a_combatManager.OnUnitDeath.Remove(this, &OnTargetDeathListener::HandleTargetDeath);
    a_combatManager.OnBuildingDestroyed.Remove(this, &OnTargetDeathListener::HandleTargetDeath);
    // Releases the units, and a later Join starts with an empty list.
    m_sources.clear();
  }

 private:
  using Instances = std::vector<Ref<TargetableInstance>>;

  void RegisterActivatedUnit(CombatEffectParticipant& a_event) {
    const auto* data = a_event.GetDataByType<CombatResultTargetData>();
    if (data && IsTargetValid(data->m_target.Get())) m_sources.push_back(data->m_target);
  }
  void HandleTargetDeath(CombatEffectParticipant& a_event) {
    const Ref<CombatResultTargetData> data{a_event.GetDataByType<CombatResultTargetData>()};
    if (!data) return;
    const Ref<TargetableInstance> dead = data->m_target;
    // The death of one of the owner's units only removes it from the list. It does not trigger the
    // bonus, even if another unit of the same template caused it.
    if (IsTargetValid(dead.Get())) {
      std::erase(m_sources, dead);
      return;
    }
    // Without requirements, the death of any other unit or building counts.
    if (m_targetRequirements && !m_targetRequirements->TestRequirement(a_event)) return;
    // The fighters are copied before any effect runs. An effect may activate or kill units, which
    // changes m_sources and would invalidate a loop over it.
    Instances fighters;
    std::ranges::copy_if(m_sources, std::back_inserter(fighters), [&](const Ref<TargetableInstance>& a_unit) {
      // A listed unit counts if it is engaged with the target or is the source of the death. If
      // one unit is engaged and another is the source, both run the effects, each with its own
      // roll. A unit that is both runs them once.
      return a_unit->EngagedTarget == dead || a_unit == data->m_source;
    });
    for (const Ref<TargetableInstance>& fighter : fighters) RunEffects(a_event, dead.Get(), fighter.Get());
  }

  Instances m_sources;
  Ref<ServerShared::RequirementList> m_targetRequirements;
};

}  // namespace

CrystalSetResultHandler::CrystalSetResultHandler(Ref<CrystalSetTemplate> a_template, int32_t a_ownerTemplateID)
    : m_crystalTemplate(std::move(a_template)), m_ownerTemplateID(a_ownerTemplateID) {}
CrystalSetResultHandler::~CrystalSetResultHandler() = default;

// Returns the listener without its tier, owner and icon. Initialize has to fill these in before
// events arrive.
Ref<CrystalSetListener> CrystalSetResultHandler::CreateListener() const {
  using enum Enums::CrystalSetEffectCategory;
  switch (m_crystalTemplate->EffectCategory) {
    case Activate:
      return New<ActivateListener>();
    case OnDeath:
      return New<OnDeathListener>();
    case OnTargetDeath:
      return New<OnTargetDeathListener>();
    // Listens to the same events as OnTargetDeath, but the requirement rejects targets that are
    // not of this building type.
    case OnTargetDeathBuilding: {
      const auto buildings = New<ServerShared::RequirementList>();
      buildings->AddRequirement(
          New<ReqTargetIsBuildingType>(Enums::BuildingType::BUILDING, CombatResultTargetSelector::Primary));
      return New<OnTargetDeathListener>(buildings);
    }
    case OnAttack:
      return New<OnAttackListener>();
    case OnAttacked:
      return New<OnAttackedListener>();
    case OnSpawnCreature:
      return New<OnInstanceSpawnedListener>();
    case OnPowerUsed:
      return New<OnPowerUsedListener>();
    default:
      return nullptr;
  }
}

void CrystalSetResultHandler::Initialize(CombatManager& a_combatManager) {
  // Drops an earlier subscription, so that a repeated call does not trigger the bonus twice.
  CleanUp(a_combatManager);
  const Ref<CrystalSetEffectData> tier{m_crystalTemplate->GetSetEffectData(SetPieceCount)};
  if (tier) m_setListener = CreateListener();
  // CleanUp has reset the listener, so it is null here if there are too few crystals or no known
  // trigger.
  if (!m_setListener) return;
  m_setListener->m_setEffectData = tier;
  m_setListener->m_ownerTemplateID = m_ownerTemplateID;
  m_setListener->CombatIconTID = m_crystalTemplate->m_combatIconTID;
  // Joins last, since an event could otherwise reach a listener that has no tier or owner yet.
  m_setListener->Join(a_combatManager);
}

void CrystalSetResultHandler::CleanUp(CombatManager& a_combatManager) {
  if (m_setListener) m_setListener->CleanUp(a_combatManager);
  // With the listener gone, further calls do nothing.
  m_setListener = nullptr;
}

// Announces what the bonus may need in battle. It looks up the tier itself, so it does not depend
// on Initialize.
void CrystalSetResultHandler::GatherPreloadStats(ICombatPreloader& a_preloader) {
  const CrystalSetEffectData* tier = m_crystalTemplate->GetSetEffectData(SetPieceCount);
  const Ref<UnitTemplate> owner = UnitManager::Get().FindUnit(m_ownerTemplateID);
  if (!tier || !owner) return;
  for (const Ref<CrystalSetResultData>& result : tier->SetResultData) {
    if (!result) continue;
    CombatResultEffectInfo* info = result->ResultEffectInfo();
    CombatEffectLevelData::GatherPreloadStats(result->EffectResults.Get(), a_preloader, *owner, info);
    // The level data above is gathered even without effect info, but the presentation is part of
    // the info and needs it.
    if (info) CombatEffectsHelper::GatherPreloadStats(info->PresentationCollection(), a_preloader, owner.Get(), -1);
  }
}

}  // namespace qorv
