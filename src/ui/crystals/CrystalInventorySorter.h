// The order of units in CrystalInventoryUI: by cost and name, or by how much they benefit from the selected crystal.
#pragma once

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class CrystalInstance;

class CrystalInventorySorter {
 public:
  CrystalInventorySorter();
  ~CrystalInventorySorter();

  void SetSettings(bool a_smart, CrystalInstance* a_selectedCrystal, CitizenData* a_citizenBarSelected);
  // Negative if a_left comes first.
  int Compare(const CitizenData& a_left, const CitizenData& a_right) const;

 private:
  int CompareModifier(const CitizenData& a_left, const CitizenData& a_right) const;
  int CompareSlot(const CitizenData& a_left, const CitizenData& a_right) const;
  bool IsMatching(const CrystalInstance& a_worn) const;

  bool m_smartFilter = false;
  Ref<CrystalInstance> m_selectedCrystal;
  Ref<CitizenData> m_citizenBarSelected;
  Enums::CrystalModifierCategory m_modCategory = Enums::CrystalModifierCategory::NONE;
  Enums::CrystalModifierType m_modType = Enums::CrystalModifierType::NONE;
};

}  // namespace qorv
