// The authored description of a combat power: an ability that the attacker activates manually, and that all units of
// one type carry. Use CombatPowerManager to find it.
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
  // Only Targeted powers are aimed by the player. If a power is used once for each carrier (see m_targetCap), Instant
  // powers are used at the position of the carrier, and Attatched powers have the carrier as their target.
  enum class CombatPowerTargetType : int32_t { Instant, Targeted, Attatched };

  CombatPowerTemplate();
  ~CombatPowerTemplate() override;

  int32_t m_templateID = 0;
  std::string m_debugName;
  std::string TintCurveName;  // curve that tints the targets that are hit
  FixedValue TintCurveDuration;
  Ref<LocalizationText> RadiusText;
  bool ScaleVFX = false;                               // visual effects grow with the number of carriers
  std::vector<Ref<CooldownInfo>> m_powerCooldownInfo;  // by level, starting with level 1
  CombatPowerTargetType m_powerType = CombatPowerTargetType::Instant;
  // 0: used once. Positive: used once for each carrier, up to this number. Negative: used once for each carrier.
  int32_t m_targetCap = 0;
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
