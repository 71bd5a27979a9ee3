// Conditions that only the client can answer: what screens and HUDs show, where the camera is, what the player could do
// at this moment. Tutorials ask them. None of them looks at the event, and what is missing answers no.
#pragma once

#include "simulation/economy/rules/Requirement.h"

namespace qorv {

// No guided move of the camera is under way.
class CameraNotZoomingReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CameraNotZoomingReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// A town of the player's level shows quests.
class CanAccessQuestsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CanAccessQuestsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// The editor of the town shows towers, and the one of that slot can be built.
class CanDeployTowerInSlot : public ServerShared::Requirement {
  QORV_REQUIREMENT(CanDeployTowerInSlot, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_slotID = 0;
};

// There are enough tokens for the tower's next level.
class CanLevelTowerReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CanLevelTowerReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_towerID = 0;
};

class CloseFriendsEnabledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CloseFriendsEnabledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// The town's level-up: its animation, and the summary after it.
class LevelUpSeqActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LevelUpSeqActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class LevelUpSummaryOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LevelUpSummaryOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// A citizen of the home town, which is shown, offers a quest.
class QuestPromptActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(QuestPromptActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

class RankInfoViewOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(RankInfoViewOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class RateTheGameActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(RateTheGameActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// On the region map that is open, or was last.
class RegionHasAccessiblePeriodicPOIReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(RegionHasAccessiblePeriodicPOIReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  bool m_isNotComplete = false;  // those that were won do not count
  int32_t m_periodicPOIControllerID = 0;
};

// The button of the meteors shows which artifacts fall today.
class SlotIndicatorActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(SlotIndicatorActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
