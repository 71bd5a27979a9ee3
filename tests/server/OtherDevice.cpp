#include "tests/server/OtherDevice.h"

#include <gtest/gtest.h>

#include "net/QVServiceClient.h"
#include "services/login/LoginIDs.h"

namespace qorv {

constexpr const char* c_platform = "/mobile/rest/external/";
constexpr const char* c_login = "AuthService/loginV2";
constexpr const char* c_device = "tablet";

OtherDevice::OtherDevice(const LocalServer& a_server) : m_server(a_server), m_cid(LoginIDs::CID()) {
  const auto send = [&](const std::string& a_call, const std::string& a_fields) {
    return Json::Parse(m_server.SendRequest(c_platform + a_call, a_fields));
  };
  const std::string device = std::string("authenticator=ANONYMOUS&deviceId=") + c_device;
  const Json first = send(c_login, device);
  const Json link = send("AuthService/prepareAccountLink", "cid=" + m_cid + "&codeLength=16");
  send("AuthService/createAccountLink",
       "cid=" + first["cid"].AsText().value_or("") + "&code=" + link["code"].AsText().value_or(""));
  EXPECT_EQ(send(c_login, device)["cid"].AsText(), m_cid);
}

void OtherDevice::Platform(const std::string& a_call, const std::string& a_fields) const {
  const Json reply =
      Json::Parse(m_server.SendRequest(c_platform + a_call, "cid=" + m_cid + a_fields, "POST", c_device));
  EXPECT_EQ(reply["status"].AsInt(), 0) << a_call;
}

void OtherDevice::Game(const std::string& a_call, const char* a_field, const Json& a_message) const {
  const Json reply = Json::Parse(m_server.SendRequest(
      "/Game/" + a_call, "ContactID=" + m_cid + "&" + a_field + "=" + Listener::Encode(a_message.ToText())));
  EXPECT_EQ(reply["status"].AsInt(), 0) << a_call << reply.ToText();
}
void OtherDevice::Game(const std::string& a_call, const char* a_field, const Ref<Object>& a_message) const {
  Game(a_call, a_field, Json::Parse(QVServiceClient::ToJson(Value(a_message))));
}

}  // namespace qorv
