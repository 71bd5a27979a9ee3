#include "ui/offers/DMOfferUISingle.h"

#include <algorithm>
#include <map>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Drawn.h"
#include "foundation/collections/StableSort.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/StoredPurchase.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/layout/LayoutEntryOrganizer.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/offers/DMInventoryItem.h"
#include "ui/offers/OfferProducts.h"
#include "ui/offers/RotatingDMTag.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

using RARITY = Enums::RARITY;
using RTYPE = Enums::RTYPE;

QORV_DESCRIBE(DMOfferUISingle) {
  QORV_FIELDS(m_dmDisplayEntryTID, m_dmResourceDisplayEntryTID, m_dmInventoryItemTID, m_goldDecorationObjectTID,
              m_artifactDecorationObjectTID, m_entryParent, m_contentLayoutGroup, m_decorationParent, m_3DPortrait,
              m_unitAttachPoint, m_itemPrice, m_gemIcon, m_titleText, m_bgImage, m_displayBGImage, m_bgGradient,
              m_titleBackground, m_titleTextOutline, m_panelGlowImage, m_purchaseGlowImage, m_purchaseBaseGlowImage,
              m_dmTagImage, m_dmTagGlowImage, m_dmTagTextOutline, m_grimeObjects);
  QORV_FIELDS(m_actionButton, m_actionButtonText, m_boosterPackText, m_mailboxIconObject, m_inventoryAttachPoint,
              m_panelObject, m_spinnerObject, m_congratsObject, m_dmTag, m_buyButton, m_sortingOrderForFX,
              m_celebrateFXObject, m_buyButtonPositions, m_contentParentPositions, m_verticalContentSpacing);
  QORV_METHODS(OnActionButton, ShowFX);
}

Event<> DMOfferUISingle::OnCollectItems;

DMOfferUISingle::DMOfferUISingle() = default;
DMOfferUISingle::~DMOfferUISingle() = default;

static UIRenderTextureCamera* Stage() {
  return UIRenderTextureCamera::HasInstance() ? UIRenderTextureCamera::Instance() : nullptr;
}

static void Write(const Ref<LocalizedText>& a_label, const std::string& a_text) {
  const auto block = New<MadlibBlock>();
  block->AddArg(LocSettings::GENERIC_MESSAGE_MADLIB, a_text);
  UIUtils::SetText(a_label, LocSettings::Current().GenericMessageText(), block);
}

// --- Content ---

struct DMOfferUISingle::Contents {
  std::map<RTYPE, int32_t> paid;
  std::map<RTYPE, int32_t> free;
  std::vector<DMOfferDisplayData::CrystalDMInfo> crystals;
  Ref<DMDisplayEntry> portraitEntry;
  bool hasModel = false;

  void AddMoney(const DMOfferDisplayData& a_data) {
    for (const RTYPE type : {RTYPE::GOLD, RTYPE::TP, RTYPE::DUST}) {
      paid[type] += a_data.GetTotal(type, false);
      free[type] += a_data.GetTotal(type, true);
    }
  }
};

void DMOfferUISingle::Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback,
                           std::function<void()> a_onBeginAnimateClose, bool a_openedFromShop, bool a_buyState) {
  Init(*a_group.DMOffers().front(), a_group, std::move(a_closedCallback), std::move(a_onBeginAnimateClose),
       a_openedFromShop, a_buyState);
}

