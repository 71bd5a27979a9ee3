#include "services/login/LoginIDs.h"

#include "engine/storage/Preferences.h"
#include "foundation/json/Json.h"
#include "net/ports/LoginIDsPort.h"

namespace qorv {

static void Store(const char* a_key, const std::string& a_value) {
  if (Preferences::Has(a_key) && Preferences::Get(a_key, "") == a_value) return;
  Preferences::Set(a_key, a_value);
  Preferences::Save();
}

std::string LoginIDs::CID() {
  return Preferences::Get("CID", "");
}
std::string LoginIDs::PID() {
  return Preferences::Get("PID", "");
}
std::string LoginIDs::SupportID() {
  return Preferences::Get("SupportID", "");
}

void LoginIDs::SetCID(const std::string& a_cid) {
  Store("CID", a_cid);
}
void LoginIDs::SetPID(const std::string& a_pid) {
  Store("PID", a_pid);
}
void LoginIDs::SetSupportID(const std::string& a_supportID) {
  Store("SupportID", a_supportID);
}

void LoginIDs::SetAll(const Json& a_reply) {
  const auto take = [&](const char* a_name, void (*a_set)(const std::string&)) {
    const std::string value = a_reply[a_name].AsText().value_or("");
    if (!value.empty()) a_set(value);
  };
  take("cid", &SetCID);
  take("profileId", &SetPID);
  take("supportId", &SetSupportID);
}

void LoginIDs::Install() {
  struct Port : LoginIDsPort {
    std::string CID() const override { return LoginIDs::CID(); }
    std::string PID() const override { return LoginIDs::PID(); }
  };
  static Port port;
  LoginIDsPort::Install(&port);
}

}  // namespace qorv
