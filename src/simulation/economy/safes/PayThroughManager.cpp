/*
 * Converts an amount of one resource into a price in another by rules from a manifest. The
 * constructor loads the manifest, and OnPostLoad indexes its rules by primary resource.
 * GetPayThroughTemplate then finds the rule whose GetResourceCost does the conversion, or null
 * without a manifest.
 */
#include "simulation/economy/safes/PayThroughManager.h"

#include <algorithm>
#include <limits>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(PayThroughTemplate) {
  QORV_FIELDS(m_primaryResourceType, m_secondaryResourceType, m_costModifier);
}
QORV_DESCRIBE(PayThroughData) {
  QORV_FIELDS(PrimaryAmount, SecondaryAmount);
}
QORV_DESCRIBE(PayThroughManifestContainer) {
  QORV_FIELDS(m_paythroughTemplates);
}
QORV_DESCRIBE(PayThroughManager) {}
QORV_DESCRIBE(PayThroughManager::PayThroughManifest) {
  type.In<PayThroughManager>();
  QORV_FIELDS(PayThroughTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

// Uses 64 bits, because large amounts exceed the range of FixedValue.
int32_t PayThroughTemplate::GetResourceCost(int32_t a_amount, bool a_hasMinimum) const {
  const auto amount = static_cast<int64_t>(static_cast<float>(a_amount) * 16384.0f + 0.5f);
  // Both factors carry 14 fraction bits, so two shifts lead back to whole units, rounded down. For
  // 100 units and a raw modifier of 8192, 1638400 * 8192 becomes 819200, then 50.
  const int64_t cost = ((amount * m_costModifier.m_rawValue) >> 14) >> 14;
  // One unit at that modifier comes to 0, which the minimum raises to 1.
  if (cost <= 0 && a_hasMinimum) return 1;
  return static_cast<int32_t>(std::min<int64_t>(cost, std::numeric_limits<int32_t>::max()));
}

bool PayThroughManager::PayThroughManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, PayThroughTemplates, a_asset, &PayThroughManifestContainer::m_paythroughTemplates);
}

void PayThroughManager::PayThroughManifest::OnPostLoad() {
  PayThroughDictionary.clear();
  // If two rules share a primary resource, emplace keeps the first.
  for (const auto& rule : PayThroughTemplates) PayThroughDictionary.emplace(rule->m_primaryResourceType, rule);
}

PayThroughManager::PayThroughManager() {
  InitializeManager();
}
PayThroughManager::~PayThroughManager() = default;

void PayThroughManager::InitializeManager() {
  Manifest = LoadManifestJSON<PayThroughManifest>(PAY_THROUGH_MANIFEST_TID);
}

PayThroughTemplate* PayThroughManager::GetPayThroughTemplate(Enums::RTYPE a_primaryCurrencyType) const {
  if (!Manifest) return nullptr;
  return FindIn(Manifest->PayThroughDictionary, a_primaryCurrencyType);
}

}  // namespace qorv
