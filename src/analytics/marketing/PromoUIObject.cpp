#include "analytics/marketing/PromoUIObject.h"

#include "analytics/marketing/PromoManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PromoUIObject) {
  QORV_METHODS(OnClick);
}

void PromoUIObject::OnClick() {
  if (OnClickCallback) return OnClickCallback();
  if (PromoManager* promotions = PromoManager::Instance()) {
    promotions->DisablePromo(PromoID);
    promotions->OpenStoreForItem(PromoID);
  }
  Destroy(&Owner());
}

void PromoUIObject::OnFrame() {
  if (DestroyTime <= 0) return;
  m_fElapsed += Clock::Step();
  if (m_fElapsed >= DestroyTime) Destroy(&Owner());
}

}  // namespace qorv
