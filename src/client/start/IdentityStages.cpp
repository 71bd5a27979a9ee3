#include "client/start/IdentityStages.h"

#include <algorithm>
#include <functional>

#include "analytics/attribution/AppsFlyerManager.h"
#include "analytics/attribution/AppsFlyerMarketing.h"
#include "analytics/events/FirstRun.h"
#include "analytics/events/QorvAnalytics.h"
#include "client/start/QorvSimClient.h"
#include "client/start/StartupStages.h"
#include "client/start/UnsentBattles.h"
#include "client/start/UpdateStep.h"
#include "client/town/TownClientManager.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "net/ClientConfig.h"
#include "net/ClientID.h"
#include "net/Outbox.h"
#include "net/PersistManager.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/TownActions.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/QSJsonReader.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginClientFactory.h"
#include "services/login/LoginIDs.h"
#include "services/login/QorvLoginManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "storage/LocalData.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/StartProgress.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/login/QorvLoginButton.h"

namespace qorv {

QORV_DESCRIBE(LoginAuthenticationStage) {}
QORV_DESCRIBE(GameInitStageLoadLocalData) {}
QORV_DESCRIBE(GameInitStageFacebookLoginPrompt) {}
QORV_DESCRIBE(GameInitStageLoadPlayerData) {}
QORV_DESCRIBE(GameInitStageDecodePlayerData) {}

using Step = UpdateStep;

static LocalClientUser& User() {
  return LoginClient::Get().LocalUser();
}
static void Quit() {
  if (QorvSimClient* client = QorvSimClient::Instance()) client->Quit();
}

// --- Login ---

static bool IsOffline() {
  return Reachability::CurrentStatus() == ReachabilityStatus::No_Connection;
}

Routine LoginAuthenticationStage::WaitForConnection() {
  constexpr double c_patience = 5;
  const double start = Clock::Real();
  co_await While([&] { return IsOffline() && Clock::Real() - start < c_patience; });
  if (!IsOffline()) co_return;
  const Ref<QorvPlatformMessageBox> box(QorvPlatformMessageBox::QorvWaitingForInternet());
  co_await While(&IsOffline);
  if (box) box->ForceCloseUI();
}

Routine LoginAuthenticationStage::TryToGetHandle(std::function<Routine()> a_attempt) {
  for (m_retries = 0; m_retries <= MAX_LOGIN_RETRIES; ++m_retries) {
    co_await Through(a_attempt());
    m_isSuccessful = User().playerHandle() != nullptr;
    StartProgress::OnStageStepComplete(Step::LoginToServer, 4, 5);
    if (m_isSuccessful) co_return;
    co_await RealSeconds(RETRY_DELAY);
  }
}

static Routine LoginCR() {
  struct Listener {
    ~Listener() {
      if (LoginClient::HasInstance()) LoginClient::Instance()->OnLogin().Remove(token);
    }
    EventToken token;
  };
  bool isAnswered = false;
  const auto onLogin = [&isAnswered](const LoginDetails&) { isAnswered = true; };
  const Listener listener{LoginClient::Get().OnLogin().Add(nullptr, onLogin)};
  LoginClient::Get().Login(true, false);
  // Also wait for a second login that may follow the first response, because the previous account signs in again or a
  // new account is created.
  co_await While([&isAnswered] { return !isAnswered || LoginClient::Get().IsLoggingIn(); });
}

static Routine CheckHandleCR() {
  if (User().playerHandle()) co_return;
  const auto isAnswered = std::make_shared<bool>(false);
  QorvLoginManager::Instance()->PingServer([isAnswered](PingService&, ReachabilityStatus) { *isAnswered = true; });
  co_await While([&isAnswered] { return !*isAnswered; });
}

Routine LoginAuthenticationStage::ProcessingRoutine() {
  StartProgress::OnStageStepComplete(Step::LoginToServer, 1, 5);
  QorvLoginManager& login = *QorvLoginManager::Instance();
  co_await Through(WaitForConnection());
  StartProgress::OnStageStepComplete(Step::LoginToServer, 2, 5);
  const double start = Clock::Real();
  co_await While([&] {
    const auto waited = static_cast<int32_t>(Clock::Real() - start);
    return !login.HasLoggedIn() && !login.HasReceievedLoginResponse() && waited <= 4;
  });
  StartProgress::OnStageStepComplete(Step::LoginToServer, 3, 5);
  m_isSuccessful = false;
  m_retries = 0;
  if (login.HasLoggedIn()) {
    const std::function<Routine()> attempt = LoginIDs::CID().empty() ? &LoginCR : &CheckHandleCR;
    co_await Through(TryToGetHandle(attempt));
  }
  if (m_isSuccessful) {
    MarkComplete();
    StartProgress::OnStageStepComplete(Step::LoginToServer, 5, 5);
  } else if (m_retries >= MAX_LOGIN_RETRIES) {
    QorvPlatformMessageBox::QorvOK(QorvSimClient::Get().ServerConnectErrorMsg(), &Quit);
  } else if (!login.IsPlayerBanned()) {
    co_await NextFrame();
    MarkWaitAgainFront();
    StartProgress::OnStageStepComplete(Step::LoginToServer, 0, 5);
  }
}

// --- Local data ---

Routine GameInitStageLoadLocalData::ProcessingRoutine() {
  StartProgress::OnStageStepComplete(Step::LoadingLocalData, 1, 3);
  const auto onLoaded = [self = Ref<GameInitStageLoadLocalData>(this)](const PersistClient::Loaded& a_loaded) {
    self->OnAccountData(a_loaded);
  };
  PersistClient::Get().LoadObject(onLoaded, LocalData::c_name, "", true);
  co_return;
}

void GameInitStageLoadLocalData::OnAccountData(const PersistClient::Loaded& a_loaded) {
  StartProgress::OnStageStepComplete(Step::LoadingLocalData, 2, 3);
  Ref<LocalData>& local = QorvSimClient::Get().LocalDataContainer;
  for (const Ref<PersistObjectWrap>& record : a_loaded.objects) {
    if (record->ContextID == LocalData::c_name) local = Ref<LocalData>(record->WrappedObject().GetObject<LocalData>());
  }
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  if (!local) {
    User().SetFirstLogin(true);
    local = New<LocalData>(handle);
    local->Save();
  } else if (!local->TownCreated || local->HandleID.ToString() != handle) {
    User().SetFirstLogin(true);
    local->HandleID = GUID(handle);
    local->Save();
  } else {
    UploadStoredDuel();
  }
  MarkComplete();
  StartProgress::OnStageStepComplete(Step::LoadingLocalData, 3, 3);
}

void GameInitStageLoadLocalData::UploadStoredDuel() {
  const Ref<LocalData> local = QorvSimClient::Get().LocalDataContainer;
  const Ref<BattleRecordPvP> battle = local ? local->LastActivePvPBattle() : nullptr;
  if (!battle) return;
  if (battle->m_guid.empty()) {  // the duel never began
    local->SetLastActivePvPBattle(nullptr);
  } else {
    Runnable::Run(UploadDelayedPvPRecord(battle), "UploadDelayedPvPRecord");
  }
}

Routine GameInitStageLoadLocalData::UploadDelayedPvPRecord(Ref<BattleRecordPvP> a_battleRecord) {
  // While the player is being reloaded, requests are cancelled.
  co_await While([] { return !TownClientManager::PlayerLoaded || QorvSimClient::Get().ReconnectingPlayer; });
  GameInstance* game = Current::Game();
  const LocalData& local = *QorvSimClient::Get().LocalDataContainer;
  if (!game || local.LastActivePvPBattle() != a_battleRecord) co_return;  // account change
  const auto showRating = [](BattleResultPvP* a_result) {
    // The server has also counted the battle for missions and events.
    if (a_result) QorvSimClient::Get().ReloadWhenIdle();
    const bool isUndelivered = QorvSimClient::Get().LocalDataContainer->LastActivePvPBattle() != nullptr;
    if (!isUndelivered) Runnable::Run(UnsentBattles::ShowResultCR(a_result), "ShowResultCR");
    const GameInstance* shown = Current::Game();
    if (!shown || !shown->PlayerTown || !WorldRegionTownNameHUDUI::HasInstance()) return;
    WorldRegionTownNameHUDUI::Instance()->DisplayTownName(shown->PlayerTown->Data->TownName);
  };
  game->Combat->UploadDelayedPvPBattleResults(a_battleRecord, showRating, false);
}

Routine GameInitStageFacebookLoginPrompt::ProcessingRoutine() {
  StartProgress::OnStageStepComplete(Step::ExternalAuthentication, 1, 3);
  co_await While([] { return !PersistManager::Get().Active; });
  StartProgress::OnStageStepComplete(Step::ExternalAuthentication, 2, 3);
  MarkComplete();
  StartProgress::OnStageStepComplete(Step::ExternalAuthentication, 3, 3);
}

// --- Player data ---

Routine GameInitStageLoadPlayerData::ProcessingRoutine() {
  StartProgress::OnStageStepComplete(Step::LoadingPlayerData, 1, 3);
  co_await While([] { return PersistManager::Get().HandlingDataConflict; });
  const LocalPlayerHandle* handle = User().playerHandle();
  const Ref<LocalData> local = QorvSimClient::Get().LocalDataContainer;
  if (handle && !QorvSimClient::ForceReset()) co_await Through(UnsentBattles::SendCR(handle->id()));
  handle = User().playerHandle();
  if (handle) local->HandleID = GUID(handle->id());  // another account may have signed in meanwhile
  QVServiceClient::Form form{{"ID", Value(handle ? handle->id() : std::string())},
                             {"ForceNew", Value(QorvSimClient::ForceReset())},
                             {"StartupTest", Value(local->StartupTest)},
                             {"FirstLogin", Value(User().FirstLogin())},
                             {"UserName", Value(handle ? handle->userName() : std::string())},
                             {"ClientID", Value(ClientID())}};
  if (std::exchange(local->StartupTest, false)) local->Save();
  StartProgress::OnStageStepComplete(Step::LoadingPlayerData, 2, 3);
  const Ref<QVServiceClient::ServiceRequest> call =
      QVServiceClient::Request("PlayerDataStore/LoadPlayerData", std::move(form));
  if (!call) {
    QorvAnalytics::TownLoadFailure(1, "");
    OKorCSDialog(QorvSimClient::Get().ServerConnectErrorMsg());
    co_return;
  }
  co_await call;  // if another account signs in meanwhile, ReloadAfterAccountChangeCR loads its data after start-up
  OnLoadPlayerDataResponse(call->Response.Get());
}

void GameInitStageLoadPlayerData::OnLoadPlayerDataResponse(const QVServiceClient::ServiceResponse* a_response) {
  QorvSimClient& client = QorvSimClient::Get();
  if (!a_response) {
    QorvAnalytics::TownLoadFailure(3, "null");
    OKorCSDialog(client.ServerConnectErrorMsg());
  } else if (a_response->StatusCode != 0) {
    ErrorCodes code{};
    if (!Enum<ErrorCodes>::TryParse(a_response->Data.value_or(""), code)) code = ErrorCodes::UnknownError;
    QorvAnalytics::TownLoadFailure(2, Value(code).ToText());
    OKorCSDialog(client.FailedToLoadPlayerDataMsg());
  } else if (a_response->Data.value_or("").empty()) {
    QorvAnalytics::TownLoadFailure(3, "OK");
    OKorCSDialog(client.CorruptPlayerDataMsg());
  } else {
    client.PlayerDataJSON = *a_response->Data;
    Outbox::CountStart();
    MarkComplete();
    StartProgress::OnStageStepComplete(Step::LoadingPlayerData, 3, 3);
  }
}

void GameInitStageLoadPlayerData::OKorCSDialog(const Ref<LocalizationText>& a_msg) {
  // Show this message again behind the ticket, because there is no other way to continue.
  const auto openTicket = [self = Ref<GameInitStageLoadPlayerData>(this), a_msg] {
    QorvSimClient::Get().OpenCSTicket();
    self->OKorCSDialog(a_msg);
  };
  QorvPlatformMessageBox::QorvOKorAlt(a_msg, QorvSimClient::Get().CSTicketButtonText(), &Quit, openTicket);
}

// Leaves out units and towers that a content update has removed. The server keeps them in the player's record.
static void HideRemovedUnits(PlayerData& a_player) {
  const auto isUnit = [](int32_t a_id) { return UnitManager::Get().FindUnit(a_id) != nullptr; };
  const auto isTower = [](int32_t a_id) { return BuildingManager::Get().FindTowerData(a_id) != nullptr; };
  if (TownArmyList* army = a_player.Info ? a_player.Info->Army.Get() : nullptr) {
    for (int32_t seat = 0; seat < army->NumSeats(); ++seat) {
      if (!isUnit(army->GetOccupant(seat))) army->EmptySeat(seat);
    }
  }
  if (!a_player.Town) return;
  TownData& town = *a_player.Town;
  std::erase_if(town.AllCitizens, [&](const auto& a_unit) { return !a_unit || !isUnit(a_unit->TemplateID()); });
  std::erase_if(town.AllDefenseTowers,
                [&](const auto& a_tower) { return !a_tower || !isTower(a_tower->TowerDataTemplateID); });
  if (town.m_towerSlots) std::ranges::replace_if(*town.m_towerSlots, std::not_fn(isTower), 0);
}

Ref<PlayerData> StartupStages::DecodePlayerData(const std::string& a_json) {
  Ref<PlayerData> player;
  QSJsonReader reader(a_json);
  reader.ProcessObject([&player](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "Obj") player = New<PlayerData>(a_reader);
  });
  if (player) HideRemovedUnits(*player);
  return player;
}

