// Advertises other games: chooses one of the promotions that may be shown now, creates its images, and opens its page
// in the device's store. What an account has seen is stored on the device. No screen uses this yet. Example:
//
//   const std::string promotion = PromoManager::Get().GetActivePromo();  // empty: none now
//   PromoManager::Get().GetMainArt(promotion, parent, nullptr, 0);
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "analytics/marketing/PromoConfigurationData.h"
#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class SceneObject;

struct PromoPersistenceItem {
  QORV_STRUCT(PromoPersistenceItem)
  std::string m_promotionID;
  PromotionState m_state = PromotionState::Active;
  int32_t m_triggerCount = 0;        // how often it was shown since the last pause
  double m_lastTriggerTimeSecs = 0;  // since 1970, in UTC
};
struct PromoPersistenceData {
  QORV_STRUCT(PromoPersistenceData)
  std::vector<PromoPersistenceItem> m_promoItems;
};

class PromoManager final : public MonoSingleton<PromoManager> {
  QORV_TYPE(PromoManager, MonoSingleton<PromoManager>)
 public:
  using OnClick = std::function<void()>;

  static constexpr const char* PERSIST_PREFIX = "PromoData";
  static constexpr const char* SAVE_RUNNABLE_NAME = "PromoManagerSave";
  static constexpr const char* OPEN_STORE_RUNNABLE_NAME = "PromoManagerOpenStore";
  static constexpr float ANALYTIC_URL_TIMEOUT = 1;  // seconds

  PromoManager();
  ~PromoManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Loads the promotions for the account that is logged in. Returns false if the configuration does not exist. There
  // are no promotions then.
  bool Initialize(int32_t a_configTID);
  bool LoadPromotions(int32_t a_configTID);
  bool SetPromotions(Ref<PromoConfigurationData> a_config);
  void Prepare();  // loads what the account has seen
  bool LoadPersistData(const std::string& a_cid);
  bool SavePersistData(const std::string& a_cid) const;

  std::string GetActivePromo();  // counts as shown; empty if there is none
  int32_t GetMainArtTID(const std::string& a_promoId) const;
  int32_t GetSubArtTID(const std::string& a_promoId, const std::string& a_tag) const;
  // Creates an image, below a_parent if that is not null. Returns null if there is no such image. If a_autoDestroyAfter
  // is above 0, the image is destroyed after that many seconds.
  SceneObject* GetMainArt(const std::string& a_promoId, SceneObject* a_parent, OnClick a_onClick,
                          float a_autoDestroyAfter) const;
  SceneObject* GetSubArt(const std::string& a_promoId, const std::string& a_tag, SceneObject* a_parent,
                         OnClick a_onClick, float a_autoDestroyAfter) const;
  std::vector<std::string> GetAllPromoIds(bool a_includeDisabled) const;  // only those with secondary images

  void DisablePromo(const std::string& a_promoId);
  void OpenStoreForItem(const std::string& a_promoId);

 private:
  // The indices of a promotion in m_configData and m_persistData.
  struct PromoItem {
    size_t configItem;
    size_t persistItem;
  };
  const PromoConfigurationItem& ConfigOf(const PromoItem& a_item) const;
  PromoPersistenceItem& PersistenceOf(const PromoItem& a_item) const;

  void BuildPromoItemList();
  static SceneObject* GetArt(int32_t a_artTid, const std::string& a_promoId, SceneObject* a_parent, OnClick a_onClick,
                             float a_autoDestroyAfter);
  void StartSave();
  Routine SaveCR();
  Routine OpenStoreCR(std::string a_promoId);

  Ref<PromoConfigurationData> m_configData;
  std::shared_ptr<PromoPersistenceData> m_persistData;
  std::vector<PromoItem> m_promoItems;
  RoutineHandle m_saveCR;
};

}  // namespace qorv
