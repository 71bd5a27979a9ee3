// Part of UnitDetailsStatEntryList: the values of minions, which are summoned by a unit, its power or a tower.
#include <functional>

#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/army/StatFigures.h"
#include "ui/army/UnitDetailsStatEntry.h"
#include "ui/army/UnitDetailsStatEntryList.h"

namespace qorv {

using namespace StatFigures;
using enum Enums::StatBlockType;

std::pair<Ref<UnitTemplate>, int32_t> UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(
    const SummonDisplayData* a_summon) {
  if (!a_summon) return {nullptr, -1};
  return {FindUnit(a_summon->UnitTemplateID), a_summon->UnitLevel};
}
std::pair<Ref<UnitTemplate>, int32_t> UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(
    const SummonScalableDisplayData* a_summon) {
  if (!a_summon || a_summon->UnitTemplateIDs.empty()) return {nullptr, -1};
  return {FindUnit(a_summon->UnitTemplateIDs.front()), a_summon->UnitLevel};
}

int32_t UnitDetailsStatEntryList::GetDPS(const UnitTemplate& a_unit, int32_t a_damage) {
  if (a_unit.RateOfFireCentiSeconds == 0) return 0;
  const float interval = static_cast<float>(a_unit.RateOfFireCentiSeconds) / 100.0f;
  return FixedValue::Truncate(static_cast<float>(a_damage) * (1 / interval));
}
int32_t UnitDetailsStatEntryList::GetDPS(const TowerDataTemplate& a_tower, int32_t a_damage) {
  if (a_tower.m_cooldown == FixedValue::ZERO) return 0;
  return (FixedValue(a_damage) / a_tower.m_cooldown).ToInt();
}

struct UnitDetailsStatEntryList::MinionAttack {
  const DamageDisplayData* now;  // null if it does no damage
  const DamageDisplayData* next;
  bool isAround;
  FixedValue interval;
  std::function<int32_t(int32_t a_damage)> perSecond;
  const View& view;
  StatBlockSource source;
};

void UnitDetailsStatEntryList::ShowMinionAttack(const MinionAttack& a_attack) {
  if (!a_attack.now || a_attack.now->Damage == 0) return;
  const int32_t damage = a_attack.now->Damage;
  const int32_t next = a_attack.next ? a_attack.next->Damage : 0;
  const int32_t more = a_attack.view.GetIntDifference(ModifierType::Damage);
  const FixedValue moreInterval = a_attack.view.GetFixedValueDifference(ModifierType::Cooldown);
  Show(MinionDamage, a_attack.source,
       {.value = FixedValue(more != 0 ? a_attack.view.GetIntModifiedValue(ModifierType::Damage) : damage),
        .next = FixedValue(next),
        .crystals = FixedValue(more)},
       a_attack.isAround ? Texts().AoEStatBlock() : Texts().DamageStatBlock());
  if (a_attack.interval == FixedValue::ZERO) return;

  Figures perSecond{.value = FixedValue(a_attack.perSecond(damage)), .next = FixedValue(a_attack.perSecond(next))};
  const FixedValue modifiedInterval = a_attack.interval + moreInterval;
  const bool isModified = more != 0 || moreInterval != FixedValue::ZERO;
  if (isModified && modifiedInterval != FixedValue::ZERO) {
    perSecond.value = FixedValue(damage + more) / modifiedInterval;
    perSecond.crystals = perSecond.value - FixedValue(damage) / a_attack.interval;
  }
  Show(MinionDPS, a_attack.source, perSecond);
}

void UnitDetailsStatEntryList::ShowMinionRange(FixedValue a_tiles, const View& a_view, StatBlockSource a_source) {
  const FixedValue modified = a_view.GetFixedModifiedValue(ModifierType::AttackRange);
  const FixedValue range = modified > FixedValue::ZERO ? Tiles(modified) : a_tiles;
  Figures figures = ConstantFigures(range, TileCount(range, true), Format::Fraction);
  figures.crystals = TilesOfDifference(a_view.GetFixedValueDifference(ModifierType::AttackRange));
  Show(MinionRange, a_source, figures);
}

void UnitDetailsStatEntryList::InitMinionUnit(const UnitTemplate& a_unit, int32_t a_level, const View& a_view,
                                              const View& a_nextView, StatBlockSource a_source) {
  const auto attack = a_unit.GetAttackDisplayData(a_level);
  const auto nextAttack = a_unit.GetAttackDisplayData(a_level + 1);
  const auto passive = a_unit.GetPassiveDisplayData(a_level);
  const auto nextPassive = a_unit.GetPassiveDisplayData(a_level + 1);
  const auto* attackArea = Find<AoEDisplayData>(attack.Get());
  const auto* passiveArea = Find<AoEDisplayData>(passive.Get());
  const FixedValue interval = AttackInterval(a_unit);

  const int32_t moreHealth = a_view.GetIntDifference(ModifierType::Health);
  const int32_t nextHealth = a_nextView.GetIntModifiedValue(ModifierType::Health);
  const int32_t health =
      moreHealth != 0 ? a_view.GetIntModifiedValue(ModifierType::Health) : a_unit.GetMaxHealth(a_level);
  Show(MinionHealth, a_source,
       {.value = FixedValue(health),
        .next = FixedValue(nextHealth != 0 ? nextHealth : a_unit.GetMaxHealth(a_level + 1)),
        .crystals = FixedValue(moreHealth)});
  ShowMinionInterval(interval, a_view, a_source);

  const auto perSecond = [&](int32_t a_damage) { return GetDPS(a_unit, a_damage); };
  ShowMinionAttack({Find<DamageDisplayData>(attack.Get()), Find<DamageDisplayData>(nextAttack.Get()),
                    attackArea != nullptr, interval, perSecond, a_view, a_source});
  // Passive damage replaces the attack damage in the same rows.
  ShowMinionAttack({Find<DamageDisplayData>(passive.Get()), Find<DamageDisplayData>(nextPassive.Get()),
                    passiveArea != nullptr, interval, perSecond, a_view, a_source});
  Show(MinionTargets, a_source, {.text = a_unit.TargetText});

  if (a_unit.MoveSpeed > FixedValue::ZERO) {
    const FixedValue more = a_view.GetFixedValueDifference(ModifierType::MoveSpeed);
    const FixedValue speed =
        more == FixedValue::ZERO ? a_unit.MoveSpeed : a_view.GetFixedModifiedValue(ModifierType::MoveSpeed);
    Figures figures = ConstantFigures(Tiles(speed), TileCount(a_unit.MoveSpeed, true), Format::Fraction);
    figures.crystals = TilesOfDifference(more);
    Show(MinionSpeed, a_source, figures);
  }
  if (a_unit.MaxAttackRange != FixedValue::ZERO) ShowMinionRange(Tiles(a_unit.MaxAttackRange), a_view, a_source);
  if (const auto* area = attackArea ? attackArea : passiveArea) {
    const FixedValue radius = Tiles(area->Radius);
    Show(MinionRadius, a_source, ConstantFigures(radius, TileCount(radius, false), Format::Fraction));
  }
}

// Crystals that lengthen the interval change the displayed value. A shorter interval only appears as the crystals'
// part.
void UnitDetailsStatEntryList::ShowMinionInterval(FixedValue a_interval, const View& a_view, StatBlockSource a_source) {
  if (a_interval == FixedValue::ZERO) return;
  const FixedValue more = a_view.GetFixedValueDifference(ModifierType::Cooldown);
  const FixedValue shown = more > FixedValue::ZERO ? a_view.GetFixedModifiedValue(ModifierType::Cooldown) : a_interval;
  Figures figures = ConstantFigures(shown, Texts().NumSecs(), Format::Fraction);
  figures.crystals = more;
  Show(MinionRateOfFire, a_source, figures);
}

void UnitDetailsStatEntryList::InitMinionTower(const TowerDataTemplate& a_summoned,
                                               const DefenseTowerUnitData* a_summoner,
                                               CrystalModificationContainer* a_crystals) {
  constexpr auto source = StatBlockSource::Minion;
  const int32_t level = a_summoner ? a_summoner->Level : 1;
  const auto data = a_summoned.GetDisplayDataForLevel(level);
  const auto nextData = a_summoned.GetDisplayDataForLevel(level + 1);
  const auto* damage = Find<DamageDisplayData>(data.Get());
  const auto* area = Find<AoEDisplayData>(data.Get());
  const int32_t health = a_summoned.GetHealthForLevel(level);

  View view;
  if (a_crystals) {
    view.SetBaseIntValue(health, ModifierType::Health);
    if (damage) view.SetBaseIntValue(damage->Damage, ModifierType::Damage);
    view.SetBaseFixedValue(a_summoned.m_cooldown, ModifierType::Cooldown);
    a_crystals->ApplyToContainerView(view, Enums::CrystalModifierCategory::Spawn);
  }

  Show(MinionHealth, source,
       {.value = FixedValue(health),
        .next = FixedValue(a_summoned.GetHealthForLevel(level + 1)),
        .crystals = FixedValue(view.GetIntDifference(ModifierType::Health))});
  ShowMinionInterval(a_summoned.m_cooldown, view, source);
  ShowMinionAttack({damage, Find<DamageDisplayData>(nextData.Get()), area != nullptr, a_summoned.m_cooldown,
                    [&](int32_t a_damage) { return GetDPS(a_summoned, a_damage); }, view, source});
  Show(MinionTargets, source, {.text = a_summoned.m_targetText});
  if (a_summoned.m_displayAttackRange != -1 && a_summoned.m_maxRange != FixedValue::ZERO) {
    ShowMinionRange(FixedValue(a_summoned.m_displayAttackRange), view, source);
  }
  if (area) {
    const FixedValue radius = Tiles(area->Radius);
    Show(MinionAOEDamage, source, ConstantFigures(radius, TileCount(radius, false), Format::Fraction));
  }
}

}  // namespace qorv
