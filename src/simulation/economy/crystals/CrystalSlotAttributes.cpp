/*
 * Describes the single field of each attribute class for JSON and lets a reader fill it. Each
 * reader constructor passes its own object to ReadRecord, so a new attribute needs both a
 * described field and such a constructor.
 */
#include "simulation/economy/crystals/CrystalSlotAttributes.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(CrystalSlotFactionData) {
  type.With(New<JsonOptIn>());
  type.Add("m_faction", &Self::m_faction).InJson();
}
QORV_DESCRIBE(CrystalSlotRarityData) {
  type.With(New<JsonOptIn>());
  type.Add("m_rarity", &Self::m_rarity).InJson();
}
QORV_DESCRIBE(CrystalSlotSetIDData) {
  type.With(New<JsonOptIn>());
  type.Add("m_setID", &Self::m_setID).InJson();
}
QORV_DESCRIBE(CrystalSlotPrimaryModData) {
  type.With(New<JsonOptIn>());
  type.Add("m_primaryModName", &Self::m_primaryModName).InJson();
}

CrystalSlotFactionData::CrystalSlotFactionData(QSJsonReader& a_reader) {
  // The default from the header is already set at this point, so reading comes after it.
  a_reader.ReadRecord(*this);
}
CrystalSlotRarityData::CrystalSlotRarityData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}
CrystalSlotSetIDData::CrystalSlotSetIDData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}
CrystalSlotPrimaryModData::CrystalSlotPrimaryModData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

}  // namespace qorv
