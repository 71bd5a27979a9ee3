#include "analytics/attribution/AttributionSdk.h"

#include "engine/frame/MainThread.h"
#include "engine/frame/Messages.h"
#include "engine/net/Url.h"

namespace qorv {

AttributionSdk& AttributionSdk::None() {
  static AttributionStandIn standIn;
  return standIn;
}

// Sends the message later, since the SDK never responds during a call.
static void Reply(const std::string& a_object, const char* a_method, const std::string& a_text) {
  if (a_object.empty() || a_text.empty()) return;
  MainThread::Post([=] { Messages::Send(a_object, a_method, a_text); });
}

void AttributionStandIn::Start(const std::string& a_key) {
  key = a_key;
  ++starts;
}

void AttributionStandIn::LoadConversionData(const std::string& a_callbackObject) {
  m_callbackObject = a_callbackObject;
  Reply(m_callbackObject, "didReceiveConversionData", conversionData);
  Reply(m_callbackObject, "onAppOpenAttribution", launchData);
}

void AttributionStandIn::GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                                              const Values& a_parameters) {
  std::string link = "qorv://invite?c=" + EscapeUrl(a_campaign) + "&af_channel=" + EscapeUrl(a_channel);
  for (const auto& [name, value] : a_parameters) link += "&" + name + "=" + EscapeUrl(value);
  Reply(m_callbackObject, "onGeneratedTrackingLink", link);
}

}  // namespace qorv
