// Requirements that depend on the state of the client, such as open screens, HUDs and the camera. They are used by
// tutorials. They ignore a_participant, and return false if an object that they need does not exist.
#pragma once

#include "simulation/economy/rules/Requirement.h"

namespace qorv {

// True unless a guided move of the camera is in progress.
class CameraNotZoomingReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CameraNotZoomingReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// True if a town of the player's level can show quests.
class CanAccessQuestsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CanAccessQuestsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// True if the town editor shows its tab for towers, and the tower in this slot can be built.
class CanDeployTowerInSlot : public ServerShared::Requirement {
  QORV_REQUIREMENT(CanDeployTowerInSlot, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_slotID = 0;
};

// True if the player has enough tokens to upgrade the tower.
class CanLevelTowerReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CanLevelTowerReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_towerID = 0;
};

class CloseFriendsEnabledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CloseFriendsEnabledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// True during the animation that is shown when the town reaches a new level.
class LevelUpSeqActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LevelUpSeqActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class LevelUpSummaryOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LevelUpSummaryOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// True if the player's own town is shown and one of its citizens offers a quest.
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

// Refers to the region map that is open, or was open last.
class RegionHasAccessiblePeriodicPOIReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(RegionHasAccessiblePeriodicPOIReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  bool m_isNotComplete = false;  // ignores points of interest that are already completed
  int32_t m_periodicPOIControllerID = 0;
};

// True if neither a finger nor the mouse button is held down. The camera must not move while a building is dragged.
class NoTouchReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(NoTouchReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// True if the meteor button shows the artifacts of the day.
class SlotIndicatorActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(SlotIndicatorActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
