// The known attributes of a crystal on offer. Each class contains one attribute. Hidden attributes are missing in the
// record.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

// A declaration is enough here, because the constructors only take a reference.
class QSJsonReader;

class CrystalSlotFactionData : public Object {
  QORV_TYPE(CrystalSlotFactionData, Object)
 public:
  CrystalSlotFactionData() = default;
  explicit CrystalSlotFactionData(QSJsonReader& a_reader);
  // The default is an ordinary faction and not a mark for an unknown one. Whether the attribute is
  // known must therefore be told by the presence of the object, not by its value.
  Enums::FACTION m_faction = Enums::FACTION::MILITARY;
};

class CrystalSlotRarityData : public Object {
  QORV_TYPE(CrystalSlotRarityData, Object)
 public:
  CrystalSlotRarityData() = default;
  explicit CrystalSlotRarityData(QSJsonReader& a_reader);
  // As with the faction, STARTER does not mean that the rarity is hidden.
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
};

class CrystalSlotSetIDData : public Object {
  QORV_TYPE(CrystalSlotSetIDData, Object)
 public:
  CrystalSlotSetIDData() = default;
  explicit CrystalSlotSetIDData(QSJsonReader& a_reader);
  int32_t m_setID = 0;
};

class CrystalSlotPrimaryModData : public Object {
  QORV_TYPE(CrystalSlotPrimaryModData, Object)
 public:
  CrystalSlotPrimaryModData() = default;
  explicit CrystalSlotPrimaryModData(QSJsonReader& a_reader);
  std::string m_primaryModName;
};

}  // namespace qorv
