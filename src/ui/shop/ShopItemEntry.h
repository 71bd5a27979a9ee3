// A card of the shop: picture, title, price, availability and purchase. QorvShopCategory takes it from a pool and calls
// Initialize. QorvShopUI decides whether a purchase can start.
//
// Implemented in ShopItemEntry.cpp (appearance) and ShopItemPurchase.cpp (taps and purchases).
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Button;
class CrystalAttributeData;
class CrystalInspectionUI;
class LocalizationText;
class LogSubSystem;
class Picture;
class QorvCatalogBundleItem;
class QorvCatalogStoreItem;
class QorvDustStoreCrystalSlotItem;
class QorvDustStoreMeteorSlotItem;
class QorvShopCategory;
class QorvStoreItem;
class QorvTokenStoreItem;
class ResourceShowerSettings;
class SafeTemplate;
class SceneObject;
class Shadow;
class Sprite;
class Texture;
class TexturePicture;
class TokenView;
class Visual;

class ShopItemEntry : public Component {
  QORV_TYPE(ShopItemEntry, Component)
 public:
  // The background colour for packs of a currency.
  struct ResourceColor {
    QORV_STRUCT(ResourceColor)
    Enums::RTYPE m_type = Enums::RTYPE::NONE;
    Color m_color;
  };
  static constexpr Color DisabledColor{1, 1, 1, 0.5f};
  static LogSubSystem& SubSys;
  // Raised after each purchase of tokens or a catalog item that a card has started, successful or not. Also raised when
  // the details of a meteor are opened.
  static Event<> OnPurchaseComplete;
  static Event<> OnTokenPurchased;  // raised after each attempt to buy tokens

  ShopItemEntry();
  ~ShopItemEntry() override;

  // --- Content ---
  virtual void Initialize(QorvStoreItem* a_item, QorvShopCategory* a_parent);
  void Refresh();
  void CheckIfCanAfford();
  void UpdateTokenQuantity();
  void RemoveEntry();  // removes the card from its category
  void Clear();        // call before returning the card to the pool
  bool SoldOut() const { return m_soldOut; }
  void SetSoldOut(bool a_soldOut);
  void SetPortraitColor(bool a_gray);

  QorvStoreItem* StoreItem() const;              // the displayed item; may be null
  const SceneObject* ResourceEmitPoint() const;  // from here, purchased currency flies to its bar
  ResourceShowerSettings* ShowerSettings() const;

  // --- Purchase ---
  // Compares the price, reduced if on sale, with the player's gold, dust or TP. Returns true for real-money prices.
  static bool CanAffordItem(const QorvStoreItem& a_item);
  bool CanAffordItem() const;
  void ShowBuyDetails();
  void ShowMeteorBuyDetails();
  void ShowCrystalBuyDetails();
  void ShowResourceBuyDetails();
  void ShowTokenBuyDetails();
  void ConfirmPurchaseFromDetails();
  static void CancelPurchaseFromDetails();
  void BuyItem();
  void OnPurchaseCompleted() { OnPurchaseComplete.Raise(); }

  // Called when the purchase of a crystal from the dust store starts, succeeds or fails.
  void TriggerCrystalRevealStart();
  void TriggerCrystalRevealSuccess(const CrystalAttributeData& a_data);
  void TriggerCrystalRevealFail() {}

  // Called by name from .tree and .graph files.
  void OnCurrencyButtonClicked();
  void Animator_ShowBackPanel(bool a_show);
  void Animator_ShowCurrencyObject(bool a_show);
  void Animator_DisablePurchaseAnimator();

  void OnDestroyed() override;

 protected:
  virtual void BaseRefresh(QorvStoreItem* a_item);

  Enums::RARITY Rarity() const { return m_rarity; }

  // Set by the .tree file.
  Ref<Visual> m_title;
  Ref<Button> m_CurrencyButton;

 private:
  // --- Refreshing by the type of the item ---
  void Refresh(QorvCatalogStoreItem& a_item);
  void Refresh(QorvTokenStoreItem& a_item);
  void Refresh(QorvDustStoreMeteorSlotItem& a_item);
  void Refresh(QorvDustStoreCrystalSlotItem& a_item);
  void ShowGoodsPicture(const QorvCatalogStoreItem& a_item);
  void ShowDownloaded(const Ref<Texture>& a_texture);
  void RaiseRarity(const QorvCatalogStoreItem& a_item);
  void ShowGroupTitle(const QorvCatalogBundleItem& a_item);
  void ShowTokenProgress(int32_t a_held, int32_t a_needed);
  void ShowResource(const QorvStoreItem& a_item);
  void ShowTitle(QorvStoreItem& a_item);
  void ShowCurrencyIcon(const QorvStoreItem& a_item);
  void RefreshBuyButton(const QorvStoreItem& a_item);
  void ShowWhySoldOut(const QorvStoreItem& a_item);
  void SetText(const Ref<Visual>& a_label, const std::string& a_text) const;
  void ColorCard(bool a_gray);  // colours the portrait and the token