void DMOfferUISingle::Init(Item& a_item, DMOfferGroup& a_group, std::function<void()> a_closedCallback,
                           std::function<void()> a_onBeginAnimateClose, bool a_openedFromShop, bool a_buyState) {
  DMOfferUI::Init(a_group, std::move(a_closedCallback), a_openedFromShop);
  m_storeItem = New<QorvCatalogStoreItem>(Ref(&a_item), false);
  m_buyState = a_buyState;
  m_onBeginAnimateClose = std::move(a_onBeginAnimateClose);
  UIUtils::SetText(m_actionButtonText,
                   Ref(a_buyState ? m_dmSettings->BuyButtonText() : m_dmSettings->CollectButtonText()));
  if (m_itemPrice) m_itemPrice->Owner().Parent()->SetActive(a_buyState);
  if (UIRenderTextureCamera* stage = Stage()) {
    stage->CleanUp();
    if (stage->DidiLoaded()) stage->ShowDidi(false, 0, false, false);
  }
  OfferProducts::ShowPrice(*m_storeItem, m_itemPrice, m_gemIcon);
  UIUtils::SetActive(m_congratsObject, false);

  Contents contents;
  for (const Product& product : m_storeItem->GetBundleProducts()) {
    const DMOfferDisplayData data(product);
    const IItemDisplayProvider* provider = data.DisplayProvider();
    const auto kind = provider ? provider->ShopViewCategory() : QorvStoreItem::ShopViewCategory::None;
    if (kind == QorvStoreItem::ShopViewCategory::Safe) AddSafe(data, contents);
    if (kind == QorvStoreItem::ShopViewCategory::Resource) contents.AddMoney(data);
    data.GetCrystalPacksWithFaction(contents.crystals);
  }
  for (const DMOfferDisplayData::CrystalDMInfo& faction : contents.crystals) {
    for (const auto& [rarity, count] : faction.m_crystals) {
      DMDisplayEntry* entry = CreateEntry(m_dmDisplayEntryTID);
      if (entry) entry->InitArtifact(count, faction.Faction, rarity, false, TokenSize::Small, true);
    }
  }
  ShowPortrait(true);
  if (contents.portraitEntry) Start(PutUnitAtFrontCR(contents.portraitEntry));
  ShowBooster();
  for (const Ref<SafeTemplate::LootEntry>& tokens : m_tokenEntries) {
    if (DMDisplayEntry* entry = CreateEntry(m_dmDisplayEntryTID)) entry->Init(*tokens, TokenSize::Small, false, false);
  }
  ShowRarity();
  const int32_t decoration = contents.crystals.empty() ? m_goldDecorationObjectTID : m_artifactDecorationObjectTID;
  if (decoration != 0 && m_decorationParent) {
    AssetCacher::Get().InstantiateSceneObject(decoration, m_decorationParent.Get());
  }
  SetTitles(a_item.title, a_item.description);
  UIUtils::SetActive(m_mailboxIconObject, false);
  AddCurrencies(contents);
  EnableFX(true, m_highestRarity);
  const auto setOrder = [](const Ref<SceneObject>& a_fx, int32_t a_order) {
    for (Drawn* drawn : a_fx ? a_fx->GetAllInChildren<Drawn>(true) : std::vector<Drawn*>()) {
      drawn->SetSortingOrder(a_order);
    }
  };
  setOrder(m_displayFX, m_sortingOrderForFX);
  setOrder(m_revealFX, m_sortingOrderForFX + 1);
  UpdateLayout();
  PlayIntroAnimation();
}

DMDisplayEntry* DMOfferUISingle::CreateEntry(int32_t a_tid) {
  auto* entry = a_tid != 0 ? AssetCacher::Get().InstantiateComponent<DMDisplayEntry>(a_tid) : nullptr;
  if (entry) m_entries.emplace_back(entry);
  return entry;
}
DMDisplayEntry* DMOfferUISingle::CreateDisplayEntry(const DMOfferDisplayData& a_data) {
  DMDisplayEntry* entry = CreateEntry(m_dmDisplayEntryTID);
  if (entry) entry->Init(a_data, TokenSize::Small, false);
  return entry;
}

// Shows the tokens of a specific unit or tower as a tile, unless the safe lists generic tokens before them.
void DMOfferUISingle::AddSafe(const DMOfferDisplayData& a_safe, Contents& a_contents) {
  a_contents.AddMoney(a_safe);
  bool showsSafe = true;
  const SafeTemplate* safe = a_safe.GetSafe();
  for (const Ref<SafeTemplate::LootEntry>& entry :
       safe ? safe->LootTableIDs : std::vector<Ref<SafeTemplate::LootEntry>>()) {
    if (DMOfferDisplayData::IsBlockOfTokens(*entry)) {
      AddTokens(*entry);
      showsSafe = false;
    } else if (ShowModelOf(*entry)) {
      a_contents.hasModel = true;
      if (!showsSafe) return;
      const size_t before = m_entries.size();
      CreateUnitOrTowerDisplay(a_safe);
      if (m_entries.size() > before) a_contents.portraitEntry = m_entries.back();
      return;
    }
  }
  if (showsSafe) CreateDisplayEntry(a_safe);
}

