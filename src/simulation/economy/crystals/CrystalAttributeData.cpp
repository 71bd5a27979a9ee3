/*
 * Maps the attributes of a crystal to short JSON keys and to ETL names, and derives an id, a text
 * and the new mark from them. The mark is one bit of m_flags, which IsNew and SetIsNew read and
 * write.
 */
#include "simulation/economy/crystals/CrystalAttributeData.h"

#include <fmt/format.h>

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CrystalAttributeData::CrystalFlags) {
  type.In<CrystalAttributeData>();
  QORV_MEMBERS(CrystalAttributeData::CrystalFlags, None, New);
}
QORV_DESCRIBE(CrystalAttributeData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.With(New<ETLObjectAttribute>("crystal_attribute"));
  type.Add("m_slot", &Self::Slot).JsonName("S").AlsoRead("Slot").With(New<ETLDataAttribute>("Slot"));
  type.Add("m_faction", &Self::Faction).JsonName("FAC").AlsoRead("Faction");
  type.Add("m_rarity", &Self::Rarity).JsonName("RAR").AlsoRead("Rarity").With(New<ETLDataAttribute>("Rarity"));
  type.Add("m_setIndex", &Self::SetIndex).JsonName("IDX").AlsoRead("SetIndex").With(New<ETLDataAttribute>("SetIndex"));
  type.Add("m_primaryModifierName", &Self::PrimaryModifierName)
      .JsonName("PMN")
      .AlsoRead("PrimaryModifierName")
      .With(New<ETLDataAttribute>("PrimaryModifierName"));
  type.Add("m_secondaryModifierNames", &Self::SecondaryModifierNames)
      .JsonName("SMN")
      .AlsoRead("SecondaryModifierNames");
  type.Add("m_flags", &Self::m_flags).JsonName("FLG");
  // m_new has no field of its own. It is a view of the New bit in m_flags, which is described
  // under FLG above.
  type.Property("m_new", &Self::IsNew, &Self::SetIsNew).JsonReadOnly();
  type.Method("GenerateID", &Self::GenerateID).With(New<ETLDataAttribute>("template_id"));
}

CrystalAttributeData::CrystalAttributeData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void CrystalAttributeData::SetIsNew(bool a_isNew) {
  // Clears only the New bit, so that other bits survive. With m_flags 3, others is 2; the result
  // is 3 for true and 2 for false.
  const auto others = int32_t(m_flags) & ~int32_t(CrystalFlags::New);
  m_flags = CrystalFlags(others | (a_isNew ? int32_t(CrystalFlags::New) : 0));
}

int32_t CrystalAttributeData::GenerateID() const {
  // The order, the separators and the text of the rarity are all part of the hashed string, so a
  // change to any of them changes the ids. A result of 32 bits cannot be unique for every possible
  // string.
  return HashAlgorithms::DJBHash(
      fmt::format("CrID:{}:{}:{}:{}", Slot, Value(Rarity).ToText(), SetIndex, PrimaryModifierName));
}

std::string CrystalAttributeData::ToString() const {
  std::string names;
  // The brackets separate the names: A and B become [A][B]. Without secondary modifiers, nothing
  // follows the label.
  for (const std::string& name : SecondaryModifierNames) names += "[" + name + "]";
  return fmt::format("Slot:{} Faction:{} Rarity:{} SetIndex:{} PrimaryModifierName:{} SecondaryModifierNames{}", Slot,
                     Value(Faction).ToText(), Value(Rarity).ToText(), SetIndex, PrimaryModifierName, names);
}

}  // namespace qorv
