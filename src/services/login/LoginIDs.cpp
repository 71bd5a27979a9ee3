#include "services/login/LoginIDs.h"

#include "analytics/marketing/MonetizationData.h"
#include "engine/net/WebForm.h"
#include "engine/storage/Preferences.h"
#include "foundation/json/Json.h"
#include "net/ports/LoginIDsPort.h"
#include "services/login/LoginData.h"

namespace qorv {

namespace {

class StoredID {
 public:
  explicit StoredID(const char* a_key) : m_key(a_key) {}
  std::string Get() {
    if (m_cached.value_or("").empty()) m_cached = Preferences::Get(m_key, "");
    return *m_cached;
  }
  void Set(std::optional<std::string> a_value) {
    if (a_value == m_cached) return;
    m_cached = std::move(a_value);
    Store(m_cached.value_or(""));
  }
  void Store(const std::string& a_value) const {
    Preferences::Set(m_key, a_value);
    Preferences::Save();
  }

 private:
  const char* m_key;
  std::optional<std::string> m_cached = "";
};

StoredID sm_contactID("CID");
StoredID sm_profileID("PID");
StoredID sm_supportID("SupportID");

}  // namespace

std::string LoginIDs::CID() {
  return sm_contactID.Get();
}
std::string LoginIDs::PID() {
  return sm_profileID.Get();
}
std::string LoginIDs::SupportID() {
  return sm_supportID.Get();
}

void LoginIDs::SetCID(std::optional<std::string> a_cid) {
  sm_contactID.Set(std::move(a_cid));
}
void LoginIDs::StoreCID(const std::string& a_cid) {
  sm_contactID.Store(a_cid);
}
void LoginIDs::SetPID(std::optional<std::string> a_pid) {
  sm_profileID.Set(std::move(a_pid));
}
void LoginIDs::SetSupportID(std::optional<std::string> a_supportID) {
  sm_supportID.Set(std::move(a_supportID));
}

void LoginIDs::SetAll(const Json& a_reply) {
  const auto take = [&](const char* a_name, void (*a_set)(std::optional<std::string>)) {
    const std::string value = a_reply[a_name].AsText().value_or("");
    if (!value.empty()) a_set(value);
  };
  take("cid", &SetCID);
  take("profileId", &SetPID);
  take("supportId", &SetSupportID);
  if (const auto data = LoginData::FromResponse(a_reply)) data->SaveToStorage(CID());
  if (const auto data = MonetizationData::FromResponse(a_reply)) data->SaveToStorage(CID());
}

WebForm LoginIDs::Form() {
  WebForm form;
  form.Add("cid", CID());
  return form;
}

void LoginIDs::Install() {
  struct Port : LoginIDsPort {
    std::string CID() const override { return LoginIDs::CID(); }
    std::string PID() const override { return LoginIDs::PID(); }
  };
  static Port port;
  static const LoginIDsPort::Installation s_installed(port);
}

}  // namespace qorv
