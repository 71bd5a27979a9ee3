// The card of an offer or bundle, with its remaining time. Larger than other cards. Removes itself when the time is
// over, or if the item has no expiration time.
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

  void OnShowDetails();  // opens the offer, or a box with the description; called by name from the .tree file

  // Returns the seconds until the displayed time must be updated.
  static float SecondsToNextTime(TimeSpan a_remaining);

  void OnEnabled() override;

 protected:
  void BaseRefresh(QorvStoreItem* a_item) override;

 private:
  Routine UpdateExpirationTimeCR();

  // Set by the .tree file.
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
