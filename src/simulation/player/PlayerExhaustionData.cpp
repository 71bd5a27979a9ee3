/*
 * Tracks, for each kind of exhaustion, which units are exhausted and until when. Server results
 * enter through SyncExhaustion, which finds or creates the entry for the kind and has
 * ExhaustionData::Sync overwrite it. Queries compare the reset time with the server's clock on
 * each call, so their answers can change although no data did. The static functions at the end ask
 * the same questions for a unit of the current player.
 */
#include "simulation/player/PlayerExhaustionData.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/MapInOrder.h"
#include "net/TimeUtility.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

QORV_DESCRIBE(ExhaustionDayAutoResetHandler) {
  type.Add("m_resetTime", &Self::m_resetTime).InJson();
}
QORV_DESCRIBE(ExhaustionResultData) {
  QORV_FIELDS(ExhaustionIndex, m_exhaustionMap, ResetTime);
}
QORV_DESCRIBE(ExhaustionData) {
  QORV_FIELDS(ExhaustionTemplateID, m_exhaustionMap);
  // A handler without a reset time is treated as missing.
  type.Add("m_autoResetHandler", &Self::m_autoResetHandler).With(ReadBy<Self>([](Self& a_data, QSJsonReader& a_reader) {
    const auto handler = New<ExhaustionDayAutoResetHandler>(a_reader);
    // An empty handler would make HasResetTime true and GetUTCResetTime return a default date
    // instead of the maximum.
    if (handler->HasTime()) a_data.m_autoResetHandler = handler;
  }));
}
QORV_DESCRIBE(PlayerExhaustionData) {
  QORV_FIELDS(m_exhaustionDataMap);
}

