/*
 * Loads the event boosters from a manifest and serves them by id or as a full list. Loading fills
 * the list first, then builds the id lookup from it, so both share the same booster objects. The
 * getters read the manifest that the constructor loads, and give null or an empty list if there is
 * none.
 */
#include "simulation/world/events/QorvEventBoosterManager.h"

#include <stdexcept>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(QorvEventBooster) {
  QORV_FIELDS(m_boosterID, m_debugName, m_multiplier, m_productSKU, m_bundleSKU, m_displayName, m_description,
              m_iconTID);
}
QORV_DESCRIBE(QorvEventBoosterManifestContainer) {
  QORV_FIELDS(EventBoosters);
}
QORV_DESCRIBE(QorvEventBoosterManifest) {
  QORV_FIELDS(QorvEventBoosterTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(QorvEventBoosterManager) {}

QorvEventBooster::QorvEventBooster() = default;
QorvEventBooster::~QorvEventBooster() = default;

// Returns false and leaves the manifest unchanged if the asset is of another type. The lookup is
// built by hand here, because the JSON hook belongs to the other way of loading.
bool QorvEventBoosterManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<QorvEventBoosterManifestContainer>(a_asset);
  if (!container) return false;
  QorvEventBoosterTemplates = container->EventBoosters;
  OnPostLoad();
  return true;
}

void QorvEventBoosterManifest::OnPostLoad() {
  // Clearing first lets this run again after a reload without reporting the old ids as duplicates.
  QorvEventBoosterTemplateDictionary.clear();
  for (const Ref<QorvEventBooster>& booster : QorvEventBoosterTemplates) {
    if (!QorvEventBoosterTemplateDictionary.emplace(booster->m_boosterID, booster).second) {
      throw std::invalid_argument("Duplicate event booster id " + std::to_string(booster->m_boosterID));
    }
  }
}

QorvEventBoosterManager::QorvEventBoosterManager() {
  // A virtual call in a constructor runs this class's version, even for a derived manager.
  InitializeManager();
}
QorvEventBoosterManager::~QorvEventBoosterManager() = default;

void QorvEventBoosterManager::InitializeManager() {
  m_QorvEventBoosterManifest = LoadManifestJSON<QorvEventBoosterManifest>(EVENT_BOOSTER_MANIFEST_TID);
}

QorvEventBooster* QorvEventBoosterManager::GetQorvEventBoosterTemplate(int32_t a_id) const {
  if (!m_QorvEventBoosterManifest) return nullptr;
  const auto& boosters = m_QorvEventBoosterManifest->QorvEventBoosterTemplateDictionary;
  const auto found = boosters.find(a_id);
  return found == boosters.end() ? nullptr : found->second.Get();
}

const std::vector<Ref<QorvEventBooster>>& QorvEventBoosterManager::GetAllQorvEventBoosterTemplates() const {
  // The method returns a reference, so the empty list must outlive the call.
  static const std::vector<Ref<QorvEventBooster>> none;
  return m_QorvEventBoosterManifest ? m_QorvEventBoosterManifest->QorvEventBoosterTemplates : none;
}

}  // namespace qorv
