/*
 * Works out the total of one property of a unit, its power or its minions, including the effect of
 * its crystals. Find() picks OfUnit(), OfPower() or OfMinion() by the category of the modifier.
 * Each of them reads base values from display data, puts them into the view of a Figures object,
 * applies the crystals of its own category and then reads the modified value back. That order has
 * to stay: base values first, then Apply(), then the result. An empty result means Unknown, so
 * nothing is displayed, while Unfit makes the crystal's own value appear.
 */
#include "ui/crystals/CrystalStatTotal.h"

#include "client/town/TownClientManager.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/crystals/CrystalModificationContainerView.h"
#include "ui/crystals/CrystalServices.h"

namespace qorv {

using Category = Enums::CrystalModifierCategory;
using Modifier = Enums::CrystalModifierType;
using Outcome = CrystalStatTotal::Outcome;
using Stat = Enums::StatBlockType;

namespace {

// Template id of the unit for which OfPower() sets no base radius.
constexpr int32_t c_unitWithoutPowerRadius = 7;

// The values of a unit with the modifiers of one category.
class Figures {
 public:
  void Apply(const CitizenData& a_citizen, Category a_category) {
    // Without slot data no crystals are applied, and the view holds just the base values.
    if (!a_citizen.CrystalSlotData) return;
    // Stored in the member and not in a local variable, because the view still needs the container
    // after this method returns.
    m_crystals = a_citizen.CrystalSlotData->GetModificationContainer(a_citizen.TemplateID());
    m_crystals->ApplyToContainerView(view, a_category);
  }

  // For whole numbers. IsDecimal and Text are left out of the list and keep their defaults, false
  // and null.
  CrystalStatTotal Whole(Stat a_stat, Modifier a_type) const {
    return {Outcome::Known, a_stat, FixedValue(view.GetIntModifiedValue(a_type)), view.GetIntDifference(a_type) != 0};
  }
  // For distances kept in world units: a value of 3 * TILE_SIZE is displayed as 3 tiles.
  CrystalStatTotal Tiles(Stat a_stat, Modifier a_type) const {
    const FixedValue value = view.GetFixedModifiedValue(a_type) / TownClientManager::TILE_SIZE;
    // The difference is divided as well, so a change too small to leave anything after the
    // division does not count as modified.
    const bool isModded = view.GetFixedValueDifference(a_type) / TownClientManager::TILE_SIZE != FixedValue::ZERO;
    return {Outcome::Known, a_stat, value, isModded, true, TilesText(value)};
  }
  // Static, so that OfPower() can format its radius without going through Tiles().
  static LocalizationText* TilesText(FixedValue a_value) {
    return LocSettings::Current().GetTileCountLocText(a_value, true, true);
  }

  CrystalModificationContainerView view;

