// The shelves of the dust store: meteors, and crystals. They show what the game server has chosen for the day. When
// that is over, one question brings the next offers for both.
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
  static bool HasAccess();  // to crystals
  static Ref<DustStoreData> Today();
  template <class Item, class Category, class Slots, class Make>
  void ShowSlots(std::vector<Ref<QorvStoreItem>>& a_fill, const Category& a_category, Slots DustStoreData::*a_slots,
                 const Make& a_make) const;

 private:
  void RefreshDustStoreData();
  static void RefreshDustStoreDataResponse(const VTSRequest::Response* a_reply);

  static std::vector<Ref<QorvDustStoreDataCategory>> m_dustStoreCategories;  // that wait for the answer
  static Ref<VTSRequest> s_request;                                          // that is on its way

  bool m_isRefreshing = false;
  bool m_itemsRefreshed = false;  // and nobody has been told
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
