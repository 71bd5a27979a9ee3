// UnitInstance: selection of targets. Collects the possible targets of the town, checks the target categories of the
// template in order, and keeps or replaces the current target.
#include <algorithm>

#include "foundation/types/QuickAs.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Taunted.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/Distances.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

using TargetCategory = UnitTemplate::TargetCategory;

// Returns true if a match in this category makes a unit leave its current target.
static bool ShouldOverrideCurrentTarget(TargetCategory a_category) {
  return a_category >= TargetCategory::EnemyUnit && a_category <= TargetCategory::FriendlyUnitInProximity;
}

// Returns true if Match requires buildings of this category to be within the unit's sight range.
static bool AreBuildingsInSight(TargetCategory a_category) {
  switch (a_category) {
    case TargetCategory::BuildingsAndWallsInProximity:
    case TargetCategory::StarBuildingInProximity:
    case TargetCategory::FodderBuildingInProximity:
    case TargetCategory::NonFodderBuildingInProximity:
    case TargetCategory::TowerBuildingInProximity:
    case TargetCategory::AnyBuildingInProximity:
    case TargetCategory::WallBuildingInProximity:
      return true;
    default:
      return false;
  }
}

bool UnitInstance::IsAttackable(TargetableInstance* a_target) {
  return a_target && a_target->ValidTarget() && a_target->CanBeTargeted(TargetingFlags::Direct);
}

void UnitInstance::FindTarget() {
  EvaluateTarget(m_suggestedTarget, m_template->PathTolerance, nullptr, false);
  if (m_suggestedTarget.Instance) OnFoundTargetCB.Raise(m_suggestedTarget);
  if (m_suggestedTarget.Instance != m_currentTarget.Instance) InvalidateCurrentTarget();
}

Ref<TargetableInstance> UnitInstance::FindPotentialTarget(FixedValue a_pathTolerance, const TargetFilter& a_filter) {
  TargetInfo target;
  EvaluateTarget(target, a_pathTolerance, a_filter, true);
  return target.Instance;
}

void UnitInstance::EvaluateTarget(TargetInfo& a_target, FixedValue a_pathTolerance, const TargetFilter& a_filter,
                                  bool a_forcePathFind) {
  if (m_template->FirstTargetCategory() == TargetCategory::None) return;

  bool reserves = false;
  TargetableInstance* chosen = GetTauntTarget();
  if (!chosen && !a_filter) chosen = ChooseTargetQuickly(a_target.Instance.Get());
  if (!chosen) {
    reserves = CollectCandidates(a_filter);
    chosen = ChooseTarget(a_target.Instance.Get());
  }

  TargetInfo result{chosen, a_target.Position};
  bool isUpdated = true;
  if (chosen) {
    if (TargetInRange(chosen, m_position) && HasValidAttackTrajectory(*chosen)) {
      result.Position = m_position;
    } else {
      result.Position = GetBestTargetPosition(*chosen);
      if (!IsDefender()) UpdateTargetIfBlocked(result, isUpdated, a_pathTolerance, a_forcePathFind);
    }
  }
  if (isUpdated) a_target = std::move(result);
  if (chosen && reserves && a_target.Instance) a_target.Instance->ReserveDamage(this, 1);
}

// A shortcut for the most common cases, with the same result as CollectCandidates and ChooseTarget. Returns null if
// these must be called.
TargetableInstance* UnitInstance::ChooseTargetQuickly(TargetableInstance* a_oldTarget) {
  const std::vector<TargetCategory>& categories = m_template->TargetCategories;
  const TargetListType list = MyTargetList();
  if (list != TargetListType::Attackers && list != TargetListType::Defenders) return nullptr;
  if (std::ranges::any_of(categories, ShouldOverrideCurrentTarget)) return nullptr;

  if (IsAttackable(a_oldTarget) && IsWorthAttacking(a_oldTarget) && !a_oldTarget->IsWall()) {
    const bool isInList = (a_oldTarget->Side() == BattleSide::Attacker) == (list == TargetListType::Attackers);
    return isInList && SatisfiesStandardTargetingConstraints(a_oldTarget) ? a_oldTarget : nullptr;
  }
  for (const TargetCategory category : categories) {
    TargetableInstance* nearest = FindNearest(category);
    if (nearest || category == TargetCategory::Any || category == TargetCategory::AnyFriendly) return nearest;
  }
  return nullptr;
}