 private:
  Ref<CrystalModificationContainer> m_crystals;  // must exist as long as view, which calls it
};

template <class T>
T* Get(const Ref<CombatDisplayDataContainer>& a_data) {
  // Accepts a missing container, so callers need just one null check, on the result.
  return a_data ? a_data->GetDisplayDataByType<T>() : nullptr;
}

// --- Values of the unit ---

CrystalStatTotal OfUnit(Modifier a_type, const CitizenData& a_citizen) {
  const UnitTemplate& unit = *a_citizen.Template();
  const Ref<CombatDisplayDataContainer> attack = unit.GetAttackDisplayData(a_citizen.Level());
  const auto* damage = Get<DamageDisplayData>(attack);
  const auto* attackArea = Get<AoEDisplayData>(attack);
  const auto* area = attackArea ? attackArea : Get<AoEDisplayData>(unit.GetPassiveDisplayData(a_citizen.Level()));

  Figures figures;
  figures.view.SetBaseIntValue(a_citizen.BaseMaxHP(), Modifier::Health);
  // A unit without attack damage gets no base value here, and the switch below answers Unfit for
  // it.
  if (damage) figures.view.SetBaseIntValue(damage->Damage, Modifier::Damage);
  figures.view.SetBaseFixedValue(unit.MoveSpeed, Modifier::MoveSpeed);
  figures.view.SetBaseFixedValue(a_citizen.BaseRange(), Modifier::AttackRange);
  if (area) figures.view.SetBaseFixedValue(area->Radius, Modifier::AreaRange);
  // Only modifiers that act on the unit itself. Those for its power or its minions are applied in
  // the functions below.
  figures.Apply(a_citizen, Category::Instance);

  switch (a_type) {
    case Modifier::AreaRange:
      // A unit with no area in its attack or passive gives Unknown, so nothing is displayed.
      // Missing damage gives Unfit instead.
      return area ? figures.Tiles(Stat::Radius, a_type) : CrystalStatTotal();
    case Modifier::Damage:
      if (!damage) return CrystalStatTotal::Unfit();
      // Tests attackArea and not area: a radius that comes from the passive does not turn the
      // attack into area damage.
      return figures.Whole(attackArea ? Stat::AOEDamage : Stat::Damage, a_type);
    case Modifier::Health:
      return figures.Whole(Stat::Health, a_type);
    case Modifier::AttackRange:
      return figures.Tiles(Stat::Range, a_type);
    case Modifier::MoveSpeed:
      return figures.Tiles(Stat::Speed, a_type);
    default:
      // Modifier types that a unit has no value for, such as Cooldown, end as Unknown.
      return {};
  }
}

// --- Values of its power ---

CrystalStatTotal OfPower(Modifier a_type, const CitizenData& a_citizen) {
  const Ref<CombatDisplayDataContainer> power = a_citizen.Template()->GetCombatPowerDisplayData(a_citizen.Level());
  // Without a power, no modifier of this category can apply, whatever its type.
  if (!power) return CrystalStatTotal::Unfit();
  const auto* direct = Get<DamageDisplayData>(power);
  const auto* scalable = Get<ScalableDamageDisplayData>(power);
  const auto* overTime = Get<DoTDisplayData>(power);
  const auto* cooldown = Get<CooldownDisplayData>(power);
  const auto* area = Get<AoEDisplayData>(power);

  Figures figures;
  // Up to three kinds of damage feed the same property. They are set in the reverse of the order
  // in which shown is chosen below: damage over time is set last here and looked at first there.
  // Keep the two in step.
  if (direct && direct->Damage > 0) figures.view.SetBaseIntValue(direct->Damage, Modifier::Damage);
  if (scalable && scalable->BaseValue > 0) figures.view.SetBaseIntValue(scalable->BaseValue, Modifier::Damage);
  if (overTime && overTime->Damage > 0) figures.view.SetBaseIntValue(overTime->Damage, Modifier::Damage);
  // Only a cooldown measured in time has ticks to convert. Any other kind gets no base value and
  // ends as Unknown.
  if (cooldown && cooldown->IsTimeCooldown()) {
    figures.view.SetBaseFixedValue(cooldown->CooldownAsTicks, Modifier::Cooldown);
  }
  if (area && a_citizen.TemplateID() != c_unitWithoutPowerRadius) {
    figures.view.SetBaseFixedValue(area->Radius, Modifier::AreaRange);
  }
  figures.Apply(a_citizen, Category::CombatPower);

  if (a_type == Modifier::Damage) {
    // Only decides whether there is damage to display; the number itself is read from the view.
    // With direct damage of 120 and damage over time of 40, shown is 40.
    const int32_t shown = overTime ? overTime->Damage : scalable ? scalable->BaseValue : direct ? direct->Damage : 0;
    return shown != 0 ? figures.Whole(Stat::PowerDamage, a_type) : CrystalStatTotal();
  }
  if (a_type == Modifier::Cooldown && cooldown && cooldown->IsTimeCooldown()) {
    // The view holds ticks, so at COMBAT_FRAME_RATE ticks a second, 5 * COMBAT_FRAME_RATE ticks
    // become 5 seconds.
    const FixedValue seconds = figures.view.GetFixedModifiedValue(a_type) / InputRecorder::COMBAT_FRAME_RATE;
    return {Outcome::Known, Stat::PowerCooldown, seconds, true, true};
  }
  if (a_type == Modifier::AreaRange && area) {
    const FixedValue radius = figures.view.GetFixedModifiedValue(a_type);
    const bool isModded = figures.view.GetFixedValueDifference(a_type) != FixedValue::ZERO;
    return {Outcome::Known, Stat::PowerRadius, radius, isModded, true, Figures::TilesText(radius)};
  }
  return {};
}

// --- Values of its minions ---

struct Minion {
  // Null if the unit summons nothing.
  Ref<UnitTemplate> unit;
  int32_t level = 0;
};
// Looks for a scalable summon in the power, then a plain summon in the power, then a summon in the
// passive. The first one found wins. A unit without a power can still have a minion through its
// passive.
Minion FindMinion(const CitizenData& a_citizen) {
  const auto make = [](int32_t a_id, int32_t a_level) { return Minion{UnitManager::Get().FindUnit(a_id), a_level}; };
  const Ref<CombatDisplayDataContainer> power = a_citizen.Template()->GetCombatPowerDisplayData(a_citizen.Level());
  const auto* scalable = Get<SummonScalableDisplayData>(power);
  // If the power lists several units, the first one stands for all. An empty list falls through to
  // the plain summons.
  if (scalable && !scalable->UnitTemplateIDs.empty()) return make(scalable->UnitTemplateIDs[0], scalable->UnitLevel);
  const Ref<CombatDisplayDataContainer> passive = a_citizen.Template()->GetPassiveDisplayData(a_citizen.Level());
  const auto* ofPower = Get<SummonDisplayData>(power);
  const auto* summon = ofPower ? ofPower : Get<SummonDisplayData>(passive);
  return summon ? make(summon->UnitTemplateID, summon->UnitLevel) : Minion();
}

CrystalStatTotal OfMinion(Modifier a_type, const CitizenData& a_citizen) {
  const Minion minion = FindMinion(a_citizen);
  // Tested before the modifier type, so a unit without minions is Unfit for every type. With a
  // minion, types other than health and damage are Unknown.
  if (!minion.unit) return CrystalStatTotal::Unfit();
  if (a_type != Modifier::Health && a_type != Modifier::Damage) return {};
  const Ref<CombatDisplayDataContainer> attack = minion.unit->GetAttackDisplayData(minion.level);
  const Ref<CombatDisplayDataContainer> passive = minion.unit->GetPassiveDisplayData(minion.level);
  const auto* ofAttack = Get<DamageDisplayData>(attack);
  // Damage of the minion's attack comes first. Its passive is used only if the attack has none.
  const auto* damage = ofAttack ? ofAttack : Get<DamageDisplayData>(passive);

  Figures figures;
  figures.view.SetBaseIntValue(minion.unit->GetMaxHealth(minion.level), Modifier::Health);
  if (damage && damage->Damage != 0) figures.view.SetBaseIntValue(damage->Damage, Modifier::Damage);
  // The crystals are those of the summoning unit, so a_citizen is passed although the base values
  // belong to the minion.
  figures.Apply(a_citizen, Category::Spawn);
  return figures.Whole(a_type == Modifier::Health ? Stat::MinionHealth : Stat::MinionDamage, a_type);
}

}  // namespace

CrystalStatTotal CrystalStatTotal::Unfit() {
  // The other fields keep their defaults and mean nothing in an Unfit result.
  CrystalStatTotal total;
  total.Result = Outcome::Unfit;
  return total;
}

CrystalStatTotal CrystalStatTotal::Find(const CrystalPropertyModifier& a_modifier, const CitizenData& a_citizen) {
  // OfUnit(), OfPower() and FindMinion() dereference the template without a check and rely on this
  // one.
  if (!a_citizen.Template()) return CrystalStatTotal::Unfit();
  switch (a_modifier.Category()) {
    case Category::CombatPower:
      return OfPower(a_modifier.ModifierType(), a_citizen);
    case Category::Instance:
      return OfUnit(a_modifier.ModifierType(), a_citizen);
    case Category::Spawn:
      return OfMinion(a_modifier.ModifierType(), a_citizen);
    default:
      // Other categories give Unknown, so nothing is displayed for them.
      return {};
  }
}

}  // namespace qorv
