// Finds the descriptions of presentation effects. Effects that belong together have the same collection id.
#pragma once

#include <vector>

#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

// The authored asset that contains all presentation effects.
class DelayedEffectManifestContainer : public TemplateObject {
  QORV_TYPE(DelayedEffectManifestContainer, TemplateObject)
 public:
  DelayedEffectManifestContainer() = default;
  std::vector<Ref<PresentationEffectInfo>> m_presentationEffects;
};

class DelayedEffectManager : public ManagerOf<DelayedEffectManager> {
  QORV_TYPE(DelayedEffectManager, CoreManager)
 public:
  static constexpr int32_t DELAYED_EFFECT_MANIFEST_TID = 1653693878;

  class DelayedEffectManifest : public CoreManifest {
    QORV_TYPE(DelayedEffectManifest, CoreManifest)
   public:
    DelayedEffectManifest() = default;
    std::vector<Ref<PresentationEffectInfo>> PresentationEffects;

    bool InitFromAsset(TemplateObject* a_asset) override;
    void FindEffects(int32_t a_collectionID, std::vector<Ref<PresentationEffectInfo>>& a_effects) const;
  };

  DelayedEffectManager();
  ~DelayedEffectManager() override;

  Ref<DelayedEffectManifest> Manifest;

  void InitializeManager() override;
  // Clears a_effects first.
  void FindEffects(int32_t a_collectionID, std::vector<Ref<PresentationEffectInfo>>& a_effects) const;
  // Like FindEffects, but also works without a manager: a_effects is empty then.
  static void Find(int32_t a_collectionID, std::vector<Ref<PresentationEffectInfo>>& a_effects);
};

}  // namespace qorv
