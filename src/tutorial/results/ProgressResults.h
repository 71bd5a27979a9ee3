// Effects on the player's record: what a tutorial marks as done or seen, and what it makes sure of. What it gives him
// stands where the server finds it, too (TutorialRewardResults).
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

class EnablePvPForPlayerResult : public ServerShared::Result {
  QORV_TYPE(EnablePvPForPlayerResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// That citizen offers a quest now, if there is one for him. At home only.
class ForceCitizenQuestRes : public ServerShared::Result {
  QORV_TYPE(ForceCitizenQuestRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_citID = 0;
  bool m_interactable = false;  // the mark over him can be tapped
};

// The news of today were not read yet.
class MakeDailyNewsViewableRes : public ServerShared::Result {
  QORV_TYPE(MakeDailyNewsViewableRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// Gives the gold that the player lacks for a crystal of that level. The server gives it, too; so nothing is given
// outside of a tutorial, of which the server would not hear.
class MakeSurePlayerHasEnoughForUpgradeRes : public ServerShared::Result {
  QORV_TYPE(MakeSurePlayerHasEnoughForUpgradeRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  int32_t m_upgradeLevel = 0;
};

class MarkTowersAsViewedRes : public ServerShared::Result {
  QORV_TYPE(MarkTowersAsViewedRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::vector<int32_t> m_towerIDs;
};
class MarkUnitsAsViewedRes : public ServerShared::Result {
  QORV_TYPE(MarkUnitsAsViewedRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::vector<int32_t> m_unitIDs;
};

class MarkTutorialCompleteResult : public ServerShared::Result {
  QORV_TYPE(MarkTutorialCompleteResult, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_tutorialID = 0;
};
class MarkMoveModeTutorialComplete : public ServerShared::Result {
  QORV_TYPE(MarkMoveModeTutorialComplete, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

class SendCrystalAccessGrantedRes : public ServerShared::Result {
  QORV_TYPE(SendCrystalAccessGrantedRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
