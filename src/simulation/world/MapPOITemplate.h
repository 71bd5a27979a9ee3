// The authored description of one point of interest: where it lies, what unlocks it and what it rewards. Its battle
// layout is found under m_poiLocation (POIInfoListTemplate).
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
  static constexpr const char* MAP_POI_TABLE = "MapPOI";  // sections of texts
  static constexpr const char* MAP_POI_POIScoreNames = "MapPOIScoreNames";
  static constexpr const char* STRING_KEY_FORMAT = "000000";
  static constexpr int32_t REWARD_LEVEL = 0;
  static constexpr int32_t NUM_REWARD_SLOTS = 4;

  enum class HasPeriodicRewardType : int32_t { None, HasPeriodicReward, NotHasPeriodicReward };
  using RewardIds = std::vector<int32_t>;  // of safes; below 1: an empty place

  void OnPostLoad();

  // Every place of the star levels 0 to 3, empty ones included.
  void ForEachReward(const std::function<void(int32_t a_safeID)>& a_action) const;
  const RewardIds* GetLootRewardsForStarlevel(int32_t a_stars) const;  // none outside of 0 to 3
  bool HasRewardsAtStarLevel(int32_t a_stars) const;
  // Of that star level and those above it; of equal ones the last.
  SafeTemplate* GetHighestReward(int32_t a_starIndex) const;
  bool IsPeriodicPOI() const;
  bool CheckPeriodicPOIState(const PlayerInstance& a_player) const;

  int32_t m_templateID = 0;  // 0 is an id like others
  std::string m_poiLocation;
  RewardIds m_lootRewardsStars0;
  RewardIds m_lootRewardsStars1;
  RewardIds m_lootRewardsStars2;
  RewardIds m_lootRewardsStars3;
  std::array<RewardIds, NUM_REWARD_SLOTS> m_lootRewardIds;  // the four above, once loaded
  int32_t m_exhaustionTemplateID = 0;
  int32_t m_periodicPOIControllerGroupID = 0;
  int32_t m_regionID = 0;
  int32_t m_poiNode = 0;  // points may share one
  bool m_isMainline = false;
  int32_t m_unlockPlayerLevel = 0;
  std::vector<int32_t> m_unlockPOIComplete;  // one of them is enough
  HasPeriodicRewardType m_hasPeriodicRewardType = HasPeriodicRewardType::None;
  int32_t m_unlockDelayAfterRegionInHours = 0;
  std::string m_debugName;
  int32_t m_markerPrefabTID = 0;
  int32_t m_worldMapMeteorTID = 0;
  bool m_isFarmable = false;
};
QORV_ENUM(MapPOITemplate::HasPeriodicRewardType)

}  // namespace qorv
