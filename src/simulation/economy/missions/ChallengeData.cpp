/*
 * Stores the player's quest, tutorial and mission progress and works out which daily mission is
 * current. The index of the daily region moves forward through AdvanceCurrentDailyRegionIndex and
 * may end one past the last mission. Readers therefore go through GetValidDailyRegionIndex or
 * GetCrateMissionIndex, which bring it back into range. All of these take their limits from the
 * first daily group, except that the crate's index uses the count of the group passed in once its
 * reward is collected.
 */
#include "simulation/economy/missions/ChallengeData.h"

#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CrystalActions.h"
#include "net/server_actions/PlayerActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/world/LimitedTimePOIData.h"

namespace qorv {

QORV_DESCRIBE(ChallengeData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_completedQuests, m_completedTutorials, m_moveModeTutorialComplete, m_crystalAccessGranted,
              m_limitedTimePOIData, m_playerMissionData, m_currentDailyRegionIndex, m_convertedDailyMissions);
}
QORV_DESCRIBE(TokenPurchaseData) {
  QORV_FIELDS(TokenResourceID, TokenPurchaseCount);
}

ChallengeData::ChallengeData()
    : m_limitedTimePOIData(New<LimitedTimePOIData>()), m_playerMissionData(New<PlayerMissionData>()) {}
ChallengeData::~ChallengeData() = default;

// Delegates first so that the POI and mission objects exist before the record is read.
ChallengeData::ChallengeData(QSJsonReader& a_reader) : ChallengeData() {
  a_reader.ReadRecord(*this);
}

void ChallengeData::SetMoveModeTutorialComplete(bool a_value) {
  m_moveModeTutorialComplete = a_value;
  // Only true is sent. Setting true again sends the action again.
  if (a_value) ServerActionManager::SendAction(New<MoveModeTutorialCompleteAction>());
}

void ChallengeData::SetCrystalAccessGranted(bool a_value) {
  m_crystalAccessGranted = a_value;
  if (a_value) ServerActionManager::SendAction(New<CrystalsAccessedAction>());
}

bool ChallengeData::IsActivePeriodicPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                        int32_t a_poiID) const {
  return m_limitedTimePOIData->IsActivePeriodicPOI(a_controllerTemplate, a_poiID);
}

int32_t ChallengeData::GetDailyMissionCount() const {
  const PlayerMissionData::Groups& groups = m_playerMissionData->GetDailyMissionGroups();
  // Only the first group counts; later groups do not affect the indices.
  return groups.empty() ? 0 : groups.front()->MissionCount();
}

int32_t ChallengeData::GetValidDailyRegionIndex() const {
  if (m_playerMissionData->GetDailyMissionGroups().empty()) return 0;
  // With 7 missions, a stored index of 7 gives 6, the last mission.
  return std::min(m_currentDailyRegionIndex, GetDailyMissionCount() - 1);
}

void ChallengeData::AdvanceCurrentDailyRegionIndex() {
  if (m_playerMissionData->GetDailyMissionGroups().empty()) return;
  // The limit is the count, not the last index: with 7 missions, 6 still advances to 7 and then
  // stays there. GetCrateMissionIndex needs this extra step to find the last region after its
  // crate is collected.
  m_currentDailyRegionIndex = std::min(m_currentDailyRegionIndex + 1, GetDailyMissionCount());
}

// With 7 missions and a collected crate, a stored index of 3 gives 2, and 7 gives 6.
int32_t ChallengeData::GetCrateMissionIndex(const MissionGroupInstance& a_group) const {
  // Collecting the crate has already advanced the index to the next day's region.
  const int32_t index = a_group.CollectedReward() ? std::min(m_currentDailyRegionIndex, a_group.MissionCount()) - 1
                                                  : GetValidDailyRegionIndex();
  // A group without missions would otherwise give -1.
  return std::max(index, 0);
}

TokenPurchaseData::TokenPurchaseData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

}  // namespace qorv