bool DMOfferUISingle::ShowModelOf(const SafeTemplate::LootEntry& a_entry) {
  const LootTableTemplate* table = LootManager::Find(a_entry.m_lootTableID);
  if (!table) return false;
  if (const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(table->GetCitizenId())) {
    m_displayedUnit = unit;
    m_highestRarity = std::max(m_highestRarity, unit->Rarity);
    return true;
  }
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(table->GetTowerId());
  if (!tower) return false;
  m_displayedTower = tower;
  m_highestRarity = std::max(m_highestRarity, tower->m_rarity);
  return true;
}

void DMOfferUISingle::AddTokens(const SafeTemplate::LootEntry& a_entry) {
  OfferProducts::AddTokens(a_entry, m_tokenEntries);
  if (DMOfferDisplayData::ContainsEpicUnitsOrTowers(a_entry)) m_highestRarity = std::max(m_highestRarity, RARITY::EPIC);
  if (DMOfferDisplayData::ContainsLegendaryUnitsOrTowers(a_entry)) m_highestRarity = RARITY::LEGENDARY;
}

void DMOfferUISingle::AddCurrencies(const Contents& a_contents) {
  for (const bool isFree : {false, true}) {
    for (const RTYPE type : {RTYPE::GOLD, RTYPE::TP, RTYPE::DUST}) {
      const auto& totals = isFree ? a_contents.free : a_contents.paid;
      const auto total = totals.find(type);
      if (total == totals.end() || total->second <= 0) continue;
      DMDisplayEntry* entry = CreateEntry(m_dmResourceDisplayEntryTID);
      if (entry) entry->InitResourceSingleOffer(type, total->second, isFree);
    }
  }
}

// --- Appearance ---

void DMOfferUISingle::SetTitles(const std::string& a_title, const std::string& a_subTitle) {
  Write(m_titleText, a_title);
  Write(m_boosterPackText, a_subTitle);
}

void DMOfferUISingle::ShowRarity() {
  const RARITY rarity = m_highestRarity;
  const auto tint = [](const auto& a_part, Color a_color) {
    if (a_part) a_part->SetColor(a_color);
  };
  tint(m_bgImage, m_dmSettings->GetSingleOfferBackgroundColor(rarity));
  tint(m_bgGradient, m_dmSettings->GetSingleOfferGradientColor(rarity));
  tint(m_titleTextOutline, m_dmSettings->GetLabelColors(rarity));
  tint(m_boosterPackText, m_dmSettings->GetSingleOfferBackgroundColor(rarity));
  for (const Ref<Picture>& glow : {m_panelGlowImage, m_purchaseGlowImage, m_purchaseBaseGlowImage}) {
    tint(glow, m_dmSettings->GetRaritySubtitleColor(rarity));
  }
  tint(m_dmTagTextOutline, m_dmSettings->GetLabelColors(rarity));
  SpriteDisplayData::UpdateImage(m_displayBGImage, m_dmSettings->GetOffPanelBackground(rarity));
  SpriteDisplayData::UpdateImage(m_titleBackground, m_dmSettings->GetTitleBackground(rarity));
  SpriteDisplayData::UpdateImage(m_dmTagImage, m_dmSettings->GetTagSprite(rarity));
  SpriteDisplayData::UpdateImage(m_dmTagGlowImage, m_dmSettings->GetTagSprite(rarity));
  for (const Ref<SceneObject>& grime : m_grimeObjects) UIUtils::SetActive(grime, rarity != RARITY::LEGENDARY);
}

void DMOfferUISingle::ShowBooster() {
  if (!m_dmTag || !(m_displayedUnit || m_displayedTower)) return;
  const int32_t id = m_displayedUnit ? m_displayedUnit->UnitTemplateID : m_displayedTower->TemplateID;
  if (const DMBoosterTemplate* booster = DMBoosterManager::Get().GetUnitBooster(id)) m_dmTag->Init(*booster);
}

void DMOfferUISingle::ShowPortrait(bool a_placesMascot) {
  if (m_displayedUnit) {
    Start(Load3DModelCR(m_displayedUnit, m_3DPortrait));
  } else if (m_displayedTower) {
    Start(Load3DModelCR(Ref<BuildingTemplate>(m_displayedTower), m_3DPortrait));
  } else {
    if (UIRenderTextureCamera* stage = a_placesMascot ? UIRenderTextureCamera::Instance() : nullptr) {
      stage->ShowDidi(true, 0, false, true);
    }
    Start(LoadDidiCR(m_3DPortrait));
  }
}

