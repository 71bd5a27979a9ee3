#include "ui/safes/LootRewardInfo.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

QORV_DESCRIBE(LootRewardInfo) {}

LootRewardInfo::LootRewardInfo(Ref<LootTableRewards> a_lootRewards, Ref<SafeTemplate> a_crateTemplate)
    : m_lootRewards(std::move(a_lootRewards)), m_crateTemplate(std::move(a_crateTemplate)) {}

LootRewardInfo::~LootRewardInfo() {}

LootTableRewards* LootRewardInfo::LootRewards() const {
  return m_lootRewards.Get();
}

SafeTemplate* LootRewardInfo::CrateTemplate() const {
  return m_crateTemplate.Get();
}

}  // namespace qorv
