// The player's progress in quests, tutorials and missions, and the current region of the daily missions. Part of the
// player's record.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class LimitedTimePOIData;
class MissionGroupInstance;
class PeriodicPOIControllerTemplate;
class PlayerMissionData;
class QSJsonReader;

class ChallengeData : public Object {
  QORV_TYPE(ChallengeData, Object)
 public:
  ChallengeData();
  explicit ChallengeData(QSJsonReader& a_reader);
  ~ChallengeData() override;

  bool HasCompletedQuest(int32_t a_id) const { return std::ranges::count(m_completedQuests, a_id) > 0; }
  bool HasCompletedTutorial(int32_t a_id) const { return std::ranges::count(m_completedTutorials, a_id) > 0; }

  // The setters notify the server if a_value is true.
  bool MoveModeTutorialComplete() const { return m_moveModeTutorialComplete; }
  void SetMoveModeTutorialComplete(bool a_value);
  bool CrystalAccessGranted() const { return m_crystalAccessGranted; }
  void SetCrystalAccessGranted(bool a_value);

  bool IsActivePeriodicPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate, int32_t a_poiID) const;

  // The first group of daily missions contains the PvP mission (index 0), one mission for each region of the map, and
  // the mission of the meteors. These functions use the indices of this group.
  int32_t GetDailyMissionCount() const;
  int32_t GetValidDailyRegionIndex() const;
  void AdvanceCurrentDailyRegionIndex();
  // Returns the index of the mission that the group's crate requires beside the PvP mission.
  int32_t GetCrateMissionIndex(const MissionGroupInstance& a_group) const;

  std::vector<int32_t> m_completedQuests;
  std::vector<int32_t> m_completedTutorials;
  Ref<LimitedTimePOIData> m_limitedTimePOIData;
  Ref<PlayerMissionData> m_playerMissionData;
  int32_t m_currentDailyRegionIndex = 1;
  bool m_convertedDailyMissions = false;

 private:
  bool m_moveModeTutorialComplete = false;
  bool m_crystalAccessGranted = false;
};

// How often the player has bought tokens of one kind.
class TokenPurchaseData : public Object {
  QORV_TYPE(TokenPurchaseData, Object)
 public:
  TokenPurchaseData() = default;
  explicit TokenPurchaseData(QSJsonReader& a_reader);

  std::string TokenResourceID;
  int32_t TokenPurchaseCount = 0;
  int32_t PendingCost = 0;  // gold for purchases that the server has not confirmed yet; not stored
};

}  // namespace qorv