Routine DMOfferUISingle::PutUnitAtFrontCR(Ref<DMDisplayEntry> a_entry) {
  co_await NextFrame();
  if (a_entry) a_entry->Owner().SetOrder(0);
}

void DMOfferUISingle::UpdateLayout() {
  StableSort(m_entries, [](const auto& a_one, const auto& a_other) { return a_other->Rarity() <=> a_one->Rarity(); });
  if (!m_entryParent) return;
  std::vector<Component*> entries;
  for (const Ref<DMDisplayEntry>& entry : m_entries) entries.push_back(entry.Get());
  m_entryParent->Init(entries);
  const auto rows = static_cast<size_t>(std::max(1, m_entryParent->NumberOfLayouts()));
  if (m_buyButtonPositions.empty()) return;
  const size_t index = std::min(m_buyButtonPositions.size(), rows) - 1;
  if (m_buyButton && m_buyButton->Owner().Rect()) m_buyButton->Owner().Rect()->SetAt(m_buyButtonPositions[index]);
  if (index < m_contentParentPositions.size() && m_entryParent->Owner().Rect()) {
    m_entryParent->Owner().Rect()->SetAt(m_contentParentPositions[index]);
  }
  if (index < m_verticalContentSpacing.size() && m_contentLayoutGroup) {
    m_contentLayoutGroup->SetSpacing(static_cast<float>(m_verticalContentSpacing[index]));
  }
}

void DMOfferUISingle::PlayIntroAnimation() {
  UIUtils::SetTrigger(m_animator, m_buyState ? "tReveal" : "purchase");
  if (!m_buyState) ShowPurchased(true);
}

void DMOfferUISingle::ShowFX(bool a_show) {
  EnableFX(a_show, RARITY::RARE);
  UIUtils::SetActive(m_celebrateFXObject, a_show);
}

// --- Purchase ---

void DMOfferUISingle::OnActionButton() {
  UIUtils::SetInteractive(m_actionButton, false);
  if (m_buyState) BuyOffer(*m_storeItem);
}

// Covers the offer and keeps it open until a response arrives.
void DMOfferUISingle::SetWaiting(bool a_waits) {
  m_purchasing = a_waits;
  if (m_spinnerObject) m_spinnerObject->MoveLast();
  UIUtils::SetActive(m_spinnerObject, a_waits);
}

void DMOfferUISingle::BuyOffer(QorvCatalogStoreItem& /*a_storeItem*/) {
  SetWaiting(true);
  UIUtils::SetInteractive(m_closeButton, false);
  DMOfferUI::BuyOffer(*m_storeItem, [self = Ref(this)](bool a_success) {
    if (self) self->ShowPurchased(a_success);
  });
}

void DMOfferUISingle::ShowPurchased(bool a_success) {
  UIUtils::SetActive(m_spinnerObject, false);
  DMOfferUI::ShowPurchased(a_success);
  UIUtils::SetInteractive(m_actionButton, true);
  if (a_success) {
    m_purchased = true;
    m_buyState = false;
    UIUtils::SetTrigger(m_animator, "purchase");
    UIUtils::SetActive(m_congratsObject, true);
    ShowInventory();
    if (m_inventoryItems.empty()) {
      Start(CloseAfterResourceShowerCR());
      return;
    }
  }
  UIUtils::SetInteractive(m_closeButton, true);
}

// --- Opening purchased items ---

void DMOfferUISingle::ShowInventory() {
  m_closeStoreOnExit = m_closeStoreOnExit || QorvShopUI::Instance();
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Info->PurchaseStorage || !m_inventoryAttachPoint) return;
  for (const Ref<StorageItem>& item : player->Info->PurchaseStorage->GetNewItems()) {
    const auto* safe = dynamic_cast<const StorageSafe*>(item.Get());
    if (safe && !SafeManager::Find(safe->m_safeID)) continue;
    auto* row =
        AssetCacher::Get().InstantiateComponent<DMInventoryItem>(m_dmInventoryItemTID, m_inventoryAttachPoint.Get());
    if (!row) continue;
    row->Init(item, [this](DMInventoryItem& a_row) { InventoryItemOpened(a_row); });
    m_inventoryItems.emplace_back(row);
  }
}

