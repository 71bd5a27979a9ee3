#include "simulation/economy/safes/DMBoosterManager.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DMBoosterTemplate::BoosterType) {
  type.In<DMBoosterTemplate>();
  QORV_MEMBERS(DMBoosterTemplate::BoosterType, Unit, Tower, Artifact, Mystery);
}
QORV_DESCRIBE(DMBoosterTemplate) {
  QORV_FIELDS(m_templateID, m_prefabID, m_prefabIsUnit, m_rarity, m_offerId, m_type, m_earlyAccess, m_title,
              m_bulletPts);
}
QORV_DESCRIBE(DMBoosterManifestContainer) {
  QORV_FIELDS(m_templates);
}
QORV_DESCRIBE(DMBoosterManager) {}
QORV_DESCRIBE(DMBoosterManager::DMBoosterManifest) {
  type.In<DMBoosterManager>();
  QORV_FIELDS(BoosterTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

DMBoosterTemplate::DMBoosterTemplate() = default;
DMBoosterTemplate::~DMBoosterTemplate() = default;

bool DMBoosterManager::DMBoosterManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, BoosterTemplates, a_asset, &DMBoosterManifestContainer::m_templates);
}
void DMBoosterManager::DMBoosterManifest::OnPostLoad() {
  BoosterDictionary.emplace();
  UnitBoosterDictionary.clear();
  for (const auto& booster : BoosterTemplates) {
    (*BoosterDictionary)[booster->m_templateID] = booster;
    if (booster->m_prefabID > 0) UnitBoosterDictionary[booster->m_prefabID] = booster;
  }
}

DMBoosterManager::DMBoosterManager() {
  InitializeManager();
}
DMBoosterManager::~DMBoosterManager() = default;

void DMBoosterManager::InitializeManager() {
  Manifest = LoadManifestJSON<DMBoosterManifest>(DMBOOSTER_MANIFEST_TID);
  if (!Manifest) Manifest = New<DMBoosterManifest>();
}

DMBoosterTemplate* DMBoosterManager::GetDMBooster(int32_t a_templateID) const {
  if (!Manifest->BoosterDictionary) Manifest->OnPostLoad();
  return FindIn(*Manifest->BoosterDictionary, a_templateID);
}
DMBoosterTemplate* DMBoosterManager::GetUnitBooster(int32_t a_unitID) const {
  if (!Manifest->BoosterDictionary) Manifest->OnPostLoad();
  return FindIn(Manifest->UnitBoosterDictionary, a_unitID);
}
DMBoosterTemplate* DMBoosterManager::GetBoosterFromOfferId(std::string_view a_offerId) const {
  for (const auto& booster : Manifest->BoosterTemplates) {
    if (booster->m_offerId == a_offerId) return booster.Get();
  }
  return nullptr;
}
bool DMBoosterManager::ContainsTokenId(int32_t a_tokenId) const {
  return std::ranges::any_of(Manifest->BoosterTemplates,
                             [&](const auto& a_booster) { return a_booster->m_prefabID == a_tokenId; });
}

}  // namespace qorv
