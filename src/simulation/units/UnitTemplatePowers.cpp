// UnitTemplate: the display data of the combat power, and which crystals the unit can use.
#include <algorithm>

#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

Ref<CombatDisplayDataContainer> UnitTemplate::GetCombatPowerDisplayData(int32_t a_level) const {
  const Ref<CombatPowerTemplate> power = CombatPowerManager::Get().FindActivePower(ActivePowerTID);
  if (!power) return nullptr;

  Ref<CombatDisplayDataContainer> displayData = New<CombatDisplayDataContainer>();
  if (const int32_t cooldowns = static_cast<int32_t>(power->m_powerCooldownInfo.size())) {
    const int32_t index = std::max(0, std::min(a_level, cooldowns - 1));
    power->m_powerCooldownInfo[static_cast<size_t>(index)]->PopulateDisplayData(*displayData);
  }
  for (const Ref<CombatEffectLevelData>& effect : power->m_effectLevelData) {
    const Ref<CombatEffectLevelResults> results = effect->GetResults(a_level);
    if (!results) return nullptr;
    results->PopulateDisplayData(*displayData);
    if (const CombatResultEffectInfo* info = effect->ResultEffectInfo()) info->PopulateDisplayData(*displayData);
  }
  return displayData;
}

bool UnitTemplate::CanUseCrystalPrimaryModifier(const CrystalInstance& a_crystal) const {
  return CanUseCrystalModifier(a_crystal.GetPrimaryPropertyModifier().Get());
}
bool UnitTemplate::CanUseCrystalSecondaryModifier(const CrystalInstance& a_crystal, int32_t a_index) const {
  return CanUseCrystalModifier(a_crystal.GetSecondaryPropertyModifier(a_index).Get());
}

bool UnitTemplate::CanUseCrystalModifier(const CrystalPropertyModifier* a_modifier) const {
  using Category = Enums::CrystalModifierCategory;
  using Type = Enums::CrystalModifierType;
  if (!a_modifier) return false;

  if (a_modifier->Category() == Category::Spawn) {
    if (GetPassiveDisplayData(1)->GetDisplayDataByType<SummonDisplayData>()) return true;
    const Ref<CombatDisplayDataContainer> power = GetCombatPowerDisplayData(1);
    return power && (power->GetDisplayDataByType<SummonDisplayData>() ||
                     power->GetDisplayDataByType<SummonScalableDisplayData>());
  }
  if (a_modifier->Category() == Category::CombatPower) {
    const Ref<CombatDisplayDataContainer> power = GetCombatPowerDisplayData(1);
    if (!power) return false;
    switch (a_modifier->ModifierType()) {
      case Type::Damage:
        return power->GetDisplayDataByType<DamageDisplayData>() ||
               power->GetDisplayDataByType<ScalableDamageDisplayData>() ||
               power->GetDisplayDataByType<DoTDisplayData>();
      case Type::AreaRange:
        return power->GetDisplayDataByType<AreaDisplayData>() != nullptr;
      case Type::Cooldown: {
        const CooldownDisplayData* cooldown = power->GetDisplayDataByType<CooldownDisplayData>();
        return cooldown && cooldown->IsTimeCooldown();
      }
      default:
        return false;
    }
  }
  if (a_modifier->ModifierType() != Type::AreaRange) return true;
  // Chains have no area that could be enlarged.
  const Ref<CombatDisplayDataContainer> attack = GetAttackDisplayData(1);
  const Ref<CombatDisplayDataContainer> passive = GetPassiveDisplayData(1);
  const AreaDisplayData* area = attack->GetDisplayDataByType<AreaDisplayData>();
  if (!area) area = passive->GetDisplayDataByType<AreaDisplayData>();
  return area && !dynamic_cast<const ChainDisplayData*>(area);
}

}  // namespace qorv
