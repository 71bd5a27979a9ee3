#include "ui/offers/DMOfferUI.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/town/BuildingTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"

namespace qorv {

QORV_DESCRIBE(DMOfferUI) {
  QORV_FIELDS(m_animator, m_expireTimeText, m_closeButton, m_displayFXParent, m_revealFXParent);
}

Event<bool, bool> DMOfferUI::OnOpened;
int32_t DMOfferUI::s_instancesOpen = 0;

DMOfferUI::DMOfferUI() = default;
DMOfferUI::~DMOfferUI() = default;

void DMOfferUI::Init(DMOfferGroup& /*a_group*/, std::function<void()> /*a_closedCallback*/, bool /*a_openedFromShop*/) {
  NotBuilt("DMOfferUI::Init");
}

void DMOfferUI::BuyOffer(QorvCatalogStoreItem& /*a_storeItem*/, std::function<void(bool)> /*a_buyCallback*/) {
  NotBuilt("DMOfferUI::BuyOffer");
}

void DMOfferUI::ShowPurchased(bool /*a_success*/) {
  m_purchasing = false;
}

void DMOfferUI::ForceCloseUI() {
  NotBuilt("DMOfferUI::ForceCloseUI");
}

void DMOfferUI::ShowMailbox() {
  NotBuilt("DMOfferUI::ShowMailbox");
}

void DMOfferUI::BeginClose() {
  OnOpened.Raise(false, m_purchased);
}

void DMOfferUI::EnableFX(bool /*a_enable*/, Enums::RARITY /*a_rarity*/) {}

void DMOfferUI::MoveFXToNewParent(SceneObject* /*a_fx*/, Enums::RARITY /*a_rarity*/) {}

Routine DMOfferUI::LoadDidiCR(Ref<Picture> /*a_portrait*/) {
  co_return;
}

Routine DMOfferUI::Load3DModelCR(Ref<UnitTemplate> /*a_unit*/, Ref<Picture> /*a_portrait*/) {
  co_return;
}

Routine DMOfferUI::Load3DModelCR(Ref<BuildingTemplate> /*a_building*/, Ref<Picture> /*a_portrait*/) {
  co_return;
}

}  // namespace qorv
