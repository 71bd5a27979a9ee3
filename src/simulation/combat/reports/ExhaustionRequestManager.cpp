#include "simulation/combat/reports/ExhaustionRequestManager.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownData.h"

namespace qorv {

using Response = ServerActionManager::Response;

QORV_DESCRIBE(ExhaustionClearMessage) {
  QORV_FIELDS(CurrencySpent, ExhaustionID, HandleID);
}
QORV_DESCRIBE(ExhaustionClearSingleMessage) {
  QORV_FIELDS(InstanceID);
}
QORV_DESCRIBE(ExhaustionClearGroupMessage) {
  QORV_FIELDS(InstanceIDs);
}
QORV_DESCRIBE(ExhaustionClearResponse) {
  QORV_FIELDS(CurrencySpent, ExhaustionID);
}
QORV_DESCRIBE(ExhaustionClearSingleResponse) {
  QORV_FIELDS(InstanceID);
}
QORV_DESCRIBE(ExhaustionRequestManager) {}

LogSubSystem& ExhaustionRequestManager::SubSys = LogSubSystem::Create("ExhaustionRequestManager");

// --- Requests ---

template <class Message>
static Ref<Message> MakeMessage(int32_t a_currencySpent, int32_t a_exhaustionID) {
  auto message = New<Message>();
  message->CurrencySpent = a_currencySpent;
  message->ExhaustionID = a_exhaustionID;
  message->HandleID = LoginPort::Get().HandleID();
  return message;
}

// Calls the handler with null if the response cannot be read, or if the server refuses the price. Does not call it if
// the request fails for another reason; the player is then reloaded.
template <class Answer, class Handler>
static void Send(const char* a_url, Ref<ExhaustionClearMessage> a_message, Handler a_handler) {
  ServerActionManager::SendVTSRequest(a_url, {{"a_message", a_message}}, [a_handler](const Response* a_response) {
    const bool isDone = a_response && a_response->StatusCode == 0;
    const Ref<Answer> answer = isDone ? a_response->Get<Ref<Answer>>() : nullptr;
    a_handler(answer.Get());
  });
}

void ExhaustionRequestManager::RequestClearUnitExhaustion(int32_t a_currencySpent, int32_t a_exhaustionTemplateID,
                                                          int32_t a_unitTemplateID, std::shared_ptr<void> a_keepAlive) {
  const auto message = MakeMessage<ExhaustionClearSingleMessage>(a_currencySpent, a_exhaustionTemplateID);
  message->InstanceID = a_unitTemplateID;
  const auto onDone = [this, keepAlive = std::move(a_keepAlive)](const ExhaustionClearSingleResponse* a_answer) {
    if (a_answer) OnSingleCleared(*a_answer);
  };
  Send<ExhaustionClearSingleResponse>("PlayerDataStore/ClearUnitExhaustion", message, onDone);
}
void ExhaustionRequestManager::RequestClearGroupExhaustion(int32_t a_currencySpent, int32_t a_exhaustionTemplateID,
                                                           Units a_unitIDs, std::shared_ptr<void> a_keepAlive) {
  const auto message = MakeMessage<ExhaustionClearGroupMessage>(a_currencySpent, a_exhaustionTemplateID);
  message->InstanceIDs = a_unitIDs;
  const auto onDone = [this, units = std::move(a_unitIDs),
                       keepAlive = std::move(a_keepAlive)](const ExhaustionClearResponse* a_answer) {
    a_answer ? OnGroupCleared(*a_answer, units) : GroupExhaustionClearFailure.Raise(units);
  };
  Send<ExhaustionClearResponse>("PlayerDataStore/ClearGroupExhaustion", message, onDone);
}
void ExhaustionRequestManager::RequestClearAllExhaustion(int32_t a_currencySpent, int32_t a_exhaustionTemplateID,
                                                         std::shared_ptr<void> a_keepAlive) {
  const auto message = MakeMessage<ExhaustionClearMessage>(a_currencySpent, a_exhaustionTemplateID);
  const auto onDone = [this, keepAlive = std::move(a_keepAlive)](const ExhaustionClearResponse* a_answer) {
    if (a_answer) OnAllCleared(*a_answer);
  };
  Send<ExhaustionClearResponse>("PlayerDataStore/ClearAllExhaustion", message, onDone);
}

// --- Responses ---

static ExhaustionData* RecordOf(const PlayerData& a_player, int32_t a_exhaustionID) {
  const Ref<PlayerExhaustionData>& data = a_player.PlayerExhaustionData;
  return data ? data->TryGetExhaustionData(a_exhaustionID) : nullptr;
}

static int32_t SecondsLeft(const ExhaustionData& a_record) {
  if (!a_record.HasResetTime()) return -1;
  return static_cast<int32_t>((a_record.GetUTCResetTime() - TimeUtility::Server()).TotalSeconds());
}

static void Report(const PlayerData& a_player, int32_t a_exhaustionID, int32_t a_unitID, int32_t a_unitLevel,
                   int32_t a_exhausted, int32_t a_tp, int32_t a_secondsLeft) {
  const TownData& town = *a_player.Town;
  AnalyticsPort::Get().UnitCleansed({a_exhaustionID, town.XP->Level(), a_unitID, a_unitLevel,
                                     static_cast<int32_t>(town.AllCitizens.size()) - a_exhausted, a_exhausted, a_tp,
                                     a_secondsLeft});
}

static int32_t LevelOf(const PlayerData& a_player, int32_t a_unitID) {
  const CitizenData* citizen = a_player.Town->GetCitizenDataByID(a_unitID);
  return citizen ? citizen->Level() : 0;
}

static void Pay(const PlayerData& a_player, int32_t a_amount, Ref<LedgerItemType> a_itemType, int32_t a_quantity,
                int32_t a_templateID, std::string a_details) {
  const auto info = PurchaseInfo::Booked(LedgerReason::Purchase);
  info->itemType = std::move(a_itemType);
  info->quantity = a_quantity;
  info->templateId = static_cast<uint32_t>(a_templateID);
  info->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  info->gameDetails = std::move(a_details);
  a_player.Info->DecrementResource(Enums::RTYPE::TP, a_amount, info.Get());
}

void ExhaustionRequestManager::OnSingleCleared(const ExhaustionClearSingleResponse& a_response) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  const int32_t unit = a_response.InstanceID;
  if (const ExhaustionData* record = RecordOf(*player, a_response.ExhaustionID)) {
    Report(*player, a_response.ExhaustionID, unit, LevelOf(*player, unit), record->InstancesExhausted(),
           player->Info->TP(), SecondsLeft(*record));
  }
  Pay(*player, a_response.CurrencySpent, QorvCurrencyManager::ClearSingleExhaustionType(), 1, unit,
      "ClearSingleUnitExhaustion TemplateID:" + std::to_string(unit));
  if (player->PlayerExhaustionData) player->PlayerExhaustionData->ClearUnitExhaustion(unit, a_response.ExhaustionID);
  SingleExhaustionCleared.Raise(unit);
}

