#include "ui/offers/DMOfferViewBaseAlaCarte.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/offers/DMOfferUIAlaCarte.h"
#include "ui/offers/OfferProducts.h"

namespace qorv {

using RARITY = Enums::RARITY;

QORV_DESCRIBE(DMOfferViewBaseAlaCarte) {
  QORV_FIELDS(m_alaCarteOfferDisplayEntryTID, m_tokenStackDisplayTID, m_safeDisplayTID, m_baseTokenDisplay,
              m_singleArtifactParent, m_singleArtifactRotationScale, m_safeParent, m_tokenDisplayParentLowRarity,
              m_tokenDisplayParentHighRarity, m_resourceDisplayParent, m_goldParent, m_backgroundTitlePanel,
              m_titleText);
}

DMOfferViewBaseAlaCarte::DMOfferViewBaseAlaCarte() = default;
DMOfferViewBaseAlaCarte::~DMOfferViewBaseAlaCarte() = default;

void DMOfferViewBaseAlaCarte::Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) {
  DMOfferView::Init(std::move(a_item), a_parent);
  ClearOffer();
  m_alaCarteParent = dynamic_cast<DMOfferUIAlaCarte*>(&a_parent);
  m_comboString = DMOfferGroup::GetCombo(*m_storeItem->CatalogItem());
  const std::vector<Product> base = m_alaCarteParent->BaseOfferProducts();
  const std::vector<Product> added = OfferProducts::Without(m_storeItem->GetBundleProducts(), base);
  CreateDisplays(base, true);
  if (!added.empty()) CreateDisplays(added, false);
  FanOutTokens();
  SpriteDisplayData::UpdateImage(m_background, m_dmSettings->GetOffPanelBackground(m_offerRarity));
  SpriteDisplayData::UpdateImage(m_backgroundTitlePanel, m_dmSettings->GetTitleBackground(m_offerRarity));
  if (!m_titleText) return;
  m_titleText->SetColor(m_dmSettings->GetRaritySubtitleColor(m_offerRarity));
  m_titleText->SetText(m_storeItem->Title());
}

void DMOfferViewBaseAlaCarte::ClearOffer() {
  for (std::vector<Ref<DMDisplayEntry>>* list : {&m_displayEntries, &m_tokenEntries}) {
    for (const Ref<DMDisplayEntry>& entry : *list) {
      if (entry) Destroy(&entry->Owner());
    }
    list->clear();
  }
  m_totalGold = m_totalDust = 0;
  m_goldDisplay = m_dustDisplay = nullptr;
}

// --- Tiles ---

struct DMOfferViewBaseAlaCarte::Money {
  Enums::RTYPE type;
  int32_t& total;
  Ref<DMDisplayEntry>& display;
  const Ref<SceneObject>& parent;
};

void DMOfferViewBaseAlaCarte::CreateDisplays(const std::vector<Product>& a_products, bool a_isBaseOffer) {
  m_tokenLootEntries.clear();
  std::vector<DMOfferDisplayData::CrystalDMInfo> packs;  // summed up for the base offer, which has only one tile
  for (const Product& product : a_products) {
    const DMOfferDisplayData data(product);
    const int32_t leadAmount = ShowFirstUnitOrTower(data, a_isBaseOffer);
    OfferProducts::LootEntries tokens;
    data.GetGenericUnitsAndTowers(tokens);
    OfferProducts::AddTokens(data, m_tokenLootEntries);
    if (!a_isBaseOffer) packs.clear();
    data.GetCrystalPacksWithFaction(packs);
    ShowCrystals(packs, a_isBaseOffer);
    const bool isGold = ShowMoney(data, {Enums::RTYPE::GOLD, m_totalGold, m_goldDisplay, m_goldParent}, a_isBaseOffer);
    const bool isDust =
        ShowMoney(data, {Enums::RTYPE::DUST, m_totalDust, m_dustDisplay, m_resourceDisplayParent}, a_isBaseOffer);
    if (leadAmount >= 1 || !data.GetSafe() || !tokens.empty() || isGold || isDust) continue;
    DMDisplayEntry* safe = Create(m_safeDisplayTID, m_safeParent, m_displayEntries);
    if (safe) safe->Init(data, TokenSize::Large, false);
    if (data.IsFreeItem()) m_alaCarteParent->CreateFreeItem(m_storeItem);
  }
  const RARITY best = ShowTokens(a_isBaseOffer);
  if (a_isBaseOffer) m_offerRarity = m_unit ? m_unit->Rarity : m_tower ? m_tower->m_rarity : best;
}

