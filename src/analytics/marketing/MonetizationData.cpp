#include "analytics/marketing/MonetizationData.h"

#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"
#include "serialization/json/JsonCache.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(MonetizationData::InternalData) {
  type.Name("MonetizationDataRecord");
  QORV_FIELDS(paidUser, showAds, adInterval);
}

MonetizationData::MonetizationData() : m_internal(std::make_shared<InternalData>()) {}

std::optional<MonetizationData> MonetizationData::FromResponse(const Json& a_response) {
  const Json& told = a_response["monetization"];
  const auto paidUser = told["paidUser"].AsInt();
  if (!paidUser) return std::nullopt;  // keeps the stored data, so that a paying player remains one
  MonetizationData data;
  data.SetPaidUser(*paidUser != 0);
  data.SetShowAds(told["showAds"].AsInt().value_or(0) != 0);
  data.SetAdInterval(told["adInterval"].AsInt().value_or(0));
  return data;
}

std::optional<MonetizationData> MonetizationData::GetFromCID(const std::string& a_cid) {
  const auto record = JsonCache<InternalData>::GetFromCID(PREFIX, a_cid);
  return record ? std::optional(MonetizationData(record)) : std::nullopt;
}
bool MonetizationData::SaveToStorage(const std::string& a_cid) const {
  return JsonCache<InternalData>::SaveToStorage(m_internal, PREFIX, a_cid);
}

}  // namespace qorv
