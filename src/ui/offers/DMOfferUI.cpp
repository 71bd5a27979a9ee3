#include "ui/offers/DMOfferUI.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Particles.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "services/login/LoginManager.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"
#include "store/offers/QorvDMPurchaseProcess.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/widgets/MoveToPopup.h"
#include "ui/widgets/TimedObject.h"

namespace qorv {

QORV_DESCRIBE(DMOfferUI) {
  QORV_FIELDS(m_animator, m_expireTimeText, m_closeButton, m_displayFXParent, m_revealFXParent);
  type.Method("ForceCloseUI", &Self::ForceCloseUI).With(New<AwaitedCall>());
  QORV_METHODS(ShowMailbox);
}

LogSubSystem& DMOfferUI::SubSys = LogSubSystem::Create("DMOfferUI", LogLevel::All);
Event<bool, bool> DMOfferUI::OnOpened;
int32_t DMOfferUI::s_instancesOpen = 0;

DMOfferUI::DMOfferUI() = default;
DMOfferUI::~DMOfferUI() = default;

// --- Lifecycle ---

static LoginManager* Login() {
  return LoginManager::HasInstance() && !LoginManager::ShuttingDown() ? LoginManager::Instance() : nullptr;
}

void DMOfferUI::OnCreated() {
  if (LoginManager* login = Login()) login->EnterVersionCriticalSection(Owner().Id());
  ++s_instancesOpen;
  DMOfferUISingle::OnCollectItems.Add(this, &DMOfferUI::OnCollectItems);
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->CloseUI(false);
  OnOpened.Raise(true, false);
  m_dmSettings = DMOfferSettings::Current();
  const PlayerData* player = PlayerData::Current();
  const bool isOn = player && player->SystemStatus && player->SystemStatus->m_dmOffersEnabled;
  if (!isOn) Destroy(&Owner());
}

void DMOfferUI::OnDestroyed() {
  if (LoginManager* login = Login()) login->ExitVersionCriticalSection(Owner().Id());
  if (!m_openedFromShop && UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->CleanUp();
  m_timerUpdateCR.Stop();
  OnOpened.Raise(false, m_purchased);
  --s_instancesOpen;
}

void DMOfferUI::Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback, bool a_openedFromShop) {
  m_dmOfferGroup = &a_group;
  m_closedCallback = std::move(a_closedCallback);
  m_openedFromShop = a_openedFromShop;
  m_timerUpdateCR.Stop();
  m_timerUpdateCR = Start(UpdateExpireTimeCR());
  if (UIManager* screens = UIManager::Instance()) screens->CloseUI(GameSettings::Screens().MailboxUITID());
}

// --- Remaining time ---

static TimeSpan TimeUntilUpdate(TimeSpan a_left) {
  const auto seconds = static_cast<int64_t>(a_left.TotalSeconds());
  return TimeSpan::FromSeconds(a_left.TotalSeconds() <= 60 ? 1 : static_cast<double>(seconds % 60 + 1));
}

Routine DMOfferUI::UpdateExpireTimeCR() {
  if (m_dmOfferGroup->DMOffers().empty()) co_return;
  const auto offer = New<QorvCatalogStoreItem>(m_dmOfferGroup->DMOffers().front(), false);
  const DateTime end = offer->Expiration().value_or(DateTime());
  const TimeSpan shift = DMOfferManager::CSRDMTimeAdjustment();
  TimeSpan left = end - TimeUtility::Server() - shift;
  while (left > TimeSpan() && m_expireTimeText) {
    UIUtils::SetMadlibArgs(m_expireTimeText, "TIME", LocSettings::Current().GetTimeString(left), true);
    co_await RealSeconds(TimeUntilUpdate(left).TotalSeconds());
    left = end - TimeUtility::Server() - shift;
  }
  co_await While([this] { return m_purchasing || m_viewingDetailOffer; });
  if (m_purchased || left > TimeSpan()) co_return;
  AnimateClose();
  CloseShop();
}

// --- Purchase ---

// A new catalog may have changed the price or the goods since the offer was opened. Prices in real money are displayed
// by the device's store as well.
static bool HasChanged(const Item& a_offer) {
  const Item* current = Catalog::Get().GetItem(a_offer.sku);
  if (!current) return false;
  const bool isReal = current->currency == TenderType::Real && a_offer.currency == TenderType::Real;
  const bool isSamePrice = isReal || (current->currencyType == a_offer.currencyType && current->sale == a_offer.sale);
  return !isSamePrice ||
         !std::ranges::equal(current->products, a_offer.products, [](const Product& a, const Product& a_other) {
           return a.itemId == a_other.itemId && a.quantity == a_other.quantity;
         });
}

void DMOfferUI::BuyOffer(QorvCatalogStoreItem& a_storeItem, std::function<void(bool)> a_buyCallback) {
  m_purchasing = true;
  const bool isEnabled = DMOfferManager::Get().DMOfferEnabled(*m_dmOfferGroup);
  if (!isEnabled || HasChanged(*a_storeItem.CatalogItem())) {
    QorvPlatformMessageBox::QorvOK(isEnabled ? New<LocalizationText>("Store", "Changed")
                                             : Ref<LocalizationText>(m_dmSettings->DMOffersDisabled()));
    DMOfferUISingle::OnCollectItems.Raise();  // closes all offer screens, because they show the former offers
    return;
  }
  // If the game ends during the payment, the server must already know that the player has seen this offer.
  ServerActionManager::PushActionsToVTSImmediately();
  QorvStoreManager::Get().ProcessQueue().EnqueueProcess(
      New<QorvDMPurchaseProcess>(Ref(&a_storeItem), this, std::move(a_buyCallback)));
}

// --- Closing ---

void DMOfferUI::CloseShop() {
  if (QorvShopUI* shop = QorvShopUI::Instance()) shop->CloseUI(false);
}

// Ignored during a purchase, because its result is displayed on this screen.
void DMOfferUI::BackButtonClicked() {
  if (!m_purchasing) AnimateClose();
}

void DMOfferUI::BeginClose() {
  OnOpened.Raise(false, m_purchased);
}

void DMOfferUI::PutArmyButtonBack() {
  const TownHUDUI* town = TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
  FadeGroup* button = town && town->LibraryButton() ? town->LibraryButton()->Get<FadeGroup>() : nullptr;
  if (button) MoveToPopup::Remove(button, false);
}

void DMOfferUI::MoveGoodsToMailbox() {
  const PlayerData* player = PlayerData::Current();
  if (player && player->Info->PurchaseStorage) player->Info->PurchaseStorage->AddNewItemsToMailbox();
  if (TownHUDUI::HasInstance()) TownHUDUI::Instance()->SetDMOfferNotif();
}

void DMOfferUI::ForceCloseUI() {
  const Ref<DMOfferUI> self(this);
  PutArmyButtonBack();
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance()) {
    m_openedFromShop ? stage->ShowDidi(true, 0, s_instancesOpen < 2, s_instancesOpen > 1)
                     : stage->ShowDidi(false, 0, false, false);
  }
  if (m_closedCallback) m_closedCallback();
  Destroy(&Owner());
}