ExhaustionDayAutoResetHandler::ExhaustionDayAutoResetHandler(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

bool ExhaustionDayAutoResetHandler::IsStillValid() const {
  // The comparison includes the reset time itself: exhaustion ends only once the server's clock
  // has passed it.
  return !m_resetTime || QorvTime(TimeUtility::Server()) <= *m_resetTime;
}

// --- ExhaustionData ---

ExhaustionData::ExhaustionData(const ExhaustionTemplate& a_template, const DateTime& a_utcDate)
    : ExhaustionTemplateID(a_template.m_templateID) {
  // A kind without reset information leaves the handler null. Its exhaustion then counts as valid
  // until it is cleared or replaced.
  if (a_template.m_autoResetInfo) m_autoResetHandler = a_template.m_autoResetInfo->CreateResetHandler(a_utcDate);
}

ExhaustionData::ExhaustionData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

bool ExhaustionData::IsExhausted(int32_t a_unitID) const {
  const auto found = m_exhaustionMap.find(a_unitID);
  // Being in the map is not enough; a count of 0 also means not exhausted.
  return found != m_exhaustionMap.end() && found->second > 0;
}

std::vector<int32_t> ExhaustionData::GetAllExhaustedIDs() const {
  std::vector<int32_t> result;
  for (const auto& [unit, count] : m_exhaustionMap) result.push_back(unit);
  return result;
}

DateTime ExhaustionData::GetUTCResetTime() const {
  return m_autoResetHandler ? m_autoResetHandler->GetUTCAutoResetTime()
                            : DateTime(DateTime::c_maxTicks, DateTimeKind::Utc);
}

void ExhaustionData::RefreshAutoReset(const DateTime& a_date) {
  const ExhaustionTemplate* kind = ExhaustionTemplateManager::Find(ExhaustionTemplateID);
  // If the kind is unknown or has no automatic reset, the present handler stays as it is.
  if (kind && kind->m_autoResetInfo) m_autoResetHandler = kind->m_autoResetInfo->CreateResetHandler(a_date);
}

// The server sends a reset time even for kinds without automatic reset. Those ignore it.
void ExhaustionData::Sync(const DateTime& a_resetTime, std::map<int32_t, int32_t> a_map) {
  // Needed only to obtain a handler. The date it works out does not last, since the next line
  // overwrites it with the server's time.
  if (!m_autoResetHandler) RefreshAutoReset(a_resetTime);
  if (m_autoResetHandler) m_autoResetHandler->ForceSetResetTime(a_resetTime);
  // Replaces the counts instead of merging them, so a unit absent from the server's map is no
  // longer exhausted for this kind.
  m_exhaustionMap = std::move(a_map);
}

// --- PlayerExhaustionData ---

PlayerExhaustionData::PlayerExhaustionData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void PlayerExhaustionData::SetExhaustionData(int32_t a_id, Ref<ExhaustionData> a_data) {
  for (auto& [id, data] : m_exhaustionDataMap) {
    if (id != a_id) continue;
    // Replacing in place keeps the order of insertion, on which GetFirstActiveExhaustionData and
    // CleanseCost depend.
    data = std::move(a_data);
    return;
  }
  m_exhaustionDataMap.emplace_back(a_id, std::move(a_data));
}

ExhaustionData* PlayerExhaustionData::GetOrCreateExhaustionData(int32_t a_exhaustionID, const DateTime& a_date) {
  if (ExhaustionData* data = TryGetExhaustionData(a_exhaustionID)) return data;
  const ExhaustionTemplate* kind = ExhaustionTemplateManager::Find(a_exhaustionID);
  if (!kind) return nullptr;
  SetExhaustionData(a_exhaustionID, New<ExhaustionData>(*kind, a_date));
  // Relies on SetExhaustionData having appended: with no entry for this id yet, the new one is the
  // last.
  return m_exhaustionDataMap.back().second.Get();
}

ExhaustionData* PlayerExhaustionData::TryGetExhaustionData(int32_t a_exhaustionID) const {
  for (const auto& [id, data] : m_exhaustionDataMap) {
    if (id == a_exhaustionID) return data.Get();
  }
  return nullptr;
}

bool PlayerExhaustionData::IsInstanceExhausted(int32_t a_unitID, int32_t a_exhaustionID) const {
  const ExhaustionData* data = TryGetExhaustionData(a_exhaustionID);
  return data && data->CheckIsValid() && data->IsExhausted(a_unitID);
}

// First means the earliest inserted entry, not the one that ends soonest.
ExhaustionData* PlayerExhaustionData::GetFirstActiveExhaustionData() const {
  const std::vector<int32_t> current = GetAllCurrentExhaustionIDs();
  return current.empty() ? nullptr : TryGetExhaustionData(current.front());
}

std::vector<int32_t> PlayerExhaustionData::GetAllCurrentExhaustionIDs() const {
  std::vector<int32_t> result;
  for (const auto& [id, data] : m_exhaustionDataMap) {
    // Both checks are needed: an entry whose time has passed can still hold units, and a valid one
    // can be empty.
    if (data->IsExhaustionActive() && data->CheckIsValid()) result.push_back(id);
  }
  return result;
}

std::vector<int32_t> PlayerExhaustionData::GetAllCurrentExhaustionForInstance(int32_t a_unitID) const {
  std::vector<int32_t> result;
  for (const auto& [id, data] : m_exhaustionDataMap) {
    if (IsInstanceExhausted(a_unitID, id)) result.push_back(id);
  }
  return result;
}

void PlayerExhaustionData::SyncExhaustion(const ExhaustionResultData& a_result) {
  const DateTime resetTime = a_result.ResetTime.AsDateTime();
  // The reset time also serves as the start date if an entry must be created, which is harmless
  // because Sync then sets the exact time. An id without a template gives null, and the result is
  // dropped with a warning.
  if (ExhaustionData* data = GetOrCreateExhaustionData(a_result.ExhaustionIndex, resetTime)) {
    data->Sync(resetTime, a_result.m_exhaustionMap);
  } else {
    log::Final(CoreManager::SubSys.Warning() + "Unknown exhaustion index " + a_result.ExhaustionIndex);
  }
}

void PlayerExhaustionData::ClearUnitExhaustion(int32_t a_unitID, int32_t a_exhaustionID) {
  if (ExhaustionData* data = TryGetExhaustionData(a_exhaustionID)) data->ClearExhaustion(a_unitID);
}

void PlayerExhaustionData::ClearAllExhaustion(int32_t a_exhaustionID) {
  if (ExhaustionData* data = TryGetExhaustionData(a_exhaustionID)) data->ClearAllExhaustion();
}

// Works in two passes. The first reports each kind that still exhausts the unit; the second
// removes the unit from all entries, including expired ones. Clearing first would leave nothing to
// report.
void PlayerExhaustionData::ClearAllExhaustionForInstance(int32_t a_unitID, const GameInstance& a_game) {
  const TownData& town = *a_game.PlayerTown->Data;
  for (const auto& [id, data] : m_exhaustionDataMap) {
    if (!IsInstanceExhausted(a_unitID, id)) continue;
    const CitizenData* citizen = town.GetCitizenDataByID(a_unitID);
    IrradiationRemoval report;
    report.exhaustionID = id;
    report.townLevel = a_game.PlayerTown->TownLevel();
    report.unitID = a_unitID;
    report.unitLevel = citizen ? citizen->Level() : 0;
    // The unit is not cleared yet, so it still counts as exhausted here: 20 citizens with 3
    // exhausted give 17 fit ones.
    report.fitUnits = static_cast<int32_t>(town.AllCitizens.size()) - data->InstancesExhausted();
    report.exhaustedUnits = data->InstancesExhausted();
    // Without a reset time GetUTCResetTime returns the maximum date, and the seconds until then
    // would mean nothing.
    if (data->HasResetTime()) {
      report.secondsLeft = static_cast<int32_t>((data->GetUTCResetTime() - TimeUtility::Server()).TotalSeconds());
    }
    AnalyticsPort::Get().UnitCleansed(report);
  }
  for (const auto& [id, data] : m_exhaustionDataMap) data->ClearExhaustion(a_unitID);
}

static std::vector<int32_t> ExhaustionsOf(const CitizenData* a_unit) {
  const PlayerData* player = PlayerData::Current();
  // The exhaustion data may be missing from the player's record. An empty list makes IsExhausted
  // false and CleanseCost 0.
  if (!a_unit || !player || !player->PlayerExhaustionData) return {};
  return player->PlayerExhaustionData->GetAllCurrentExhaustionForInstance(a_unit->TemplateID());
}

bool PlayerExhaustionData::IsExhausted(const CitizenData* a_unit) {
  return !ExhaustionsOf(a_unit).empty();
}

int32_t PlayerExhaustionData::CleanseCost(const CitizenData* a_unit) {
  const std::vector<int32_t> kinds = ExhaustionsOf(a_unit);
  // Only the kind inserted first sets the price. If a unit has two kinds costing 5 and 8, in that
  // order, the result is 5.
  const ExhaustionTemplate* kind = kinds.empty() ? nullptr : ExhaustionTemplateManager::Find(kinds.front());
  return kind ? kind->m_unitResetCost : 0;
}

}  // namespace qorv