// Returns the closest target of that category, or the first of several at the same distance.
TargetableInstance* UnitInstance::FindNearest(TargetCategory a_category) {
  TownInstance& town = *Game->CurrentTown;
  const bool isAmongAttackers = MyTargetList() == TargetListType::Attackers;
  const auto isWanted = [&](TargetableInstance* a_target) {
    return a_target != this && SatisfiesStandardTargetingConstraints(a_target) && Match(a_category, *a_target);
  };

  // The limit excludes most buildings early. It is the sight range, or the distance of the building that was the
  // closest one in the last search. That building is found again below.
  bool isLimited = AreBuildingsInSight(a_category);
  FixedValue limit = isLimited ? SightRange() : FixedValue::MaxValue;
  if (!isLimited && !isAmongAttackers && m_lastNearestBuilding < town.Buildings().size()) {
    BuildingInstance* last = town.Buildings()[m_lastNearestBuilding].Get();
    isLimited = last && last->Tile && isWanted(last);
    if (isLimited) limit = last->DistanceFromPoint(m_position) + FixedValue::Epsilon;
  }

  TargetableInstance* best = nullptr;
  const auto consider = [&](TargetableInstance* a_target) {
    if (!isWanted(a_target)) return false;
    const FixedValue distance = a_target->DistanceFromPoint(m_position);
    if (isLimited && distance >= limit) return false;
    best = a_target;
    limit = distance;
    isLimited = true;
    return true;
  };
  for (const Ref<UnitInstance>& unit : isAmongAttackers ? town.Attackers() : town.Defenders()) {
    if (!AreFurtherApart(m_position, unit->Position(), limit)) consider(unit.Get());
  }
  if (isAmongAttackers) return best;

  const TownInstance::BuildingList& buildings = town.Buildings();
  const BuildingAreas& areas = town.AreasOfBuildings();
  for (size_t i = 0; (i = areas.FindNear(i, m_position, limit)) < buildings.size(); ++i) {
    if (consider(buildings[i].Get())) m_lastNearestBuilding = i;
  }
  if (!m_template->TargetsWalls()) return best;
  const BuildingAreas& areasOfWalls = town.AreasOfWalls();
  for (size_t i = 0; (i = areasOfWalls.FindNear(i, m_position, limit)) < town.Walls().size(); ++i) {
    consider(town.Walls()[i].Get());
  }
  return best;
}

// Fills m_possibleTargetsWork. Returns true if all targets are reserved by others and the unit is a citizen, which then
// shares one of them.
bool UnitInstance::CollectCandidates(const TargetFilter& a_filter) {
  m_possibleTargetsWork.clear();
  m_selectedTargetsWork.clear();
  Game->CurrentTown->GetTargets(MyTargetList(), m_template->TargetsWalls(), m_targetableWorkList);

  for (const Ref<TargetableInstance>& entry : m_targetableWorkList) {
    TargetableInstance* target = entry.Get();
    if (target != this && SatisfiesStandardTargetingConstraints(target) && (!a_filter || a_filter(*target))) {
      m_possibleTargetsWork.push_back(target);
    }
  }
  if (!m_template->IsCitizen || !m_possibleTargetsWork.empty()) return false;
  for (const Ref<TargetableInstance>& entry : m_targetableWorkList) {
    TargetableInstance* target = entry.Get();
    if (target != this && SatisfiesMinimumTargetingConstraints(target) && (!a_filter || a_filter(*target))) {
      m_possibleTargetsWork.push_back(target);
    }
  }
  return true;
}

