// Results that take the player to another place: to a town or fight made for a tutorial, to a map or to a screen.
// TutorialCheck.cpp lists those that deep links may use; a_participant then contains the id from the link (IdData).
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/rules/Result.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

// Shows the town of a point of interest as if it were the player's own, with the given units as citizens.
class LoadAlternateTownResult : public ServerShared::Result {
  QORV_TYPE(LoadAlternateTownResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::string m_townLocation;  // the file name of the point of interest
  std::vector<int32_t> m_unitIDs;
  bool m_noTownName = false;
};

// Attacks the town of a point of interest as if it belonged to another player. Waits until a loading screen is shown.
class LoadPvPTownResult : public ServerShared::Result {
  QORV_TYPE(LoadPvPTownResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::string m_POIName;  // the file name of the point of interest
  bool m_forceReturnToTown = false;
};

class CloseWorldMapResult : public ServerShared::Result {
  QORV_TYPE(CloseWorldMapResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

class ResEnterWorldMap : public ServerShared::Result {
  QORV_TYPE(ResEnterWorldMap, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

class ResOpenDefenseRewardsUI : public ServerShared::Result {
  QORV_TYPE(ResOpenDefenseRewardsUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_showDefenseLogs = false;
};

// Opens the live event with the id from the link, if it is running or in its grace period.
class ResOpenEventUI : public ServerShared::Result {
  QORV_TYPE(ResOpenEventUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;  // always returns false
};

// Opens the mailbox at the friend request of the player whose id is in the link.
class ResOpenFriendRequest : public ServerShared::Result {
  QORV_TYPE(ResOpenFriendRequest, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

class OpenSocialPanelResult : public ServerShared::Result {
  QORV_TYPE(OpenSocialPanelResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  TownHUDUI::SocialTab m_tabToOpen = TownHUDUI::SocialTab::Friends;
};
// Opens any screen by its template id. Screens that need data from their caller stay empty, except the arsenal.
class ResOpenUI : public ServerShared::Result {
  QORV_TYPE(ResOpenUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_uiTid = 0;
};
// Opens the chat of the player's guild. Has no effect if the player is not in a guild.
class ResOpenGuildUI : public ServerShared::Result {
  QORV_TYPE(ResOpenGuildUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// Opens the mailbox at the guild application of the player whose id is in the link.
class ResOpenGuildRequest : public ServerShared::Result {
  QORV_TYPE(ResOpenGuildRequest, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// Opens the next safe of the locksmith that is ready.
class ResOpenReadySafe : public ServerShared::Result {
  QORV_TYPE(ResOpenReadySafe, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
