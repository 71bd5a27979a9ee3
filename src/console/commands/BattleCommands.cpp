#include "console/commands/BattleCommands.h"

#include <optional>
#include <stdexcept>
#include <vector>

#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvMatchmaker.h"
#include "client/world/WorldMapClientManager.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "net/PersistManager.h"
#include "net/ServerActionManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "storage/PersistObjectWrap.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(BattleCommands) {
  Command(type, "SaveBattleRecording", &Self::SaveBattleRecording, "SaveBattleRecording <name>")
      .Parameter("a_name", "Battle");
  Command(type, "AttackPvP", &Self::AttackPvP, "AttackPvP <name>").Parameter("a_name");
  Command(type, "AttackPvPSeed", &Self::AttackPvPSeed, "AttackPvPSeed <tid>").Parameter("a_tid");
  Command(type, "AttackChallengeMap", &Self::AttackChallengeMap, "AttackChallengeMap <tid>").Parameter("a_tid");
  Command(type, "ForceSeedMatch", &Self::ForceSeedMatch, "ForceSeedMatch <0|1>").Parameter("a_state");
  Command(type, "LoadBattleRecording", &Self::LoadBattleRecording, "LoadBattleRecording <name>")
      .Parameter("a_name", "Battle");
  Command(type, "PlayBattleRecording", &Self::PlayBattleRecording, "PlayBattleRecording");
  Command(type, "CheckReplays", &Self::CheckReplays, "CheckReplays");
  Command(type, "VTSReplay", &Self::VTSReplay, "VTSReplay").Parameter("a_attacker").Parameter("a_defender");
  Command(type, "ServerVerifyRecording", &Self::ServerVerifyRecording, "ServerVerifyRecording")
      .Parameter("a_savedRecording", "");
  Command(type, "WipeServerReplayLog", &Self::WipeServerReplayLog, "WipeServerReplayLog");
  Command(type, "GetServerReplayLog", &Self::GetServerReplayLog, "GetServerReplayLog");
  Command(type, "PlayServerReplay", &Self::PlayServerReplay, "PlayServerReplay <n>").Parameter("a_logEntry", 0);
  Command(type, "AddVP", &Self::AddVP, "Add victory points").Parameter("a_amount", 0);
  Command(type, "InitiatePvP", &Self::InitiatePvP).Parameter("a_enemyID", "");
  Command(type, "AttackPOI", &Self::AttackPOI, "AttackPOI <POI>")
      .Parameter("a_poi")
      .Parameter("a_cinematicsEnabled", true);
  Command(type, "AttackSelf", &Self::AttackSelf, "AttackSelf");
}

static void LeaveMap() {
  WorldMapClientManager* maps = WorldMapClientManager::Instance();
  if (!maps || !maps->MapIsOpen()) return;
  maps->CloseMap();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) {
    camera->ResetCameraToDefaults();
    camera->ZoomInToDefaultLocation();
  }
  if (TownHUDUI* hud = TownHUDUI::Instance()) hud->ExitMapToHUD();
}

// --- Recordings ---

void BattleCommands::SaveBattleRecording(const std::string& a_name) {
  if (!ConsoleGame::Game().Input->SaveRecording(a_name)) {
    throw std::runtime_error(Fill("Cannot write the recording {0}.", a_name));
  }
}
void BattleCommands::LoadBattleRecording(const std::string& a_name) {
  if (!ConsoleGame::Game().Input->LoadRecording(a_name)) {
    throw std::runtime_error(Fill("Unknown recording {0}.", a_name));
  }
}
// If the recording cannot be played, returns to the player's town and throws the exception again.
static void Play(const Ref<BattleRecordPvP>& a_record, const Ref<TownData>& a_town) {
  const Ref<GameInstance> game = &ConsoleGame::Game();
  LeaveMap();
  try {
    game->Input->PreparePlayback(a_record, a_town);
  } catch (...) {
    game->Input->EndPlayback();
    game->Combat->FinalCombatCleanup();
    CombatHudPort::Get().ReturnHomeAfterReplay();
    throw;
  }
}
void BattleCommands::PlayBattleRecording() {
  const BattleRecording* recording = ConsoleGame::Game().Input->Recording();
  if (!recording) throw std::runtime_error("There is no recording.");
  if (recording->m_initialTownStateJSON) return Play(nullptr, nullptr);
  // Recordings made by this client do not contain the town. They are played in the town that is shown.
  const Ref<TownData> town = ConsoleGame::CurrentTown().Data;
  town->PrepareForRetry();
  Play(nullptr, town);
}

void BattleCommands::CheckReplays() {
  ConsoleGame::Ledger().CSRLookForDodgyReplays();
}
void BattleCommands::VTSReplay(const std::string& a_attacker, const std::string& a_defender) {
  ConsoleGame::Ledger().CSRVTSReplay(a_attacker, a_defender);
}
void BattleCommands::ServerVerifyRecording(const std::string& a_savedRecording) {
  if (!a_savedRecording.empty()) LoadBattleRecording(a_savedRecording);
  ConsoleGame::Ledger().CSRVerifyCombat("");
}
void BattleCommands::AddVP(int32_t a_amount) {
  ConsoleGame::Player();
  ConsoleGame::Ledger().CSRAddVP(a_amount);
}

// --- The server's replay log ---

static std::vector<Ref<BattleRecordPvP>> s_debugBattleRecords;

void BattleCommands::WipeServerReplayLog() {
  ServerActionManager::SendVTSRequest("AttackLedger/CSRWipeDebugReplayLog", {}, nullptr);
}

static DateTime TimeOf(const BattleRecord& a_record) {
  return a_record.m_attackTime.value_or(QorvTime()).AsDateTime();
}

