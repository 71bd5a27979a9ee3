#include "store/offers/DMOfferManager.h"

#include <algorithm>

#include "analytics/marketing/QSMarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "services/login/LoginManager.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/offers/InterstitialManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/ClickBlock.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(DMOfferManager) {}

LogSubSystem& DMOfferManager::SubSys = LogSubSystem::Create("DMOfferManager", LogLevel::All);
Event<> DMOfferManager::OnOffersAdded;

DMOfferManager::DMOfferManager() = default;
DMOfferManager::~DMOfferManager() = default;

void DMOfferManager::OnCreated() {
  MonoSingleton::OnCreated();
  InterstitialManager::OnStorePurchase.Add(this, &DMOfferManager::OnStorePurchase);
  Account::OnChanged.Add(this, &DMOfferManager::ForgetOffers);
  m_hasUnviewedDMOffers = Preferences::Has(HAS_UNVIEWED_DMS_KEY);
}

// --- Finding offers in the catalog ---

void DMOfferManager::CheckAndShowDMOffers() {
  if (!PlayerData::Current() || m_isBuilding) return;  // listeners of OnOffersAdded may call this function again
  m_isBuilding = true;
  BuildGroups();
  m_isBuilding = false;
  if (!m_presentation.Running()) m_presentation = Start(PresentCR());
}

void DMOfferManager::BuildGroups() {
  PlayerInfoData& player = *PlayerData::Current()->Info;
  const std::vector<Ref<Item>> items = Catalog::Get().GetAllItems("");
  bool hasChanged = false;
  for (const Ref<Item>& item : items) {
    const bool isOffered = item->availability() == Item::Availability::Available && !IsItemExpired(*item);
    if (item->publicRelId.empty() || !isOffered) continue;
    const bool isSeen = std::ranges::count(player.ViewedDMOffers, item->sku) > 0;
    const bool isNew = !isSeen && !CSRDisableDMOffers;
    hasChanged = hasChanged || !isSeen;
    if (!isSeen) player.AddViewedDMOffer(item->sku);
    if (isNew) SetHasUnviewedDMOffers(true);
    if (item->expireTime.empty()) continue;
    AddToGroup(m_allDMOfferGroups, item);
    if (isNew) AddToGroup(m_unseenDMOfferGroups, item);
  }
  Guarded(this, "a listener of OnOffersAdded", [] { OnOffersAdded.Raise(); });

  // If the catalog is empty, it could not be loaded. Keep the list of seen offers.
  const std::vector<std::string> seen = items.empty() ? std::vector<std::string>() : player.ViewedDMOffers;
  for (const std::string& sku : seen) {
    if (std::ranges::any_of(items, [&](const Ref<Item>& a_item) { return a_item->sku == sku; })) continue;
    player.RemoveViewedDMOffer(sku);
    hasChanged = true;
  }
  if (hasChanged) player.SaveViewedDMOffers();
  if (player.OfferPurchaseData) player.RemoveOldPurchasedDMOffers();
}

void DMOfferManager::ForgetOffers() {
  m_unseenDMOfferGroups.clear();
  m_allDMOfferGroups.clear();
  m_viewedPreBoosterGroups.clear();
  SetHasUnviewedDMOffers(false);
}

void DMOfferManager::AddToGroup(Groups& a_groups, const Ref<Item>& a_item) {
  const std::string id = DMOfferGroup::GetGroupID(*a_item).value_or("");
  const auto found = std::ranges::find_if(a_groups, [&](const Ref<DMOfferGroup>& a_group) {
    return id.empty() ? a_group->ContainsSKU(a_item->sku) : a_group->GroupId() == id;
  });
  const Ref<DMOfferGroup> group = found == a_groups.end() ? New<DMOfferGroup>(id) : *found;
  group->AddDMOffer(a_item);
  if (found == a_groups.end()) a_groups.push_back(group);
}

void DMOfferManager::SetHasUnviewedDMOffers(bool a_has) {
  const bool isKept = Preferences::Has(HAS_UNVIEWED_DMS_KEY);
  if (a_has && !isKept) Preferences::Set(HAS_UNVIEWED_DMS_KEY, 1);
  if (!a_has && isKept) Preferences::Delete(HAS_UNVIEWED_DMS_KEY);
  m_hasUnviewedDMOffers = a_has;
}

// --- Queries ---

static DMOfferGroup* FindWithSKU(const DMOfferManager::Groups& a_groups, const std::string& a_sku) {
  const auto found = std::ranges::find_if(a_groups, [&](const auto& a_group) { return a_group->ContainsSKU(a_sku); });
  return found == a_groups.end() ? nullptr : found->Get();
}

bool DMOfferManager::HasOffers() const {
  return std::ranges::any_of(m_allDMOfferGroups, [](const Ref<DMOfferGroup>& a_group) {
    return !a_group->IsExpired() && !a_group->ContainsPurchasedOffer();
  });
}
bool DMOfferManager::ContainsOffer(const std::string& a_sku) const {
  return FindWithSKU(m_allDMOfferGroups, a_sku) != nullptr;
}
bool DMOfferManager::ContainsUnseenOffer(const std::string& a_sku) const {
  return FindWithSKU(m_unseenDMOfferGroups, a_sku) != nullptr;
}

