// The authored description of a combat power: an ability that the attacker uses by hand, and that every unit of one
// kind carries. CombatPowerManager finds it.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/TypeInfo.h"
#include "simulation/effects/presentation/ICombatPreloader.h"

namespace qorv {

class CombatEffectLevelData;
class CooldownInfo;
class LocalizationText;

class CombatPowerTemplate : public Object, public IPreloadedAssetOwner {
  QORV_TYPE(CombatPowerTemplate, Object)
 public:
  // Without a place, at the one that the player chooses, or on each of its carriers.
  enum class CombatPowerTargetType : int32_t { Instant, Targeted, Attatched };

  CombatPowerTemplate();
  ~CombatPowerTemplate() override;

  int32_t m_templateID = 0;
  std::string m_debugName;
  std::string TintCurveName;  // tints what the power hits
  FixedValue TintCurveDuration;
  Ref<LocalizationText> RadiusText;
  bool ScaleVFX = false;                               // it looks stronger with more carriers
  std::vector<Ref<CooldownInfo>> m_powerCooldownInfo;  // of level 1 first
  CombatPowerTargetType m_powerType = CombatPowerTargetType::Instant;
  int32_t m_targetCap = 0;  // 0: it acts once; otherwise once for each carrier, for so many or, below 0, for all
  bool m_playMobPowerAnimation = false;
  std::vector<Ref<CombatEffectLevelData>> m_effectLevelData;
  std::vector<int32_t> m_dependentPowers;

  int32_t TemplateID() const { return m_templateID; }
  bool IsInstant() const { return m_powerType != CombatPowerTargetType::Targeted; }
  Kind OwnerType() const override { return Kind::Power; }
  int32_t OwnerTemplateID() const override { return m_templateID; }
};

QORV_ENUM(CombatPowerTemplate::CombatPowerTargetType)

}  // namespace qorv