static void OnLoadedReplays(const PersistManager::Records& a_records) {
  s_debugBattleRecords.clear();
  CSR::Status(Fill("{0} replays loaded", a_records.size()));
  for (const Ref<PersistObjectWrap>& wrap : a_records) {
    const Ref<BattleRecordPvP> record = wrap->WrappedObject().GetObject<BattleRecordPvP>();
    if (!record) continue;
    CSR::Status(Fill("{0}: {1} vs {2} @ {3}", s_debugBattleRecords.size(), record->m_attackerName,
                     record->m_defenderName, TimeOf(*record)));
    s_debugBattleRecords.push_back(record);
  }
}
void BattleCommands::GetServerReplayLog() {
  Ref(PersistManager::Instance())->Load(PersistManager::DataID::GlobalData("", "BadReplay"), &OnLoadedReplays);
}

void BattleCommands::PlayServerReplay(int32_t a_logEntry) {
  if (s_debugBattleRecords.empty()) return CSR::Status("No replays loaded using GetServerReplayLog");
  if (a_logEntry < 0 || a_logEntry >= std::ssize(s_debugBattleRecords)) {
    return CSR::Status(Fill("Replay index must be in range of 0..{0}", s_debugBattleRecords.size() - 1));
  }
  const Ref<BattleRecordPvP> record = s_debugBattleRecords[a_logEntry];
  CSR::Status(Fill("Showing battle where {0} attacked {1} @ {2} - {3} stars awarded, result {4}",
                   record->m_attackerName, record->m_defenderName, TimeOf(*record), record->m_starsAwarded,
                   Value(record->m_verified).ToText()));
  if (!record->m_replayData) throw std::runtime_error("There is no recording.");
  ConsoleGame::Game().Input->LoadRecording(record->m_replayData);
  Play(record, nullptr);
}

// --- Attacks ---

void BattleCommands::AttackPvP(const std::string& a_name) {
  ConsoleGame::Player();
  LoginPort::Get().FindPlayers(a_name, [](const std::vector<PlayerName>& a_players) {
    if (a_players.empty()) return;
    LeaveMap();
    ConsoleGame::Combat().ForceReturnToTown = true;
    QorvMatchmaker::StartPvPWithSpecificTarget(New<PvPTarget>(a_players[0].handleID));
  });
}

static void AttackSeed(int32_t a_tid, bool a_isChallenge) {
  ConsoleGame::Player();
  const auto target = New<PvPTarget>();
  target->m_id = qorv::ToText(a_tid);
  target->m_isChallenge = a_isChallenge;
  QorvMatchmaker::StartPvPWithSpecificTarget(target);
}
void BattleCommands::AttackPvPSeed(int32_t a_tid) {
  AttackSeed(a_tid, false);
}
void BattleCommands::AttackChallengeMap(int32_t a_tid) {
  AttackSeed(a_tid, true);
}
void BattleCommands::ForceSeedMatch(int32_t a_state) {
  QorvMatchmaker::ForceSeedTown = a_state != 0;
}

void BattleCommands::InitiatePvP(const std::string& a_enemyID) {
  ConsoleGame::Player();
  ConsoleGame::Combat().ForceReturnToTown = true;
  if (a_enemyID.empty()) return Ref(WorldRegionTownNameHUDUI::Instance())->PvPButtonClicked();
  QorvMatchmaker::StartPvPWithSpecificTarget(New<PvPTarget>(a_enemyID));
}
void BattleCommands::AttackSelf() {
  ConsoleGame::Player();
  Ref(WorldRegionTownNameHUDUI::Instance())->OwnTownAttackButtonClicked();
}

void BattleCommands::AttackPOI(const std::string& a_poi, bool a_cinematicsEnabled) {
  GameInstance& game = ConsoleGame::Game();
  const TownArmyList& army = *ConsoleGame::Info().Army;
  const auto list = As<POIInfoListTemplate>(Ref(GameDataContainer::Instance())->POIInfoListTemplate());
  const Ref<POITemplate> point = list ? list->GetPOIInfo(a_poi) : nullptr;
  const Ref<POIData> poi = point ? point->POIData() : nullptr;
  if (!poi) return CSR::Status(Fill("Could not find or load {0}", a_poi));
  if (poi->LayoutData) poi->LayoutData->PostLoad();
  LeaveMap();

  const Ref<TownData> town = POIData::MakeTownData(poi.Get(), &game, true);
  const auto names = [](const std::string& a_text, const char* a_part) { return a_text.find(a_part) != a_text.npos; };
  Location location;
  location.Type = names(poi->DebugName, "Quest") ? Location::LOCATIONTYPE::QUEST
                  : names(a_poi, "PVPSeedRank")  ? Location::LOCATIONTYPE::PVPTOWNS
                                                 : Location::LOCATIONTYPE::SUPPLYRUN;
  location.Name = town->TownName;
  location.CinematicsEnabled = true;
  location.m_poiTemplate = point;
  location.Tier = town->XP->Level();
  location.Towers = town->GetActiveTowers();
  location.InitialCombatTime = poi->InitialCombatTime();
  location.InitialGoo = poi->InitialEnergy();
  location.GooRechargeTime = poi->EnergyRechargeTime();
  if (const auto locked = poi->LockedCitizenIDs()) location.TownArmyOverride = New<TownArmyLockedList>(army, *locked);
  location.MinVictoryStars = poi->MinStarsForVictory();
  location.LoadedFromCSR = true;
  location.MapRegionId = poi->RegionID;
  ConsoleGame::Combat().AttackPOI(point, town, location, a_cinematicsEnabled, false, nullptr);
}

}  // namespace qorv