DMOfferGroup* DMOfferManager::GetOfferGroupFromItem(const Item& a_item) {
  if (m_allDMOfferGroups.empty()) CheckAndShowDMOffers();
  return FindWithSKU(m_allDMOfferGroups, a_item.sku);
}
bool DMOfferManager::DMOfferEnabled(const DMOfferGroup& a_group) const {
  const PlayerData* player = PlayerData::Current();
  const SystemStatus* status = player ? player->SystemStatus.Get() : nullptr;
  return status && status->m_dmOffersEnabled && status->IsDMGroupEnabled(a_group.OfferGroupType());
}

bool DMOfferManager::IsPurchasedItem(const Item& a_item) {
  const DMOfferGroup* group = GetOfferGroupFromItem(a_item);
  return group && group->ContainsPurchasedOffer();
}
void DMOfferManager::ItemPurchased(const Item& a_item) {
  const PlayerData* player = PlayerData::Current();
  if (DMOfferGroup* group = FindWithSKU(m_allDMOfferGroups, a_item.sku)) {
    group->ItemPurchased(a_item);
  } else if (a_item.offer && player) {  // a purchase resumed at start-up, before the groups were created
    player->Info->AddPurchasedDMOffer(a_item.sku, a_item.expireTime, true);
  }
  if (TownHUDUI::HasInstance()) TownHUDUI::Instance()->SetDMOfferNotif();
}

// --- Showing offers ---

bool DMOfferManager::IsHomeOrOnMap() {
  const TownClientManager* towns = TownClientManager::Instance();
  const InputManager* input = InputManager::Instance();
  const auto* bar = WorldRegionTownNameHUDUI::HasInstance() ? WorldRegionTownNameHUDUI::Instance() : nullptr;
  const TownNameAndLevel* nameplate = bar ? bar->TownNameplate().Get() : nullptr;
  const bool isHome = towns && towns->TownMode() == TownMode::Home && !(input && input->InMoveMode) &&
                      !(nameplate && (nameplate->TownLevelUpShowing() || nameplate->LevelupSummary())) &&
                      !SafeOpenUI::IsOpen();
  return isHome || (WorldMapClientManager::HasInstance() && WorldMapClientManager::Instance()->MapIsOpen());
}

bool DMOfferManager::CanShowOffers() {
  if (Screens::IsPlayerBusy()) return false;
  if (MailboxPanel::Instance() || FullScreenUI::FullScreenUIShowing()) return false;
  if (Screens::IsAnyOpen()) return false;  // the offer could open behind it, or interrupt the player's typing
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (OpenMeteorUI::IsOpen()) return false;  // closing OpenMeteorUI may show an offer
  // An offer would remove the portrait and the name plate from the details of a unit.
  if (canvas && canvas->Owner().GetInChildren<OverlayResources>()) return false;
  if (!TutorialManager::IsTrained() || TutorialManager::ActiveTutorial()) return false;
  if (UIManager::Get().IsOpen(IdOfScreen(&QorvUISettings::EventsTieredSpenderPopupUITID))) return false;
  if (DMOfferUI::InstanceOpen() || CSRDisableDMOffers || !IsHomeOrOnMap()) return false;
  return !LoginManager::ShuttingDown() && LoginManager::HasInstance() && !LoginManager::Instance()->IsClientOutOfDate();
}

// Ignores taps during an offer's first second, because they were not meant for it. Ends earlier if the offer closes: an
// offer that has expired before it could be shown closes immediately.
static Routine BlockClicksCR() {
  const ClickBlock block = ClickBlock::Begin();
  const double end = Clock::Game() + 1;
  const auto isNew = [end] { return DMOfferUI::InstanceOpen() && Clock::Game() < end; };
  co_await While(isNew);
}

Routine DMOfferManager::PresentCR() {
  bool hasShown = false;
  while (!m_unseenDMOfferGroups.empty()) {
    if (CanShowOffers() && ShowNextOffer()) {
      hasShown = true;
      Start(BlockClicksCR());
    }
    co_await Seconds(1);
  }
  m_presentation = {};
  TownHUDUI* town = hasShown && TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
  if (town) town->SetDMOfferNotif();
}

// Offers that were bought or are disabled stay in the list, because they may be enabled again.
bool DMOfferManager::ShowNextOffer() {
  const auto next = std::ranges::find_if(m_unseenDMOfferGroups, [this](const Ref<DMOfferGroup>& a_group) {
    return !a_group->ContainsPurchasedOffer() && DMOfferEnabled(*a_group);
  });
  if (next == m_unseenDMOfferGroups.end()) return false;
  const Ref<DMOfferGroup> group = *next;
  m_unseenDMOfferGroups.erase(next);  // remove it first, so that an offer that cannot be shown is not tried again
  if (const Ref<DMOfferUI> offer = CreateAndDisplayOffer(*group, nullptr, false, true)) offer->YieldToTutorials();
  return DMOfferUI::InstanceOpen();
}

