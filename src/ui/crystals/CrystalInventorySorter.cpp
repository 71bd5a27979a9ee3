#include "ui/crystals/CrystalInventorySorter.h"

#include "foundation/text/CompareText.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

CrystalInventorySorter::CrystalInventorySorter() = default;
CrystalInventorySorter::~CrystalInventorySorter() = default;

void CrystalInventorySorter::SetSettings(bool a_smart, CrystalInstance* a_selectedCrystal,
                                         CitizenData* a_citizenBarSelected) {
  m_smartFilter = a_smart;
  m_selectedCrystal = a_selectedCrystal;
  m_citizenBarSelected = a_citizenBarSelected;
  if (!a_selectedCrystal) return;
  const Ref<CrystalPropertyModifier> modifier = a_selectedCrystal->GetPrimaryPropertyModifier();
  m_modCategory = modifier->Category();
  m_modType = modifier->ModifierType();
}

static int Order(int64_t a_left, int64_t a_right) {
  return (a_left > a_right) - (a_left < a_right);
}
// The one for which the condition is true comes first.
static int First(bool a_left, bool a_right) {
  return int(a_right) - int(a_left);
}
static int CompareNames(const UnitTemplate& a_left, const UnitTemplate& a_right) {
  const auto text = [](const UnitTemplate& a_unit) {
    return a_unit.DisplayName() ? a_unit.DisplayName()->Text() : std::string();
  };
  const std::strong_ordering order = CompareText(text(a_left), text(a_right));
  return order < 0 ? -1 : order > 0;
}

int CrystalInventorySorter::Compare(const CitizenData& a_left, const CitizenData& a_right) const {
  if (&a_left == &a_right) return 0;
  const UnitTemplate* left = a_left.Template();
  const UnitTemplate* right = a_right.Template();
  if (!left || !right) return First(left, right);  // units without a template come last

  if (m_smartFilter) {
    if (&a_left == m_citizenBarSelected.Get()) return -1;
    if (&a_right == m_citizenBarSelected.Get()) return 1;
    if (m_selectedCrystal) {
      const Enums::FACTION faction = m_selectedCrystal->AttributeData->Faction;
      if (faction != Enums::FACTION::GENERIC) {
        if (const int order = First(left->Faction == faction, right->Faction == faction)) return order;
      }
      return CompareModifier(a_left, a_right);
    }
  }
  if (const int order = Order(left->DeploymentCost, right->DeploymentCost)) return order;
  return CompareNames(*left, *right);
}

// Units that can use the primary modifier come first. Otherwise compares the crystals in the same slot.
int CrystalInventorySorter::CompareModifier(const CitizenData& a_left, const CitizenData& a_right) const {
  const int order = First(a_left.Template()->CanUseCrystalPrimaryModifier(*m_selectedCrystal),
                          a_right.Template()->CanUseCrystalPrimaryModifier(*m_selectedCrystal));
  return order ? order : CompareSlot(a_left, a_right);
}

int CrystalInventorySorter::CompareSlot(const CitizenData& a_left, const CitizenData& a_right) const {
  const int32_t slot = m_selectedCrystal->AttributeData->SlotIndex();
  const CrystalInstance* left = a_left.GetCrystalInSlot(slot);
  const CrystalInstance* right = a_right.GetCrystalInSlot(slot);
  if (!left && !right) {
    const int order = Order(int64_t(a_right.Template()->Rarity), int64_t(a_left.Template()->Rarity));
    return order ? order : CompareNames(*a_left.Template(), *a_right.Template());
  }
  if (!left || !right) return First(!left, !right);
  if (const int order = First(IsMatching(*left), IsMatching(*right))) return order;
  return Order(int64_t(left->AttributeData->Rarity), int64_t(right->AttributeData->Rarity));
}

bool CrystalInventorySorter::IsMatching(const CrystalInstance& a_worn) const {
  const Ref<CrystalPropertyModifier> modifier = a_worn.GetPrimaryPropertyModifier();
  return modifier->Category() == m_modCategory && modifier->ModifierType() == m_modType;
}

}  // namespace qorv
