// Shows one offer: its items, its price and a button that buys it. Purchased items can be opened here one by one. Also
// used by DMOfferUIMulti and DMOfferUIAlaCarte for the details of an offer.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/math/Vectors.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/offers/DMOfferUI.h"

namespace qorv {

class ColumnLayout;
class DMDisplayEntry;
class DMInventoryItem;
class DMOfferDisplayData;
class Item;
class LayoutEntryOrganizer;
class RotatingDMTag;
class Picture;
class Shadow;
class TowerDataTemplate;

class DMOfferUISingle : public DMOfferUI {
  QORV_TYPE(DMOfferUISingle, DMOfferUI)
 public:
  static Event<> OnCollectItems;  // raised when the player closes the screen after a purchase; closes all offer screens

  DMOfferUISingle();
  ~DMOfferUISingle() override;

  // Shows a_item, or the first offer of the group. a_onBeginAnimateClose is called if the screen closes without a
  // purchase, and may be null. a_buyState is false if the offer has already been bought.
  using DMOfferUI::Init;
  virtual void Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback,
                    std::function<void()> a_onBeginAnimateClose, bool a_openedFromShop, bool a_buyState);
  void Init(Item& a_item, DMOfferGroup& a_group, std::function<void()> a_closedCallback,
            std::function<void()> a_onBeginAnimateClose, bool a_openedFromShop, bool a_buyState);
  void SetTitles(const std::string& a_title, const std::string& a_subTitle);

  void OnActionButton();
  using DMOfferUI::BuyOffer;
  void BuyOffer(QorvCatalogStoreItem& a_storeItem) override;
  void ShowPurchased(bool a_success) override;
  void PlayIntroAnimation() override;
  void AnimateClose() override;
  void MoveParticlesToNewParent() override { MoveFXToNewParent(m_displayFX.Get(), m_highestRarity); }
  void ShowFX(bool a_show);  // for animation clips

  const std::vector<Ref<DMDisplayEntry>>& Entries() const { return m_entries; }

 protected:
  virtual void CreateUnitOrTowerDisplay(const DMOfferDisplayData& a_data) { CreateDisplayEntry(a_data); }
  virtual void UpdateLayout();
  void OnCloseUnbought() override;

 private:
  struct Contents;  // sums over the products of the offer

  DMDisplayEntry* CreateEntry(int32_t a_tid);
  DMDisplayEntry* CreateDisplayEntry(const DMOfferDisplayData& a_data);
  void AddSafe(const DMOfferDisplayData& a_safe, Contents& a_contents);
  bool ShowModelOf(const SafeTemplate::LootEntry& a_entry);
  void AddTokens(const SafeTemplate::LootEntry& a_entry);
  void AddCurrencies(const Contents& a_contents);
  void ShowRarity();
  void ShowBooster();
  void ShowPortrait(bool a_placesMascot);
  Routine PutUnitAtFrontCR(Ref<DMDisplayEntry> a_entry);

  void SetWaiting(bool a_waits);
  void ShowInventory();
  void InventoryItemOpened(DMInventoryItem& a_row);
  void OpeningSafe(bool a_opening);
  void OnFinishSafeOpening();
  Routine HideAndShowModelCR();
  Routine CloseAfterResourceShowerCR();

  // Set by the .tree file.
  int32_t m_dmDisplayEntryTID = 0;
  int32_t m_dmResourceDisplayEntryTID = 0;
  int32_t m_dmInventoryItemTID = 0;
  int32_t m_goldDecorationObjectTID = 0;
  int32_t m_artifactDecorationObjectTID = 0;
  Ref<LayoutEntryOrganizer> m_entryParent;
  Ref<ColumnLayout> m_contentLayoutGroup;
  Ref<SceneObject> m_decorationParent;
  Ref<Visual> m_3DPortrait;
  Ref<SceneObject> m_unitAttachPoint;
  Ref<LocalizedText> m_itemPrice;
  Ref<SceneObject> m_gemIcon;  // currency of the price; hidden for real money
  Ref<LocalizedText> m_titleText;
  Ref<Picture> m_bgImage;
  Ref<Picture> m_displayBGImage;
  Ref<Picture> m_bgGradient;
  Ref<Picture> m_titleBackground;
  Ref<Shadow> m_titleTextOutline;
  Ref<Picture> m_panelGlowImage;
  Ref<Picture> m_purchaseGlowImage;
  Ref<Picture> m_purchaseBaseGlowImage;
  Ref<Picture> m_dmTagImage;
  Ref<Picture> m_dmTagGlowImage;
  Ref<Shadow> m_dmTagTextOutline;
  std::vector<Ref<SceneObject>> m_grimeObjects;
  Ref<Button> m_actionButton;
  Ref<LocalizedText> m_actionButtonText;
  Ref<LocalizedText> m_boosterPackText;
  Ref<SceneObject> m_mailboxIconObject;
  Ref<SceneObject> m_inventoryAttachPoint;
  Ref<SceneObject> m_panelObject;
  Ref<SceneObject> m_spinnerObject;
  Ref<SceneObject> m_congratsObject;
  Ref<RotatingDMTag> m_dmTag;
  Ref<Button> m_buyButton;
  int32_t m_sortingOrderForFX = 19;
  Ref<SceneObject> m_celebrateFXObject;
  // index: number of rows - 1
  std::vector<Vector2> m_buyButtonPositions;
  std::vector<Vector2> m_contentParentPositions;
  std::vector<int32_t> m_verticalContentSpacing;

  Ref<QorvCatalogStoreItem> m_storeItem;
  Enums::RARITY m_highestRarity = Enums::RARITY::NONE;
  bool m_buyState = true;
  std::vector<Ref<DMDisplayEntry>> m_entries;
  std::function<void()> m_onBeginAnimateClose;
  Ref<TowerDataTemplate> m_displayedTower;
  Ref<UnitTemplate> m_displayedUnit;
  std::vector<Ref<SafeTemplate::LootEntry>> m_tokenEntries;  // tokens of any unit or tower, summed up by loot table
  bool m_closeStoreOnExit = false;
  std::vector<Ref<DMInventoryItem>> m_inventoryItems;
};

}  // namespace qorv
