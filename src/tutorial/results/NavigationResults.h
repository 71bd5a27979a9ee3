// Effects that take the player somewhere: to a town or a fight that was made for a tutorial, back from the map, or to a
// screen. Links that open the game run those whose names begin with "Res"; the event then carries the link's id
// (IdData).
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/rules/Result.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

// Shows the town of a point of interest as if it were the player's own, with these units in it.
class LoadAlternateTownResult : public ServerShared::Result {
  QORV_TYPE(LoadAlternateTownResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::string m_townLocation;  // the file of the point's layout
  std::vector<int32_t> m_unitIDs;
  bool m_noTownName = false;
};

// Attacks the town of a point of interest as if it were a player's, as soon as a loading screen is shown.
class LoadPvPTownResult : public ServerShared::Result {
  QORV_TYPE(LoadPvPTownResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::string m_POIName;  // the file of its layout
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

// The live event of that id, while the player can still get something from it.
class ResOpenEventUI : public ServerShared::Result {
  QORV_TYPE(ResOpenEventUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;  // false in any case
};

// The mailbox, with what the player of that id has asked.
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
// Any screen by its template.
class ResOpenUI : public ServerShared::Result {
  QORV_TYPE(ResOpenUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_uiTid = 0;
};
// The chat of the player's guild, if he has one.
class ResOpenGuildUI : public ServerShared::Result {
  QORV_TYPE(ResOpenGuildUI, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// The mailbox, with the letters of the player of that id who would like to join the guild.
class ResOpenGuildRequest : public ServerShared::Result {
  QORV_TYPE(ResOpenGuildRequest, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// The next safe of the locksmith that can be opened.
class ResOpenReadySafe : public ServerShared::Result {
  QORV_TYPE(ResOpenReadySafe, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
