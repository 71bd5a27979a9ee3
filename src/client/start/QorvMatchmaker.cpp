#include "client/start/QorvMatchmaker.h"

#include "client/camera/QorvSimCamera.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "storage/LocalData.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/ScoutingPhase.h"

namespace qorv {

Ref<PvPTarget> QorvMatchmaker::m_pvpTarget;

static LocalData* Local() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client ? client->LocalDataContainer.Get() : nullptr;
}
static int32_t CurrentBand() {
  const PlayerData* player = PlayerData::Current();
  return player && player->PvP ? player->PvP->CurrentBandID() : 0;
}

// --- Search ---

// Uploads the duel that is stored on the device, if there is one, because the next duel replaces it. Then calls
// a_search. The search fails if the server could not process the upload, or immediately if an earlier upload has not
// been answered yet.
static void UploadStoredDuel(void (*a_search)()) {
  const Ref<BattleRecordPvP> battle = Local() ? Local()->LastActivePvPBattle() : nullptr;
  if (!battle) return a_search();
  if (!battle->m_defender) battle->m_defender = New<PvPTarget>();
  CombatManager& combat = *Current::Combat();
  if (combat.WaitingOnPvPBattleResponse) return QorvMatchmaker::GetPvPTargetTownFail();
  const auto onUploaded = [a_search](BattleResultPvP*) {
    Local() && Local()->LastActivePvPBattle() ? QorvMatchmaker::GetPvPTargetTownFail() : a_search();
  };
  combat.UploadDelayedPvPBattleResults(battle, onUploaded, false);
}

void QorvMatchmaker::GetPvPTargetTown() {
  m_pvpTarget = nullptr;
  LoadingPVPTown = true;
  UploadStoredDuel(&RequestPvpTown);
}

void QorvMatchmaker::RequestPvpTown() {
  const PvPBandTemplate* band = PvPRankManager::Get().GetPvPBand(CurrentBand());
  const bool needsSeedTown = (band && band->SeedTownsOnly) || ForceSeedTown;
  if (m_pvpTarget) m_pvpTarget->m_debug = nullptr;
  SendRequest("Matchmaker/GetRandomPvPTarget", {{"ForceSeedTown", Value(needsSeedTown)}});
}

void QorvMatchmaker::StartPvPWithSpecificTarget(Ref<PvPTarget> a_target) {
  m_pvpTarget = std::move(a_target);
  UploadStoredDuel([] { SendRequest("Matchmaker/GetSpecificPvPTarget", {{"a_target", Value(m_pvpTarget)}}); });
}

void QorvMatchmaker::SendRequest(const char* a_url, QVServiceClient::Form a_form) {
  a_form.emplace_back("HandleID", Value(QorvUserManager::LocalPlayerHandleID()));
  ServerActionManager::Options options;
  options.onFail = &GetPvPTargetTownFail;
  ServerActionManager::SendVTSRequest(a_url, std::move(a_form), &OnGetPvPTargetResponse, std::move(options));
}

void QorvMatchmaker::OnGetPvPTargetResponse(const QVServiceClient::ServiceResponse* a_response) {
  const bool isAnswered = a_response && a_response->StatusCode == 0 && a_response->Data;
  const Ref<PvPTargetData> target(isAnswered ? SerializerBridge::FromJson(*a_response->Data).GetObject<PvPTargetData>()
                                             : nullptr);
  if (target && target->IsWhole() && Screens::Fight()) {
    Runnable::Run(TransitionToPvPTownCR(target), "TransitionToPvPTownCR");
  } else {
    GetPvPTargetTownFail();
  }
  LoadingPVPTown = false;
}

void QorvMatchmaker::GetPvPTargetTownFail() {
  const GameInstance* game = Current::Game();
  TownClientManager* towns = TownClientManager::Instance();
  if (towns && game && game->CurrentTown == game->PlayerTown) towns->SetTownMode(TownClientManager::Town::Home);
  LoadingPVPTown = false;
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToDefaultLocation();
  WorldMapClientManager* maps = WorldMapClientManager::Instance();
  if (!maps) return;
  maps->OpenMap([] {
    LoadingScreen::Hide();
    QorvPlatformMessageBox::QorvOK(LocSettings::Current().PvPMatchmakingError());
  });
}

MMDebug* QorvMatchmaker::GetDebugInfo() {
  return m_pvpTarget ? m_pvpTarget->m_debug.Get() : nullptr;
}

// --- Loading the town ---

static Location LocationOf(TownData& a_town, const PvPTarget& a_target) {
  Location location;
  location.Type = Location::LOCATIONTYPE::PVPTOWNS;
  location.Name = a_town.TownName;
  location.Tier = a_town.XP ? a_town.XP->Level() : 0;
  location.ELO = PvPData::GetDisplayELO(a_target.m_elo, a_target.m_pvpBand);
  location.Towers = a_town.GetActiveTowers();
  if (const CombatRulesTemplate* rules = CombatRulesManager::Get().GetGenericRules()) {
    location.GooRechargeTime = rules->m_energyRenewalDuration.ToFloat();
    location.InitialGoo = rules->m_startingEnergy;
    location.InitialCombatTime = rules->m_initialCombatDuration;
    location.MinVictoryStars = rules->m_minStarsForVictory;
  }
  return location;
}

Routine QorvMatchmaker::TransitionToPvPTownCR(Ref<PvPTargetData> a_townData) {
  TownClientManager::Get().PreviewTown(a_townData->m_pvpTown);
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  // The player's own town was loaded again meanwhile.
  if (!Current::Town() || Current::Town()->Data != a_townData->m_pvpTown) co_return;
  PvPTarget& told = *a_townData->m_targetInfo;
  // Keep a specific target that was requested by other code, because its OnTownLoaded must be called.
  if (!m_pvpTarget || m_pvpTarget->m_id != told.m_id) m_pvpTarget = a_townData->m_targetInfo;
  CombatManager& combat = *Current::Combat();
  combat.DefendingPlayer = m_pvpTarget;
  combat.MatchData = a_townData->m_matchData;
  if (!m_pvpTarget->m_player) told.m_pvpBand = CurrentBand();
  if (LocalData* local = Local()) {
    const auto battle = New<BattleRecordPvP>();
    battle->m_defender = m_pvpTarget;
    battle->m_attackerHandleID = QorvUserManager::LocalPlayerHandleID();
    local->SetLastActivePvPBattle(battle);
  }
  FightScreens& fight = *Screens::Fight();
  fight.ShowTheCombatHUD(false);
  fight.InitEnergyBar();
  const Location location = LocationOf(*a_townData->m_pvpTown, told);
  combat.SetLocation(location);
  if (m_pvpTarget->OnTownLoaded) m_pvpTarget->OnTownLoaded();
  fight.SetCombatHUDVisible(true);
  Screens::Scouting()->SetupScoutingPhase(location);
  Screens::Scouting()->SetPVPTown(a_townData->m_pvpTown);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
  LoadTimer::EndTimingLoadingEvent(LoadEvent::LoadPvPTown);
  LoadingScreen::Hide();
}

}  // namespace qorv
