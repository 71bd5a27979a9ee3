// Clears the exhaustion of citizens for TP. The client pays only after the server has accepted the request. The
// server's response contains the price.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class ExhaustionClearMessage : public Object {
  QORV_TYPE(ExhaustionClearMessage, Object)
 public:
  int32_t CurrencySpent = 0;
  int32_t ExhaustionID = 0;
  std::string HandleID;
};
class ExhaustionClearSingleMessage final : public ExhaustionClearMessage {
  QORV_TYPE(ExhaustionClearSingleMessage, ExhaustionClearMessage)
 public:
  int32_t InstanceID = 0;
};
class ExhaustionClearGroupMessage final : public ExhaustionClearMessage {
  QORV_TYPE(ExhaustionClearGroupMessage, ExhaustionClearMessage)
 public:
  std::vector<int32_t> InstanceIDs;
};

class ExhaustionClearResponse : public Object {
  QORV_TYPE(ExhaustionClearResponse, Object)
 public:
  int32_t CurrencySpent = 0;
  int32_t ExhaustionID = 0;
};
class ExhaustionClearSingleResponse final : public ExhaustionClearResponse {
  QORV_TYPE(ExhaustionClearSingleResponse, ExhaustionClearResponse)
 public:
  int32_t InstanceID = 0;
};

class ExhaustionRequestManager final : public Singleton<ExhaustionRequestManager> {
  QORV_TYPE(ExhaustionRequestManager, Singleton<ExhaustionRequestManager>)
 public:
  static LogSubSystem& SubSys;
  using Units = std::vector<int32_t>;

  ExhaustionRequestManager() = default;
  // a_keepAlive is kept alive until the request is done.
  void RequestClearUnitExhaustion(int32_t a_currencySpent, int32_t a_exhaustionTemplateID, int32_t a_unitTemplateID,
                                  std::shared_ptr<void> a_keepAlive = nullptr);
  void RequestClearGroupExhaustion(int32_t a_currencySpent, int32_t a_exhaustionTemplateID, Units a_unitIDs,
                                   std::shared_ptr<void> a_keepAlive = nullptr);
  void RequestClearAllExhaustion(int32_t a_currencySpent, int32_t a_exhaustionTemplateID,
                                 std::shared_ptr<void> a_keepAlive = nullptr);
  // Apply the response to an accepted request. The console sends its own requests and also passes the responses here.
  void OnSingleCleared(const ExhaustionClearSingleResponse& a_response);
  void OnAllCleared(const ExhaustionClearResponse& a_response);

  Event<int32_t> SingleExhaustionCleared;
  Event<const Units&> GroupExhaustionClearSuccess;
  Event<const Units&> GroupExhaustionClearFailure;  // the only failure that raises an event
  Event<> AllExhaustionCleared;

 private:
  void OnGroupCleared(const ExhaustionClearResponse& a_response, const Units& a_unitIDs);
};

}  // namespace qorv
