// Describes a point of interest: where it is, what unlocks it and what rewards it gives. Its battle layout is found by
// m_poiLocation (POIInfoListTemplate).
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class PlayerInstance;
class SafeTemplate;

class MapPOITemplate : public Object {
  QORV_TYPE(MapPOITemplate, Object)
 public:
  static constexpr const char* MAP_POI_TABLE = "MapPOI";  // sections of the translated texts
  static constexpr const char* MAP_POI_POIScoreNames = "MapPOIScoreNames";
  static constexpr const char* STRING_KEY_FORMAT = "000000";
  static constexpr int32_t REWARD_LEVEL = 0;
  static constexpr int32_t NUM_REWARD_SLOTS = 4;

  enum class HasPeriodicRewardType : int32_t { None, HasPeriodicReward, NotHasPeriodicReward };
  using RewardIds = std::vector<int32_t>;  // ids of safes; less than 1: an empty slot

  void OnPostLoad();

  // Visits every slot of the star levels 0 to 3, including empty ones.
  void ForEachReward(const std::function<void(int32_t a_safeID)>& a_action) const;
  const RewardIds* GetLootRewardsForStarlevel(int32_t a_stars) const;  // null if a_stars is not from 0 to 3
  bool HasRewardsAtStarLevel(int32_t a_stars) const;
  // The reward with the highest rarity at this star level or above. If several are equal, the last one. Ignores safes
  // whose OpenSafePrefabType is NONE.
  SafeTemplate* GetHighestReward(int32_t a_starIndex) const;
  bool IsPeriodicPOI() const;
  bool CheckPeriodicPOIState(const PlayerInstance& a_player) const;

  int32_t m_templateID = 0;  // 0 is a valid id
  std::string m_poiLocation;
  RewardIds m_lootRewardsStars0;
  RewardIds m_lootRewardsStars1;
  RewardIds m_lootRewardsStars2;
  RewardIds m_lootRewardsStars3;
  std::array<RewardIds, NUM_REWARD_SLOTS> m_lootRewardIds;  // the four lists above, filled by OnPostLoad
  int32_t m_exhaustionTemplateID = 0;
  int32_t m_periodicPOIControllerGroupID = 0;
  int32_t m_regionID = 0;
  int32_t m_poiNode = 0;  // several points can share a node
  bool m_isMainline = false;
  int32_t m_unlockPlayerLevel = 0;
  std::vector<int32_t> m_unlockPOIComplete;  // completing one of them is enough
  HasPeriodicRewardType m_hasPeriodicRewardType = HasPeriodicRewardType::None;
  int32_t m_unlockDelayAfterRegionInHours = 0;
  std::string m_debugName;
  int32_t m_markerPrefabTID = 0;
  int32_t m_worldMapMeteorTID = 0;
  bool m_isFarmable = false;
};
QORV_ENUM(MapPOITemplate::HasPeriodicRewardType)

}  // namespace qorv
