#include "tutorial/results/ProgressResults.h"

#include <algorithm>

#include "client/combat/CitizenRenderBehavior.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rewards/TutorialRewardResults.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "store/offers/News.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/results/ResultsAction.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/missions/QuestPrompt.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(EnablePvPForPlayerResult) {}
QORV_DESCRIBE(ForceCitizenQuestRes) {
  QORV_FIELDS(m_citID, m_interactable);
}
QORV_DESCRIBE(MakeDailyNewsViewableRes) {}
QORV_DESCRIBE(MakeSurePlayerHasEnoughForUpgradeRes) {
  QORV_FIELDS(m_rarity, m_upgradeLevel);
}
QORV_DESCRIBE(MarkTowersAsViewedRes) {
  QORV_FIELDS(m_towerIDs);
}
QORV_DESCRIBE(MarkUnitsAsViewedRes) {
  QORV_FIELDS(m_unitIDs);
}
QORV_DESCRIBE(MarkTutorialCompleteResult) {
  QORV_FIELDS(m_tutorialID);
}
QORV_DESCRIBE(MarkMoveModeTutorialComplete) {}
QORV_DESCRIBE(SendCrystalAccessGrantedRes) {}

bool EnablePvPForPlayerResult::RunResult(Participant&) {
  if (!QorvSimClient::HasInstance()) return false;
  const auto action = New<EnablePvPAction>();
  action->m_playerID = QorvUserManager::LocalPlayerHandleID();
  ServerActionManager::SendAction(action);
  return true;
}

bool ForceCitizenQuestRes::RunResult(Participant&) {
  const TownClientManager* towns = TownClientManager::Instance();
  const TownInstance* town = Current::PlayerTown();
  if (!towns || towns->TownMode() != TownMode::Home || Screens::IsMapOpen() || !town) return false;
  CitizenInstance* citizen = town->GetActiveCitizenByID(m_citID);
  if (!citizen || !citizen->Data) return false;
  citizen->Data->CheckForNewQuest(*Current::Game());
  if (!citizen->Data->HasQuest()) return false;
  auto* view = dynamic_cast<CitizenRenderBehavior*>(UnitRenderBehavior::Of(citizen));
  if (!view) return true;
  view->ShowQuestPrompt();
  if (view->QuestPrompt())
    UIUtils::SetInteractive(view->QuestPrompt()->Owner().GetInChildren<Button>(), m_interactable);
  return true;
}

bool MakeDailyNewsViewableRes::RunResult(Participant&) {
  News::Delete(LoginIDs::CID());
  return true;
}

bool MakeSurePlayerHasEnoughForUpgradeRes::RunResult(Participant&) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return false;
  const int32_t missing = CrystalLevelDataManager::Get().GetUpgradeCost(m_rarity, m_upgradeLevel) -
                          player->Info->GetResourceBalance(Enums::RTYPE::GOLD);
  if (missing <= 0) return true;

  const auto gift = New<ServerShared::ResultList>();
  gift->AddResult(New<RewardPlayerWithResourceRes>(Enums::RTYPE::GOLD, missing));
  if (!ResultsAction::ReportToServer(*gift)) return false;
  const auto info = New<PurchaseInfo>(LedgerReason::Other);
  info->transactionType = "Gift";
  info->gameDetails = "TutorialUnblock";
  player->Info->IncrementResource(Enums::RTYPE::GOLD, missing, info.Get());
  return true;
}

bool MarkTowersAsViewedRes::RunResult(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  if (!town) return false;
  for (const Ref<DefenseTowerUnitData>& tower : town->Data->AllDefenseTowers) {
    if (!std::ranges::count(m_towerIDs, tower->TowerDataTemplateID)) continue;
    tower->SetIsNew(false);
    const auto action = New<MarkTowerAsViewedAction>();
    action->m_towerTemplateID = tower->TowerDataTemplateID;
    ServerActionManager::SendAction(action);
  }
  return true;
}
bool MarkUnitsAsViewedRes::RunResult(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  if (!town) return false;
  for (const Ref<CitizenData>& unit : town->Data->AllCitizens) {
    if (!std::ranges::count(m_unitIDs, unit->TemplateID())) continue;
    unit->SetIsNew(false);
    const auto action = New<MarkCitizenAsViewedAction>();
    action->m_citizenTemplateID = unit->TemplateID();
    ServerActionManager::SendAction(action);
  }
  return true;
}

bool MarkTutorialCompleteResult::TestConditions(Participant& a_participant) {
  return TutorialManager::HasInstance() && Result::TestConditions(a_participant);
}
bool MarkTutorialCompleteResult::RunResult(Participant&) {
  if (!TutorialManager::HasInstance()) return false;
  TutorialManager::Instance()->MarkTutorialComplete(m_tutorialID);
  return true;
}
bool MarkMoveModeTutorialComplete::RunResult(Participant&) {
  const PlayerData* player = PlayerData::Current();
  if (player) player->Challenges->SetMoveModeTutorialComplete(true);
  return player;
}

bool SendCrystalAccessGrantedRes::RunResult(Participant&) {
  const PlayerData* player = PlayerData::Current();
  if (player) player->Challenges->SetCrystalAccessGranted(true);
  return player;
}

}  // namespace qorv
