/*
 * Looks up the amount of a crystal's modifier in authored values when the modifier is created. A
 * primary or secondary modifier asks its template for the values of its rarity and stores one
 * amount in m_value. The getters for category, type, operator and text read the template each time
 * and have a fixed answer when there is none.
 */
#include "simulation/economy/crystals/CrystalPropertyModifier.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/DescribeRule.h"

namespace qorv {

using CrystalModifierCategory = Enums::CrystalModifierCategory;
using CrystalModifierOperator = Enums::CrystalModifierOperator;
using CrystalModifierType = Enums::CrystalModifierType;
using CrystalPropertyValueType = Enums::CrystalPropertyValueType;

QORV_DESCRIBE(CrystalPropertyValueTemplate) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("Rarity", &Self::Rarity).InJson();
  type.Add("PrimaryValues", &Self::PrimaryValues).InJson();
  type.Add("SecondaryValue", &Self::SecondaryValue).InJson();
}
QORV_DESCRIBE(CrystalPropertyModifierTemplate) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("ModifierName", &Self::ModifierName).InJson();
  type.Add("DisplayText", &Self::DisplayText).InJson();
  type.Add("Category", &Self::Category).InJson();
  type.Add("ModifierType", &Self::ModifierType).InJson();
  type.Add("Operator", &Self::Operator).InJson();
  type.Add("PropertyValues", &Self::PropertyValues).InJson();
}
QORV_DESCRIBE_PLAIN(CrystalPropertyModifier)
QORV_DESCRIBE_PLAIN(CrystalPropertyPrimaryModifier)
QORV_DESCRIBE_PLAIN(CrystalPropertySecondaryModifier)

// --- Templates ---

FixedValue CrystalPropertyValueTemplate::GetPrimaryValue(int32_t a_level) const {
  // Without a valid level or a list, the secondary value is used. The check has to come before the
  // cast below, which would turn a negative level into a huge number and so pick the last entry.
  if (a_level < 1 || PrimaryValues.empty()) return SecondaryValue;
  // Level 1 is at index 0, and levels past the end use the last entry. With three values, level 2
  // reads index 1 and level 5 reads index 2.
  return PrimaryValues[std::min(static_cast<size_t>(a_level), PrimaryValues.size()) - 1];
}

// Defined here, where LocalizationText is a complete type; the header only declares it.
CrystalPropertyModifierTemplate::CrystalPropertyModifierTemplate() = default;
CrystalPropertyModifierTemplate::CrystalPropertyModifierTemplate(std::string a_name, CrystalModifierCategory a_category,
                                                                 CrystalModifierType a_type,
                                                                 CrystalModifierOperator a_operator)
    : ModifierName(std::move(a_name)), Category(a_category), ModifierType(a_type), Operator(a_operator) {}
CrystalPropertyModifierTemplate::~CrystalPropertyModifierTemplate() = default;

const CrystalPropertyValueTemplate* CrystalPropertyModifierTemplate::GetValueTemplate(Enums::RARITY a_rarity) const {
  // The rarity is the outer loop so that an exact match wins even if the common entry comes
  // earlier in the list. Among entries of the same rarity, the first one wins.
  for (const Enums::RARITY rarity : {a_rarity, Enums::RARITY::COMMON}) {
    for (const Ref<CrystalPropertyValueTemplate>& values : PropertyValues) {
      if (values->Rarity == rarity) return values.Get();
    }
  }
  // The constructors of the modifiers then leave m_value at its default.
  return nullptr;
}

// --- Modifiers ---

CrystalPropertyModifier::CrystalPropertyModifier(Ref<CrystalPropertyModifierTemplate> a_template)
    : m_template(std::move(a_template)) {}
CrystalPropertyModifier::~CrystalPropertyModifier() = default;

CrystalModifierCategory CrystalPropertyModifier::Category() const {
  return m_template ? m_template->Category : CrystalModifierCategory::NONE;
}
CrystalModifierType CrystalPropertyModifier::ModifierType() const {
  return m_template ? m_template->ModifierType : CrystalModifierType::NONE;
}
CrystalModifierOperator CrystalPropertyModifier::Operator() const {
  return m_template ? m_template->Operator : CrystalModifierOperator::Percent;
}
Ref<LocalizationText> CrystalPropertyModifier::DisplayName() const {
  // A missing template or text gives a new LocalizationText on each call instead of null.
  return m_template && m_template->DisplayText ? m_template->DisplayText : New<LocalizationText>();
}
CrystalPropertyValueType CrystalPropertyModifier::GetValueType() const {
  const CrystalModifierType type = ModifierType();
  // The property alone decides, not the operator. The choice must agree with the ApplyTo methods
  // of the two modification classes, since each handles only its own properties there.
  const bool isInt = type == CrystalModifierType::Damage || type == CrystalModifierType::Health;
  return isInt ? CrystalPropertyValueType::Int : CrystalPropertyValueType::FixedValue;
}

CrystalPropertyPrimaryModifier::CrystalPropertyPrimaryModifier(Ref<CrystalPropertyModifierTemplate> a_template,
                                                               Enums::RARITY a_rarity, int32_t a_level)
    : CrystalPropertyModifier(std::move(a_template)) {
  // Reads m_template because a_template has already been moved from. The amount is fixed here, so
  // a crystal that gains a level needs a new modifier.
  const CrystalPropertyValueTemplate* values = m_template ? m_template->GetValueTemplate(a_rarity) : nullptr;
  if (values) m_value = values->GetPrimaryValue(a_level);
}
CrystalPropertySecondaryModifier::CrystalPropertySecondaryModifier(Ref<CrystalPropertyModifierTemplate> a_template,
                                                                   Enums::RARITY a_rarity)
    : CrystalPropertyModifier(std::move(a_template)) {
  // No level is involved, so the amount depends on the rarity only, with the same fallback to
  // common values.
  const CrystalPropertyValueTemplate* values = m_template ? m_template->GetValueTemplate(a_rarity) : nullptr;
  if (values) m_value = values->SecondaryValue;
}

}  // namespace qorv
