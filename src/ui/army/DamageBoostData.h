// The kinds of targets that take extra damage from some attacks, with the text that UnitDetailsUI displays.
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;
class Sprite;

class DamageBoostData final : public TemplateObject {
  QORV_TYPE(DamageBoostData, TemplateObject)
 public:
  enum class DamageBoostType : int32_t { Walls, Fodder, EnemyUnits, MoveSlow, AttackSlow };

  struct BoostData {
    QORV_STRUCT(BoostData)
    Enums::DAMAGEMODCAT Mod() const { return m_mod; }
    DamageBoostType BoostType() const { return m_boostType; }
    const Ref<Sprite>& Icon() const { return m_icon; }
    const Ref<LocalizationText>& BoostStatText() const { return m_boostStatText; }

    // Set by the .data file.
    Enums::DAMAGEMODCAT m_mod = Enums::DAMAGEMODCAT::NONE;
    DamageBoostType m_boostType = DamageBoostType::Walls;
    Ref<Sprite> m_icon;
    Ref<LocalizationText> m_boostStatText;
  };

  const std::vector<BoostData>& BoostDatas() const { return m_boostDatas; }
  // Returns the first match, or null.
  const BoostData* GetBoostData(Enums::DAMAGEMODCAT a_mod) const;
  const BoostData* GetBoostData(DamageBoostType a_type) const;

 private:
  // Set by the .data file.
  std::vector<BoostData> m_boostDatas;
};

QORV_ENUM(DamageBoostData::DamageBoostType)

}  // namespace qorv