bool DMOfferUI::IsPurchasing() {
  return std::ranges::any_of(Scenes::All<DMOfferUI>(), &DMOfferUI::m_purchasing);
}

bool DMOfferUI::CloseAllForShop() {
  const auto open = Scenes::All<DMOfferUI>();
  const bool isBought = std::ranges::any_of(open, &DMOfferUI::m_purchased);
  if (isBought) MoveGoodsToMailbox();
  const std::vector<Ref<DMOfferUI>> screens(open.begin(), open.end());
  for (const Ref<DMOfferUI>& screen : screens) {
    if (!screen) continue;
    screen->m_openedFromShop = true;
    screen->ForceCloseUI();
  }
  return isBought;
}

void DMOfferUI::ShowMailbox() {
  UIManager* screens = UIManager::Instance();
  UIPrefab* mailbox = screens ? screens->OpenUI(GameSettings::Screens().MailboxUITID()) : nullptr;
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (mailbox && canvas) mailbox->Owner().SetParent(&canvas->OffsetTransform()->Owner(), Keep::Local);
  CloseShop();
}

// --- Effects ---

void DMOfferUI::EnableFX(bool a_enable, Enums::RARITY a_rarity) {
  const auto make = [](Ref<SceneObject>& a_fx, int32_t a_tid, const Ref<SceneObject>& a_parent) {
    if (!a_fx && a_parent && a_tid != 0) {
      a_fx = AssetCacher::Get().InstantiateSceneObject(a_tid, a_parent.Get());
    }
  };
  make(m_displayFX, m_dmSettings->GetFXObjects(a_rarity), m_displayFXParent);
  make(m_revealFX, m_dmSettings->GetRevealFX(a_rarity), m_revealFXParent);
  UIUtils::SetActive(m_displayFX, a_enable);
  UIUtils::SetActive(m_revealFX, a_enable);
}

void DMOfferUI::MoveFXToNewParent(SceneObject* a_fx, Enums::RARITY a_rarity) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const int32_t tid = GameSettings::Screens().TimedObjectTID();
  auto* holder = a_fx && canvas && tid != 0 ? AssetCacher::Get().InstantiateComponent<TimedObject>(tid) : nullptr;
  if (!holder) return;
  holder->Owner().SetParent(canvas->FullScreenTransform(), Keep::Local);
  holder->Owner().MoveFirst();  // behind all screens
  constexpr float c_longestLife = 2;
  for (Particles* source : a_fx->GetAllInChildren<Particles>(true)) {
    source->looping = false;
    source->rate = 0;
    source->startLifeMin = std::min(source->startLifeMin, c_longestLife);
    source->startLifeMax = std::min(source->startLifeMax, c_longestLife);
    source->colorOverLife = m_dmSettings->GetFadeFXGradient(a_rarity);
  }
  holder->Init(m_dmSettings->FXFadeDuration());
  a_fx->SetParent(&holder->Owner(), Keep::Local);
}

// --- Portrait ---

Routine DMOfferUI::LoadDidiCR(Ref<Visual> a_portrait) {
  if (!a_portrait) co_return;
  co_await While(
      [] { return UIRenderTextureCamera::HasInstance() && !UIRenderTextureCamera::Instance()->DidiLoaded(); });
  co_await NextFrame();
  if (a_portrait) a_portrait->SetColor({1, 1, 1, 1});
}

template <class Template, class... Options>
static Routine LoadModelCR(Ref<Template> a_model, Ref<Visual> a_portrait, Options... a_options) {
  if (!a_portrait) co_return;
  UIUtils::SetActive(a_portrait, false);
  co_await NextFrame();
  if (!a_portrait) co_return;
  UIUtils::SetActive(a_portrait, true);
  a_portrait->SetColor({1, 1, 1, 1});
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance())
    stage->SetupUnitView(a_model.Get(), a_options...);
}
Routine DMOfferUI::Load3DModelCR(Ref<UnitTemplate> a_unit, Ref<Visual> a_portrait) {
  return LoadModelCR(std::move(a_unit), std::move(a_portrait), false, false, false);
}
Routine DMOfferUI::Load3DModelCR(Ref<BuildingTemplate> a_building, Ref<Visual> a_portrait) {
  return LoadModelCR(std::move(a_building), std::move(a_portrait), false, false);
}

}  // namespace qorv
