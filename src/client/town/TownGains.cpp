// The part of TownClientManager for new town levels, citizens and towers.
#include <set>

#include "analytics/events/QorvAnalytics.h"
#include "analytics/marketing/QSMarketingManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/storage/Preferences.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "services/chat/QorvChat.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/Screens.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

static void PostMarketingEvent(const char* a_name, int32_t a_argument) {
  QSMarketingManager* marketing = QSMarketingManager::Instance();
  if (!marketing) return;
  marketing->PostEvent(a_name, {a_argument});
  marketing->CheckForDMOffers();
}

// --- Levels ---

static void OnLevelPlayerResponse(ServerAction& /*a_action*/, const Value& a_result) {
  const Ref<CrateReward> reward = a_result.GetObject<CrateReward>();
  if (!reward || !reward->Crate() || !reward->RolledRewards) return;
  reward->Crate()->ProcessLootRewards(*reward->RolledRewards, CrateData::StorageLocation::None);
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar && bar->TownNameplate()) bar->TownNameplate()->SetLevelupRewards(reward->RolledRewards);
}

static void LevelPlayer(int32_t a_oldLevel, int32_t a_newLevel) {
  const auto action = New<LevelPlayerAction>();
  action->OnActionProcessed = &OnLevelPlayerResponse;
  ServerActionManager::SendAction(action);

  PlayerInstance& player = *Current::Player();
  const PlayerData& data = *player.Data;
  if (!data.QorvEventData->m_hasAccess && a_newLevel >= TownDataManager::Get().EventsUnlockLevel()) {
    data.QorvEventData->m_hasAccess = true;
    player.StartAllQorvEventSyncListeners();
  }
  QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);  // there may be room for another meteor; sends both actions

  const auto balance = [&](Enums::RTYPE a_type) { return data.Info->GetResourceBalance(a_type); };
  QorvAnalytics::ArsenalSnapshot(0, balance(Enums::RTYPE::GOLD), balance(Enums::RTYPE::TP), balance(Enums::RTYPE::DUST),
                                 a_newLevel, data.PvP->CurrentBandID(), data.PvP->Shared->ELO);
  player.UpdatePlayerDataForLevels(a_oldLevel, a_newLevel);
  PostMarketingEvent("TownLevel", a_newLevel);
}

void TownClientManager::OnTownExperienceChanged(Experience& a_sender, const Experience::ChangedEventArgs& a_args) {
  if (a_args.OldXP.Level() < a_args.XP.Level()) LevelPlayer(a_args.OldXP.Level(), a_args.XP.Level());

  TellMissions({New<MissionPlayerExperienceChangedData>(New<Experience>(a_args.OldXP), New<Experience>(a_args.XP))},
               ToldTo::Both);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->UpdateXPAndLevel(a_sender, a_args);
}

// --- Units ---

static bool IsRareEnoughToReport(Enums::RARITY a_rarity) {
  return a_rarity == Enums::RARITY::EPIC || a_rarity == Enums::RARITY::LEGENDARY;
}

// During the first tutorials, only stores the unit. TownInstance::ReportAwaitedUnit reports it later.
static void ReportAcquired(int32_t a_templateID) {
  if (TutorialManager::IsTrained()) {
    PostMarketingEvent("UnitAcquired", a_templateID);
  } else {
    Preferences::Set("TutorialEpic", a_templateID);
    Preferences::Save();
  }
}

static void ShowArsenalBadge() {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->ShowArsenalNotification();
}

void TownClientManager::OnGainedNewCitizen(UnitTemplate& a_template) {
  if (IsRareEnoughToReport(a_template.Rarity)) {
    QorvChat::SendGainedNewCitizenMessage(a_template);
    ReportAcquired(a_template.UnitTemplateID);
  }
  ShowArsenalBadge();
}

void TownClientManager::OnGainedNewTower(TowerDataTemplate& a_template) {
  if (!IsRareEnoughToReport(a_template.m_rarity)) return;
  QorvChat::SendGainedNewTowerMessage(a_template);
  ReportAcquired(a_template.TemplateID);
  ShowArsenalBadge();
}

void TownClientManager::LedgerTowersOnGridFirstLogin() {
  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->transactionReferenceNumber = GenerateTransactionID();
  info->gameDetails = "Ledgering Towers given by being on starting grid";

  // The towers of the first level have already been recorded.
  std::set<int32_t> handled;
  if (const TownDataTemplate* first = TownDataManager::Get().FindTownData(1)) {
    handled.insert(first->m_towersAdded.begin(), first->m_towersAdded.end());
  }
  for (const Ref<DefenseTowerUnitData>& tower : Current::PlayerTown()->Data->AllDefenseTowers) {
    if (handled.insert(tower->TowerDataTemplateID).second) tower->ForceLedgerCurrentTokenState(info.Get());
  }
}

}  // namespace qorv
