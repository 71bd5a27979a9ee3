// The models, scale and sounds that SafeOpenUI uses for each type of safe.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

class SafeModelSettings final : public TemplateObject {
  QORV_TYPE(SafeModelSettings, TemplateObject)
 public:
  struct OpenSafeSounds {
    QORV_STRUCT(OpenSafeSounds)
    std::string safeRevealed = "SND_OpenSafe";
    std::string safeDoorOpened = "SND_Reward_Reveal_Common";
    std::string safeExit;
  };
  // A template id is 0 if the safe has no such part.
  struct SafeDisplayData {
    QORV_STRUCT(SafeDisplayData)
    float m_scale = 0.8f;
    int32_t m_lockTID = 0;
    int32_t m_doorTID = 0;
    int32_t m_safeTID = 0;
    OpenSafeSounds m_sounds;
  };
  struct SafeTypeToDisplayData {
    QORV_STRUCT(SafeTypeToDisplayData)
    SafePrefabType m_safeType = SafePrefabType::NONE;
    SafeDisplayData m_displayData;
  };

  const SafeDisplayData* GetSafeDisplayData(SafePrefabType a_type) const;  // may be null

 private:
  std::vector<SafeTypeToDisplayData> m_safeDisplayDatas;
};

}  // namespace qorv
