// Requirements for the options of a crystal's modifiers. They check what has already been chosen for the crystal that
// is being generated. For the options of its slot and set they are never met, because these are chosen before.
#pragma once

#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Requirement.h"

namespace qorv {

class ReqCrystalSlot final : public ServerShared::Requirement {
  QORV_TYPE(ReqCrystalSlot, ServerShared::Requirement)
 public:
  explicit ReqCrystalSlot(std::vector<int32_t> a_validSlots = {}) : m_validSlots(std::move(a_validSlots)) {}
  Ref<Requirement> Clone() const override { return New<ReqCrystalSlot>(*this); }
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;

  std::vector<int32_t> m_validSlots;
};

// With NOT, it prevents that the same kind of modifier is chosen twice.
class ReqCrystalPropertyModifierSelected final : public ServerShared::Requirement {
  QORV_TYPE(ReqCrystalPropertyModifierSelected, ServerShared::Requirement)
 public:
  ReqCrystalPropertyModifierSelected() = default;
  ReqCrystalPropertyModifierSelected(Enums::CrystalModifierCategory a_category,
                                     Enums::CrystalModifierType a_modifierType,
                                     Enums::CrystalModifierOperator a_operatorType)
      : m_category(a_category), m_modifierType(a_modifierType), m_operatorType(a_operatorType) {}
  Ref<Requirement> Clone() const override { return New<ReqCrystalPropertyModifierSelected>(*this); }
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;

  Enums::CrystalModifierCategory m_category = Enums::CrystalModifierCategory::CombatPower;
  Enums::CrystalModifierType m_modifierType = Enums::CrystalModifierType::AreaRange;
  Enums::CrystalModifierOperator m_operatorType = Enums::CrystalModifierOperator::Percent;
};

}  // namespace qorv
