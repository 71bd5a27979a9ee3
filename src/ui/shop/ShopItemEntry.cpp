#include "ui/shop/ShopItemEntry.h"

#include <algorithm>
#include <utility>

#include "assets/AssetCacher.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Material.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/ITokenResourceObject.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/ImageCache.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/purchases/Factory.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/TokenView.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/flow/CommonLooks.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/shop/QorvShopCategory.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopTagUI.h"
#include "ui/shop/TagData.h"

namespace qorv {

using RARITY = Enums::RARITY;
using RTYPE = Enums::RTYPE;
using ViewCategory = QorvStoreItem::ShopViewCategory;

QORV_DESCRIBE_STRUCT(ShopItemEntry::ResourceColor) {
  type.In<ShopItemEntry>();
  QORV_FIELDS(m_type, m_color);
}
QORV_DESCRIBE(ShopItemEntry) {
  QORV_FIELDS(m_resourceColors, m_title, m_CurrencyButton, m_tokenView, m_CountText, m_resourcePanelBG,
              m_backgroundImage, m_gradientImage, m_currencyTextOutline, m_CostText, m_CurrencyIcon, m_currencyObject,
              m_portrait, m_displayPortrait, m_downloadedTexture, m_lockImage, m_fakeDescriptionText, m_levelGO,
              m_levelText, m_crystalSlotImage, m_crystalImage, m_setImage, m_primaryModifierImage,
              m_unknownFactionMessageObject, m_unknownSetSprite, m_unknownPrimaryModifierSprite, m_fakeMeteorSprite,
              m_shopCardDisabledSprite);
  QORV_FIELDS(m_backPanel, m_backPanelImage, m_crystalSoldOutObject, m_soldOutObject, m_soldOutText, m_tagSoldOut,
              m_progressBarObject, m_tokenProgressText, m_tokenProgressFillImage, m_tokenUpgradeAvailableGO,
              m_tokenBackground, m_tagUITID, m_tagLeftParent, m_tagRightParent, m_resourceEmitPoint,
              m_resourceShowerSettings, m_resourceImageSize, m_tokenImageSize, m_tokenAnchoredPosition,
              m_currencyTextColor, m_cantAffordColor, m_cantAffordOutlineColor, m_disabledColor, m_fakeGradientColor);
  QORV_FIELDS(m_soldOutLT, m_limitReachedLT, m_crystalPurchasedLT, m_fakeArtifactTitle, m_fakeMeteorTitle,
              m_fakeArtifactUnlockText);
  QORV_METHODS(OnCurrencyButtonClicked, Animator_ShowBackPanel, Animator_ShowCurrencyObject,
               Animator_DisablePurchaseAnimator);
}

LogSubSystem& ShopItemEntry::SubSys = LogSubSystem::Create("ShopItemEntry", LogLevel::All);
Event<> ShopItemEntry::OnPurchaseComplete;
Event<> ShopItemEntry::OnTokenPurchased;

ShopItemEntry::ShopItemEntry()
    : m_soldOutLT(New<LocalizationText>("Store", "SoldOut")),
      m_limitReachedLT(New<LocalizationText>("Store", "LimitReached")),
      m_crystalPurchasedLT(New<LocalizationText>("Store", "CrystalPurchased")) {}
ShopItemEntry::~ShopItemEntry() = default;

QorvStoreItem* ShopItemEntry::StoreItem() const {
  return m_item.Get();
}
const SceneObject* ShopItemEntry::ResourceEmitPoint() const {
  return m_resourceEmitPoint.Get();
}
ResourceShowerSettings* ShopItemEntry::ShowerSettings() const {
  return m_resourceShowerSettings.Get();
}

// --- Helpers ---

static void SetSprite(const Ref<Picture>& a_picture, const Ref<Sprite>& a_sprite) {
  if (a_picture) a_picture->SetSprite(a_sprite);
}
static void SetColor(const Ref<Visual>& a_visual, Color a_color) {
  if (a_visual) a_visual->SetColor(a_color);
}
static void SetMaterial(const Ref<Visual>& a_visual, bool a_gray) {
  if (!a_visual || !Screens::Looks()) return;
  const CommonLooks& looks = *Screens::Looks();
  a_visual->SetMaterial(Ref<Material>(a_gray ? looks.GrayMaterial() : looks.RecommendedMaterial()));
}
static void SetSize(const Ref<Visual>& a_visual, Vector2 a_size) {
  if (!a_visual || a_size == Vector2()) return;
  a_visual->Place().SetSize(Axis::Horizontal, a_size.x);
  a_visual->Place().SetSize(Axis::Vertical, a_size.y);
}

void ShopItemEntry::SetText(const Ref<Visual>& a_label, const std::string& a_text) const {
  UIUtils::SetMadlibArgs(a_label, LocSettings::GENERIC_MESSAGE_MADLIB, Value(a_text), true);
}

void ShopItemEntry::SetPortraitColor(bool a_gray) {
  SetMaterial(m_portrait, a_gray);
  SetColor(m_portrait, a_gray ? DisabledColor : Color(1, 1, 1, 1));
}
void ShopItemEntry::ColorCard(bool a_gray) {
  SetPortraitColor(a_gray);
  SetColor(m_tokenBackground, a_gray ? DisabledColor : Color(1, 1, 1, 1));
}

void ShopItemEntry::SetSoldOut(bool a_soldOut) {
  if (std::exchange(m_soldOut, a_soldOut) == a_soldOut) return;
  UIUtils::SetInteractive(m_CurrencyButton, !a_soldOut);
  UIUtils::SetActive(m_tagSoldOut, a_soldOut);
  if (m_portrait) ColorCard(a_soldOut);
}

// --- Item ---

void ShopItemEntry::Initialize(QorvStoreItem* a_item, QorvShopCategory* a_parent) {
  m_parent = a_parent;
  SetSoldOut(false);
  if (m_item != a_item) m_rarity = RARITY::COMMON;
  m_item = Ref<QorvStoreItem>(a_item);
  Refresh();
}

void ShopItemEntry::Refresh() {
  const Ref<QorvStoreItem> item = m_item;
  if (auto* offered = As<QorvCatalogStoreItem>(item.Get())) {
    Refresh(*offered);
  } else if (auto* tokens = As<QorvTokenStoreItem>(item.Get())) {
    Refresh(*tokens);
  } else if (auto* meteor = As<QorvDustStoreMeteorSlotItem>(item.Get())) {
    Refresh(*meteor);
  } else if (auto* crystal = As<QorvDustStoreCrystalSlotItem>(item.Get())) {
    Refresh(*crystal);
  } else {
    BaseRefresh(item.Get());
  }
}

void ShopItemEntry::CheckIfCanAfford() {
  if (m_item) RefreshBuyButton(*m_item);
}
void ShopItemEntry::UpdateTokenQuantity() {
  if (As<QorvTokenStoreItem>(m_item.Get())) Refresh();
}
void ShopItemEntry::RemoveEntry() {
  if (m_parent) m_parent->RemoveEntry(this);
}

void ShopItemEntry::Clear() {
  if (m_tokenView) m_tokenView->Clear();
  m_rarity = RARITY::COMMON;
  UIUtils::SetActive(m_downloadedTexture, false);
  UIUtils::SetActive(m_displayPortrait, false);
  UIUtils::SetActive(m_soldOutObject, false);
  UIUtils::SetActive(m_CountText, false);
  UIUtils::SetActive(m_crystalSoldOutObject, false);
  if (m_currencyObject) m_currencyObject->SetLocalScale(Vector3::One);
  RemoveTags();
  m_item = nullptr;
  m_parent = nullptr;
  m_playingCrystalBuyAnim = false;
  SetSprite(m_portrait, nullptr);
  SetSprite(m_displayPortrait, nullptr);
  if (m_downloadedTexture) m_downloadedTexture->SetTexture(nullptr);
}

void ShopItemEntry::OnDestroyed() {
  m_parent = nullptr;
  m_item = nullptr;
  m_crystalInspectionUI = nullptr;  // its callback owns this card (reference cycle)
}

// --- Catalog items ---

void ShopItemEntry::Refresh(QorvCatalogStoreItem& a_item) {
  UIUtils::SetActive(m_downloadedTexture, false);
  Item* goods = a_item.CatalogItem();
  if (goods && goods->icon()) {
    ShowDownloaded(goods->icon());
  } else {
    ShowGoodsPicture(a_item);
  }
  UIUtils::SetActive(m_tokenView, false);
  RaiseRarity(a_item);
  UIUtils::SetActive(m_tokenUpgradeAvailableGO, false);
  BaseRefresh(&a_item);
  const auto* bundle = As<QorvCatalogBundleItem>(&a_item);
  if (bundle) ShowGroupTitle(*bundle);
  UIUtils::SetActive(m_CurrencyButton, !bundle);
}

// Until the picture from the web is loaded, shows the one that was loaded for an earlier catalog, or the item's own
// icon.
void ShopItemEntry::ShowGoodsPicture(const QorvCatalogStoreItem& a_item) {
  const auto* creator = Factory::ItemFactory().GetCreator<IItemDisplayProvider>(a_item.GetFirstProductSku());
  const std::optional<ItemDisplayData> data = creator ? creator->GetItemDisplayData() : std::nullopt;
  if (data && data->Image != 0) {
    SpriteDisplayData::UpdateImage(m_displayPortrait, data->Image);
    ColorCard(m_soldOut);
    UIUtils::SetActive(m_displayPortrait, true);
  }
  if (Item* goods = a_item.CatalogItem(); goods && !goods->imagePath.empty()) {
    if (const Ref<Texture> earlier = ImageCache::InMemory(goods->imagePath)) ShowDownloaded(earlier);
    goods->LoadImage([self = Ref(this), shown = m_item](const Ref<Texture>& a_texture) {
      if (self && a_texture && self->m_item == shown) self->ShowDownloaded(a_texture);
    });
  }
}

void ShopItemEntry::ShowDownloaded(const Ref<Texture>& a_texture) {
  if (!m_downloadedTexture) return;
  UIUtils::SetActive(m_displayPortrait, false);
  m_downloadedTexture->SetTexture(a_texture);
  ColorCard(m_soldOut);
  UIUtils::SetActive(m_downloadedTexture, true);
}

void ShopItemEntry::RaiseRarity(const QorvCatalogStoreItem& a_item) {
  for (const Product& product : a_item.GetBundleProducts()) {
    const DMOfferDisplayData data(product);
    const RARITY highest = data.GetHighestRarity();
    if (data.ContainsUnitOrTower()) {
      m_rarity = highest;
      return;
    }
    m_rarity = std::max(m_rarity, highest);
  }
}

void ShopItemEntry::ShowGroupTitle(const QorvCatalogBundleItem& a_item) {
  const DMOfferGroup* group = a_item.DMOfferGroup();
  if (!group || group->OfferGroupType() == DMOfferGroupType::Single) return;
  LocalizationText* title = group->GetCustomTitle();
  if (!title) title = DMOfferSettings::Current()->MultiOfferBoosterTitle();
  if (title) SetText(m_title, title->Text());
}

// --- Tokens ---

void ShopItemEntry::Refresh(QorvTokenStoreItem& a_item) {
  a_item.RefreshDisplayCost();
  UIUtils::SetActive(m_tokenView, true);
  UIUtils::SetActive(m_downloadedTexture, false);
  int32_t held = 0;
  int32_t needed = 1;
  if (m_portrait) {
    const TownInstance* town = Current::PlayerTown();
    ITokenResourceObject* offered = a_item.ResourceObject();
    int32_t icon = 0;
    if (auto* tower = dynamic_cast<TowerDataTemplate*>(offered)) {
      m_rarity = tower->m_rarity;
      icon = tower->GetInspectionIcon();
      if (const DefenseTowerUnitData* owned = town ? town->Data->GetTowerDataByID(tower->TemplateID) : nullptr) {
        held = owned->UpgradeTokens;
        needed = owned->GetRewardTokensToLevelUp(*town);
      } else if (town) {
        needed = town->GetTowerUpgradeTokensCostForLevel(tower->TemplateID, 1);
      }
    } else if (auto* unit = dynamic_cast<UnitTemplate*>(offered)) {
      m_rarity = unit->Rarity;
      icon = unit->GetInspectionIcon();
      if (const CitizenData* owned = town ? town->Data->GetCitizenDataByID(unit->UnitTemplateID) : nullptr) {
        held = owned->RewardTokens();
        needed = owned->GetRewardTokensToLevelUp();
      } else {
        needed = unit->GetRewardTokensToLevelUp(1);
      }
    }
    if (m_tokenView && icon != 0) m_tokenView->Init(m_rarity);
    held += a_item.PendingPurchaseCount;
    SetSprite(m_portrait, icon == 0 ? nullptr : SpriteDisplayData::GetIcon(icon));
    ColorCard(m_soldOut);
    UIUtils::SetActive(m_portrait, true);
  }
  ShowTokenProgress(held, needed);
  BaseRefresh(&a_item);
}

// a_needed is -1 at the highest level.
void ShopItemEntry::ShowTokenProgress(int32_t a_held, int32_t a_needed) {
  const QorvUISettings& settings = GameSettings::Screens();
  if (m_tokenProgressText) {
    UIUtils::SetActive(m_tokenProgressText, true);
    auto* arsenal = a_needed != 0 && UIManager::HasInstance() ? UIManager::Instance()->GetUI<ArsenalUI>() : nullptr;
    if (arsenal) arsenal->OnNewUnitGained();
    if (a_needed == -1) {
      UIUtils::SetText(m_tokenProgressText, Ref<LocalizationText>(settings.MaxTokenText()));
    } else {
      LocSettings::Current().SetAsNumberOutOfNumber(m_tokenProgressText, a_held, a_needed);
    }
  }
  bool canUpgrade = false;
  if (m_tokenProgressFillImage) {
    const bool isMaxed = a_needed == -1;
    const float fill = isMaxed ? 1 : a_needed == 0 ? 0 : static_cast<float>(a_held) / static_cast<float>(a_needed);
    canUpgrade = !isMaxed && fill >= 1;
    m_tokenProgressFillImage->SetFillAmount(fill);
    m_tokenProgressFillImage->SetColor(Color(isMaxed      ? settings.XPBarMaxedColor()
                                             : canUpgrade ? settings.XPBarFullColor()
                                                          : settings.XPBarNormalColor()));
  }
  UIUtils::SetActive(m_tokenUpgradeAvailableGO, canUpgrade);
  UIUtils::SetActive(m_progressBarObject, true);
}

// --- Dust store ---

void ShopItemEntry::Refresh(QorvDustStoreMeteorSlotItem& a_item) {
  UIUtils::SetActive(m_tokenView, false);
  UIUtils::SetActive(m_displayPortrait, true);
  m_rarity = RARITY::STARTER;
  if (const SafeTemplate* safe = a_item.m_safeTemplate.Get()) {
    SpriteDisplayData::UpdateImage(m_displayPortrait, safe->GetIcon());
    m_rarity = safe->Rarity;
    UIUtils::SetMadlibArgs(m_levelText, LocSettings::GENERIC_NUMBER_MADLIB, safe->Level, true);
  }
  if (a_item.IsFake()) SetSprite(m_displayPortrait, m_fakeMeteorSprite);
  SetText(m_title, !a_item.IsFake() ? a_item.Title() : m_fakeMeteorTitle ? m_fakeMeteorTitle->Text() : "");
  UIUtils::SetActive(m_tokenUpgradeAvailableGO, false);
  BaseRefresh(&a_item);
}

void ShopItemEntry::Refresh(QorvDustStoreCrystalSlotItem& a_item) {
  const bool isAvailable = a_item.Availability() == Item::Availability::Available;
  const bool isFake = a_item.IsFake();
  const DustStoreCrystalSlotData* slot = a_item.m_crystalSlotData.Get();
  UIUtils::SetText(m_fakeDescriptionText, m_fakeArtifactUnlockText);
  m_rarity = slot && slot->m_rarityData ? slot->m_rarityData->m_rarity : RARITY::STARTER;
  if (m_tokenView) m_tokenView->Init(m_rarity);
  BaseRefresh(&a_item);
  UIUtils::SetText(m_soldOutText, m_crystalPurchasedLT);

  UIUtils::SetActive(m_tokenView, true);
  UIUtils::SetActive(m_crystalSlotImage, true);
  UIUtils::SetActive(m_crystalImage, true);
  UIUtils::SetActive(m_portrait, false);
  UIUtils::SetActive(m_downloadedTexture, false);
  UIUtils::SetActive(m_progressBarObject, false);
  UIUtils::SetActive(m_tokenProgressText, false);
  UIUtils::SetActive(m_tokenUpgradeAvailableGO, false);
  if (m_tokenView && m_tokenView->Owner().Rect()) m_tokenView->Owner().Rect()->SetAt(m_tokenAnchoredPosition);
  SetText(m_title, !isFake ? a_item.Title() : m_fakeArtifactTitle ? m_fakeArtifactTitle->Text() : "");

  const CrystalSettings& looks = GameSettings::Crystals();
  const int32_t place = isFake ? a_item.SlotIndex() + 2 : slot ? slot->m_crystalSlotID + 1 : 0;
  SetSprite(m_crystalSlotImage, looks.GetIconForCrystalBG(place));
  const bool knowsFaction = slot && slot->m_factionData;
  const Enums::FACTION faction = knowsFaction ? slot->m_factionData->m_faction : Enums::FACTION(-1);
  UIUtils::SetActive(m_unknownFactionMessageObject,
                     !knowsFaction && !isFake && m_rarity >= RARITY::RARE && isAvailable);
  SetSprite(m_crystalImage, looks.GetIconForCrystal(place, faction));
  SetMaterial(m_crystalImage, isFake);
  CrystalServices::ShowSprite(m_setImage, slot && slot->m_setIDData
                                              ? looks.GetIconForCrystalSet(slot->m_setIDData->m_setID, false)
                                              : m_unknownSetSprite);
  const Ref<Sprite> modifier =
      slot && slot->m_primaryModNameData
          ? SpriteDisplayData::GetIcon(looks.GetIconForCrystalModifier(slot->m_primaryModNameData->m_primaryModName))
          : m_unknownPrimaryModifierSprite;
  CrystalServices::ShowSprite(m_primaryModifierImage, isAvailable && !isFake ? modifier : nullptr);

  UIUtils::SetActive(m_CurrencyIcon, isAvailable);
  UIUtils::SetActive(m_CostText, isAvailable);
  UIUtils::SetActive(m_crystalSoldOutObject, !isAvailable && !isFake);
  UIUtils::SetActive(m_soldOutObject, false);
}

// --- All types of items ---

void ShopItemEntry::BaseRefresh(QorvStoreItem* a_item) {
  if (!a_item) return;
  const TokenSettings& looks = GameSettings::Tokens();
  const ViewCategory category = a_item->GetViewCategory();
  const bool isFake = a_item->IsFake();
  const bool isResource = category == ViewCategory::Resource;

  UIUtils::SetActive(m_levelGO, category == ViewCategory::DustStoreMeteor && !isFake);
  if (isFake) {
    SetSprite(m_backgroundImage, m_shopCardDisabledSprite);
  } else {
    SpriteDisplayData::UpdateImage(m_backgroundImage, looks.GetShopBackground(m_rarity));
  }
  SetColor(m_gradientImage, isFake ? m_fakeGradientColor : looks.GetShopGradientColor(m_rarity));
  SetColor(m_title, isFake ? m_disabledColor : isResource ? m_currencyTextColor : looks.GetRarityColorTint(m_rarity));

  if (isResource) ShowResource(*a_item);
  UIUtils::SetActive(m_CountText, isResource);
  UIUtils::SetActive(m_resourcePanelBG, isResource);

  for (const Ref<Picture>& crystal : {m_crystalSlotImage, m_crystalImage, m_setImage, m_primaryModifierImage}) {
    UIUtils::SetActive(crystal, false);
  }
  UIUtils::SetActive(m_unknownFactionMessageObject, false);
  UIUtils::SetActive(m_fakeDescriptionText, isFake);
  UIUtils::SetActive(m_lockImage, isFake);
  UIUtils::SetActive(m_CostText, !isFake);
  SetPortraitColor(isFake);
  SetMaterial(m_displayPortrait, isFake);
  SetMaterial(m_downloadedTexture, isFake);
  if (category != ViewCategory::Bundle) {
    SetSize(m_downloadedTexture, isResource ? m_resourceImageSize : m_tokenImageSize);
  }

  ShowTitle(*a_item);
  if (m_currencyTextOutline) m_currencyTextOutline->SetColor(looks.GetTextOutlineColors(m_rarity));
  if (m_tokenView && m_tokenView->Owner().Rect()) m_tokenView->Owner().Rect()->SetAt({});
  UIUtils::SetActive(m_currencyObject, !isFake);
  UIUtils::SetActive(m_CurrencyIcon, !isFake);
  if (!isFake) ShowCurrencyIcon(*a_item);
  RefreshBuyButton(*a_item);
  RefreshTags(*a_item);
}

void ShopItemEntry::ShowResource(const QorvStoreItem& a_item) {
  SetText(m_CountText, a_item.Description());
  const auto* pack = dynamic_cast<const QorvCatalogStoreItem*>(&a_item);
  const RTYPE type =
      pack ? QorvCurrencyConverter::GetResourceTypeForCurrencyName(pack->GetFirstProductSku()) : RTYPE::NONE;
  const auto found = std::ranges::find(m_resourceColors, type, &ResourceColor::m_type);
  if (found != m_resourceColors.end()) SetColor(m_resourcePanelBG, found->m_color);
}

void ShopItemEntry::ShowTitle(QorvStoreItem& a_item) {
  const ViewCategory category = a_item.GetViewCategory();
  if (category == ViewCategory::DustStoreMeteor) return;
  auto* offered = category == ViewCategory::Safe ? As<QorvCatalogStoreItem>(&a_item) : nullptr;
  if (const SafeTemplate* safe = offered ? offered->GetSafeTemplate() : nullptr) {
    SetText(m_title, safe->DisplayName ? safe->DisplayName->Text() : "");
    SetColor(m_title, GameSettings::Tokens().GetRarityColorTint(safe->Rarity));
  } else {
    SetText(m_title, a_item.Title());
  }
}

void ShopItemEntry::ShowCurrencyIcon(const QorvStoreItem& a_item) {
  UIUtils::SetActive(m_CurrencyIcon, a_item.Currency() != TenderType::Real);
  const RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item.CurrencyName());
  if (type == RTYPE::NONE) return;
  SpriteDisplayData::UpdateImage(m_CurrencyIcon, GameSettings::Resources().GetResourceIcon(type, true));
}

