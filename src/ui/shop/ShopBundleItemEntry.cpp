#include "ui/shop/ShopBundleItemEntry.h"

#include <algorithm>

#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/TimeUtility.h"
#include "services/login/LoginManager.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(ShopBundleItemEntry) {
  QORV_FIELDS(m_subPanelBG, m_descriptionText, m_descriptionTextOutline, m_titleTextOutline, m_panelGlowImage,
              m_burstImage, m_viewButton, m_timerText);
  QORV_METHODS(OnShowDetails);
}

ShopBundleItemEntry::ShopBundleItemEntry() = default;
ShopBundleItemEntry::~ShopBundleItemEntry() = default;

// The card of a group with several packs does not describe the first one only.
static std::string DescriptionOf(QorvStoreItem& a_item) {
  const auto* offer = As<QorvCatalogBundleItem>(&a_item);
  const bool hasPacks = offer && offer->DMOfferGroup()->OfferGroupType() == DMOfferGroupType::Multiple;
  return hasPacks ? "" : a_item.Description();
}

void ShopBundleItemEntry::BaseRefresh(QorvStoreItem* a_item) {
  Super::BaseRefresh(a_item);
  if (!a_item) return;
  const Ref<DMOfferSettings> looks = DMOfferSettings::Current();
  const TokenSettings& tokens = GameSettings::Tokens();
  SpriteDisplayData::UpdateImage(m_subPanelBG, looks->GetOffPanelBackground(Rarity()));
  if (m_titleTextOutline) m_titleTextOutline->SetColor(looks->GetLabelColors(Rarity()));
  if (m_title) m_title->SetColor({1, 1, 1, 1});
  if (m_descriptionText) m_descriptionText->SetColor(looks->GetRaritySubtitleColor(Rarity()));
  UIUtils::SetMadlibArgs(m_descriptionText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(DescriptionOf(*a_item)), true);
  SpriteDisplayData::UpdateImage(m_panelGlowImage, tokens.GetShopBackground(Rarity()));
  if (m_burstImage) m_burstImage->SetColor(tokens.GetRarityColorTint(Rarity()));
  if (m_descriptionTextOutline) m_descriptionTextOutline->SetColor(tokens.GetTextOutlineColors(Rarity()));
  UIUtils::SetActive(m_viewButton, a_item->Type().Is(QorvCatalogBundleItem::StaticType()));
  m_updateTimeCR.Stop();
  m_updateTimeCR = Start(UpdateExpirationTimeCR());
}

// --- Remaining time ---

float ShopBundleItemEntry::SecondsToNextTime(TimeSpan a_remaining) {
  return a_remaining.Minutes() >= 2 ? static_cast<float>(a_remaining.Seconds() + 1) : 1;
}

Routine ShopBundleItemEntry::UpdateExpirationTimeCR() {
  if (!m_timerText) co_return;
  const Ref<QorvCatalogStoreItem> item(As<QorvCatalogStoreItem>(StoreItem()));
  if (!item || !item->Expiration()) UIUtils::SetMadlibArgs(m_timerText, "TIME", Value(std::string()), true);
  TimeSpan remaining;
  while (item && item->Expiration() && remaining >= TimeSpan()) {
    remaining = *item->Expiration() - DMOfferManager::CSRDMTimeAdjustment() - TimeUtility::Server();
    const TimeSpan shown = std::max(remaining, TimeSpan());
    UIUtils::SetMadlibArgs(m_timerText, "TIME", Value(LocSettings::Current().GetTimeString(shown)), true);
    co_await RealSeconds(SecondsToNextTime(remaining));
  }
  // Waits one frame, because QorvShopCategory may still be filling this card.
  co_await NextFrame();
  RemoveEntry();
}

// Restarts the countdown, which stops while an offer screen hides the shop.
void ShopBundleItemEntry::OnEnabled() {
  if (StoreItem() && !m_updateTimeCR.Running()) m_updateTimeCR = Start(UpdateExpirationTimeCR());
}

// --- Details ---

// Small cards do not show the description.
static void ShowDescription(const QorvStoreItem& a_item) {
  const auto withText = [](const std::string& a_text) {
    const auto block = New<MadlibBlock>();
    block->AddArg(LocSettings::GENERIC_MESSAGE_MADLIB, a_text);
    return block;
  };
  const Ref<LocalizationText> text(LocSettings::Current().GenericMessageText());
  QorvPlatformMessageBox* box =
      QorvPlatformMessageBox::QorvOK(text, text, nullptr, withText(a_item.Title()), withText(a_item.Description()));
  if (box) box->SetAllowBackButton(true);
}

void ShopBundleItemEntry::OnShowDetails() {
  if (LoginManager::ShuttingDown() || !StoreItem()) return;
  auto* offer = As<QorvCatalogBundleItem>(StoreItem());
  if (!offer) return ShowDescription(*StoreItem());
  QorvShopUI* shop = QorvShopUI::Instance();
  if (shop) shop->HideDidi(true);
  offer->ShowDMOffer(
      [self = Ref(this), shop = Ref<QorvShopUI>(shop)] {
        if (self && shop) shop->HideDidi(false);
      },
      true);
}

}  // namespace qorv
