// The tokens that are offered today. When the day is over, requests new offers from the game server.
#pragma once

#include "net/QVServiceClient.h"
#include "store/shop/shelves/QorvStoreCategory.h"

namespace qorv {

class QorvTokenStoreCategory final : public QorvStoreCategory {
  QORV_TYPE(QorvTokenStoreCategory, QorvStoreCategory)
 public:
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  std::string name() const override { return "Token"; }
  std::string displayName() const override;
  bool IsTimed() const override { return true; }
  TimeSpan TimeRemaining() const override;
  bool RequiresRefresh() override;
  bool IsRefreshing() const override { return m_isRefreshing; }
  bool AlwaysDisplay() const override { return true; }

 private:
  void RefreshTokenStoreData();
  void OnTokenStoreData(const QVServiceClient::ServiceResponse& a_reply);

  bool m_isRefreshing = false;
  bool m_itemsRefreshed = false;  // set after a refresh, until RequiresRefresh has returned true
};

}  // namespace qorv
