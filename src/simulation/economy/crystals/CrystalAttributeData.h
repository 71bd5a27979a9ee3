// The fixed attributes of a crystal: slot, faction, rarity, set and modifiers. All objects that refer to the same
// crystal share one instance.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class QSJsonReader;

class CrystalAttributeData : public Object {
  QORV_TYPE(CrystalAttributeData, Object)
 public:
  enum class CrystalFlags : int32_t { None = 0, New = 1 };
  static constexpr int32_t MAX_SECONDARY_STATS = 3;

  CrystalAttributeData() = default;
  explicit CrystalAttributeData(QSJsonReader& a_reader);

  int32_t SlotIndex() const { return Slot - 1; }
  bool IsNew() const { return (int32_t(m_flags) & int32_t(CrystalFlags::New)) != 0; }
  void SetIsNew(bool a_isNew);
  // Returns an id for analytics and the ledger. It ignores the faction and the secondary modifiers.
  int32_t GenerateID() const;
  std::string ToString() const override;

  int32_t Slot = 0;  // 1 to 5
  Enums::FACTION Faction = Enums::FACTION::MILITARY;
  Enums::RARITY Rarity = Enums::RARITY::STARTER;
  int32_t SetIndex = 0;
  std::string PrimaryModifierName;
  std::vector<std::string> SecondaryModifierNames;  // in the order in which levels unlock them
  CrystalFlags m_flags = CrystalFlags::None;
};
QORV_ENUM(CrystalAttributeData::CrystalFlags)

}  // namespace qorv