TargetableInstance* UnitInstance::ChooseTarget(TargetableInstance* a_oldTarget) {
  bool isOverride = false;
  if (!m_possibleTargetsWork.empty()) {
    for (TargetCategory category : m_template->TargetCategories) {
      SelectTargets(category, m_possibleTargetsWork, m_selectedTargetsWork);
      isOverride = ShouldOverrideCurrentTarget(category);
      if (category == TargetCategory::Any || category == TargetCategory::AnyFriendly) break;
      if (!m_selectedTargetsWork.empty()) break;
    }
  }

  const bool isOldGood = IsAttackable(a_oldTarget) && IsWorthAttacking(a_oldTarget);
  if (!isOverride && isOldGood && !a_oldTarget->IsWall()) return a_oldTarget;

  TargetableInstance* best = GetBestRatedTarget(m_selectedTargetsWork);
  if (best != a_oldTarget && isOverride && isOldGood && m_attackingTarget) {
    // During an attack, only switch to a target that is in range or has the unit in range.
    if (!best) return a_oldTarget;
    const FixedValue distanceSquared = (best->Position() - m_position).SqrMagnitude();
    if (distanceSquared > RangeSquared() && distanceSquared > best->RangeSquared()) return a_oldTarget;
  }
  return best;
}

bool UnitInstance::SatisfiesMinimumTargetingConstraints(TargetableInstance* a_target) const {
  return IsAttackable(a_target) && a_target->CurrentResultPriority() <= Enums::CombatResultPriority::NonCritical &&
         IsSuitableTargetType(a_target);
}
bool UnitInstance::SatisfiesStandardTargetingConstraints(TargetableInstance* a_target) const {
  return SatisfiesMinimumTargetingConstraints(a_target) && IsWorthAttacking(a_target);
}
bool UnitInstance::IsSuitableTargetType(TargetableInstance* a_target) const {
  return a_target && IsWithin(a_target->MovementType(), TargetTypes());
}
bool UnitInstance::IsWorthAttacking(TargetableInstance* a_target) const {
  if (!a_target) return false;
  if (QuickAs<BuildingInstance>(a_target)) return true;
  return a_target->HasReservedDamage(this) || a_target->GetHPAfterAllReservedDamage() > 0;
}

TargetableInstance* UnitInstance::GetTauntTarget() const {
  const Ref<Taunted> taunt = StatusEffects()->TryGet<Taunted>();
  if (!taunt) return nullptr;
  for (int32_t i = 0; i < taunt->GetSourceCount(); ++i) {
    TargetableInstance* source = taunt->GetTargetAtIndex(i);
    if (SatisfiesStandardTargetingConstraints(source)) return source;
  }
  return nullptr;
}

void UnitInstance::SelectTargets(TargetCategory a_category, const TargetList& a_candidates, TargetList& a_selected) {
  for (TargetableInstance* candidate : a_candidates) {
    if (Match(a_category, *candidate)) a_selected.push_back(candidate);
  }
}
void UnitInstance::SelectTargetsNotAllies(const TargetList& a_candidates, TargetList& a_selected) const {
  for (TargetableInstance* candidate : a_candidates) {
    if (!IsAlly(*candidate)) a_selected.push_back(candidate);
  }
}

