#include "simulation/combat/reports/AttackLedgerManager.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/combat/reports/AttackDeclaration.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"

namespace qorv {

using Response = ServerActionManager::Response;
using Form = QVServiceClient::Form;

QORV_DESCRIBE(AttackLedgerManager) {}
QORV_DESCRIBE(DefenseReport) {
  QORV_FIELDS(m_latestScore, m_battleRecords);
}

LogSubSystem& AttackLedgerManager::SubSys = LogSubSystem::Create("AttackLedgerManager");

DefenseReport::DefenseReport() = default;
DefenseReport::~DefenseReport() = default;
AttackLedgerManager::AttackLedgerManager() = default;
AttackLedgerManager::~AttackLedgerManager() = default;

// Returns null if the server refused the request or the result cannot be read.
template <class T>
static Ref<T> ResultOf(const Response* a_response) {
  return a_response && a_response->StatusCode == 0 ? a_response->Get<Ref<T>>() : nullptr;
}

// --- Defence report ---

void AttackLedgerManager::Init() {
  m_defenseReportCheckTimer.Invalidate();
  Runnable::Run(PeriodicUpdateCR(), PERIODIC_UPDATE_NAME);
}

Routine AttackLedgerManager::PeriodicUpdateCR() {
  while (true) {
    if (ClientPort::Get().GameInitialized()) {
      while (TownViewPort::Get().IsLoadingTown()) co_await NextFrame();
      if (!Paused()) CheckBattleRecordsUpdate();
    }
    co_await NextFrame();
  }
}

void AttackLedgerManager::CheckBattleRecordsUpdate() {
  if (!m_defenseReportCheckTimer.IsUp() || m_defenseReportCheckRunning) return;
  m_defenseReportCheckTimer.Reset();
  m_defenseReportCheckRunning = true;
  GetBattleRecords();
}

void AttackLedgerManager::GetBattleRecords() {
  const std::string handleID = LoginPort::Get().HandleID();
  if (handleID.empty()) {
    m_defenseReportCheckRunning = false;
    return;
  }
  const auto onDone = [this](const Response* a_response) { HandleDefenseReport(a_response); };
  ServerActionManager::SendVTSRequest("AttackLedger/GetBattleRecords", {{"ID", handleID}}, onDone,
                                      {.onFail = [this] { m_defenseReportCheckRunning = false; }});
}

void AttackLedgerManager::HandleDefenseReport(const Response* a_response) {
  m_defenseReportCheckRunning = false;
  if (!a_response || a_response->StatusCode != 0) return;
  m_lastDefenseReport = ResultOf<DefenseReport>(a_response);
  if (!m_lastDefenseReport) return;
  BattleLedger& records = m_lastDefenseReport->m_battleRecords;
  std::erase_if(records, [](const Ref<BattleRecordPvP>& a_record) {
    return !a_record || !a_record->m_attackTime || a_record->m_attackerHandleID.empty();
  });
  GameInstance* game = Current::Game();
  if (!records.empty() && game && game->PlayerTown) game->PlayerTown->SetPendingResults(records);
  PlayerData* player = PlayerData::Current();
  if (!m_lastDefenseReport->m_latestScore || !player) return;
  player->SetNewPvPRankData(m_lastDefenseReport->m_latestScore);
  ScreensPort::Get().ShowDefenseNotification();
}

// --- Battles of the player ---

void AttackLedgerManager::SendAttackDeclaration(const char* a_url, const std::string& a_guid,
                                                std::vector<int32_t> a_army, const std::string& a_locName,
                                                Callback<AttackDeclarationResponse> a_completeCallback) {
  const auto message = New<AttackDeclarationMessage>();
  message->m_guid = a_guid;
  message->ArmyTemplateList = std::move(a_army);
  message->LocationName = a_locName;
  const auto onDone = [callback = std::move(a_completeCallback)](const Response* a_response) {
    callback(ResultOf<AttackDeclarationResponse>(a_response).Get());
  };
  ServerActionManager::SendVTSRequest(a_url, {{"a_attackMessage", message}}, onDone,
                                      {.callNormalCallbackOnFailure = true});
}
void AttackLedgerManager::DeclarePvPAttack(const std::string& a_guid, std::vector<int32_t> a_army,
                                           const std::string& a_locName,
                                           Callback<AttackDeclarationResponse> a_completeCallback) {
  SendAttackDeclaration("AttackLedger/DeclarePvPAttack", a_guid, std::move(a_army), a_locName,
                        std::move(a_completeCallback));
}
void AttackLedgerManager::DeclarePvEAttack(const std::string& a_guid, std::vector<int32_t> a_army,
                                           const std::string& a_locName,
                                           Callback<AttackDeclarationResponse> a_completeCallback) {
  SendAttackDeclaration("AttackLedger/DeclarePvEAttack", a_guid, std::move(a_army), a_locName,
                        std::move(a_completeCallback));
}

template <class T>
static Ref<PendingCombatResult> Register(const char* a_url, Form a_form, std::function<void(T*)> a_callback,
                                         ServerActionManager::Options a_options = {}) {
  auto pending = New<PendingCombatResult>();
  // Makes sure that a completion state is set. If an argument cannot be serialized, this callback is called inside
  // SendVTSRequest, before the caller has received the pending result and can set one.
  const auto onDone = [pending, callback = std::move(a_callback)](const Response* a_response) {
    // An exception counts as a refusal: it would probably occur each time, and the search for opponents fails as long
    // as a duel is stored.
    const bool isAnswered =
        a_response && (a_response->IsProcessed() || a_response->StatusCode == QVServiceClient::EXCEPTION);
    if (!isAnswered) pending->SetUndelivered();
    callback(ResultOf<T>(a_response).Get());
    pending->SetCombatCompletionState(CombatCompletionState::ERROR);  // ignored if a state is already set
  };
  a_options.callNormalCallbackOnFailure = true;
  pending->SetRequest(ServerActionManager::SendVTSRequest(a_url, std::move(a_form), onDone, std::move(a_options)));
  return pending;
}

Ref<PendingCombatResult> AttackLedgerManager::RegisterPvPBattle(const Ref<BattleRecord>& a_result,
                                                                const Ref<PvPTarget>& a_target,
                                                                Callback<BattleResultPvP> a_completeCallback) {
  Form form{{"BattleData", SerializerBridge::ToJson(a_result)}, {"Defender", SerializerBridge::ToJson(a_target)}};
  return Register<BattleResultPvP>("AttackLedger/RegisterPvPBattle", std::move(form), std::move(a_completeCallback));
}
Ref<PendingCombatResult> AttackLedgerManager::RegisterPvEBattle(const Ref<BattleRecord>& a_result,
                                                                Callback<BattleResultPvE> a_completeCallback) {
  if (!a_result) {
    a_completeCallback(nullptr);
    return nullptr;
  }
  return Register<BattleResultPvE>("AttackLedger/RegisterPvEBattle",
                                   {{"BattleData", SerializerBridge::ToJson(a_result)}}, std::move(a_completeCallback),
                                   {.outlivesProgram = true});
}
Ref<PendingCombatResult> AttackLedgerManager::RegisterEventPvEBattle(
    const Ref<BattleRecordEvent>& a_result, Callback<BattleResultEventPvE> a_completeCallback) {
  if (!a_result) {
    a_completeCallback(nullptr);
    return nullptr;
  }
  return Register<BattleResultEventPvE>("AttackLedger/RegisterEventPvEBattle",
                                        {{"BattleData", SerializerBridge::ToJson(a_result)}},
                                        std::move(a_completeCallback), {.autoRetry = false, .outlivesProgram = true});
}

// --- Entries of the defence log ---

static void SendWithoutCallback(const char* a_url, Form a_form) {
  ServerActionManager::SendVTSRequest(a_url, std::move(a_form), nullptr);
}
void AttackLedgerManager::DismissBattleRecord(int32_t a_id) {
  SendWithoutCallback("AttackLedger/DismissBattleRecord", {{"ReportID", a_id}});
}
void AttackLedgerManager::MarkBattleRecordWatched(int32_t a_id) {
  SendWithoutCallback("AttackLedger/MarkBattleRecordWatched", {{"ReportID", a_id}});
}
void AttackLedgerManager::LogRevengeTaken(int32_t a_id) {
  SendWithoutCallback("AttackLedger/LogRevengeTaken", {{"ReportID", a_id}});
}
void AttackLedgerManager::MarkAllBattleRecordsViewed() {
  SendWithoutCallback("AttackLedger/MarkAllBattleRecordsViewed", {});
}

}  // namespace qorv
