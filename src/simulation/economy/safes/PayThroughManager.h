// The rules for paying a missing amount of one resource with another one.
#pragma once

#include <map>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class PayThroughTemplate : public Object {
  QORV_TYPE(PayThroughTemplate, Object)
 public:
  // Returns what a_amount of the primary resource costs in the secondary one. The result is at least 1 if a_hasMinimum
  // is true.
  int32_t GetResourceCost(int32_t a_amount, bool a_hasMinimum) const;

  Enums::RTYPE m_primaryResourceType = Enums::RTYPE::GOLD;
  Enums::RTYPE m_secondaryResourceType = Enums::RTYPE::GOLD;
  FixedValue m_costModifier;
};

// A payment in two resources.
class PayThroughData : public Object {
  QORV_TYPE(PayThroughData, Object)
 public:
  int32_t PrimaryAmount = 0;
  int32_t SecondaryAmount = 0;
};

// The asset with the rules.
class PayThroughManifestContainer : public TemplateObject {
  QORV_TYPE(PayThroughManifestContainer, TemplateObject)
 public:
  std::vector<Ref<PayThroughTemplate>> m_paythroughTemplates;
};

class PayThroughManager : public ManagerOf<PayThroughManager> {
  QORV_TYPE(PayThroughManager, CoreManager)
 public:
  static constexpr int32_t PAY_THROUGH_MANIFEST_TID = 1264425187;

  class PayThroughManifest : public CoreManifest {
    QORV_TYPE(PayThroughManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<PayThroughTemplate>> PayThroughTemplates;
    std::map<Enums::RTYPE, Ref<PayThroughTemplate>> PayThroughDictionary;  // by primary resource
  };

  PayThroughManager();
  ~PayThroughManager() override;
  void InitializeManager() override;

  PayThroughTemplate* GetPayThroughTemplate(Enums::RTYPE a_primaryCurrencyType) const;  // may return null
  static PayThroughTemplate* Find(Enums::RTYPE a_primaryCurrencyType) {
    return Get().GetPayThroughTemplate(a_primaryCurrencyType);
  }

  Ref<PayThroughManifest> Manifest;
};

}  // namespace qorv