void DMOfferManager::CreateAndDisplayOffer(const Item& a_item, std::function<void()> a_onOfferClosed,
                                           bool a_openedFromShop, bool a_buyState) {
  Ref<DMOfferGroup> group(GetOfferGroupFromItem(a_item));
  if (!group) {
    CheckAndShowDMOffers();
    group = GetOfferGroupFromItem(a_item);
  }
  if (!group || group->ContainsPurchasedOffer() || group->IsExpired()) return;
  CreateAndDisplayOffer(*group, std::move(a_onOfferClosed), a_openedFromShop, a_buyState);
}

Ref<DMOfferUI> DMOfferManager::CreateAndDisplayOffer(DMOfferGroup& a_group, std::function<void()> a_onOfferClosed,
                                                     bool a_openedFromShop, bool a_buyState) {
  a_group.Refresh();
  const Ref<DMOfferSettings> settings = DMOfferSettings::Current();
  const auto screenOf = [own = a_group.GetUIPrefabTID()](int32_t a_default) { return own ? own : a_default; };
  Ref<DMOfferUI> screen;
  const auto type = a_group.OfferGroupType();
  if (type == DMOfferGroupType::Single || type == DMOfferGroupType::Random) {
    const Ref<DMOfferUISingle> single(
        AssetCacher::Get().InstantiateComponent<DMOfferUISingle>(screenOf(settings->DMOfferSingleTID())));
    if (!single) return nullptr;
    screen = single;
    single->Init(a_group, std::move(a_onOfferClosed), nullptr, a_openedFromShop, a_buyState);
  } else if (type == DMOfferGroupType::Multiple || type == DMOfferGroupType::AlaCarte) {
    const bool isMultiple = type == DMOfferGroupType::Multiple;
    const int32_t tid = screenOf(isMultiple ? settings->DMOfferMultiUITID() : settings->DMOfferAlacarteUITID());
    const Ref<DMOfferUI> several(AssetCacher::Get().InstantiateComponent<DMOfferUI>(tid));
    if (!several) return nullptr;
    screen = several;
    several->Init(a_group, std::move(a_onOfferClosed), a_openedFromShop);
  }
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (screen && canvas) screen->Owner().SetParent(&canvas->OffsetTransform()->Owner(), Keep::Local);
  return screen;
}

// --- Purchases on web pages ---

// The marketing manager calls a_continue.
void DMOfferManager::OnStorePurchase(const Purchasing::Response* a_response,
                                     const std::function<void()>& /*a_continue*/) {
  if (a_response && a_response->Item && a_response->State == Purchasing::State::Completed) {
    for (const Ref<DMOfferGroup>& group : m_allDMOfferGroups) group->ItemPurchased(*a_response->Item);
    if (const PlayerData* player = PlayerData::Current()) {
      player->Info->AddPurchasedDMOffer(a_response->Item->sku, a_response->Item->expireTime, true);
    }
  }
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->UpdateCatalog();
}

// --- Boosters ---

static std::string IdOf(const DMOfferGroup& a_group) {
  return DMOfferGroup::GetGroupID(*a_group.DMOffers().front()).value_or("");
}

std::string DMOfferManager::GetUnviewedOfferId() const {
  for (const Ref<DMOfferGroup>& group : m_unseenDMOfferGroups) {
    const std::string id = IdOf(*group);
    const bool isAnnounced = std::ranges::count(m_viewedPreBoosterGroups, group) > 0;
    if (!id.empty() && DMBoosterManager::Get().GetBoosterFromOfferId(id) && !isAnnounced) return id;
  }
  return {};
}

void DMOfferManager::AddViewedPreBoosterGroup(const std::string& a_offerId) {
  const auto found = std::ranges::find_if(m_unseenDMOfferGroups, [&](const auto& a) { return IdOf(*a) == a_offerId; });
  if (!a_offerId.empty() && found != m_unseenDMOfferGroups.end()) m_viewedPreBoosterGroups.push_back(*found);
}

// --- Expiration ---

double DMOfferManager::CalculateTimeRemaining(const std::string& a_expireTime) {
  if (a_expireTime.empty()) return 0;
  double end = 0;
  TryParse(a_expireTime, end);  // 0 if the text is not a number, so the offer has expired
  return (end - (Clock::Utc() - DateTime::FromUnixMilliseconds(0.0)).TotalMilliseconds()) / 1000;
}
bool DMOfferManager::IsItemExpired(const Item& a_item) {
  return !a_item.expireTime.empty() && CalculateTimeRemaining(a_item.expireTime) <= 0;
}

// --- Console ---

TimeSpan DMOfferManager::CSRDMTimeAdjustment() {
  return QorvSimClient::CSREnabled() ? sm_csrDMTimeAdjustment : TimeSpan();
}
void DMOfferManager::SetCSRDMTimeAdjustment(TimeSpan a_more) {
  sm_csrDMTimeAdjustment += a_more;
}
void DMOfferManager::CSRMarkOffersUnpurchased() {
  for (const Groups* groups : {&m_allDMOfferGroups, &m_unseenDMOfferGroups}) {
    for (const Ref<DMOfferGroup>& group : *groups) group->CSRMarkUnpurchased();
  }
}

}  // namespace qorv
