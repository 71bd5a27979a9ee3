#include "ui/safes/MeteorModelData.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(MeteorModelData::MeteorFragmentData) {
  type.In<MeteorModelData>();
  type.Add("m_fragObjectTID", &Self::m_fragObjectTID);
  type.Add("m_isGiant", &Self::m_isGiant);
  type.Add("m_rarity", &Self::m_rarity);
  type.Add("m_index", &Self::m_index);
  type.Add("m_safePrefabType", &Self::m_safePrefabType);
}

QORV_DESCRIBE(MeteorModelData) {
  type.Add("m_glowFXTIDs", &Self::m_glowFXTIDs);
  type.Add("m_fragmentData", &Self::m_fragmentData);
}

int32_t MeteorModelData::GetFragmentTID(Enums::RARITY /*a_rarity*/, bool /*a_giant*/, int32_t /*a_index*/,
                                        SafePrefabType /*a_type*/) const {
  NotBuilt("MeteorModelData::GetFragmentTID");
}

}  // namespace qorv
