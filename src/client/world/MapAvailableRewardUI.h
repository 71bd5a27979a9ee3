// Shows one of the possible rewards of a scouted point: the safes for a number of stars, and their level.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class Picture;

class MapAvailableRewardUI final : public Component {
  QORV_TYPE(MapAvailableRewardUI, Component)
 public:
  MapAvailableRewardUI();
  ~MapAvailableRewardUI() override;

  void Init(const std::vector<int32_t>& a_rewards, bool a_isMeteor);  // template ids of safes

 private:
  // Set by the .tree file.
  Ref<Picture> m_rewardImage;
  Ref<Picture> m_secondRewardImage;
  Ref<Label> m_levelText;
  Ref<SceneObject> m_meteorLevelGO;
  Ref<Label> m_meteorLevelText;
};

}  // namespace qorv
