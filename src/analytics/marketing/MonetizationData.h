// Whether the player has ever paid with real money, and whether advertisements are shown to him. Stored on the device
// for each account.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "foundation/Object.h"

namespace qorv {

class Json;

class MonetizationData {
 public:
  struct InternalData {  // the stored record
    QORV_STRUCT(InternalData)
    bool paidUser = false;
    bool showAds = true;
    int32_t adInterval = 1;
  };

  static constexpr const char* PREFIX = "Monetization_";

  MonetizationData();
  // Reads the data from a login response. Returns nullopt if the response does not contain it.
  static std::optional<MonetizationData> FromResponse(const Json& a_response);
  static std::optional<MonetizationData> GetFromCID(const std::string& a_cid);
  bool SaveToStorage(const std::string& a_cid) const;

  bool PaidUser() const { return m_internal->paidUser; }
  void SetPaidUser(bool a_hasPaid) { m_internal->paidUser = a_hasPaid; }
  bool ShowAds() const { return m_internal->showAds; }
  void SetShowAds(bool a_shows) { m_internal->showAds = a_shows; }
  int32_t AdInterval() const { return m_internal->adInterval; }
  void SetAdInterval(int32_t a_interval) { m_internal->adInterval = a_interval; }

 private:
  explicit MonetizationData(std::shared_ptr<InternalData> a_internal) : m_internal(std::move(a_internal)) {}

  std::shared_ptr<InternalData> m_internal;
};

}  // namespace qorv
