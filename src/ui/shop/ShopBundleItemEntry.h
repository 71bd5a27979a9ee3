// The card of an offer, or of a bundle: larger and more colourful than the others, with the time that is left. It
// leaves its shelf when that is over.
#pragma once

#include "engine/routines/Routine.h"
#include "foundation/time/TimeSpan.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

class ShopBundleItemEntry final : public ShopItemEntry {
  QORV_TYPE(ShopBundleItemEntry, ShopItemEntry)
 public:
  ShopBundleItemEntry();
  ~ShopBundleItemEntry() override;

  void OnShowDetails();  // opens the offer; called by name

  // After so many seconds the countdown shows another number.
  static float SecondsToNextTime(TimeSpan a_remaining);

  void OnEnabled() override;

 protected:
  void BaseRefresh(QorvStoreItem* a_item) override;

 private:
  Routine UpdateExpirationTimeCR();

  // Set in the tree.
  Ref<Picture> m_subPanelBG;
  Ref<Visual> m_descriptionText;
  Ref<Shadow> m_descriptionTextOutline;
  Ref<Shadow> m_titleTextOutline;
  Ref<Picture> m_panelGlowImage;
  Ref<Picture> m_burstImage;
  Ref<Button> m_viewButton;
  Ref<Visual> m_timerText;

  RoutineHandle m_updateTimeCR;
};

}  // namespace qorv
