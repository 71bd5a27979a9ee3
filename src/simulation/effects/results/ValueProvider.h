// An authored integer that is constant, or that grows or shrinks with the number of sources of a power.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class CombatEffectParticipant;

class ValueProvider : public Object {
  QORV_TYPE(ValueProvider, Object)
 public:
  enum class ValueType : int32_t { NotScalable, Scalable };

  ValueProvider() = default;
  ValueProvider(ValueType a_type, int32_t a_baseValue, int32_t a_scaleValue, int32_t a_capValue)
      : m_valueType(a_type), m_baseValue(a_baseValue), m_scaleValue(a_scaleValue), m_capValue(a_capValue) {}

  ValueType ValueTypeInfo() const { return m_valueType; }
  int32_t BaseValue() const { return m_baseValue; }
  int32_t ScaleValue() const { return m_scaleValue; }
  int32_t CapValue() const { return m_capValue; }

  // Returns true if the participant has the data that the value needs.
  bool ValidateData(const CombatEffectParticipant& a_participant) const;
  // Returns the base value if the participant does not contain the number of sources.
  int32_t EvaluateValue(const CombatEffectParticipant& a_participant) const;
  int32_t GetMaxValue() const { return m_valueType == ValueType::Scalable ? m_capValue : m_baseValue; }
  // Returns up to how many sources the value changes, or 0 for a constant value.
  int32_t GetLevels() const;

 private:
  ValueType m_valueType = ValueType::NotScalable;
  int32_t m_baseValue = 0;
  int32_t m_scaleValue = 0;
  int32_t m_capValue = 0;
};

QORV_ENUM(ValueProvider::ValueType)

}  // namespace qorv