void DMOfferUISingle::InventoryItemOpened(DMInventoryItem& a_row) {
  const auto* stored = dynamic_cast<const StorageSafe*>(a_row.Item().Get());
  const Ref<SafeTemplate> safe(stored ? SafeManager::Find(stored->m_safeID) : nullptr);
  const bool isMeteor = !safe || safe->IsMeteorSafe();
  SetWaiting(true);  // closing the screen now would add this item to the mailbox, too
  if (!isMeteor) {
    OpeningSafe(true);
    SafeOpenUI::OpenSafePreview(safe->OpenSafePrefabType);
  }
  const auto onCollected = [self = Ref(this), row = Ref(&a_row), safe, isMeteor](LootTableRewards* a_rewards) {
    if (self) self->SetWaiting(false);
    if (!self || !a_rewards) {
      SafeOpenUI::CloseSafeOpen();
      if (self) self->OpeningSafe(false);
      return;
    }
    const auto onClosed = [self] {
      if (self) self->OnFinishSafeOpening();
    };
    std::erase(self->m_inventoryItems, row);
    if (row) Destroy(&row->Owner());
    // Opened only now, because it would cover the question whether to retry a failed request.
    if (isMeteor) self->OpeningSafe(true);
    MainUICanvas* canvas = isMeteor ? MainUICanvas::Instance() : nullptr;
    auto* meteor = canvas
                       ? canvas->LoadAndInstantiateTIDNotOffset<OpenMeteorUI>(GameSettings::Screens().OpenMeteorTID())
                       : nullptr;
    if (meteor) {
      meteor->Show(Ref(a_rewards), safe, onClosed);
    } else if (isMeteor) {
      onClosed();
    } else {
      SafeOpenUI::OpenSafeOpen(Ref(a_rewards), safe, onClosed, safe->OpenSafePrefabType, -1);
    }
  };
  StoredPurchase::CollectItem(a_row.Item(), onCollected);
}

void DMOfferUISingle::OpeningSafe(bool a_opening) {
  EnableFX(!a_opening, RARITY::RARE);
  UIUtils::SetActive(m_unitAttachPoint, !a_opening);
  UIUtils::SetActive(m_panelObject, !a_opening);
  UIUtils::SetActive(m_bgImage, !a_opening);
  if (a_opening) return;
  if (UIRenderTextureCamera* stage = Stage()) stage->CleanUp();
  ShowPortrait(false);
}

void DMOfferUISingle::OnFinishSafeOpening() {
  OpeningSafe(false);
  if (m_inventoryItems.empty()) {
    AnimateClose();
  } else {
    Start(HideAndShowModelCR());
  }
}

Routine DMOfferUISingle::HideAndShowModelCR() {
  constexpr float c_hidden = 0.3f;
  UIUtils::SetActive(m_3DPortrait, false);
  co_await Seconds(c_hidden);
  UIUtils::SetActive(m_3DPortrait, true);
  ShowPortrait(true);
}

// --- Closing ---

Routine DMOfferUISingle::CloseAfterResourceShowerCR() {
  constexpr float c_after = 0.5f;
  co_await While([] {
    return WorldRegionTownNameHUDUI::HasInstance() && WorldRegionTownNameHUDUI::Instance()->HasActiveResourceShowers();
  });
  PutArmyButtonBack();
  co_await Seconds(c_after);
  AnimateClose();
}

void DMOfferUISingle::OnCloseUnbought() {
  if (m_onBeginAnimateClose) m_onBeginAnimateClose();
}

void DMOfferUISingle::AnimateClose() {
  const Ref<DMOfferUISingle> self(this);  // OnCollectItems closes all offer screens, including this one
  MoveParticlesToNewParent();
  if (m_purchased) {
    MoveGoodsToMailbox();
    CloseShop();
    OnCollectItems.Raise();
  } else {
    OnCloseUnbought();
  }
  if (m_closeStoreOnExit) CloseShop();
  PutArmyButtonBack();
  UIUtils::SetInteractive(m_closeButton, false);
  UIUtils::SetTrigger(m_animator, "exit");
  BeginClose();
}

}  // namespace qorv
