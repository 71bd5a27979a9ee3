#include "ui/safes/MeteorModelData.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(MeteorModelData::MeteorFragmentData) {
  type.In<MeteorModelData>();
  QORV_FIELDS(m_fragObjectTID, m_isGiant, m_rarity, m_index, m_safePrefabType);
}

QORV_DESCRIBE(MeteorModelData) {
  QORV_FIELDS(m_glowFXTIDs, m_fragmentData);
}

int32_t MeteorModelData::GetFragmentTID(Enums::RARITY a_rarity, bool a_giant, int32_t a_index,
                                        SafePrefabType a_type) const {
  const auto fits = [&](const MeteorFragmentData& a_data) {
    return a_data.m_rarity == a_rarity && a_data.m_isGiant == a_giant && a_data.m_index == a_index;
  };
  const auto isExact = [&](const MeteorFragmentData& a_data) {
    return fits(a_data) && a_data.m_safePrefabType == a_type;
  };
  auto found = std::ranges::find_if(m_fragmentData, isExact);
  if (found == m_fragmentData.end()) found = std::ranges::find_if(m_fragmentData, fits);
  return found == m_fragmentData.end() ? 0 : found->m_fragObjectTID;
}

}  // namespace qorv