  // --- Tags in the corners ---
  void RefreshTags(const QorvStoreItem& a_item);
  void RemoveTags();
  SceneObject* MakeTag(int32_t a_tid, bool a_leftSide);

  // --- Purchase ---
  void ShowSafe(SafeTemplate& a_safe, Enums::RTYPE a_type, int32_t a_cost);
  bool HasRoomForCrystals() const;  // displays a message if there is none
  void BuyCatalogItem(QorvCatalogStoreItem& a_item);
  void BuyToken(QorvTokenStoreItem& a_item);
  void BuyMeteor(QorvDustStoreMeteorSlotItem& a_item);
  void BuyDustCrystal(QorvDustStoreCrystalSlotItem& a_item);
  static void BlockClicks();  // blocks all taps until the goods are displayed or the purchase queue is empty

  // Set by the .tree file. Each may be null.
  Ref<TokenView> m_tokenView;
  Ref<Visual> m_CountText;
  Ref<Picture> m_resourcePanelBG;
  std::vector<ResourceColor> m_resourceColors;
  Ref<Picture> m_backgroundImage;
  Ref<Picture> m_gradientImage;
  Ref<Shadow> m_currencyTextOutline;
  Ref<Visual> m_CostText;
  Ref<Picture> m_CurrencyIcon;
  Ref<SceneObject> m_currencyObject;
  Ref<Picture> m_portrait;
  Ref<Picture> m_displayPortrait;
  Ref<TexturePicture> m_downloadedTexture;
  Ref<Picture> m_lockImage;
  Ref<Visual> m_fakeDescriptionText;
  Ref<SceneObject> m_levelGO;
  Ref<Visual> m_levelText;
  Ref<Picture> m_crystalSlotImage;
  Ref<Picture> m_crystalImage;
  Ref<Picture> m_setImage;
  Ref<Picture> m_primaryModifierImage;
  Ref<SceneObject> m_unknownFactionMessageObject;
  Ref<Sprite> m_unknownSetSprite;
  Ref<Sprite> m_unknownPrimaryModifierSprite;
  Ref<Sprite> m_fakeMeteorSprite;
  Ref<Sprite> m_shopCardDisabledSprite;
  Ref<SceneObject> m_backPanel;
  Ref<Picture> m_backPanelImage;
  Ref<SceneObject> m_crystalSoldOutObject;
  Ref<SceneObject> m_soldOutObject;
  Ref<Visual> m_soldOutText;
  Ref<SceneObject> m_tagSoldOut;
  Ref<SceneObject> m_progressBarObject;
  Ref<Visual> m_tokenProgressText;
  Ref<Picture> m_tokenProgressFillImage;
  Ref<SceneObject> m_tokenUpgradeAvailableGO;
  Ref<Picture> m_tokenBackground;
  int32_t m_tagUITID = 0;
  Ref<SceneObject> m_tagLeftParent;
  Ref<SceneObject> m_tagRightParent;
  Ref<SceneObject> m_resourceEmitPoint;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  Vector2 m_resourceImageSize;
  Vector2 m_tokenImageSize;
  Vector2 m_tokenAnchoredPosition;
  Color m_currencyTextColor{1, 1, 1, 1};
  Color m_cantAffordColor{1, 0, 0, 1};
  Color m_cantAffordOutlineColor{1, 0, 0, 1};
  Color m_disabledColor{1, 1, 1, 1};
  Color m_fakeGradientColor{1, 1, 1, 1};
  Ref<LocalizationText> m_soldOutLT;
  Ref<LocalizationText> m_limitReachedLT;
  Ref<LocalizationText> m_crystalPurchasedLT;
  Ref<LocalizationText> m_fakeArtifactTitle;
  Ref<LocalizationText> m_fakeMeteorTitle;
  Ref<LocalizationText> m_fakeArtifactUnlockText;

  Ref<QorvStoreItem> m_item;
  QorvShopCategory* m_parent = nullptr;  // returns this card to the pool before it is destroyed
  bool m_soldOut = false;
  Enums::RARITY m_rarity = Enums::RARITY::COMMON;
  bool m_playingCrystalBuyAnim = false;
  Ref<CrystalInspectionUI> m_crystalInspectionUI;
  std::vector<Ref<SceneObject>> m_tags;
};

}  // namespace qorv
