// The two categories of the dust store, for meteors and crystals. The game server selects the items for each day. When
// the day is over, a single request loads the new items for both categories.
#pragma once

#include <vector>

#include "net/VTSRequest.h"
#include "store/shop/shelves/QorvStoreCategory.h"

namespace qorv {

class DustStoreCrystalCategoryTemplate;
class DustStoreData;
class DustStoreMeteorCategoryTemplate;

class QorvDustStoreDataCategory : public QorvStoreCategory {
  QORV_TYPE(QorvDustStoreDataCategory, QorvStoreCategory)
 public:
  bool IsTimed() const override { return true; }
  TimeSpan TimeRemaining() const override;
  bool RequiresRefresh() override;
  bool IsRefreshing() const override { return m_isRefreshing; }
  bool AlwaysDisplay() const override { return true; }

 protected:
  virtual void OnRefreshSuccess(const DustStoreData& a_data);
  static bool HasAccess();  // true if the player has access to crystals
  static Ref<DustStoreData> Today();
  template <class Item, class Category, class Slots, class Make>
  void ShowSlots(std::vector<Ref<QorvStoreItem>>& a_fill, const Category& a_category, Slots DustStoreData::* a_slots,
                 const Make& a_make) const;

 private:
  void RefreshDustStoreData();
  static void RefreshDustStoreDataResponse(const VTSRequest::Response* a_reply);

  static std::vector<Ref<QorvDustStoreDataCategory>> m_dustStoreCategories;  // waiting for the response
  static Ref<VTSRequest> s_request;                                          // pending request

  bool m_isRefreshing = false;
  bool m_itemsRefreshed = false;  // set after a refresh, until RequiresRefresh has returned true
};

class QorvDustStoreCrystalCategory final : public QorvDustStoreDataCategory {
  QORV_TYPE(QorvDustStoreCrystalCategory, QorvDustStoreDataCategory)
 public:
  QorvDustStoreCrystalCategory();
  ~QorvDustStoreCrystalCategory() override;
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  std::string name() const override { return "DustCrystal"; }
  std::string displayName() const override;
  bool MeetsRequirements() const override { return m_categoryTemplate && HasAccess(); }

 protected:
  void OnRefreshSuccess(const DustStoreData& a_data) override;

 private:
  Ref<DustStoreCrystalCategoryTemplate> m_categoryTemplate;
};

class QorvDustStoreMeteorCategory final : public QorvDustStoreDataCategory {
  QORV_TYPE(QorvDustStoreMeteorCategory, QorvDustStoreDataCategory)
 public:
  QorvDustStoreMeteorCategory();
  ~QorvDustStoreMeteorCategory() override;
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  std::string name() const override { return "DustMeteor"; }
  std::string displayName() const override;
  bool MeetsRequirements() const override { return m_categoryTemplate && HasAccess(); }

 protected:
  void OnRefreshSuccess(const DustStoreData& a_data) override;

 private:
  Ref<DustStoreMeteorCategoryTemplate> m_categoryTemplate;
};

}  // namespace qorv