// --- Price ---

void ShopItemEntry::RefreshBuyButton(const QorvStoreItem& a_item) {
  const bool isFake = a_item.IsFake();
  const bool isAvailable = !isFake && a_item.Availability() == Item::Availability::Available;
  const bool isCrystal = a_item.Type().Is(QorvDustStoreCrystalSlotItem::StaticType());
  SetMaterial(m_CurrencyIcon, !isAvailable);
  if (!isFake) {
    SetColor(m_CostText, isAvailable ? Color(1, 1, 1, 1) : m_disabledColor);
    if (!isAvailable) {
      ShowWhySoldOut(a_item);
    } else {
      SpriteDisplayData::UpdateImage(m_backgroundImage, GameSettings::Tokens().GetShopBackground(m_rarity));
      if (a_item.Currency() == TenderType::Real) {
        SetText(m_CostText, a_item.CostStr());
      } else {
        UIUtils::SetMadlibArgs(m_CostText, LocSettings::GENERIC_MESSAGE_MADLIB, a_item.ActualCost().ToInt32(), true);
      }
    }
  }
  const bool isTooDear = isAvailable && !CanAffordItem(a_item);
  if (isTooDear) SetColor(m_CostText, m_cantAffordColor);
  if (m_currencyTextOutline) {
    m_currencyTextOutline->SetColor(isTooDear ? m_cantAffordOutlineColor
                                              : GameSettings::Tokens().GetTextOutlineColors(m_rarity));
  }
  UIUtils::SetActive(m_currencyObject, isAvailable);
  UIUtils::SetActive(m_gradientImage, isAvailable || isCrystal || isFake);
  UIUtils::SetInteractive(m_CurrencyButton, isAvailable);
  UIUtils::SetActive(m_soldOutObject, !isAvailable && !isFake && !isCrystal && !m_playingCrystalBuyAnim);
}

