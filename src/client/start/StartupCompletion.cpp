// The part of QorvSimClient that runs the start-up stages and starts everything that depends on them.
#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "client/start/StageFlowMachine.h"
#include "client/start/StartupStages.h"
#include "console/CSRManager.h"
#include "engine/device/Device.h"
#include "engine/routines/Routine.h"
#include "foundation/logging/Guarded.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/ServerActionManager.h"
#include "net/VTSServerTime.h"
#include "platform/tasks/Runnable.h"
#include "services/chat/ChatClient.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/ConvertDataUtility.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/world/PvPData.h"
#include "storage/PersistClient.h"
#include "store/offers/DMOfferManager.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

Routine QorvSimClient::InitializeGameDataInternal() {
  VTSServerTime::Instance();
  co_await While([] { return !ClientConfig::Get().IsInitialized() && !ClientConfig::Get().HasFailed(); });
  if (ClientConfig::Get().HasFailed()) {
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Patching", "RestartRequired"), &Device::Quit);
    co_return;
  }
  Chat::Client::Get().Initialize();
  PersistClient::InitializationArgs storage;
  storage.compressStorage = storage.enableCrypto = storage.enableRemoteStorage = false;
  storage.allowTransfer = true;
  PersistClient::Get().Initialize(nullptr, [](const auto&, const auto&) {}, storage);
  s_csrEnabled = CSRManager::HasInstance() && CSRManager::Instance()->CSREnabled();
  m_startupStageFlowMachine = New<StageFlowMachine>(true);
  m_startupStageFlowMachine->OnAllStagesCompleteEvent.Add(this, &QorvSimClient::OnGameInitFinished);
  m_startupStageFlowMachine->AddStages(StartupStages::Make());
  co_await NextFrame();
  m_startupStageFlowMachine->StartProcessing();
}

static void LoadScreensThroughTheCache() {
  UIManager::Instance();
  UIManager::OnInstantiateAsset = [](int32_t a_tid) { return AssetCacher::Get().InstantiateSceneObject(a_tid); };
  UIManager::OnInstantiateUIPrefab = [](int32_t a_tid) {
    return AssetCacher::Get().InstantiateComponent<UIPrefab>(a_tid);
  };
  UIManager::OnAsyncLoadAsset = [](int32_t a_tid, UIManager::LoadCallback a_callback) {
    return AssetCacher::Get().CacheAssetAsync(a_tid, 1, std::move(a_callback));
  };
}

// If the account has no name, uses the name of the player's town.
static void NameHandleAfterTown(const PlayerData* a_player) {
  const LocalPlayerHandle* handle = QorvUserManager::LocalPlayerHandle();
  if (!QorvUserManager::LocalClientUser() || (handle && !handle->userName().empty())) return;
  if (!a_player || !a_player->Town || a_player->Town->TownName.empty()) return;
  const bool hasAvatar = handle && handle->HasAvatar();
  QorvUserManager::Get().UpdateLocalPlayerHandle(
      a_player->Town->TownName, hasAvatar ? "" : QorvUserManager::DEFAULT_PROFILE_ICON_KEY, nullptr, nullptr);
}

static Routine WaitForPlayer() {
  co_await While([] { return !Current::Game() || !Current::Player(); });
}

// Loads the player's data if another account has signed in between the request for the data and the end of start-up.
static Routine ReloadAfterAccountChangeCR() {
  co_await Through(WaitForPlayer());
  if (Account::IsLeaving || Account::ShownTown() != Account::Town::OfAnother) co_return;
  QorvSimClient::Get().ReloadPlayerData(false, true, false);
}

static Routine SendAnalyticsCR() {
  co_await Through(WaitForPlayer());
  constexpr int32_t c_atStart = 3;
  const PlayerData& player = *Current::Player()->Data;
  const auto balance = [&player](Enums::RTYPE a_type) { return player.Info->GetResourceBalance(a_type); };
  QorvAnalytics::LogBatteryLevel("startup");
  QorvAnalytics::ArsenalSnapshot(c_atStart, balance(Enums::RTYPE::GOLD), balance(Enums::RTYPE::TP),
                                 balance(Enums::RTYPE::DUST), player.Town->XP->Level(), player.PvP->CurrentBandID(),
                                 player.PvP->Shared->ELO);
}

// Converts data of older versions.
static Routine ConvertDailyMissionDataCR() {
  co_await Through(WaitForPlayer());
  const Ref<ChallengeData> challenges = Current::Player()->Data->Challenges;
  if (challenges && !challenges->m_convertedDailyMissions) {
    co_await Through(ConvertDataUtility::ConvertDailyMissionData());
  }
}
static Routine ConvertPNDataCR() {
  co_await Through(WaitForPlayer());
  if (Current::Player()->Data->Info->ConvertPNData) ConvertDataUtility::ClearPNFilters();
}

void QorvSimClient::OnGameInitFinished(StageFlowMachine* a_machine) {
  if (ServerActionManager* actions = ServerActionManager::Instance()) actions->ResetBatchCounter();
  if (a_machine) a_machine->OnAllStagesCompleteEvent.Remove(this, &QorvSimClient::OnGameInitFinished);
  UnitInstancePool::InitWithCapacity(100, true);
  GameInitialized = true;
  LoadScreensThroughTheCache();
  DMOfferManager::Instance();
  ProgressNotificationManager::Instance();
  AttackLedgerManager::Get().Init();
  NameHandleAfterTown(PlayerDataContainer.Get());
  for (const CallAfterStartupDelegate& callback : m_afterStartupDelegates) {
    Guarded(this, "a callback after the start-up", callback);
  }
  s_hasInstance = true;
  ConnectivityStatusChanged(Connectivity::Get().Strength());
  Connectivity::OnConnectionStrengthChanged.Add(this, &QorvSimClient::ConnectivityStatusChanged);
  m_lastReachabilityStatus = Reachability::CurrentStatus();
  Reachability::AddStatusChanged(this, [this](ReachabilityStatus a_status) { ReachabilityStatusChanged(a_status); });
  Start(ReloadAfterAccountChangeCR());
  Start(SendAnalyticsCR());
  Start(ConvertDailyMissionDataCR());
  Start(ConvertPNDataCR());
  Guarded(this, "starting the top bar", [] {
    if (WorldRegionTownNameHUDUI::HasInstance()) WorldRegionTownNameHUDUI::Instance()->StartupHUD();
  });
}

}  // namespace qorv
