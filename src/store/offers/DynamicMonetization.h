// Tells the order service what has happened to the player, and hears whether there is an offer for it. The service also
// makes promotion codes. Nothing of it is ever shown to the player as a failure.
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
  std::string URL() const;  // of the page of the first id; empty without one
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
  // Success without an offer or a code: there is none for him.
  using OfferCallback = std::function<void(bool a_success, const std::optional<Offer>& a_triggeredOffer)>;
  using PromoCallback = std::function<void(bool a_success, const std::optional<PromoCode>& a_promo)>;

  // For the account that has signed in. Posts that are under way are never answered.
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
