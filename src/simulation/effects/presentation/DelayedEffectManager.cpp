/*
 * Loads the presentation effects from one authored asset and looks them up by collection id. The
 * constructor loads the manifest, whose InitFromAsset takes over the list of the container asset.
 * A lookup goes from the static Find through the manager instance to the manifest, and each stage
 * that is absent leaves the result empty.
 */
#include "simulation/effects/presentation/DelayedEffectManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DelayedEffectManifestContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_presentationEffects);
}
QORV_DESCRIBE(DelayedEffectManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(DelayedEffectManager::DelayedEffectManifest) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(PresentationEffects);
}

DelayedEffectManager::DelayedEffectManager() {
  // A virtual call inside a constructor runs this class's own version, so an override in a derived
  // class would not be used here.
  InitializeManager();
}
DelayedEffectManager::~DelayedEffectManager() = default;
void DelayedEffectManager::InitializeManager() {
  Manifest = LoadManifestJSON<DelayedEffectManifest>(DELAYED_EFFECT_MANIFEST_TID);
}

bool DelayedEffectManager::DelayedEffectManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<DelayedEffectManifestContainer>(a_asset);
  if (!container) return false;
  PresentationEffects = container->m_presentationEffects;
  return true;
}

void DelayedEffectManager::DelayedEffectManifest::FindEffects(
    int32_t a_collectionID, std::vector<Ref<PresentationEffectInfo>>& a_effects) const {
  a_effects.clear();
  for (const Ref<PresentationEffectInfo>& effect : PresentationEffects) {
    // Null entries are skipped, and matches keep the order of the manifest.
    if (effect && effect->m_collectionID == a_collectionID) a_effects.push_back(effect);
  }
}

void DelayedEffectManager::FindEffects(int32_t a_collectionID,
                                       std::vector<Ref<PresentationEffectInfo>>& a_effects) const {
  a_effects.clear();
  if (Manifest) Manifest->FindEffects(a_collectionID, a_effects);
}
void DelayedEffectManager::Find(int32_t a_collectionID, std::vector<Ref<PresentationEffectInfo>>& a_effects) {
  // Cleared before the test for a manager, so that a reused buffer cannot keep the matches of an
  // earlier lookup.
  a_effects.clear();
  if (const DelayedEffectManager* manager = Instance()) manager->FindEffects(a_collectionID, a_effects);
}

}  // namespace qorv
