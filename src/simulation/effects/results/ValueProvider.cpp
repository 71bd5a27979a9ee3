#include "simulation/effects/results/ValueProvider.h"

#include <algorithm>

#include "foundation/math/FixedValue.h"
#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/status/PowerSourcesEventData.h"

namespace qorv {

QORV_DESCRIBE(ValueProvider) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_valueType, m_baseValue, m_scaleValue, m_capValue);
}
QORV_DESCRIBE_ENUM(ValueProvider::ValueType) {
  type.In<ValueProvider>();
  QORV_MEMBERS(ValueProvider::ValueType, NotScalable, Scalable);
}

bool ValueProvider::ValidateData(const CombatEffectParticipant& a_participant) const {
  return m_valueType != ValueType::Scalable || a_participant.GetDataByType<PowerSourcesEventData>();
}

int32_t ValueProvider::EvaluateValue(const CombatEffectParticipant& a_participant) const {
  if (m_valueType != ValueType::Scalable) return m_baseValue;
  const PowerSourcesEventData* sources = a_participant.GetDataByType<PowerSourcesEventData>();
  if (!sources) return m_baseValue;
  const int32_t value = FixedValue::Wrap(m_baseValue + int64_t{m_scaleValue} * (int64_t{sources->NumSources()} - 1));
  if (m_scaleValue > 0) return std::min(value, m_capValue);
  return m_scaleValue < 0 ? std::max(value, m_capValue) : value;
}

int32_t ValueProvider::GetLevels() const {
  if (m_valueType != ValueType::Scalable) return 0;
  if (m_scaleValue == 0) return 1;  // the value never changes
  return FixedValue::Wrap((int64_t{m_capValue} - m_baseValue) / m_scaleValue + 1);
}

}  // namespace qorv
