#include "ui/offers/DMOfferFreeEntry.h"

#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(DMOfferFreeEntry) {
  QORV_FIELDS(m_displayImage);
}

void DMOfferFreeEntry::InitAsSafe() {
  SpriteDisplayData::UpdateImage(m_displayImage, DMOfferSettings::Current()->FreeSafeSprite());
}
void DMOfferFreeEntry::InitAsCurrency(Enums::RTYPE a_resource) {
  const Ref<DMOfferSettings> looks = DMOfferSettings::Current();
  const bool isGold = a_resource == Enums::RTYPE::GOLD;
  SpriteDisplayData::UpdateImage(m_displayImage, isGold ? looks->FreeGoldSprite() : looks->FreeTPSprite());
}

}  // namespace qorv
