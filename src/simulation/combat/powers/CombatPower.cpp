/*
 * Runs one combat power through a battle: it tracks the carriers, drives the cooldown and turns a
 * use into effect participants that the template's level data plays. A use first collects the
 * participant's data, such as carriers, positions, tint and modifiers, and plays the effect last.
 * Aim() and InitializeModifierData() serve both real uses and previews, so a change there affects
 * both. m_readyHandler is told of carriers that join or leave m_abilitySources, and the two must
 * stay in step.
 */
#include "simulation/combat/powers/CombatPower.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPowerModification.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultInterfaces.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/summons/CombatUnitGroupPlacementData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

using TargetType = CombatPowerTemplate::CombatPowerTargetType;

QORV_DESCRIBE(CombatPower) {
  type.Namespace("QorvSim.Common");
}

CombatPower::CombatPower(Ref<CombatPowerTemplate> a_template, int32_t a_unitLevel)
    : Template(std::move(a_template)),
      m_baseLevel(a_unitLevel),
      m_abilityPowerModifier(New<ScalableIntPropertyModifier>()),
      m_radiusModifier(New<ScalableFixedValuePropertyModifier>()) {
  // A template without cooldown infos gets its handler from a default CooldownInfo, because the
  // other methods use m_readyHandler without a null check.
  const Ref<CooldownInfo> info = GetCooldownInfo();
  m_readyHandler = (info ? info : New<CooldownInfo>())->CreateCooldownHandler();
}
CombatPower::~CombatPower() = default;

CooldownInfo* CombatPower::GetCooldownInfo() const {
  const auto& infos = Template->m_powerCooldownInfo;
  // std::clamp requires an upper bound that is not below the lower one, so an empty list has to
  // return before it.
  if (infos.empty()) return nullptr;
  const int32_t last = static_cast<int32_t>(infos.size()) - 1;
  // With three infos, level 5 has index 4 and gets entry 2, while level 0 has index -1 and gets
  // entry 0.
  return infos[static_cast<size_t>(std::clamp(GetLevelIndex(), 0, last))].Get();
}

void CombatPower::OnCombatStart(CombatManager& a_combat) {
  m_readyHandler->OnCombatStart(a_combat);
}
void CombatPower::OnCombatEnd(CombatManager& a_combat) {
  // The handler hears of the end first, while its modifiers and carriers are still in place.
  m_readyHandler->OnCombatEnd(a_combat);
  ClearPowerModifications();
  ClearSources();
}

void CombatPower::LogicUpdate() {
  // Runs backwards, because erasing an entry moves only the entries behind it, which have been
  // checked already.
  for (size_t i = m_abilitySources.size(); i-- > 0;) {
    if (m_abilitySources[i]->IsAlive()) continue;
    // Must come before the erase, after which index i no longer refers to this carrier.
    m_readyHandler->RemoveSource(*m_abilitySources[i]);
    m_abilitySources.erase(m_abilitySources.begin() + static_cast<ptrdiff_t>(i));
  }
  // Comes after the loop, so that the handler updates without the carriers that have died.
  m_readyHandler->LogicUpdate();
}

void CombatPower::AddSourceToAbility(TargetableInstance& a_source) {
  if (!a_source.IsAlive()) return;
  m_abilitySources.emplace_back(&a_source);
  m_readyHandler->AddSource(a_source);
}
void CombatPower::ClearSources() {
  // The handler receives the list of carriers, so the list may only be emptied afterwards.
  m_readyHandler->ClearSources(m_abilitySources);
  m_abilitySources.clear();
}

// --- Modifications ---

void CombatPower::AddPowerModification(Ref<CombatPowerModification> a_modification) {
  // The modification refers back to this power through m_modifiedPower, so the two hold each other
  // until the modification is removed or the list is cleared.
  m_modifications.push_back(a_modification);
  a_modification->ApplyModification(this);
}
// Resets the modifier objects as a whole and then drops the list. The objects themselves stay,
// because they are created only in the constructor.
void CombatPower::ClearPowerModifications() {
  m_abilityPowerModifier->ResetProperty();
  m_radiusModifier->ResetProperty();
  m_readyHandler->ClearModifiers();
  m_modifications.clear();
}

// --- Scaling with the number of carriers ---

int32_t CombatPower::ScalingMax(const CombatEffectLevelData& a_levelData) const {
  // The effect info supplies the starting amount if it is scalable, with negative values raised to
  // 0. The results of this level then get the amount and can change it.
  const auto* scalable = dynamic_cast<const IScalablePower*>(a_levelData.ResultEffectInfo());
  int32_t amount = scalable ? std::max(0, scalable->GetScalableAmount()) : 0;
  if (const Ref<CombatEffectLevelResults> results = a_levelData.GetResults(m_baseLevel)) {
    results->GetScalableAmount(amount);
  }
  return amount;
}
// The level data do not add up: amounts of 2 and 5 give 5. The result is never below 0.
int32_t CombatPower::ScalingMax() const {
  int32_t highest = 0;
  for (const Ref<CombatEffectLevelData>& levelData : Template->m_effectLevelData) {
    highest = std::max(highest, ScalingMax(*levelData));
  }
  return highest;
}

