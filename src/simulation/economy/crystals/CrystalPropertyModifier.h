// One modifier of a crystal: the property that it changes, and the amount for its rarity and level.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

class LocalizationText;

class CrystalPropertyValueTemplate : public Object {
  QORV_TYPE(CrystalPropertyValueTemplate, Object)
 public:
  CrystalPropertyValueTemplate() = default;

  Enums::RARITY Rarity = Enums::RARITY::STARTER;
  std::vector<FixedValue> PrimaryValues;  // starting with level 1
  FixedValue SecondaryValue;              // also the primary value if there is none for the level

  FixedValue GetPrimaryValue(int32_t a_level) const;
};

// The authored description of a modifier. ModifierName is its key.
class CrystalPropertyModifierTemplate : public Object {
  QORV_TYPE(CrystalPropertyModifierTemplate, Object)
 public:
  CrystalPropertyModifierTemplate();
  CrystalPropertyModifierTemplate(std::string a_name, Enums::CrystalModifierCategory a_category,
                                  Enums::CrystalModifierType a_type, Enums::CrystalModifierOperator a_operator);
  ~CrystalPropertyModifierTemplate() override;

  std::string ModifierName;
  Ref<LocalizationText> DisplayText;
  Enums::CrystalModifierCategory Category = Enums::CrystalModifierCategory::CombatPower;
  Enums::CrystalModifierType ModifierType = Enums::CrystalModifierType::AreaRange;
  Enums::CrystalModifierOperator Operator = Enums::CrystalModifierOperator::Percent;
  std::vector<Ref<CrystalPropertyValueTemplate>> PropertyValues;

  // Falls back to the values of common crystals. May return null.
  const CrystalPropertyValueTemplate* GetValueTemplate(Enums::RARITY a_rarity) const;
};

class CrystalPropertyModifier : public Object {
  QORV_TYPE(CrystalPropertyModifier, Object)
 public:
  ~CrystalPropertyModifier() override;

  const CrystalPropertyModifierTemplate* Template() const { return m_template.Get(); }  // may be null
  // Without a template these return NONE, NONE and Percent.
  Enums::CrystalModifierCategory Category() const;
  Enums::CrystalModifierType ModifierType() const;
  Enums::CrystalModifierOperator Operator() const;
  Ref<LocalizationText> DisplayName() const;
  Enums::CrystalPropertyValueType GetValueType() const;
  FixedValue Value() const { return m_value; }

  int32_t ModifyIntValue(int32_t a_base) { return a_base + m_value.ToInt(); }
  FixedValue ModifyFixedValue(FixedValue a_base) { return a_base + m_value; }

 protected:
  explicit CrystalPropertyModifier(Ref<CrystalPropertyModifierTemplate> a_template);
  Ref<CrystalPropertyModifierTemplate> m_template;
  FixedValue m_value;
};

class CrystalPropertyPrimaryModifier final : public CrystalPropertyModifier {
  QORV_TYPE(CrystalPropertyPrimaryModifier, CrystalPropertyModifier)
 public:
  CrystalPropertyPrimaryModifier(Ref<CrystalPropertyModifierTemplate> a_template, Enums::RARITY a_rarity,
                                 int32_t a_level);
};

class CrystalPropertySecondaryModifier final : public CrystalPropertyModifier {
  QORV_TYPE(CrystalPropertySecondaryModifier, CrystalPropertyModifier)
 public:
  CrystalPropertySecondaryModifier(Ref<CrystalPropertyModifierTemplate> a_template, Enums::RARITY a_rarity);
};

}  // namespace qorv
