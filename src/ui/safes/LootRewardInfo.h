// The rewards of one safe, as screens queue them for the reveal.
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
  SafeTemplate* CrateTemplate() const;  // may be none

 private:
  Ref<LootTableRewards> m_lootRewards;
  Ref<SafeTemplate> m_crateTemplate;
};

}  // namespace qorv