void CombatPower::InitializeModifierData(CombatEffectParticipant& a_participant, int32_t a_scalingMax,
                                         int32_t a_sourceCount) {
  Ref<PropertyModifier<int32_t>> presentation;
  if (a_scalingMax > 0 && Template->ScaleVFX) {
    presentation = New<PropertyModifier<int32_t>>();
    // Starts at 1, so the first carrier adds nothing. With a scaling maximum of 3 and five
    // carriers, two modifiers are added, each of which raises the presentation id by 1. If the
    // effect does not scale, the presentation modifier stays null.
    for (int32_t i = 1; i < std::min(a_scalingMax, a_sourceCount); ++i) {
      presentation->AddModifier(ModifierOf<&CombatPower::ModifyPresentationID>(this));
    }
  }
  a_participant.AddCombatEffectData(
      New<CombatResultModificationData>(m_abilityPowerModifier, m_radiusModifier, std::move(presentation)));
}

// --- Activation ---

size_t CombatPower::UseCount() const {
  // A cap of 0 or less means no limit here. With five carriers, a cap of 2 gives 2 and a cap of -1
  // gives 5.
  const size_t cap = static_cast<size_t>(std::max(0, Template->m_targetCap));
  return cap > 0 ? std::min(cap, m_abilitySources.size()) : m_abilitySources.size();
}

void CombatPower::AddTint(CombatEffectParticipant& a_participant) const {
  a_participant.AddCombatEffectData(
      New<CombatImpactTintCurveData>(Template->TintCurveName, Template->TintCurveDuration));
}
void CombatPower::Play(CombatEffectParticipant& a_participant, const CombatEffectLevelData& a_levelData) const {
  // Level data without a result effect info plays nothing.
  CombatResultEffectInfo* info = a_levelData.ResultEffectInfo();
  if (info) CombatEffectsHelper::PlayActivePowerEffect(a_participant, a_levelData.GetResults(m_baseLevel), *info);
}

void CombatPower::ActivatePower(CombatManager& a_combat, Ref<TargetPositionData> a_position) {
  // Keeps the power alive until the end of this method, even if one of the effects causes its
  // container to drop it.
  const Ref<CombatPower> self = this;
  for (const Ref<CombatEffectLevelData>& levelData : Template->m_effectLevelData) {
    // A cap of 0 means one use for the whole group. Any other value, including a negative one,
    // means one use per carrier, limited by UseCount().
    if (Template->m_targetCap == 0) {
      ActivateOnce(a_combat, *levelData, a_position);
    } else {
      ActivateForEachSource(a_combat, *levelData, a_position.Get());
    }
  }
  // The handler is reset once per use, not per effect or carrier, and before the combat manager is
  // told, so that listeners find it already reset.
  m_readyHandler->ResetHandler();
  a_combat.NotifyCombatPowerUsed(this);
}

void CombatPower::ActivateOnce(CombatManager& a_combat, const CombatEffectLevelData& a_levelData,
                               const Ref<TargetPositionData>& a_position) {
  const int32_t sourceCount = static_cast<int32_t>(m_abilitySources.size());
  const Ref<CombatEffectParticipant> participant = a_combat.CreateNewCombatEffectParticipant();
  participant->AddCombatEffectData(New<PowerSourcesEventData>(sourceCount));
  // An aimed use has its origin at the aimed point, not at a carrier.
  if (a_position) {
    participant->AddCombatEffectData(a_position);
    participant->AddCombatEffectData(New<OriginPositionData>(a_position->Position()));
  }
  // The first carrier stands for the whole group as the source. The source is null if there are no
  // carriers, and the effect is played all the same.
  participant->AddCombatEffectData(
      New<CombatResultTargetData>(nullptr, HasSources() ? m_abilitySources.front() : nullptr));
  AddTint(*participant);
  InitializeModifierData(*participant, ScalingMax(), sourceCount);
  Play(*participant, a_levelData);
}

void CombatPower::ActivateForEachSource(CombatManager& a_combat, const CombatEffectLevelData& a_levelData,
                                        const TargetPositionData* a_position) {
  // Iterates over a copy, because the effects played in the loop may change m_abilitySources. The
  // copy also keeps the units alive for the loop.
  const Sources sources = m_abilitySources;
  const int32_t sourceCount = static_cast<int32_t>(sources.size());
  const auto sourcesData = New<PowerSourcesEventData>(sourceCount);
  // All participants of this call share one placement object and one carrier count.
  const auto placement = New<CombatUnitGroupPlacementData>();
  size_t left = UseCount();
  for (const Ref<TargetableInstance>& source : sources) {
    if (left == 0) return;
    // A dead carrier does not use up the cap. With a cap of 2 and three carriers of which the
    // first is dead, the second and third use the power.
    if (!source->IsAlive()) continue;
    --left;
    const Ref<CombatEffectParticipant> participant = a_combat.CreateNewCombatEffectParticipant();
    participant->AddCombatEffectData(sourcesData);
    participant->AddCombatEffectData(placement);
    AddTint(*participant);
    InitializeModifierData(*participant, ScalingMax(), sourceCount);
    const auto target = New<CombatResultTargetData>(nullptr, source);
    // Aim() may still set the target in this object, so it is added to the participant afterwards.
    Aim(*participant, *target, a_position);
    participant->AddCombatEffectData(target);
    const auto unit = As<UnitInstance>(source);
    if (Template->m_playMobPowerAnimation && unit) unit->View().PlayPowerUse();
    Play(*participant, a_levelData);
  }
}

