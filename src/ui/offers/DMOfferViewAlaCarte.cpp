#include "ui/offers/DMOfferViewAlaCarte.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/offers/DMOfferUIAlaCarte.h"
#include "ui/offers/OfferProducts.h"

namespace qorv {

QORV_DESCRIBE(DMOfferViewAlaCarte) {
  QORV_FIELDS(m_alaCarteOfferDisplayEntryTID, m_tokenStackDisplayTID, m_displayItemParent, m_selectedToggle,
              m_factionIcon);
  QORV_METHODS(OnToggleOffer);
  type.Method("Animator_ToggleOffer", &Self::Animator_ToggleOffer).With(New<AwaitedCall>());
}

DMOfferViewAlaCarte::DMOfferViewAlaCarte() = default;
DMOfferViewAlaCarte::~DMOfferViewAlaCarte() = default;

void DMOfferViewAlaCarte::Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) {
  DMOfferView::Init(std::move(a_item), a_parent);
  m_alaCarteParent = dynamic_cast<DMOfferUIAlaCarte*>(&a_parent);
  m_comboString = DMOfferGroup::GetCombo(*m_storeItem->CatalogItem());
  m_products = OfferProducts::Without(m_storeItem->GetBundleProducts(), m_alaCarteParent->BaseOfferProducts());
  for (const Product& product : m_products) {
    const DMOfferDisplayData data(product);
    OfferProducts::LootEntries tokens;
    OfferProducts::AddTokens(data, tokens);
    for (const Ref<SafeTemplate::LootEntry>& token : tokens) {
      DMDisplayEntry* entry = CreateDisplayEntry(true);
      if (!entry) continue;
      entry->Init(*token, TokenSize::Medium, true, true);
      entry->SetDescriptionColor({1, 1, 1, 1});
    }
    ShowCrystals(data);
    ShowMoney(data);
  }
  ShowBackground(m_selectedToggle && m_selectedToggle->On());
}

void DMOfferViewAlaCarte::ShowCrystals(const DMOfferDisplayData& a_data) {
  std::vector<DMOfferDisplayData::CrystalDMInfo> factions;
  a_data.GetCrystalPacksWithFaction(factions);
  for (const auto& faction : factions) {
    for (const auto& [rarity, count] : faction.m_crystals) {
      DMDisplayEntry* entry = CreateDisplayEntry(true);
      if (entry) entry->InitArtifact(count, faction.Faction, rarity, true, TokenSize::Large, false);
    }
    SpriteDisplayData::UpdateImage(m_factionIcon, GameSettings::Tokens().GetIconForFaction(faction.Faction, true));
  }
}

void DMOfferViewAlaCarte::ShowMoney(const DMOfferDisplayData& a_data) {
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::TP, Enums::RTYPE::DUST}) {
    const int32_t more = a_data.GetTotal(type, false) - m_alaCarteParent->GetBaseOfferTotalResource(type);
    DMDisplayEntry* entry = more > 0 ? CreateDisplayEntry(false) : nullptr;
    if (!entry) continue;
    entry->Init(type, more, false);
    if (type == Enums::RTYPE::GOLD) entry->ShowExtraGoldImage(false);
  }
}

DMDisplayEntry* DMOfferViewAlaCarte::CreateDisplayEntry(bool a_tokenStack) {
  const int32_t tid = a_tokenStack ? m_tokenStackDisplayTID : m_alaCarteOfferDisplayEntryTID;
  auto* entry = tid != 0 && m_displayItemParent
                    ? AssetCacher::Get().InstantiateComponent<DMDisplayEntry>(tid, m_displayItemParent.Get())
                    : nullptr;
  if (entry) m_displayEntries.emplace_back(entry);
  return entry;
}

Enums::RARITY DMOfferViewAlaCarte::GetHighestRarity() const {
  Enums::RARITY highest = Enums::RARITY::STARTER;
  for (const Product& product : m_products) highest = std::max(highest, DMOfferDisplayData(product).GetHighestRarity());
  return highest;
}

// --- Selection ---

void DMOfferViewAlaCarte::OnToggleOffer(bool a_on) {
  if (!m_alaCarteParent) return;
  m_alaCarteParent->ItemSelected(*this, a_on, true);
  ShowBackground(a_on);
}
void DMOfferViewAlaCarte::Animator_ToggleOffer() {
  if (m_selectedToggle) m_selectedToggle->SetOn(true);
}
void DMOfferViewAlaCarte::ShowBackground(bool a_on) {
  SpriteDisplayData::UpdateImage(m_background, m_dmSettings->GetAlacarteBackground(m_alaCarteParent->Rarity(), a_on));
}
void DMOfferViewAlaCarte::LockButtons(bool a_lock) {
  UIUtils::SetInteractive(m_selectedToggle, !a_lock);
}
void DMOfferViewAlaCarte::PlayTutorialPressedAnimation() {
  UIUtils::SetEnabled(m_animator, true);
}
void DMOfferViewAlaCarte::StopTutorialPressedAnimation() {
  UIUtils::SetEnabled(m_animator, false);
}

}  // namespace qorv
