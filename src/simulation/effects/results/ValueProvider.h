// An authored whole number that is fixed, or grows or shrinks with the number of sources that fired a power.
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

  // Whether the participant tells what the value needs.
  bool ValidateData(const CombatEffectParticipant& a_participant) const;
  // The base value for a participant that does not tell the number of sources.
  int32_t EvaluateValue(const CombatEffectParticipant& a_participant) const;
  int32_t GetMaxValue() const { return m_valueType == ValueType::Scalable ? m_capValue : m_baseValue; }
  // For how many numbers of sources the value still changes; 0 for a fixed one.
  int32_t GetLevels() const;

 private:
  ValueType m_valueType = ValueType::NotScalable;
  int32_t m_baseValue = 0;
  int32_t m_scaleValue = 0;
  int32_t m_capValue = 0;
};

QORV_ENUM(ValueProvider::ValueType)

}  // namespace qorv
