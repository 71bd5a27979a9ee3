/*
 * Answers questions about the rewards and the periodic state of one point. OnPostLoad gathers the
 * four loaded reward lists into one array indexed by stars, and the reward methods read that
 * array, so it must run before them. GetHighestReward resolves safe ids through SafeManager, while
 * the periodic checks ask WorldMapManager and the player.
 */
#include "simulation/world/MapPOITemplate.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(MapPOITemplate::HasPeriodicRewardType) {
  using enum MapPOITemplate::HasPeriodicRewardType;
  type.In<MapPOITemplate>();
  type.Members("None, HasPeriodicReward, NotHasPeriodicReward", {None, HasPeriodicReward, NotHasPeriodicReward});
}
QORV_DESCRIBE(MapPOITemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templateID, m_poiLocation, m_lootRewardsStars0, m_lootRewardsStars1, m_lootRewardsStars2,
              m_lootRewardsStars3, m_exhaustionTemplateID, m_periodicPOIControllerGroupID, m_regionID, m_poiNode,
              m_isMainline, m_unlockPlayerLevel, m_unlockPOIComplete, m_hasPeriodicRewardType,
              m_unlockDelayAfterRegionInHours, m_debugName, m_markerPrefabTID, m_worldMapMeteorTID, m_isFarmable);
}

// Copies the lists, so a later change to one of them shows in the reward methods only after
// another call.
void MapPOITemplate::OnPostLoad() {
  m_lootRewardIds = {m_lootRewardsStars0, m_lootRewardsStars1, m_lootRewardsStars2, m_lootRewardsStars3};
}

void MapPOITemplate::ForEachReward(const std::function<void(int32_t)>& a_action) const {
  if (!a_action) return;
  for (const RewardIds& ids : m_lootRewardIds) std::ranges::for_each(ids, a_action);
}

const MapPOITemplate::RewardIds* MapPOITemplate::GetLootRewardsForStarlevel(int32_t a_stars) const {
  return a_stars < 0 || a_stars >= NUM_REWARD_SLOTS ? nullptr : &m_lootRewardIds[a_stars];
}

bool MapPOITemplate::HasRewardsAtStarLevel(int32_t a_stars) const {
  const RewardIds* ids = GetLootRewardsForStarlevel(a_stars);
  // Slots of {0, 0} count as no reward, although the list itself is not empty.
  return ids && std::ranges::any_of(*ids, [](int32_t a_id) { return a_id > 0; });
}

// A negative index starts at 0; an index of 4 or more skips the loop and gives null.
SafeTemplate* MapPOITemplate::GetHighestReward(int32_t a_starIndex) const {
  SafeTemplate* best = nullptr;
  for (int32_t stars = std::max(a_starIndex, 0); stars < NUM_REWARD_SLOTS; ++stars) {
    for (const int32_t id : m_lootRewardIds[stars]) {
      SafeTemplate* safe = id < 1 ? nullptr : SafeManager::Get().GetSafeTemplate(id);
      if (!safe || safe->OpenSafePrefabType == SafeTemplate::PrefabType::NONE) continue;
      if (!best || safe->Rarity >= best->Rarity) best = safe;
    }
  }
  return best;
}

bool MapPOITemplate::IsPeriodicPOI() const {
  return WorldMapManager::Get().IsPeriodicPOIControllerGroupIDValid(m_periodicPOIControllerGroupID);
}

bool MapPOITemplate::CheckPeriodicPOIState(const PlayerInstance& a_player) const {
  if (m_hasPeriodicRewardType == HasPeriodicRewardType::None) return true;
  // Compares two booleans: a NotHasPeriodicReward point passes exactly while it is not active, as
  // false == false.
  return a_player.IsActivePeriodicPOI(*this) == (m_hasPeriodicRewardType == HasPeriodicRewardType::HasPeriodicReward);
}

}  // namespace qorv
