// Rewards for SafeOpenUI or OpenMeteorUI, usually from one safe.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class LootTableRewards;
class SafeTemplate;

class LootRewardInfo final : public Object {
  QORV_TYPE(LootRewardInfo, Object)
 public:
  LootRewardInfo(Ref<LootTableRewards> a_lootRewards, Ref<SafeTemplate> a_crateTemplate);

  ~LootRewardInfo() override;
  LootTableRewards* LootRewards() const;
  SafeTemplate* CrateTemplate() const;  // null if the rewards do not come from a safe

 private:
  Ref<LootTableRewards> m_lootRewards;
  Ref<SafeTemplate> m_crateTemplate;
};

}  // namespace qorv
