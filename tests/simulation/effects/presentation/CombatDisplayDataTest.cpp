/*
 * Collects display entries, either added by hand or produced from result blocks, and reads them
 * back by type without running a battle. The entries go into a CombatDisplayDataContainer, whose
 * lookup gives a null result when nothing matches. The last test lets CombatEffectLevelResults
 * fill the container from two blocks, so it also shows which block's values win.
 */
#include "simulation/effects/presentation/CombatDisplayData.h"

#include <gtest/gtest.h>

#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/presentation/CombatDisplayDataContainer.h"
#include "simulation/effects/results/CombatResultApplyDamage.h"
#include "simulation/effects/results/CombatResultData.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"

namespace qorv {

TEST(CombatDisplayData, FindsFirstEntryOfTypeOrSubclass) {
  CombatDisplayDataContainer display;
  display.Add<TauntDisplayData>();
  // The cone entry also counts as an AoEDisplayData and comes before the plain one, so the lookup
  // below yields radius 20 and not 5.
  display.Add<ConeAngleDisplayData>(30, FixedValue(20), Enums::EffectTargetFilter::Enemies, nullptr);
  display.Add<AoEDisplayData>(5.0f, Enums::EffectTargetFilter::Enemies, nullptr);
  display.Add<SummonDeathDisplayData>(7, 1, 3, 2);
  EXPECT_EQ(display.GetDisplayDataByType<AoEDisplayData>()->Radius, FixedValue(20));
  EXPECT_EQ(display.GetDisplayDataByType<SummonDisplayData>()->UnitTemplateID, 7);
  EXPECT_FALSE(display.GetDisplayDataByType<ChainDisplayData>());
}

TEST(CombatDisplayData, ProvidesCooldownInTicks) {
  CooldownInfo info;
  info.m_cooldownType = CooldownType::Time;
  info.m_cooldownValue = 2.5f;
  const CooldownDisplayData entry(info);
  // At 30 ticks per second, 2.5 seconds are 75 ticks.
  EXPECT_EQ(entry.CooldownAsTicks, FixedValue(75));
  EXPECT_TRUE(entry.IsTimeCooldown());
}

TEST(CombatDisplayData, KeepsFirstDamageEntry) {
  const auto damage = [](int32_t a_amount) {
    return New<CombatResultApplyDamage>(
        CombatResultApplyDamage::DamageType::TypeDamage,
        New<ValueProvider>(ValueProvider::ValueType::Scalable, a_amount, 5, a_amount + 10), FixedValue(),
        Enums::DAMAGEMODCAT::WALL, FixedValue(2));
  };
  const auto selected = New<TargetSelectCombatResultData>();
  selected->m_selectType = CombatTargetSelectType::Circle;
  selected->m_radius = FixedValue(22);
  selected->m_damage = damage(99);
  const auto base = New<CombatResultData>();
  base->m_damage = damage(40);
  CombatDisplayDataContainer display;
  CombatEffectLevelResults(selected, base).PopulateDisplayData(display);
  ASSERT_EQ(display.All().size(), 4u);
  // The base block's 40 wins over the 99 of the selecting block, although that block is passed
  // first. The cap belongs to the same damage: 40 + 10 = 50, where the other would give 109.
  EXPECT_EQ(display.GetDisplayDataByType<DamageDisplayData>()->Damage, 40);
  EXPECT_EQ(display.GetDisplayDataByType<DamageTypeMultiplierDisplayData>()->Modifier, 2);
  EXPECT_EQ(display.GetDisplayDataByType<ScalableDamageDisplayData>()->CapValue, 50);
  EXPECT_EQ(display.GetDisplayDataByType<AoEDisplayData>()->Radius, FixedValue(22));
}

}  // namespace qorv
