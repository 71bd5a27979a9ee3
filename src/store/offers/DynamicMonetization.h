// Reports events to the order service, which may respond with an offer for the player. The service also creates
// promotion codes. Errors are never shown to the player.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/time/DateTime.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class Json;

namespace DynamicMonetization {

struct Offer {
  std::optional<std::vector<std::string>> PublicRelIds;

  static std::string URLPrefix();
  std::string URL() const;  // page of the first id; empty if there is none
  static std::optional<Offer> FromResponse(const Json& a_reply);
};

struct PromoCode {
  std::string Code;
  DateTime Expiration;  // UTC

  static std::optional<PromoCode> FromResponse(const Json& a_reply);
};

class Client final : public Singleton<Client> {
  QORV_TYPE(Client, Singleton<Client>)
 public:
  // If a_success is true but there is no offer or code, the service has none for this player.
  using OfferCallback = std::function<void(bool a_success, const std::optional<Offer>& a_triggeredOffer)>;
  using PromoCallback = std::function<void(bool a_success, const std::optional<PromoCode>& a_promo)>;

  // Must be called after each login. Callbacks of pending trigger events will not be called anymore.
  void Initialize();
  void PostTriggerEvent(const std::string& a_trigger, OfferCallback a_callback);
  void PostPromoEvent(const std::string& a_eventName, PromoCallback a_callback);

 private:
  static Routine PostTriggerCR(Ref<Client> a_self, std::string a_trigger, OfferCallback a_callback);
  static Routine PostPromoCR(Ref<Client> a_self, std::string a_eventName, PromoCallback a_callback);

  std::string m_serverBaseURL;
};

}  // namespace DynamicMonetization
}  // namespace qorv
