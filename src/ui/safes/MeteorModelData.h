// Which fragments and glow belong to which meteor.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

class MeteorModelData final : public TemplateObject {
  QORV_TYPE(MeteorModelData, TemplateObject)
 public:
  static constexpr int32_t NUM_FRAGMENTS = 5;
  static constexpr int32_t GIANT_ARTIFACT_REWARD_NUM = 5;  // so many make it a giant one
  static constexpr int32_t MAX_ARTIFACTS_PER_METEOR = 6;

  struct MeteorFragmentData {
    QORV_STRUCT(MeteorFragmentData)
    int32_t m_fragObjectTID = 0;
    bool m_isGiant = false;
    Enums::RARITY m_rarity = Enums::RARITY::STARTER;
    int32_t m_index = 0;
    SafePrefabType m_safePrefabType = SafePrefabType::NONE;
  };

  const std::vector<int32_t>& GlowFXTIDs() const { return m_glowFXTIDs; }  // by rarity
  // The fragment made for that kind of safe, else one of any kind; 0 for none.
  int32_t GetFragmentTID(Enums::RARITY a_rarity, bool a_giant, int32_t a_index, SafePrefabType a_type) const;

 private:
  std::vector<int32_t> m_glowFXTIDs;
  std::vector<MeteorFragmentData> m_fragmentData;
};

}  // namespace qorv