bool UnitInstance::Match(TargetCategory a_category, TargetableInstance& a_target) {
  const bool isAlly = IsAlly(a_target);
  BuildingInstance* building = QuickAs<BuildingInstance>(&a_target);
  const bool isWall = a_target.IsWall();
  const bool isEnemyBuilding = building && !isAlly;
  const bool isEnemyNonWall = isEnemyBuilding && !isWall;

  switch (a_category) {
    case TargetCategory::None:
      return false;
    case TargetCategory::Any:
      return !isAlly;
    case TargetCategory::AnyFriendly:
      return isAlly;
    case TargetCategory::BuildingsAndWalls:
      return isEnemyBuilding;
    case TargetCategory::BuildingsAndWallsInProximity:
      return isEnemyBuilding && TargetInSightRange(a_target);
    case TargetCategory::StarBuilding:
      return isEnemyNonWall && building->Data->StarBuilding();
    case TargetCategory::StarBuildingInProximity:
      return isEnemyNonWall && building->Data->StarBuilding() && TargetInSightRange(a_target);
    case TargetCategory::FodderBuilding:
      return isEnemyBuilding && building->Template()->IsFodderBuilding();
    case TargetCategory::FodderBuildingInProximity:
      return isEnemyBuilding && building->Template()->IsFodderBuilding() && TargetInSightRange(a_target);
    case TargetCategory::NonFodderBuilding:
      return isEnemyNonWall && !building->Template()->IsFodderBuilding();
    case TargetCategory::NonFodderBuildingInProximity:
      return isEnemyNonWall && !building->Template()->IsFodderBuilding() && TargetInSightRange(a_target);
    case TargetCategory::TowerBuilding:
      return isEnemyBuilding && building->Template()->IsDefenseBuilding();
    case TargetCategory::TowerBuildingInProximity:
      return isEnemyBuilding && building->Template()->IsDefenseBuilding() && TargetInSightRange(a_target);
    case TargetCategory::AirTowerBuilding:
      return isEnemyBuilding && building->Template()->m_targetingCategory == Enums::TARGETINGCATEGORY::AIRDEFENSE;
    case TargetCategory::AnyBuilding:
      return isEnemyNonWall;
    case TargetCategory::AnyBuildingInProximity:
      return isEnemyNonWall && TargetInSightRange(a_target);
    case TargetCategory::WallBuilding:
      return isEnemyBuilding && isWall;
    case TargetCategory::WallBuildingInProximity:
      return isEnemyBuilding && isWall && TargetInSightRange(a_target);
    case TargetCategory::EnemyUnit:
      return !isAlly && !building;
    case TargetCategory::EnemyUnitInProximity:
      return !isAlly && !building && &a_target != this && TargetInSightRange(a_target) &&
             HasValidAttackTrajectory(a_target);
    // The names of these two categories are misleading: the first one checks the distance, the second one does not.
    case TargetCategory::FriendlyUnit:
      return isAlly && !building && TargetInSightRange(a_target);
    case TargetCategory::FriendlyUnitInProximity:
      return isAlly && !building;
  }
  return false;
}

TargetableInstance* UnitInstance::GetBestRatedTarget(const TargetList& a_targets) const {
  TargetableInstance* best = nullptr;
  FixedValue bestDistance = FixedValue::MaxValue;
  for (TargetableInstance* target : a_targets) {
    const FixedValue distance = target->DistanceFromPoint(m_position);
    if (best && distance >= bestDistance) continue;
    best = target;
    bestDistance = distance;
  }
  return best;
}

bool UnitInstance::TargetInRange() const {
  return TargetInRange(m_currentTarget.Instance.Get(), m_position);
}
bool UnitInstance::TargetInRange(TargetableInstance* a_target, FixedVector3 a_position) const {
  return a_target && FixedMath::Floor(a_target->DistanceFromPoint(a_position)) <= Range();
}
bool UnitInstance::TargetInSightRange(TargetableInstance& a_target) const {
  return a_target.DistanceFromPoint(m_position) < SightRange();
}

bool UnitInstance::CanAttackTarget() {
  return CanAttackTarget(m_currentTarget.Instance.Get());
}
bool UnitInstance::CanAttackTarget(TargetableInstance* a_target) {
  return HP > 0 && a_target && a_target == m_suggestedTarget.Instance.Get() && a_target->ValidTarget() &&
         IsSuitableTargetType(a_target) && TargetInRange(a_target, m_position) && HasValidAttackTrajectory(*a_target);
}
bool UnitInstance::IsTargetValidType(TargetableInstance* a_target) {
  if (!IsAttackable(a_target) || HP < 1 || !IsSuitableTargetType(a_target)) return false;
  return MoveSpeed() > FixedValue::ZERO || TargetInRange(a_target, m_position);
}

void UnitInstance::InvalidateTarget(TargetableInstance* a_target) {
  if (m_currentTarget.Instance == a_target) InvalidateCurrentTarget();
}
void UnitInstance::InvalidateCurrentTarget() {
  if (!m_currentTarget.Instance) return;
  m_currentTarget.Instance->ReleaseDamage(this);
  m_currentTarget.Clear();
  EngagedTarget = nullptr;
  Game->Logic->ReleasePathFindReservation(*this);
}
bool UnitInstance::HaveNewTarget() const {
  return m_suggestedTarget.Instance && m_suggestedTarget.Instance != m_currentTarget.Instance;
}

bool UnitInstance::TargetedByAttacker() const {
  for (const Ref<UnitInstance>& attacker : Game->CurrentTown->Attackers()) {
    if (attacker->m_currentTarget.Instance == this) return true;
  }
  return false;
}

}  // namespace qorv
