// AttackLedgerManager: the functions for the customer-service console.
#include "foundation/files/Files.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"

namespace qorv {

using ServiceResponse = QVServiceClient::ServiceResponse;

void AttackLedgerManager::CSRLookForDodgyReplays() {
  QVServiceClient::Request("AttackLedger/CSRLookForDodgyReplays", {}, nullptr);
}
void AttackLedgerManager::CSRVTSReplay(const std::string& a_attacker, const std::string& a_defender) {
  QVServiceClient::Request("AttackLedger/CSRVTSReplay", {{"att", a_attacker}, {"def", a_defender}}, nullptr);
}

static void KeepLog(const ServiceResponse* a_response) {
  if (!a_response) return;
  const std::string folder = InputRecorder::RecordingFolder();
  const auto file = [&](int32_t a_number) { return folder + "/srvlog" + std::to_string(a_number) + ".txt"; };
  try {
    Files::MakeFolders(folder);
    int32_t number = 1;
    while (Files::Exists(file(number))) ++number;
    Files::Replace(file(number), a_response->StatusMessage);
  } catch (const FileError& error) {
    log::Final(AttackLedgerManager::SubSys.Warning() + "Cannot write the server's log: " + error.what());
  }
}
void AttackLedgerManager::CSRVerifyCombat(const std::string& a_savedRecording) {
  const GameInstance* game = Current::Game();
  if (!game) return;
  if (!a_savedRecording.empty()) game->Input->LoadRecording(a_savedRecording);
  QVServiceClient::Request("AttackLedger/CSRVerifyCombat", {{"a_recording", game->Input->Recording()}}, &KeepLog);
}

void AttackLedgerManager::CSRAddVP(int32_t a_amount) {
  const auto onDone = [](const ServiceResponse* a_response) {
    const Ref<PvPData> standing = a_response && a_response->StatusCode == 0 ? a_response->Get<Ref<PvPData>>() : nullptr;
    PlayerData* player = PlayerData::Current();
    if (!standing || !player) return;
    player->SetNewPvPRankData(standing);
    const GameInstance* game = Current::Game();
    if (TownViewPort::IsHomeTown() && game->CurrentTown) {
      ScreensPort::Get().ShowTownName(game->CurrentTown->DisplayName());
    }
  };
  ServerActionManager::SendVTSRequest(
      "AttackLedger/CSRAddVP", {{"amount", std::to_string(a_amount)}, {"handle", LoginPort::Get().HandleID()}}, onDone);
}

// --- The battles of another player ---

void AttackLedgerManager::CSRFetchBattleRecordsByName(const std::string& a_name) {
  LoginPort::Get().FindPlayers(a_name, [this](const std::vector<PlayerName>& a_players) {
    if (!a_players.empty()) CSRFetchPlayerBattleRecords(a_players[0].handleID, a_players[0].userName);
  });
}
void AttackLedgerManager::CSRFetchPlayerBattleRecords(const std::string& a_playerID,
                                                      const std::string& a_playerUsername) {
  m_csrBattleLedger.clear();
  m_csrBattleLedgerPlayerName = a_playerUsername;
  const auto onDone = [this](const ServiceResponse* a_response) {
    if (!a_response || a_response->StatusCode != 0) return;
    m_csrBattleLedger = a_response->Get<BattleLedger>();
    CSROutputBattleLedgerSummary();
  };
  QVServiceClient::Request("AttackLedger/CSRFetchOtherPlayerBattleRecords", {{"a_playerHandleID", a_playerID}}, onDone);
}
void AttackLedgerManager::CSROutputBattleLedgerSummary() const {
  static LogSubSystem& console = LogSubSystem::Create("CSR", LogLevel::All);
  for (size_t i = 0; i < m_csrBattleLedger.size(); ++i) {
    if (!m_csrBattleLedger[i]) continue;
    const BattleRecordPvP& record = *m_csrBattleLedger[i];
    log::Final(console.Status() + i + ": " + record.m_attackerName + " vs " + record.m_defenderName + " @ " +
               record.m_attackTime.value_or(QorvTime()).AsDateTime());
  }
}

void AttackLedgerManager::CSRReplayRecord(int32_t a_index) {
  if (a_index < 0 || a_index >= std::ssize(m_csrBattleLedger)) return;
  const Ref<BattleRecordPvP>& record = m_csrBattleLedger[static_cast<size_t>(a_index)];
  if (!record || !record->ReplayAvailable()) return;
  ScreensPort::Get().ShowLoadingScreen(true);
  Runnable::Run(CSRReplayRecordWaitForLoadingScreen(record), "CSRReplayRecordWaitForLoadingScreen");
}
Routine AttackLedgerManager::CSRReplayRecordWaitForLoadingScreen(Ref<BattleRecordPvP> a_record) {
  while (!ScreensPort::Get().IsLoadingScreenShown()) co_await NextFrame();
  if (WorldMapPort::Get().IsOpen()) WorldMapPort::Get().Close();
  GameInstance& game = *Current::Game();
  game.Input->SetRecording(a_record->m_replayData);
  try {
    game.Input->PreparePlayback(a_record, nullptr);
    game.Combat->SetReplayRecord(a_record);
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "The battle cannot be replayed: " + LogText(error));
    game.Input->EndPlayback();  // restores the random seed
    game.Combat->FinalCombatCleanup();
    CombatHudPort::Get().ReturnHomeAfterReplay();
  }
  ScreensPort::Get().ShowLoadingScreen(false);
}

}  // namespace qorv