void ExhaustionRequestManager::OnGroupCleared(const ExhaustionClearResponse& a_response, const Units& a_unitIDs) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  const int32_t id = a_response.ExhaustionID;
  const int32_t tp = player->Info->TP();
  Pay(*player, a_response.CurrencySpent, QorvCurrencyManager::ClearSingleExhaustionType(),
      static_cast<int32_t>(a_unitIDs.size()), id, "RecommenderClearExhaustion ExhaustionID:" + std::to_string(id));
  for (const int32_t unit : a_unitIDs) {
    if (const ExhaustionData* record = RecordOf(*player, id)) {
      Report(*player, id, unit, LevelOf(*player, unit), record->InstancesExhausted(), tp, SecondsLeft(*record));
    }
    if (player->PlayerExhaustionData) player->PlayerExhaustionData->ClearUnitExhaustion(unit, id);
  }
  const auto action = New<CleanseUnitAction>();
  action->m_cleansedUnit = true;
  ServerActionManager::SendAction(action);
  TellMissions({New<MissionCleanseUnitData>()}, ToldTo::Missions);
  GroupExhaustionClearSuccess.Raise(a_unitIDs);
}

void ExhaustionRequestManager::OnAllCleared(const ExhaustionClearResponse& a_response) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  if (const ExhaustionData* record = RecordOf(*player, a_response.ExhaustionID)) {
    const int32_t secondsLeft = SecondsLeft(*record);
    const Units units = record->GetAllExhaustedIDs();
    for (const int32_t unit : units) {
      const CitizenData* citizen = player->Town->GetCitizenDataByID(unit);
      Report(*player, a_response.ExhaustionID, citizen ? citizen->TemplateID() : -1, LevelOf(*player, unit),
             static_cast<int32_t>(units.size()), player->Info->TP(), secondsLeft);
    }
  }
  Pay(*player, a_response.CurrencySpent, QorvCurrencyManager::ClearAllExhaustionType(), 0, a_response.ExhaustionID,
      "ClearAllUnitExhaustion");
  if (player->PlayerExhaustionData) player->PlayerExhaustionData->ClearAllExhaustion(a_response.ExhaustionID);
  AllExhaustionCleared.Raise();
}

}  // namespace qorv
