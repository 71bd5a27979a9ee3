// The cost tables that live events have replaced for the player, and the payment data of requests and responses.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "simulation/economy/safes/CostTableManager.h"

namespace qorv {

class QSJsonReader;
class QorvEventInstanceIdentifier;
class QorvTime;

class CostTableData : public Object {
  QORV_TYPE(CostTableData, Object)
 public:
  class InternalCostTableOverride : public Object {
    QORV_TYPE(InternalCostTableOverride, Object)
   public:
    InternalCostTableOverride();
    explicit InternalCostTableOverride(QSJsonReader& a_reader);
    ~InternalCostTableOverride() override;

    Ref<QorvEventInstanceIdentifier> InstanceIdentifier;  // the event that registered the override
    int32_t m_tableID = 0;
  };
  using Overrides =
      std::map<int32_t, std::vector<Ref<InternalCostTableOverride>>>;  // by the id of the replaced table, oldest first

  CostTableData() = default;
  explicit CostTableData(QSJsonReader& a_reader);
  ~CostTableData() override;

  // Returns the address in the first replacement that exists, or a_tableAddress if there is none.
  CostTableAddress GetCostTableAddress(const CostTableAddress& a_tableAddress) const;
  void RegisterCostTableOverride(Ref<QorvEventInstanceIdentifier> a_identifier, int32_t a_baseCostTableID,
                                 int32_t a_eventCostTableID);
  void TryRemoveAllCostTableOverride(const QorvEventInstanceIdentifier& a_event);
  void CSRForceChangeComponentTimes(const QorvEventInstanceIdentifier& a_event, const QorvTime& a_activeEndTime);
  const Overrides& GetOverrides() const { return m_tableOverrides; }

 private:
  Overrides m_tableOverrides;
};

class CostTableMessage : public Object {
  QORV_TYPE(CostTableMessage, Object)
 public:
  Enums::RTYPE PrimaryType = Enums::RTYPE::GOLD;
  int32_t PrimaryAmount = 0;
  int32_t SecondaryAmount = 0;
};

class CostTableResponse : public Object {
  QORV_TYPE(CostTableResponse, Object)
 public:
  // True if the server charged the requested amounts and they match a_totalCost.
  bool IsValidResponse(const CostTableMessage& a_message, int32_t a_totalCost, bool a_hasPayThroughMinimum) const;

  Enums::RTYPE PrimaryType = Enums::RTYPE::GOLD;
  int32_t PrimaryAmount = 0;
  int32_t SecondaryAmount = 0;
};

}  // namespace qorv
