#include "ui/army/DamageBoostData.h"

#include <algorithm>

#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DamageBoostData::DamageBoostType) {
  QORV_MEMBERS(DamageBoostData::DamageBoostType, Walls, Fodder, EnemyUnits, MoveSlow, AttackSlow);
}
QORV_DESCRIBE_STRUCT(DamageBoostData::BoostData) {
  type.In<DamageBoostData>();
  QORV_FIELDS(m_mod, m_boostType, m_icon, m_boostStatText);
}
QORV_DESCRIBE(DamageBoostData) {
  QORV_FIELDS(m_boostDatas);
}

const DamageBoostData::BoostData* DamageBoostData::GetBoostData(Enums::DAMAGEMODCAT a_mod) const {
  const auto found = std::ranges::find(m_boostDatas, a_mod, &BoostData::m_mod);
  return found == m_boostDatas.end() ? nullptr : &*found;
}
const DamageBoostData::BoostData* DamageBoostData::GetBoostData(DamageBoostType a_type) const {
  const auto found = std::ranges::find(m_boostDatas, a_type, &BoostData::m_boostType);
  return found == m_boostDatas.end() ? nullptr : &*found;
}

}  // namespace qorv
