// The offers of the shop for each PvP band: bundles of safes, and tokens whose price increases with every purchase of
// the day.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

// The price rules of the token slots. The methods take a slot index, look the slot up through Slot
// and calculate from its fields without changing anything.
class PvpBandShopSettings : public Object {
  QORV_TYPE(PvpBandShopSettings, Object)
 public:
  class TokenSlotProperties : public Object {
    QORV_TYPE(TokenSlotProperties, Object)
   public:
    int32_t StartPrice = 0;
    // Added to StartPrice once for each purchase already made.
    int32_t ScalePrice = 0;
    int32_t TokenLimit = 0;  // per day
    // Factor for a token's weight, applied in fixed point by GetNewTokenModifiedWeight.
    FixedValue NewTokenWeightModifier;
  };

  // These throw if there is no such slot.
  int32_t GetSlotPrice(int32_t a_slotIndex, int32_t a_purchaseCount) const;
  int32_t GetDailyLimit(int32_t a_slotIndex) const { return Slot(a_slotIndex).TokenLimit; }
  int32_t GetCumulativeCost(int32_t a_slotIndex, int32_t a_currentPurcaseCount, int32_t a_quantity) const;
  int32_t GetNewTokenModifiedWeight(int32_t a_slotIndex, int32_t a_weight) const;

  std::vector<Ref<TokenSlotProperties>> SlotProperties;

 private:
  // A negative index becomes a huge size_t, so at() rejects it as well. The entry itself must not
  // be null.
  const TokenSlotProperties& Slot(int32_t a_index) const { return *SlotProperties.at(static_cast<size_t>(a_index)); }
};

class PvpBandShopTemplate : public Object {
  QORV_TYPE(PvpBandShopTemplate, Object)
 public:
  int32_t PvpBandID = 0;
  std::vector<std::string> SafeBundleSKUs;
};

// The asset with the offers.
class PvpBandManifestContainer : public TemplateObject {
  QORV_TYPE(PvpBandManifestContainer, TemplateObject)
 public:
  std::vector<Ref<PvpBandShopTemplate>> PvpBandShopTemplates;
  // Created up front, so the container has settings even before any are read. The qorv:: prefix is
  // needed because the member has the same name as its type.
  Ref<qorv::PvpBandShopSettings> PvpBandShopSettings = New<qorv::PvpBandShopSettings>();
};

class PvpBandShopManager : public ManagerOf<PvpBandShopManager> {
  QORV_TYPE(PvpBandShopManager, CoreManager)
 public:
  static constexpr int32_t PVP_BAND_SHOP_MANIFEST_TID = 1032380548;

  class PvpBandShopManifest : public CoreManifest {
    QORV_TYPE(PvpBandShopManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<PvpBandShopTemplate>> PvpBandShopTemplates;
    // Built from PvpBandShopTemplates by OnPostLoad and not registered as a field, so it must be
    // rebuilt whenever the list changes.
    std::map<int32_t, Ref<PvpBandShopTemplate>> PvpBandShopTemplateDictionary;
    Ref<qorv::PvpBandShopSettings> PvpBandShopSettings;
  };

  PvpBandShopManager();
  ~PvpBandShopManager() override;
  void InitializeManager() override;
  std::vector<std::string> GetAvailableSafes(int32_t a_pvpBandID) const;

  // Can be null, which GetAvailableSafes checks before it looks up a band.
  Ref<PvpBandShopManifest> Manifest;
};

}  // namespace qorv
