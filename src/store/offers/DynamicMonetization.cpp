#include "store/offers/DynamicMonetization.h"

#include <algorithm>

#include "analytics/events/Analytics.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"
#include "store/offers/EventCounts.h"

namespace qorv::DynamicMonetization {

QORV_DESCRIBE(Client) {
  type.Namespace("Platform.DynamicMonetization");
}

static constexpr const char* c_triggers = "DynamicMonetizationClient";
static constexpr const char* c_promotions = "DynamicMonetizationClientPromo";

// --- Responses ---

std::string Offer::URLPrefix() {
  return ClientConfig::Get().Get("HouseInterstitialURLPrefix");
}
std::string Offer::URL() const {
  return !PublicRelIds || PublicRelIds->empty() ? "" : URLPrefix() + PublicRelIds->front();
}

std::optional<Offer> Offer::FromResponse(const Json& a_reply) {
  Offer offer;
  const Json& ids = a_reply["publicRelIds"];
  if (ids.IsNull()) return offer;
  if (!ids.IsArray()) return std::nullopt;
  offer.PublicRelIds.emplace();
  for (const Json& id : ids.Items()) {
    if (id.IsNull() || id.IsArray() || id.IsObject()) return std::nullopt;
    offer.PublicRelIds->push_back(*id.AsText());
  }
  return offer;
}

std::optional<PromoCode> PromoCode::FromResponse(const Json& a_reply) {
  const auto isText = [&](const char* a_name) { return !a_reply[a_name].IsArray() && !a_reply[a_name].IsObject(); };
  if (!isText("promotionCode") || !isText("expireTime")) return std::nullopt;
  constexpr double c_lastDate = 253'402'300'799'000;
  double end = 0;
  TryParse(a_reply["expireTime"].AsText().value_or(""), end);
  if (!(end >= 0 && end <= c_lastDate)) return std::nullopt;
  return PromoCode{a_reply["promotionCode"].AsText().value_or(""),
                   DateTime::FromUnixMilliseconds(end).WithKind(DateTimeKind::Utc)};
}

// --- Requests ---

void Client::Initialize() {
  Runnable::Stop(c_triggers);
  m_serverBaseURL = ClientConfig::Get().GetVeskarURL("OrderService");
}
void Client::PostTriggerEvent(const std::string& a_trigger, OfferCallback a_callback) {
  Runnable::Run(PostTriggerCR(this, a_trigger, std::move(a_callback)), c_triggers);
}
void Client::PostPromoEvent(const std::string& a_eventName, PromoCallback a_callback) {
  Runnable::Run(PostPromoCR(this, a_eventName, std::move(a_callback)), c_promotions);
}

// Returns std::nullopt if the request failed or the response is invalid.
static std::optional<int32_t> StatusOf(const QVWWW::Request& a_request) {
  const bool isAnswer = a_request.Status() == QVWWW::Status::Success && a_request.json().IsObject();
  return isAnswer ? std::optional(a_request.json()["status"].AsInt().value_or(0)) : std::nullopt;
}
static bool IsOneOf(const std::optional<int32_t>& a_status, std::initializer_list<int32_t> a_values) {
  return a_status && std::ranges::count(a_values, *a_status) > 0;
}

// The event is counted even if the request fails.
Routine Client::PostTriggerCR(Ref<Client> a_self, std::string a_trigger, OfferCallback a_callback) {
  const std::string cid = LoginIDs::CID();
  WebForm form;
  form.Add("cid", cid);
  form.Add("event", a_trigger);
  form.Add("eventCount", EventCounts::IncrementCount(cid, a_trigger));
  const Ref<QVWWW::Request> request =
      QVWWW::RequestContentsWithTransaction(a_self->m_serverBaseURL + "getInterstitialOfferV2", cid, form);
  co_await request;
  const std::optional<int32_t> status = StatusOf(*request);
  const std::optional<Offer> offer = status == 0 ? Offer::FromResponse(request->json()) : std::nullopt;
  if (offer) Analytics::Get().LogEvent("INTERSTITIALCOMPLETE", {true, "QV-DM"});
  if (a_callback) a_callback(IsOneOf(status, {0, 1112, 1113}), offer);
}

Routine Client::PostPromoCR(Ref<Client> a_self, std::string a_eventName, PromoCallback a_callback) {
  const std::string cid = LoginIDs::CID();
  WebForm form;
  form.Add("cid", cid);
  form.Add("eventName", a_eventName);
  const Ref<QVWWW::Request> request =
      QVWWW::RequestContentsWithTransaction(a_self->m_serverBaseURL + "generateCodes", cid, form);
  co_await request;
  const std::optional<int32_t> status = StatusOf(*request);
  const std::optional<PromoCode> code = status == 0 ? PromoCode::FromResponse(request->json()) : std::nullopt;
  if (a_callback) a_callback(IsOneOf(status, {0, 202, 1116, 1117}), code);
}

}  // namespace qorv::DynamicMonetization
