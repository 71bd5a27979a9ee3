/*
 * Holds the parts of the display entries that need the full types of cooldowns, target
 * requirements and localised text.
 */
#include "simulation/effects/presentation/CombatDisplayData.h"

#include "foundation/types/TypeInfo.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"

namespace qorv {

std::string DamageTypeMultiplierDisplayData::ModCatName() const {
  // A category without a registered name falls back to the text key DamageModCat_NONE.
  const EnumMember* category = TypeOf<Enums::DAMAGEMODCAT>().FindMember(static_cast<int64_t>(ModifierCategory));
  return LocalizationText("Combat", "DamageModCat_" + (category ? category->name : "NONE")).Text();
}

AreaDisplayData::AreaDisplayData(Ref<CombatTargetSelectRequirements> a_requirements)
    : Requirements(std::move(a_requirements)) {}
AreaDisplayData::~AreaDisplayData() = default;

// Seconds become ticks at 30 per second, so 2.5 gives 75. The product is formed for every cooldown
// type, even where the value counts units.
CooldownDisplayData::CooldownDisplayData(const CooldownInfo& a_info)
    : Cooldown(a_info.m_cooldownValue),
      CooldownAsTicks(FixedValue(a_info.m_cooldownValue * 30.0f)),
      CDType(a_info.m_cooldownType) {}

bool CooldownDisplayData::IsTimeCooldown() const {
  return CDType == CooldownType::Time;
}

MinionCostDisplayData::MinionCostDisplayData(const CooldownInfo& a_info)
    : CooldownDisplayData(a_info), Units(a_info.m_intList) {}

}  // namespace qorv