// A given position counts only for Targeted powers. Attatched powers make the carrier its own
// target. The rest, including a Targeted power without a position, use the position of the
// carrier, so the source must not be null.
void CombatPower::Aim(CombatEffectParticipant& a_participant, CombatResultTargetData& a_target,
                      const TargetPositionData* a_position) const {
  if (a_position && Template->m_powerType == TargetType::Targeted) {
    a_participant.AddCombatEffectData(New<TargetPositionData>(a_position->Position()));
  } else if (Template->m_powerType == TargetType::Attatched) {
    a_target.m_target = a_target.m_source;
  } else {
    a_participant.AddCombatEffectData(New<TargetPositionData>(a_target.m_source->Position()));
  }
}

// --- Preview ---

// Does not use an id of the battle. A replay contains no previews, but must assign the same ids to all effects.
static Ref<CombatEffectParticipant> ParticipantForShow(const CombatManager& a_combat) {
  return New<CombatEffectParticipant>(-1, a_combat.Game);
}

// Follows the same two paths as ActivatePower(), but only asks the results to show their targets.
// The cooldown is not reset and the combat manager is not notified.
void CombatPower::PreviewPower(CombatManager& a_combat, Ref<TargetPositionData> a_position) {
  for (const Ref<CombatEffectLevelData>& levelData : Template->m_effectLevelData) {
    const Ref<CombatEffectLevelResults> results = levelData->GetResults(m_baseLevel);
    // Both paths below read carriers from the list, which must not be empty for front().
    if (!results || !HasSources()) continue;
    if (Template->m_targetCap == 0) {
      const Ref<CombatEffectParticipant> participant = ParticipantForShow(a_combat);
      if (a_position) {
        participant->AddCombatEffectData(a_position);
        participant->AddCombatEffectData(New<OriginPositionData>(a_position->Position()));
      }
      participant->AddCombatEffectData(New<CombatResultTargetData>(nullptr, m_abilitySources.front()));
      // A scaling maximum of 0 leaves out the presentation modifier, while the ability power and
      // radius modifiers are still passed on.
      InitializeModifierData(*participant, 0, 0);
      results->PreviewTargets(*participant);
      continue;
    }
    for (size_t i = 0; i < UseCount(); ++i) {
      const Ref<CombatEffectParticipant> participant = ParticipantForShow(a_combat);
      const auto target = New<CombatResultTargetData>(nullptr, m_abilitySources[i]);
      InitializeModifierData(*participant, 0, 0);
      Aim(*participant, *target, a_position.Get());
      // Here the origin is the carrier, unlike in the path for a single use, where it is the aimed
      // point.
      participant->AddCombatEffectData(New<OriginPositionData>(m_abilitySources[i]->Position()));
      participant->AddCombatEffectData(target);
      results->PreviewTargets(*participant);
    }
  }
}

// All level data write into one participant, from which a single indicator is read. A circle takes
// precedence over a rectangle, and without either the result is a circle with a radius of 5.5.
std::vector<CombatPower::Indicator> CombatPower::TargetIndicators(CombatManager& a_combat) const {
  constexpr float c_halfTile = 5.5f;
  const Ref<CombatEffectParticipant> participant = ParticipantForShow(a_combat);
  for (const Ref<CombatEffectLevelData>& levelData : Template->m_effectLevelData) {
    const Ref<CombatEffectLevelResults> results = levelData->GetResults(m_baseLevel);
    if (results) results->PopulateTargetingEffectData(*participant);
  }
  if (const auto* circle = participant->GetDataByType<CombatEffectRadiusAreaData>()) {
    return {{false, circle->Radius, 0, 0}};
  }
  if (const auto* rectangle = participant->GetDataByType<CombatEffectRectangleAreaData>()) {
    return {{true, 0, rectangle->Width, rectangle->Length}};
  }
  return {{false, c_halfTile, 0, 0}};
}

CombatPower::AttachRule CombatPower::GetAttatchRule() const {
  // Only powers with a negative cap attach their indicator to the user. A cap of -1 on a Targeted
  // power gives InFrontOfUser, while a cap of 0 or 3 gives Disconnected for every type.
  if (Template->m_targetCap >= 0) return AttachRule::Disconnected;
  return Template->m_powerType == TargetType::Targeted ? AttachRule::InFrontOfUser : AttachRule::CenterOnUser;
}

}  // namespace qorv
