// The player's exhausted units, by kind of exhaustion. The server sends the data. Entries whose reset time has passed
// are kept but ignored.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "foundation/json/QorvTime.h"
#include "simulation/player/ExhaustionTemplateManager.h"

namespace qorv {

class CitizenData;
class GameInstance;
class QSJsonReader;

class ExhaustionDayAutoResetHandler final : public ExhaustionAutoResetHandler {
  QORV_TYPE(ExhaustionDayAutoResetHandler, ExhaustionAutoResetHandler)
 public:
  ExhaustionDayAutoResetHandler() = default;
  explicit ExhaustionDayAutoResetHandler(const DateTime& a_resetTime) : m_resetTime(QorvTime(a_resetTime)) {}
  explicit ExhaustionDayAutoResetHandler(QSJsonReader& a_reader);

  bool HasTime() const { return m_resetTime.has_value(); }
  bool IsStillValid() const override;  // always true without a reset time
  DateTime GetUTCAutoResetTime() const override { return m_resetTime ? m_resetTime->AsDateTime() : DateTime(); }
  void ForceSetResetTime(const DateTime& a_utcTime) override { m_resetTime = QorvTime(a_utcTime); }

 private:
  std::optional<QorvTime> m_resetTime;
};

// The exhaustion after a battle, as reported by the server.
class ExhaustionResultData : public Object {
  QORV_TYPE(ExhaustionResultData, Object)
 public:
  ExhaustionResultData() = default;
  ExhaustionResultData(int32_t a_index, const DateTime& a_resetTime, std::map<int32_t, int32_t> a_map)
      : ExhaustionIndex(a_index), m_exhaustionMap(std::move(a_map)), ResetTime(a_resetTime) {}

  int32_t ExhaustionIndex = 0;  // id of the ExhaustionTemplate
  std::map<int32_t, int32_t> m_exhaustionMap;
  QorvTime ResetTime;
};

class ExhaustionData : public Object {
  QORV_TYPE(ExhaustionData, Object)
 public:
  ExhaustionData() = default;
  ExhaustionData(const ExhaustionTemplate& a_template, const DateTime& a_utcDate);
  explicit ExhaustionData(QSJsonReader& a_reader);

  bool IsExhausted(int32_t a_unitID) const;
  void IncrementExhaustion(int32_t a_unitID) { ++m_exhaustionMap[a_unitID]; }
  void ClearExhaustion(int32_t a_unitID) { m_exhaustionMap.erase(a_unitID); }
  void ClearAllExhaustion() { m_exhaustionMap.clear(); }
  bool IsExhaustionActive() const { return !m_exhaustionMap.empty(); }
  int32_t InstancesExhausted() const { return static_cast<int32_t>(m_exhaustionMap.size()); }
  std::vector<int32_t> GetAllExhaustedIDs() const;
  int32_t GetTemplateTolerance(int32_t /*a_id*/) const { return 1; }
  bool CheckIsValid() const { return !m_autoResetHandler || m_autoResetHandler->IsStillValid(); }
  bool HasResetTime() const { return m_autoResetHandler != nullptr; }
  DateTime GetUTCResetTime() const;  // the maximum date if there is no reset
  void RefreshAutoReset(const DateTime& a_date);
  void Sync(const DateTime& a_resetTime, std::map<int32_t, int32_t> a_map);

  int32_t ExhaustionTemplateID = 0;

 private:
  std::map<int32_t, int32_t> m_exhaustionMap;  // how often each unit was exhausted, by unit id
  Ref<ExhaustionAutoResetHandler> m_autoResetHandler;
};

class PlayerExhaustionData : public Object {
  QORV_TYPE(PlayerExhaustionData, Object)
 public:
  PlayerExhaustionData() = default;
  explicit PlayerExhaustionData(QSJsonReader& a_reader);

  // Returns null if there is no template with this id.
  ExhaustionData* GetOrCreateExhaustionData(int32_t a_exhaustionID, const DateTime& a_date);
  ExhaustionData* TryGetExhaustionData(int32_t a_exhaustionID) const;
  bool IsInstanceExhausted(int32_t a_unitID, int32_t a_exhaustionID) const;
  ExhaustionData* GetFirstActiveExhaustionData() const;
  std::vector<int32_t> GetAllCurrentExhaustionIDs() const;
  std::vector<int32_t> GetAllCurrentExhaustionForInstance(int32_t a_unitID) const;
  void SyncExhaustion(const ExhaustionResultData& a_result);
  void ClearUnitExhaustion(int32_t a_unitID, int32_t a_exhaustionID);
  void ClearAllExhaustion(int32_t a_exhaustionID);
  void ClearAllExhaustionForInstance(int32_t a_unitID, const GameInstance& a_game);
  void CSR_ResetExhaustionDataAction() { m_exhaustionDataMap.clear(); }

  // For a unit of the current player. a_unit may be null.
  static bool IsExhausted(const CitizenData* a_unit);
  static int32_t CleanseCost(const CitizenData* a_unit);  // TP

 private:
  void SetExhaustionData(int32_t a_id, Ref<ExhaustionData> a_data);

  std::vector<std::pair<int32_t, Ref<ExhaustionData>>> m_exhaustionDataMap;  // in order of insertion
};

}  // namespace qorv
