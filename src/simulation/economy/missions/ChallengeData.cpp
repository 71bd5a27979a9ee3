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
}
QORV_DESCRIBE(TokenPurchaseData) {
  QORV_FIELDS(TokenResourceID, TokenPurchaseCount);
}

ChallengeData::ChallengeData()
    : m_limitedTimePOIData(New<LimitedTimePOIData>()), m_playerMissionData(New<PlayerMissionData>()) {}
ChallengeData::~ChallengeData() = default;

ChallengeData::ChallengeData(QSJsonReader& a_reader) : ChallengeData() {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_completedQuests") m_completedQuests = a_reader.ValueAsIntList();
    if (a_name == "m_completedTutorials") m_completedTutorials = a_reader.ValueAsIntList();
    if (a_name == "m_moveModeTutorialComplete") m_moveModeTutorialComplete = a_reader.ValueAsBool();
    if (a_name == "m_crystalAccessGranted") m_crystalAccessGranted = a_reader.ValueAsBool();
    if (a_name == "m_limitedTimePOIData") m_limitedTimePOIData = New<LimitedTimePOIData>(a_reader);
    if (a_name == "m_playerMissionData") m_playerMissionData = New<PlayerMissionData>(a_reader);
    if (a_name == "m_currentDailyRegionIndex") m_currentDailyRegionIndex = a_reader.ValueAsInt();
    if (a_name == "m_convertedDailyMissions") m_convertedDailyMissions = a_reader.ValueAsBool();
  });
}

void ChallengeData::SetMoveModeTutorialComplete(bool a_value) {
  m_moveModeTutorialComplete = a_value;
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
  return groups.empty() ? 0 : groups.front()->MissionCount();
}

int32_t ChallengeData::GetValidDailyRegionIndex() const {
  if (m_playerMissionData->GetDailyMissionGroups().empty()) return 0;
  return std::min(m_currentDailyRegionIndex, GetDailyMissionCount() - 1);
}

void ChallengeData::AdvanceCurrentDailyRegionIndex() {
  if (m_playerMissionData->GetDailyMissionGroups().empty()) return;
  m_currentDailyRegionIndex = std::min(m_currentDailyRegionIndex + 1, GetDailyMissionCount());
}

TokenPurchaseData::TokenPurchaseData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "TokenResourceID") TokenResourceID = a_reader.ValueAsString();
    if (a_name == "TokenPurchaseCount") TokenPurchaseCount = a_reader.ValueAsInt();
  });
}

}  // namespace qorv