void StartupStages::SendArmyChanges(PlayerData& a_player) {
  if (!a_player.Info || !a_player.Info->Army) return;
  a_player.Info->Army->OnListUpdated.Add(nullptr, [](const TownArmyList::Seats& a_seats) {
    ServerActionManager::SendAction(New<UpdatePlayerArmyAction>(std::vector<int32_t>(a_seats.begin(), a_seats.end())));
  });
}

Routine GameInitStageDecodePlayerData::ProcessingRoutine() {
  QorvSimClient& client = QorvSimClient::Get();
  Ref<PlayerData> player;
  Guarded(this, "decoding the player's data", [&] { player = StartupStages::DecodePlayerData(client.PlayerDataJSON); });
  if (!player) {
    QorvPlatformMessageBox::QorvOK(client.CorruptPlayerDataMsg(), &Quit);
    co_return;
  }
  StartupStages::SendArmyChanges(*player);
  client.PlayerDataContainer = player;

  const Ref<LocalData> local = client.LocalDataContainer;
  if (!local->TownCreated) {
    const ILoginClient* login = LoginClientFactory::LoginClient();
    if (login && login->IsLoggedIn(AuthenProvider::AP_FACEBOOK)) QorvLoginButton::HandleFacebookAchievement();
    local->TownCreated = true;
    local->Save();
  }
  const std::string version = ClientConfig::Get().Get("AppVersion");
  if (FirstRun::GetLaunchType(version) == FirstRun::FirstRunType::FirstLaunchAfterInstall) {
    const AppsFlyerManager* attribution = AppsFlyerManager::Instance();
    if (const AppsFlyerInstallData* install = attribution ? attribution->GetInstallData() : nullptr) {
      client.ProcessConversionData(*install);
    } else {
      AppsFlyerTrackerCallbacks::ReceivedConversionData.Add(&client, &QorvSimClient::OnConversionDataReceived);
    }
  }
  MarkComplete();
}

}  // namespace qorv
