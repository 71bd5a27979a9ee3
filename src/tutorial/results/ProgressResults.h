// Results that change the player's data, for example to mark a tutorial as complete or a unit as viewed. Most rewards
// of tutorials are in TutorialRewardResults, since the server also runs those.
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

// Makes the citizen offer a quest if one is available. Fails outside of the player's own town.
class ForceCitizenQuestRes : public ServerShared::Result {
  QORV_TYPE(ForceCitizenQuestRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_citID = 0;
  bool m_interactable = false;  // allows the player to tap the quest prompt
};

// Marks today's news as unread.
class MakeDailyNewsViewableRes : public ServerShared::Result {
  QORV_TYPE(MakeDailyNewsViewableRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// Gives the player the gold that is missing for upgrading a crystal from this level to the next. The gift is reported
// to the server as a result of the running tutorial. Without a tutorial, that is not possible, and nothing is given.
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
