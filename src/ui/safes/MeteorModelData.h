// Maps meteors to the template ids of their fragments and of their glow effect.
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
  static constexpr int32_t GIANT_ARTIFACT_REWARD_NUM = 5;  // minimum for a giant meteor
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
  // Prefers the fragment made for a_type over those of other types. Returns 0 if no fragment matches.
  int32_t GetFragmentTID(Enums::RARITY a_rarity, bool a_giant, int32_t a_index, SafePrefabType a_type) const;

 private:
  std::vector<int32_t> m_glowFXTIDs;
  std::vector<MeteorFragmentData> m_fragmentData;
};

}  // namespace qorv
