#include "simulation/economy/safes/CostTableData.h"

#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(CostTableData) {
  QORV_FIELDS(m_tableOverrides);
}
QORV_DESCRIBE(CostTableData::InternalCostTableOverride) {
  type.In<CostTableData>();
  QORV_FIELDS(InstanceIdentifier, m_tableID);
}
QORV_DESCRIBE(CostTableMessage) {
  QORV_FIELDS(PrimaryType, PrimaryAmount, SecondaryAmount);
}
QORV_DESCRIBE(CostTableResponse) {
  QORV_FIELDS(PrimaryType, PrimaryAmount, SecondaryAmount);
}

CostTableData::~CostTableData() = default;
CostTableData::InternalCostTableOverride::InternalCostTableOverride() = default;
CostTableData::InternalCostTableOverride::~InternalCostTableOverride() = default;

CostTableData::InternalCostTableOverride::InternalCostTableOverride(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

CostTableData::CostTableData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

CostTableAddress CostTableData::GetCostTableAddress(const CostTableAddress& a_tableAddress) const {
  const auto found = m_tableOverrides.find(a_tableAddress.TemplateID);
  if (found == m_tableOverrides.end()) return a_tableAddress;
  for (const Ref<InternalCostTableOverride>& other : found->second) {
    if (!other) continue;
    const CostTableAddress address(other->m_tableID, a_tableAddress.Index);
    if (address.Template()) return address;
  }
  return a_tableAddress;
}

void CostTableData::RegisterCostTableOverride(Ref<QorvEventInstanceIdentifier> a_identifier, int32_t a_baseCostTableID,
                                              int32_t a_eventCostTableID) {
  const auto other = New<InternalCostTableOverride>();
  other->InstanceIdentifier = std::move(a_identifier);
  other->m_tableID = a_eventCostTableID;
  m_tableOverrides[a_baseCostTableID].push_back(other);
}

void CostTableData::TryRemoveAllCostTableOverride(const QorvEventInstanceIdentifier& a_event) {
  for (auto& [id, overrides] : m_tableOverrides) {
    std::erase_if(overrides, [&](const auto& a_other) {
      return a_other && a_other->InstanceIdentifier && a_other->InstanceIdentifier->Matches(a_event);
    });
  }
  std::erase_if(m_tableOverrides, [](const auto& a_entry) { return a_entry.second.empty(); });
}

void CostTableData::CSRForceChangeComponentTimes(const QorvEventInstanceIdentifier& a_event,
                                                 const QorvTime& a_activeEndTime) {
  // A copy, because a_event may belong to an override that is changed here.
  const QorvEventInstanceIdentifier event(a_event);
  for (const auto& [id, overrides] : m_tableOverrides) {
    for (const auto& other : overrides) {
      if (other && other->InstanceIdentifier && other->InstanceIdentifier->Matches(event)) {
        other->InstanceIdentifier->GMTActiveEndTime = a_activeEndTime;
      }
    }
  }
}

bool CostTableResponse::IsValidResponse(const CostTableMessage& a_message, int32_t a_totalCost,
                                        bool a_hasPayThroughMinimum) const {
  const PayThroughTemplate* rule = PayThroughManager::Find(PrimaryType);
  if (!rule && SecondaryAmount >= 1) return false;
  if (PrimaryType != a_message.PrimaryType || PrimaryAmount != a_message.PrimaryAmount ||
      SecondaryAmount != a_message.SecondaryAmount) {
    return false;
  }
  if (a_totalCost == PrimaryAmount) return SecondaryAmount == 0;
  if (!rule || a_totalCost < PrimaryAmount) return false;
  return SecondaryAmount == rule->GetResourceCost(a_totalCost - PrimaryAmount, a_hasPayThroughMinimum);
}

}  // namespace qorv