// Finds the first unit or tower and displays it. Returns the number of its tokens, or 0 if an earlier call has already
// found one. If there is none, returns the amount of the safe's last entry.
int32_t DMOfferViewBaseAlaCarte::ShowFirstUnitOrTower(const DMOfferDisplayData& a_data, bool a_isBaseOffer) {
  if (m_unit || m_tower) return 0;
  int32_t amount = a_data.GetUnit(m_unit);
  if (!m_unit) amount = a_data.GetTower(m_tower);
  if (!m_unit && !m_tower) return amount;
  if (!a_isBaseOffer) {
    DMDisplayEntry* entry = Create(m_tokenStackDisplayTID, m_tokenDisplayParentLowRarity, m_tokenEntries);
    if (!entry) return amount;
    entry->Init(a_data, TokenSize::Medium, false);
    entry->SetItemNameActive(false);
    return amount;
  }
  if (m_baseTokenDisplay) m_baseTokenDisplay->Init(a_data, TokenSize::Large, false);
  m_isUnit = m_unit != nullptr;
  m_isTower = !m_isUnit;
  m_isUnit ? m_alaCarteParent->Load3DUnit(m_unit) : m_alaCarteParent->Load3DTower(m_tower);
  return amount;
}

void DMOfferViewBaseAlaCarte::ShowCrystals(const std::vector<DMOfferDisplayData::CrystalDMInfo>& a_packs,
                                           bool a_isBaseOffer) {
  for (const auto& faction : a_packs) {
    for (const auto& [rarity, count] : faction.m_crystals) {
      if (a_isBaseOffer) {
        if (m_baseTokenDisplay) {
          m_baseTokenDisplay->InitArtifact(count, faction.Faction, rarity, true, TokenSize::Large, true);
        }
        continue;
      }
      DMDisplayEntry* entry = Create(m_dmSettings->SingleArtifactDisplayTID(), m_singleArtifactParent, m_tokenEntries);
      if (!entry) continue;
      entry->InitArtifact(count, faction.Faction, rarity, true, TokenSize::Large, false);
      entry->SetItemNameActive(false);
    }
  }
}

// The totals of added products include the currency of the base offer, so it is subtracted.
bool DMOfferViewBaseAlaCarte::ShowMoney(const DMOfferDisplayData& a_data, const Money& a_money, bool a_isBaseOffer) {
  const int32_t bought = a_data.GetTotal(a_money.type, false);
  if (bought < 1) return false;
  a_money.total += bought - (a_isBaseOffer ? 0 : m_alaCarteParent->GetBaseOfferTotalResource(a_money.type));
  if (a_money.total < 1) return false;
  if (!a_money.display) a_money.display = Create(m_alaCarteOfferDisplayEntryTID, a_money.parent, m_displayEntries);
  if (!a_money.display) return true;
  a_money.display->Init(a_money.type, a_money.total, false);
  a_money.display->SetItemNameActive(false);
  a_money.display->ShowExtraGoldImage(false);
  return true;
}

// Returns the highest rarity of the base offer's tokens.
RARITY DMOfferViewBaseAlaCarte::ShowTokens(bool a_isBaseOffer) {
  RARITY best = RARITY::COMMON;
  for (const Ref<SafeTemplate::LootEntry>& token : m_tokenLootEntries) {
    if (!a_isBaseOffer) {
      DMDisplayEntry* entry = Create(m_tokenStackDisplayTID, GetParentForTokenEntry(*token), m_tokenEntries);
      if (!entry) continue;
      entry->Init(*token, TokenSize::Medium, true, true);
      entry->SetItemNameActive(false);
      entry->SetRotationOnQuantityText({0, 0, 16});
    } else if (m_baseTokenDisplay) {
      m_baseTokenDisplay->Init(*token, TokenSize::Large, true, true);
      if (m_baseTokenDisplay->Rarity() <= best) continue;
      m_isUnit = m_baseTokenDisplay->IsUnit();
      m_isTower = m_baseTokenDisplay->IsTower();
      best = m_baseTokenDisplay->Rarity();
    }
  }
  return best;
}

void DMOfferViewBaseAlaCarte::FanOutTokens() {
  if (!m_singleArtifactParent) return;
  float angle = m_singleArtifactRotationScale * static_cast<float>(m_tokenEntries.size()) * 0.5f;
  for (const Ref<DMDisplayEntry>& entry : m_tokenEntries) {
    entry->Owner().SetLocalAngles({0, 0, angle});
    angle -= m_singleArtifactRotationScale;
  }
}

DMDisplayEntry* DMOfferViewBaseAlaCarte::Create(int32_t a_tid, const Ref<SceneObject>& a_parent,
                                                std::vector<Ref<DMDisplayEntry>>& a_list) {
  auto* entry =
      a_tid != 0 && a_parent ? AssetCacher::Get().InstantiateComponent<DMDisplayEntry>(a_tid, a_parent.Get()) : nullptr;
  if (entry) a_list.emplace_back(entry);
  return entry;
}

const Ref<SceneObject>& DMOfferViewBaseAlaCarte::GetParentForTokenEntry(const SafeTemplate::LootEntry& a_entry) const {
  return DMDisplayEntry::GetRarityFromTokenLoot(a_entry) < HIGH_RARITY ? m_tokenDisplayParentLowRarity
                                                                       : m_tokenDisplayParentHighRarity;
}

}  // namespace qorv
