// Data that the account service returns with a login, in addition to the ids. It is stored on this device for each
// account.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "foundation/Object.h"

namespace qorv {

class Json;

class LoginData {
 public:
  struct InternalData {  // the stored form
    QORV_STRUCT(InternalData)
    std::string treatment;
    std::string dailyNewsUpdateTime;
    int32_t unreadMail = 0;
    bool pendingData = false;
  };

  static constexpr const char* PREFIX = "LoginData_";

  LoginData();
  static std::optional<LoginData> FromResponse(const Json& a_reply);  // nullopt if the response is invalid
  // All callers get the same record for an account. Call SaveToStorage after changes.
  static std::optional<LoginData> GetFromCID(const std::string& a_cid);
  bool SaveToStorage(const std::string& a_cid) const;

  const std::string& Treatment() const { return m_internal->treatment; }  // the account's group in A/B tests
  int32_t DailyNewsUpdateTimeSecs() const;                                // seconds since 1970, UTC; 0: never
  void SetDailyNewsUpdateTimeSecs(int32_t a_seconds);
  int32_t UnreadMailCount() const { return m_internal->unreadMail; }
  void SetUnreadMailCount(int32_t a_count) { m_internal->unreadMail = a_count; }
  // The server has data that this device has not accepted yet.
  bool PendingData() const { return m_internal->pendingData; }
  void SetPendingData(bool a_isPending) { m_internal->pendingData = a_isPending; }

 private:
  explicit LoginData(std::shared_ptr<InternalData> a_internal) : m_internal(std::move(a_internal)) {}

  std::shared_ptr<InternalData> m_internal;
};

}  // namespace qorv
