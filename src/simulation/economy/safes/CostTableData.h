// The player's prices: the cost tables that live events have put in place of others, and the payment that a request and
// its reply carry.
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

    Ref<QorvEventInstanceIdentifier> InstanceIdentifier;  // the event that set it
    int32_t m_tableID = 0;
  };
  using Overrides =
      std::map<int32_t, std::vector<Ref<InternalCostTableOverride>>>;  // by base table, the earliest first

  CostTableData() = default;
  explicit CostTableData(QSJsonReader& a_reader);
  ~CostTableData() override;

  // The first table in its place that exists; else the address itself.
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
  // Whether the server charged what was asked, and rightly.
  bool IsValidResponse(const CostTableMessage& a_message, int32_t a_totalCost, bool a_hasPayThroughMinimum) const;

  Enums::RTYPE PrimaryType = Enums::RTYPE::GOLD;
  int32_t PrimaryAmount = 0;
  int32_t SecondaryAmount = 0;
};

}  // namespace qorv