void ShopItemEntry::ShowWhySoldOut(const QorvStoreItem& a_item) {
  if (a_item.Type().Is(QorvDustStoreCrystalSlotItem::StaticType())) {
    UIUtils::SetText(m_soldOutText, m_crystalPurchasedLT);
    return;
  }
  const auto* tokens = dynamic_cast<const QorvTokenStoreItem*>(&a_item);
  UIUtils::SetText(m_soldOutText, tokens && tokens->AtMaxCapacity() ? m_limitReachedLT : m_soldOutLT);
  SetSprite(m_backgroundImage, m_shopCardDisabledSprite);
}

// --- Tags in the corners ---

void ShopItemEntry::RemoveTags() {
  for (const Ref<SceneObject>& tag : std::exchange(m_tags, {})) Destroy(tag.Get());
}

SceneObject* ShopItemEntry::MakeTag(int32_t a_tid, bool a_leftSide) {
  SceneObject* parent = (a_leftSide ? m_tagLeftParent : m_tagRightParent).Get();
  if (a_tid == 0 || !parent) return nullptr;
  SceneObject* tag = AssetCacher::Get().InstantiateSceneObject(a_tid, parent);
  if (tag) m_tags.emplace_back(tag);
  return tag;
}

void ShopItemEntry::RefreshTags(const QorvStoreItem& a_item) {
  RemoveTags();
  TagData* looks = QorvShopUI::Instance() ? QorvShopUI::Instance()->TagData() : nullptr;
  if (!looks) return;
  if (!a_item.Banner().empty()) {
    const TagData::ShopBundleGroup* group = looks->GetShopBundleTagGroup(a_item.Banner());
    if (!group) return;
    for (const bool isLeft : {true, false}) {
      const TagData::ShopBundleTagInfo& info = isLeft ? group->m_leftTagInfo : group->m_rightTagInfo;
      SceneObject* tag = MakeTag(info.m_bundleTagUITID, isLeft);
      const auto args = New<MadlibBlock>();
      args->AddArg("AMT", info.m_amount);
      if (auto* banner = tag ? tag->Get<ShopBundleTagUI>() : nullptr) banner->Init(info.Text, args);
    }
    return;
  }
  if (!a_item.IsOnSale() || a_item.Cost() == Decimal(0)) return;
  const int32_t percent = ((Decimal(1) - a_item.SaleCost() / a_item.Cost()) * Decimal(100)).ToInt32();
  if (percent < 1) return;
  const auto args = New<MadlibBlock>();
  args->AddArg("AMT", percent);
  for (const bool isLeft : {true, false}) {
    const TagData::TagInfo* info = looks->GetTagInfo(isLeft ? Enums::TagType::Sale : Enums::TagType::Discount);
    SceneObject* object = info ? MakeTag(m_tagUITID, isLeft) : nullptr;
    if (auto* tag = object ? object->Get<ShopTagUI>() : nullptr) tag->Init(*info, args);
  }
}

// --- Animation events ---

void ShopItemEntry::Animator_ShowBackPanel(bool a_show) {
  UIUtils::SetActive(m_backPanel, a_show);
  UIUtils::SetActive(m_backPanelImage, a_show);
}
void ShopItemEntry::Animator_ShowCurrencyObject(bool a_show) {
  UIUtils::SetActive(m_currencyObject, a_show);
}
void ShopItemEntry::Animator_DisablePurchaseAnimator() {
  ColorCard(m_soldOut);
  UIUtils::SetActive(m_portrait, true);
}

}  // namespace qorv
