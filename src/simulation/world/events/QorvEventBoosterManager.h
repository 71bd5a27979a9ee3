// Boosters for live events. Buying one multiplies the thermometer progress and the market currency that the player
// earns in the active events that name it, and removes the unlock delays on their maps.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;

class QorvEventBooster : public Object {
  QORV_TYPE(QorvEventBooster, Object)
 public:
  QorvEventBooster();
  ~QorvEventBooster() override;

  int32_t m_boosterID = 0;
  std::string m_debugName;
  FixedValue m_multiplier;
  std::string m_productSKU;
  std::string m_bundleSKU;  // the catalog bundle that sells it
  Ref<LocalizationText> m_displayName;
  Ref<LocalizationText> m_description;
  int32_t m_iconTID = 0;
};

// The asset with the boosters.
class QorvEventBoosterManifestContainer : public TemplateObject {
  QORV_TYPE(QorvEventBoosterManifestContainer, TemplateObject)
 public:
  std::vector<Ref<QorvEventBooster>> EventBoosters;
};

class QorvEventBoosterManifest : public CoreManifest {
  QORV_TYPE(QorvEventBoosterManifest, CoreManifest)
 public:
  bool InitFromAsset(TemplateObject* a_asset) override;
  void OnPostLoad();  // throws if two boosters have the same id
  std::vector<Ref<QorvEventBooster>> QorvEventBoosterTemplates;
  std::map<int32_t, Ref<QorvEventBooster>> QorvEventBoosterTemplateDictionary;
};

class QorvEventBoosterManager : public ManagerOf<QorvEventBoosterManager> {
  QORV_TYPE(QorvEventBoosterManager, CoreManager)
 public:
  static constexpr int32_t EVENT_BOOSTER_MANIFEST_TID = 1158757442;

  QorvEventBoosterManager();
  ~QorvEventBoosterManager() override;
  void InitializeManager() override;

  QorvEventBooster* GetQorvEventBoosterTemplate(int32_t a_id) const;  // may return null
  QorvEventBooster* GetBooster(int32_t a_id) const { return GetQorvEventBoosterTemplate(a_id); }
  const std::vector<Ref<QorvEventBooster>>& GetAllQorvEventBoosterTemplates() const;

  Ref<QorvEventBoosterManifest> m_QorvEventBoosterManifest;  // may be null
};

}  // namespace qorv
