// What the last login told about the account beside its ids. Each account has a record of its own on this device.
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
  struct InternalData {  // as it is stored
    QORV_STRUCT(InternalData)
    std::string treatment;
    std::string dailyNewsUpdateTime;
    int32_t unreadMail = 0;
    bool pendingData = false;
  };

  static constexpr const char* PREFIX = "LoginData_";

  LoginData();
  static std::optional<LoginData> FromResponse(const Json& a_reply);  // none for what is no reply
  // All who ask for an account share one record. Whoever changes it saves it.
  static std::optional<LoginData> GetFromCID(const std::string& a_cid);
  bool SaveToStorage(const std::string& a_cid) const;

  const std::string& Treatment() const { return m_internal->treatment; }  // the group in which the account tries things
  int32_t DailyNewsUpdateTimeSecs() const;                                // since 1970, UTC; 0: never
  void SetDailyNewsUpdateTimeSecs(int32_t a_seconds);
  int32_t UnreadMailCount() const { return m_internal->unreadMail; }
  void SetUnreadMailCount(int32_t a_count) { m_internal->unreadMail = a_count; }
  bool PendingData() const { return m_internal->pendingData; }  // at the server, not taken over by this device
  void SetPendingData(bool a_isPending) { m_internal->pendingData = a_isPending; }

 private:
  explicit LoginData(std::shared_ptr<InternalData> a_internal) : m_internal(std::move(a_internal)) {}

  std::shared_ptr<InternalData> m_internal;
};

}  // namespace qorv
