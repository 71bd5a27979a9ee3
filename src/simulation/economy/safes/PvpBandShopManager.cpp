/*
 * Prices the token slots of a shop and lists the safe bundles offered to a PvP band. The manager
 * loads its manifest on construction, and OnPostLoad indexes the bands by id for
 * GetAvailableSafes. The price methods work on the settings alone: the caller passes in the number
 * of purchases already made, and nothing is counted here.
 */
#include "simulation/economy/safes/PvpBandShopManager.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PvpBandShopSettings::TokenSlotProperties) {
  type.In<PvpBandShopSettings>();
  QORV_FIELDS(StartPrice, ScalePrice, TokenLimit, NewTokenWeightModifier);
}
QORV_DESCRIBE(PvpBandShopSettings) {
  QORV_FIELDS(SlotProperties);
}
QORV_DESCRIBE(PvpBandShopTemplate) {
  QORV_FIELDS(PvpBandID, SafeBundleSKUs);
}
QORV_DESCRIBE(PvpBandManifestContainer) {
  QORV_FIELDS(PvpBandShopTemplates, PvpBandShopSettings);
}
QORV_DESCRIBE(PvpBandShopManager) {}
QORV_DESCRIBE(PvpBandShopManager::PvpBandShopManifest) {
  type.In<PvpBandShopManager>();
  QORV_FIELDS(PvpBandShopTemplates, PvpBandShopSettings);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

int32_t PvpBandShopSettings::GetSlotPrice(int32_t a_slotIndex, int32_t a_purchaseCount) const {
  // With a start price of 100 and a scale of 20, the third purchase (count 2) costs 100 + 2 * 20 =
  // 140.
  return Slot(a_slotIndex).StartPrice + a_purchaseCount * Slot(a_slotIndex).ScalePrice;
}

int32_t PvpBandShopSettings::GetCumulativeCost(int32_t a_slotIndex, int32_t a_currentPurcaseCount,
                                               int32_t a_quantity) const {
  const TokenSlotProperties& slot = Slot(a_slotIndex);
  const int64_t start = int64_t{a_quantity} * slot.StartPrice;
  if (a_quantity < 1) return static_cast<int32_t>(start);
  // Sums the price steps without a loop. Buying 3 after 2 purchases gives 3 * 2 + 3 * 2 / 2 = 9
  // steps, so with the prices above 300 + 9 * 20 = 480, the same as 140 + 160 + 180.
  const int64_t steps = int64_t{a_quantity} * a_currentPurcaseCount + int64_t{a_quantity} * (a_quantity - 1) / 2;
  return static_cast<int32_t>(start + steps * slot.ScalePrice);
}

int32_t PvpBandShopSettings::GetNewTokenModifiedWeight(int32_t a_slotIndex, int32_t a_weight) const {
  return (FixedValue(a_weight) * Slot(a_slotIndex).NewTokenWeightModifier).ToInt();
}

bool PvpBandShopManager::PvpBandShopManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<PvpBandManifestContainer>(a_asset);
  if (!container) return false;
  PvpBandShopTemplates = container->PvpBandShopTemplates;
  PvpBandShopSettings = container->PvpBandShopSettings;
  // The JsonAfterRead mark covers reading from JSON; the asset path has to build the index itself.
  OnPostLoad();
  return true;
}
void PvpBandShopManager::PvpBandShopManifest::OnPostLoad() {
  PvpBandShopTemplateDictionary.clear();
  // The first entry wins if a band id occurs twice.
  for (const auto& band : PvpBandShopTemplates) PvpBandShopTemplateDictionary.try_emplace(band->PvpBandID, band);
}

PvpBandShopManager::PvpBandShopManager() {
  InitializeManager();
}
PvpBandShopManager::~PvpBandShopManager() = default;

void PvpBandShopManager::InitializeManager() {
  Manifest = LoadManifestJSON<PvpBandShopManifest>(PVP_BAND_SHOP_MANIFEST_TID);
}

std::vector<std::string> PvpBandShopManager::GetAvailableSafes(int32_t a_pvpBandID) const {
  if (!Manifest) return {};
  const auto band = Manifest->PvpBandShopTemplateDictionary.find(a_pvpBandID);
  // An unknown band gives an empty list, just as a manifest that is not loaded does.
  return band == Manifest->PvpBandShopTemplateDictionary.end() ? std::vector<std::string>()
                                                               : band->second->SafeBundleSKUs;
}

}  // namespace qorv
