// Part of UnitDetailsStatEntryList: the values of a unit's power.
#include <algorithm>
#include <cmath>
#include <optional>

#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/player/CitizenData.h"
#include "ui/army/StatFigures.h"
#include "ui/army/UnitDetailsStatEntry.h"
#include "ui/army/UnitDetailsStatEntryList.h"

namespace qorv {

using namespace StatFigures;
using enum Enums::StatBlockType;
using CrystalModifierCategory = Enums::CrystalModifierCategory;

static constexpr auto c_power = Enums::StatBlockSource::Power;
static constexpr int32_t c_withoutPowerRadius = 7;  // id of a unit whose power is displayed without its radius

namespace {

struct PowerDamagePair {
  int32_t now = 0;
  int32_t next = 0;
};

// Returns the damage of a single hit, or the total damage over time, or the base damage of a scaling power: the first
// of these that is above 0.
PowerDamagePair DamageOf(const CombatDisplayDataContainer* a_power, const CombatDisplayDataContainer* a_nextPower) {
  const auto* hit = Find<DamageDisplayData>(a_power);
  if (hit && hit->Damage > 0) {
    const auto* then = Find<DamageDisplayData>(a_nextPower);
    return {hit->Damage, (then ? then : hit)->Damage};
  }
  const auto* overTime = Find<DoTDisplayData>(a_power);
  if (overTime && overTime->Damage > 0) {
    const auto* then = Find<DoTDisplayData>(a_nextPower);
    return {overTime->Damage * overTime->NumTicks(), (then ? then : overTime)->Damage * overTime->NumTicks()};
  }
  const auto* growing = Find<ScalableDamageDisplayData>(a_power);
  if (growing && growing->BaseValue > 0) {
    const auto* then = Find<ScalableDamageDisplayData>(a_nextPower);
    return {growing->BaseValue, (then ? then : growing)->BaseValue};
  }
  return {};
}

// The number of steps by which the power can grow, rounded half to even.
FixedValue MaxScale(const ScalableDisplayData& a_entry) {
  if (a_entry.ScaleValue == 0) return FixedValue::ZERO;
  const auto way = static_cast<float>(a_entry.CapValue - a_entry.BaseValue);
  return std::nearbyint(way / static_cast<float>(a_entry.ScaleValue));
}

const CooldownDisplayData* TimeCooldown(const CombatDisplayDataContainer* a_power) {
  const auto* cooldown = Find<CooldownDisplayData>(a_power);
  return cooldown && cooldown->IsTimeCooldown() ? cooldown : nullptr;
}
const AoEDisplayData* AreaOf(const CombatDisplayDataContainer* a_power, const UnitTemplate& a_unit) {
  return a_unit.UnitTemplateID == c_withoutPowerRadius ? nullptr : Find<AoEDisplayData>(a_power);
}

View ViewOf(const CombatDisplayDataContainer* a_power, const UnitTemplate& a_unit, int32_t a_damage,
            CrystalModificationContainer* a_crystals) {
  View view;
  if (a_damage > 0) view.SetBaseIntValue(a_damage, ModifierType::Damage);
  if (const auto* cooldown = TimeCooldown(a_power)) {
    view.SetBaseFixedValue(cooldown->CooldownAsTicks, ModifierType::Cooldown);
  }
  if (const auto* area = AreaOf(a_power, a_unit)) view.SetBaseFixedValue(area->Radius, ModifierType::AreaRange);
  if (a_crystals) a_crystals->ApplyToContainerView(view, CrystalModifierCategory::CombatPower);
  return view;
}

Text NumUnitText(int32_t a_unitID) {
  const Ref<UnitTemplate> unit = FindUnit(a_unitID);
  return unit ? unit->m_numUnitText : nullptr;
}
Text NumUnitText(const SummonScalableDisplayData& a_summon) {
  return a_summon.UnitTemplateIDs.empty() ? nullptr : NumUnitText(a_summon.UnitTemplateIDs.front());
}

// The differences between the second and the first unit of a scaling summon.
struct Growth {
  FixedValue health;
  FixedValue healthByCrystals;
  FixedValue damage;
  FixedValue nextDamage;
};

int32_t DamageAt(const UnitTemplate& a_unit, int32_t a_level) {
  const auto attack = a_unit.GetAttackDisplayData(a_level);
  const auto* damage = Find<DamageDisplayData>(attack.Get());
  return damage ? damage->Damage : 0;
}

std::optional<Growth> GrowthOf(const SummonScalableDisplayData& a_summon, CrystalModificationContainer* a_crystals) {
  if (a_summon.UnitTemplateIDs.size() < 2) return std::nullopt;
  const Ref<UnitTemplate> first = FindUnit(a_summon.UnitTemplateIDs[0]);
  const Ref<UnitTemplate> second = FindUnit(a_summon.UnitTemplateIDs[1]);
  if (!first || !second) return std::nullopt;
  const int32_t level = a_summon.UnitLevel;
  const auto healthOf = [&](const UnitTemplate& a_unit) {
    View view;
    view.SetBaseIntValue(a_unit.GetMaxHealth(level), ModifierType::Health);
    if (a_crystals) a_crystals->ApplyToContainerView(view, CrystalModifierCategory::Spawn);
    return view;
  };
  const View firstHealth = healthOf(*first);
  const View secondHealth = healthOf(*second);
  const int32_t byCrystals =
      secondHealth.GetIntDifference(ModifierType::Health) - firstHealth.GetIntDifference(ModifierType::Health);
  const int32_t health = byCrystals >= 1 ? secondHealth.GetIntModifiedValue(ModifierType::Health) -
                                               firstHealth.GetIntModifiedValue(ModifierType::Health)
                                         : second->GetMaxHealth(level) - first->GetMaxHealth(level);
  const int32_t damage = DamageAt(*first, level);
  return Growth{FixedValue(health), FixedValue(std::max(byCrystals, 0)), FixedValue(DamageAt(*second, level) - damage),
                FixedValue(DamageAt(*second, level + 1) - damage)};
}

}  // namespace

// --- Current level ---

void UnitDetailsStatEntryList::InitWithCitizenDataCreateEntries(const UnitTemplate& a_unit,
                                                                const CombatDisplayDataContainer* a_power,
                                                                const CombatDisplayDataContainer* a_nextPower,
                                                                CrystalModificationContainer* a_crystals) {
  if (!a_power) return;
  const PowerDamagePair damage = DamageOf(a_power, a_nextPower);
  const View view = ViewOf(a_power, a_unit, damage.now, a_crystals);
  const int32_t moreDamage = view.GetIntDifference(ModifierType::Damage);
  const FixedValue modifiedDamage(view.GetIntModifiedValue(ModifierType::Damage));
  const Text plus = Texts().PlusGenericNumber();

  if (const auto* cooldown = TimeCooldown(a_power)) {
    const FixedValue more = SecondsOfTicks(view.GetFixedValueDifference(ModifierType::Cooldown));
    const FixedValue seconds = more == FixedValue::ZERO
                                   ? FixedValue(cooldown->Cooldown)
                                   : SecondsOfTicks(view.GetFixedModifiedValue(ModifierType::Cooldown));
    Figures figures = ConstantFigures(seconds, Texts().NumSecs(), Format::Fraction);
    figures.crystals = more;
    Show(PowerCooldown, c_power, figures);
  }
  if (const auto* cost = Find<MinionCostDisplayData>(a_power)) {
    Show(MinionCost, c_power,
         ConstantFigures(cost->Cooldown, cost->Units.empty() ? nullptr : NumUnitText(cost->Units.front())));
  }
  if (const auto* stun = Find<StunnedDisplayData>(a_power)) {
    Show(PowerStunDuration, c_power,
         ConstantFigures(SecondsOfTicks(stun->Duration), Texts().NumSecs(), Format::Fraction));
  }

  const auto* summon = Find<SummonDisplayData>(a_power);
  const auto* growingSummon = Find<SummonScalableDisplayData>(a_power);
  Ref<UnitTemplate> summoned = GetUnitDetailsFromSummonDisplayData(summon).first;
  if (!summoned) summoned = GetUnitDetailsFromSummonDisplayData(growingSummon).first;
  if (const auto* growing = Find<ScalablePowerDisplayData>(a_power)) {
    if (summoned) {
      Figures figures =
          ConstantFigures(moreDamage != 0 ? modifiedDamage : FixedValue(growing->BaseValue), summoned->m_numUnitText);
      figures.crystals = FixedValue(moreDamage);
      Show(PowerMaxZirur, c_power, figures);
      Show(PowerSpawnScale, c_power, ConstantFigures(FixedValue(growing->ScaleValue), summoned->m_numUnitText));
    }
    Show(PowerMaxScale, c_power, ConstantFigures(MaxScale(*growing), plus));
  }
  if (summon && summon->MaxUnits > 0) {
    Show(PowerMaxZirur, c_power, ConstantFigures(FixedValue(summon->MaxUnits), NumUnitText(summon->UnitTemplateID)));
  } else if (!summon && growingSummon && growingSummon->NumToSpawn > 0) {
    Show(PowerMaxZirur, c_power, ConstantFigures(FixedValue(growingSummon->NumToSpawn), NumUnitText(*growingSummon)));
  }
  if (growingSummon) ShowScalableSummon(*growingSummon, a_crystals);

  if (const auto* growing = Find<ScalableDamageDisplayData>(a_power)) {
    const auto* then = Find<ScalableDamageDisplayData>(a_nextPower);
    Show(PowerDamageScale, c_power,
         {.value = moreDamage != 0 ? modifiedDamage : FixedValue(growing->ScaleValue),
          .next = FixedValue((then ? then : growing)->ScaleValue),
          .crystals = FixedValue(moreDamage),
          .text = plus});
    Show(PowerMaxScale, c_power, ConstantFigures(MaxScale(*growing), plus));
  }
  if (const auto* growing = Find<ScalableStunDisplayData>(a_power)) {
    Show(PowerStunScale, c_power, ConstantFigures(FixedValue(WholeSecondsOfTicks(growing->ScaleValue)), plus));
  }

  if (damage.now >= 1) {
    // The damage of each hit is a whole number.
    const auto* overTime = Find<DoTDisplayData>(a_power);
    const int32_t hits = overTime && overTime->Damage > 0 ? overTime->NumTicks() : 1;
    const int32_t modified = modifiedDamage.ToInt() / hits * hits;
    const Text title = Find<AoEDisplayData>(a_power) ? Texts().AoEStatBlock() : Texts().DamageStatBlock();
    Show(
        PowerDamage, c_power,
        {.value = FixedValue(modified), .next = FixedValue(damage.next), .crystals = FixedValue(modified - damage.now)},
        title);
  }
  if (const auto* area = AreaOf(a_power, a_unit)) {
    const FixedValue more = view.GetFixedValueDifference(ModifierType::AreaRange);
    const FixedValue radius =
        more == FixedValue::ZERO ? area->Radius : view.GetFixedModifiedValue(ModifierType::AreaRange);
    Figures figures = ConstantFigures(Tiles(radius), TileCount(radius, false), Format::Fraction);
    figures.crystals = TilesOfDifference(more);
    Show(PowerRadius, c_power, figures);
  }
  if (const auto* zone = Find<ToggleDeploymentZoneDisplayData>(a_power)) {
    Show(PowerDeploymentRadius, c_power,
         ConstantFigures(FixedValue(zone->Width), Texts().TilesRadiusStat(), Format::Fraction));
  }
  if (const auto* time = Find<ToggleTimeDisplayData>(a_power)) {
    Show(PowerDuration, c_power, ConstantFigures(time->Duration, nullptr, Format::Fraction));
  }
}

void UnitDetailsStatEntryList::ShowScalableSummon(const SummonScalableDisplayData& a_summon,
                                                  CrystalModificationContainer* a_crystals) {
  const Text plus = Texts().PlusGenericNumber();
  Show(PowerMaxZirur, c_power, ConstantFigures(FixedValue(a_summon.NumToSpawn), NumUnitText(a_summon)));
  const auto kinds = static_cast<int32_t>(a_summon.UnitTemplateIDs.size());
  Show(PowerMaxScale, c_power, ConstantFigures(FixedValue(kinds - 1), plus));
  const std::optional<Growth> growth = GrowthOf(a_summon, a_crystals);
  if (!growth) return;
  Figures health = ConstantFigures(growth->health, plus, Format::Fraction);
  health.crystals = growth->healthByCrystals;
  Show(PowerHealthScale, c_power, health);
  Show(PowerDamageScale, c_power, {.value = growth->damage, .next = growth->nextDamage, .text = plus});
}

// --- Next level ---

void UnitDetailsStatEntryList::SetNext(StatBlockType a_type, FixedValue a_value) {
  if (UnitDetailsStatEntry* entry = GetStatEntry(a_type, c_power)) entry->SetUpgradeValue(a_value);
}
void UnitDetailsStatEntryList::SetNextMaxScale(const ScalableDisplayData& a_entry) {
  if (!GetStatEntry(PowerMaxScale, c_power)) Show(PowerMaxScale, c_power, {.text = Texts().PlusGenericNumber()});
  SetNext(PowerMaxScale, MaxScale(a_entry));
}

void UnitDetailsStatEntryList::CreateCombatPowerEntries(const CitizenData* a_citizen, const UnitTemplate& a_unit,
                                                        const CombatDisplayDataContainer* a_power,
                                                        CrystalModificationContainer* a_crystals) {
  if (!a_citizen || !a_power) return;
  const auto next = a_unit.GetCombatPowerDisplayData(a_citizen->Level() + 1);
  if (!next) return;
  const auto* hit = Find<DamageDisplayData>(next.Get());
  const auto* overTime = Find<DoTDisplayData>(next.Get());
  const auto* growing = Find<ScalableDamageDisplayData>(next.Get());
  const View view = ViewOf(next.Get(), a_unit, DamageOf(next.Get(), next.Get()).now, a_crystals);
  const FixedValue damage(view.GetIntModifiedValue(ModifierType::Damage));

  if (TimeCooldown(next.Get())) {
    SetNext(PowerCooldown, SecondsOfTicks(view.GetFixedModifiedValue(ModifierType::Cooldown).ToFloat()));
  }
  if (hit || overTime || growing) SetNext(PowerDamage, damage);
  if (growing) {
    SetNext(PowerDamageScale, FixedValue(growing->ScaleValue));
    SetNextMaxScale(*growing);
  }
  if (const auto* stun = Find<StunnedDisplayData>(next.Get())) {
    SetNext(PowerStunDuration, SecondsOfTicks(stun->Duration));
  }
  if (const auto* growingPower = Find<ScalablePowerDisplayData>(next.Get())) {
    SetNext(PowerMaxZirur, FixedValue(growingPower->BaseValue));
    SetNext(PowerSpawnScale, FixedValue(growingPower->ScaleValue));
    SetNextMaxScale(*growingPower);
  } else if (const auto* summon = Find<SummonDisplayData>(next.Get())) {
    SetNext(PowerMaxZirur, FixedValue(summon->MaxUnits));
  }
  if (AreaOf(next.Get(), a_unit)) {
    SetNext(PowerRadius, Tiles(view.GetFixedModifiedValue(ModifierType::AreaRange)));
  } else if (const auto* zone = Find<ToggleDeploymentZoneDisplayData>(a_power)) {
    SetNext(PowerRadius, FixedValue(zone->Width));
  }
  if (const auto* time = Find<ToggleTimeDisplayData>(next.Get())) SetNext(PowerDuration, time->Duration);
  if (const auto* summon = Find<SummonScalableDisplayData>(next.Get())) SetNextScalableSummon(*summon, a_crystals);
}

void UnitDetailsStatEntryList::SetNextScalableSummon(const SummonScalableDisplayData& a_summon,
                                                     CrystalModificationContainer* a_crystals) {
  SetNext(PowerMaxZirur, FixedValue(a_summon.NumToSpawn));
  SetNext(PowerMaxScale, FixedValue(static_cast<int32_t>(a_summon.UnitTemplateIDs.size()) - 1));
  const std::optional<Growth> growth = GrowthOf(a_summon, a_crystals);
  if (!growth) return;
  SetNext(PowerHealthScale, growth->health);
  SetNext(PowerDamageScale, growth->damage);
}

}  // namespace qorv
