#include "services/login/LoginData.h"

#include "foundation/json/Json.h"
#include "foundation/text/JavaBool_Extension.h"
#include "foundation/types/Describe.h"
#include "serialization/json/JsonCache.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(LoginData::InternalData) {
  type.Name("LoginDataRecord");
  QORV_FIELDS(treatment, dailyNewsUpdateTime, unreadMail, pendingData);
}

LoginData::LoginData() : m_internal(std::make_shared<InternalData>()) {}

std::optional<LoginData> LoginData::FromResponse(const Json& a_reply) {
  if (!a_reply.IsObject()) return std::nullopt;
  constexpr int64_t c_perSecond = 1000;
  LoginData data;
  data.m_internal->treatment = a_reply["treatment"].AsText().value_or("");
  data.SetDailyNewsUpdateTimeSecs(
      static_cast<int32_t>(a_reply["dailyNewsUpdateTime"].AsInt64().value_or(0) / c_perSecond));
  data.m_internal->unreadMail = a_reply["unreadMail"].AsInt().value_or(0);
  data.m_internal->pendingData = JavaBool_Extension::TryParseJavaBool(a_reply["pendingData"].AsText().value_or(""));
  return data;
}

std::optional<LoginData> LoginData::GetFromCID(const std::string& a_cid) {
  const auto record = JsonCache<InternalData>::GetFromCID(PREFIX, a_cid);
  return record ? std::optional(LoginData(record)) : std::nullopt;
}
bool LoginData::SaveToStorage(const std::string& a_cid) const {
  return JsonCache<InternalData>::SaveToStorage(m_internal, PREFIX, a_cid);
}

int32_t LoginData::DailyNewsUpdateTimeSecs() const {
  return Json(m_internal->dailyNewsUpdateTime).AsInt().value_or(0);
}
void LoginData::SetDailyNewsUpdateTimeSecs(int32_t a_seconds) {
  m_internal->dailyNewsUpdateTime = std::to_string(a_seconds);
}

}  // namespace qorv
