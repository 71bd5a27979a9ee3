#include "ui/events/EventMarketItemEntry.h"

#include <algorithm>
#include <utility>

#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventMarketComponentInstance.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventRewards.h"
#include "ui/events/LiveEvents.h"
#include "ui/flow/CommonLooks.h"
#include "ui/safes/RewardToken.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeDetailsPopupUI.h"

namespace qorv {

using MsgType = HUDFloatyTxt::MsgType;

QORV_DESCRIBE(EventMarketItemEntry) {
  QORV_FIELDS(m_backgroundButton, m_background, m_gradientImage, m_titleText, m_amountText, m_portrait, m_soldOutGO,
              m_costGO, m_lockedGO, m_costIcon, m_cost, m_costTextOutline, m_cantAffordColor, m_cantAffordOutlineColor,
              m_cannotAffordLT, m_lockedLT, m_soldOutText, m_soldOutLT, m_soldOutTodayLT, m_uselessLT);
  QORV_METHODS(OnClicked, OnPurchaseButtonClicked);
}

LogSubSystem& EventMarketItemEntry::SubSys = LogSubSystem::Create("EventMarketItemEntry", LogLevel::All);

EventMarketItemEntry::EventMarketItemEntry() = default;
EventMarketItemEntry::~EventMarketItemEntry() = default;

void EventMarketItemEntry::OnCreated() {
  QorvEventData::OnDailyReset.AddWhileRunning(this, &EventMarketItemEntry::RefreshView);
}
void EventMarketItemEntry::Init(ActiveEventsUI* a_parentUI) {
  m_activeEventsUI = a_parentUI;
}
void EventMarketItemEntry::SetItemData(Ref<QorvEventMarketItemTemplate> a_item) {
  m_eventMarketItemData = std::move(a_item);
  RefreshView();
}
void EventMarketItemEntry::SetMarketComponentInstance(Ref<QorvEventMarketComponentInstance> a_market) {
  m_market = std::move(a_market);
}
QorvEventMarketComponentInstance* EventMarketItemEntry::MarketComponentInstance() const {
  const QorvEventData* record = m_market && m_market->m_instanceIdentifier ? LiveEvents::Record() : nullptr;
  auto* newest =
      record ? record->m_activeMarketContainer.Find(*m_market->m_instanceIdentifier, m_market->m_componentId) : nullptr;
  return newest ? newest : m_market.Get();
}
void EventMarketItemEntry::Clear() {
  m_eventMarketItemData = nullptr;
}
Ref<SafeTemplate> EventMarketItemEntry::Safe() const {
  return m_eventMarketItemData ? SafeManager::Find(m_eventMarketItemData->SafeID) : nullptr;
}

// --- Appearance ---

void EventMarketItemEntry::SetCurrencyIcon(int32_t a_tid) {
  m_currencySprite = a_tid;
  SpriteDisplayData::UpdateImage(m_costIcon, a_tid);
}
void EventMarketItemEntry::SetLockState(bool a_isUnlocked) {
  m_isUnlocked = a_isUnlocked;
  RefreshView();
}

bool EventMarketItemEntry::IsLimitReached() const {
  const QorvEventMarketComponentInstance* market = MarketComponentInstance();
  const int32_t limit = m_eventMarketItemData->Limit;
  const EventMarketPurchaseRecord* bought =
      market && limit >= 1 ? market->GetPurchaseRecord(m_eventMarketItemData->m_itemTemplateID) : nullptr;
  return bought && bought->m_purchaseCount >= limit;
}

// True if the safe contains only tokens that the player needs no more.
static bool HasOnlyUselessTokens(const SafeTemplate& a_safe) {
  const PlayerData* player = PlayerData::Current();
  const LootAmountsTemplate* amounts = SafeContents::AmountsOf(a_safe);
  if (!player || !player->Town || a_safe.LootTableIDs.empty()) return false;
  if (amounts && std::ranges::any_of(amounts->m_maxResources, [](int32_t a_amount) { return a_amount > 0; })) {
    return false;
  }
  return std::ranges::all_of(a_safe.LootTableIDs, [&](const Ref<SafeTemplate::LootEntry>& a_entry) {
    const RewardToken token(a_safe, *a_entry);
    const ITokenResourceObject* kind = token.unit.Get();
    if (!kind) kind = token.tower.Get();
    return kind && !LevelInfoManager::Get().NeedsTokens(*player->Town, *kind);
  });
}

// True if the item can be bought again before the event's grace period ends.
static bool ReturnsTomorrow(const QorvEventMarketItemTemplate& a_item,
                            const QorvEventMarketComponentInstance* a_market) {
  const QorvEventData* record = LiveEvents::Record();
  const QorvEventInstance* event = record && a_market ? record->FindEventInstance(*a_market) : nullptr;
  return a_item.LimitPeriodType == QorvEventMarketItemTemplate::PeriodType::Daily && event &&
         record->m_dailyResetTime < event->GMTGracePeriodEndTime;
}

bool EventMarketItemEntry::CanBuy(const QorvEventMarketComponentInstance& a_market,
                                  const QorvEventMarketItemTemplate& a_item) {
  const PlayerData* player = PlayerData::Current();
  const SafeTemplate* safe = SafeManager::Find(a_item.SafeID);
  return player && a_market.CanBuy(a_item, 1) &&
         a_item.IsUnlocked(player->Town.Get(), player->MapData.Get(), player->PvP.Get()) &&
         !(safe && HasOnlyUselessTokens(*safe));
}

void EventMarketItemEntry::RefreshView() {
  if (!m_eventMarketItemData) return;
  const QorvEventMarketItemTemplate& item = *m_eventMarketItemData;
  UIUtils::SetText(m_titleText, item.Name);
  UIUtils::SetMadlibArgs(m_cost, LocSettings::GENERIC_NUMBER_MADLIB, item.Cost, true);
  const Ref<SafeTemplate> safe = Safe();
  if (m_portrait && item.m_thumbnailTID != 0) {
    SpriteDisplayData::UpdateImage(m_portrait, item.m_thumbnailTID);
  } else if (m_portrait && safe) {
    SpriteDisplayData::UpdateImage(m_portrait, safe->GetIcon());
    m_rarity = safe->Rarity;
  }
  const int32_t amount = safe ? SafeContents::FixedAmount(*safe) : 0;
  LocSettings::Current().SetAsMultipleText(m_amountText, amount);
  UIUtils::SetActive(m_amountText, amount > 0);

  const TokenSettings& looks = GameSettings::Tokens();
  SpriteDisplayData::UpdateImage(m_background, looks.GetShopBackground(m_rarity));
  if (m_gradientImage) m_gradientImage->SetColor(looks.GetShopGradientColor(m_rarity));
  if (m_titleText) m_titleText->SetColor(looks.GetRarityColorTint(m_rarity));
  const QorvEventMarketComponentInstance* market = MarketComponentInstance();
  const bool isTooDear = market && market->CurrencyBalance < item.Cost;
  if (m_cost) m_cost->SetColor(isTooDear ? m_cantAffordColor : Color(1, 1, 1, 1));
  if (m_costTextOutline) {
    m_costTextOutline->SetColor(isTooDear ? m_cantAffordOutlineColor : looks.GetTextOutlineColors(m_rarity));
  }

  const bool isUseless = safe && HasOnlyUselessTokens(*safe);
  const bool isSoldOut = isUseless || IsLimitReached();
  const bool isBackTomorrow = ReturnsTomorrow(item, market);
  UIUtils::SetText(m_soldOutText, isUseless ? m_uselessLT : isBackTomorrow ? m_soldOutTodayLT : m_soldOutLT);
  if (Screens::Looks() && m_background) {
    const CommonLooks& common = *Screens::Looks();
    m_background->SetMaterial(isSoldOut ? common.GrayMaterial() : common.RecommendedMaterial());
  }
  UIUtils::SetInteractive(m_backgroundButton, !isSoldOut);
  UIUtils::SetActive(m_soldOutGO, isSoldOut);
  UIUtils::SetActive(m_costGO, !isSoldOut && m_isUnlocked);
  UIUtils::SetActive(m_lockedGO, !isSoldOut && !m_isUnlocked);
}

// --- Purchase ---

void EventMarketItemEntry::OnClicked() {
  del_OnDetailsShown.Raise(this);
}

// Town levels are the only requirements in the content.
static int32_t RequiredTownLevel(const QorvEventMarketItemTemplate& a_item) {
  int32_t level = 1;
  for (const auto& requirement : a_item.UnlockRequirements) level = std::max(level, requirement->m_value);
  return level;
}

void EventMarketItemEntry::OnPurchaseButtonClicked() {
  if (!m_eventMarketItemData) return;
  if (!m_isUnlocked) {
    const auto level = New<MadlibBlock>();
    level->AddArg("NUM", RequiredTownLevel(*m_eventMarketItemData));
    HUDFloatyTxt::EmitFloatyTextFromObject(m_lockedLT, &Owner(), {}, 2, MsgType::GENERIC_LIMITER, level);
  } else if (m_eventMarketItemData->SafeID < 1) {
    PurchaseItem();
  } else {
    ShowMeteorBuyDetails();
  }
}

void EventMarketItemEntry::ShowMeteorBuyDetails() {
  const Ref<SafeTemplate> safe = Safe();
  const Ref<LootAmountsTemplate> amounts = safe ? SafeContents::AmountsOf(*safe) : nullptr;
  if (!amounts || SafeContents(*safe, *amounts).total < 1) return PurchaseItem();
  const CrystalInventory* crystals = CrystalServices::Inventory();
  if (amounts->m_crystals > 0 && crystals && crystals->IsBeyondCapacity()) {
    HUDFloatyTxt::EmitFloatyTextFromObject(LocSettings::Current().ArtifactInventoryFull(), &Owner(), {}, 2,
                                           MsgType::GENERIC_LIMITER);
    return;
  }
  auto* details = UIManager::Get().OpenUI<SafeDetailsShopPopupUI>(GameSettings::Screens().SafeDetailsShopPopupTID());
  if (!details) return;
  const Ref<Self> self = this;  // the events screen may be closed while the popup is open
  details->InitFromShop(
      *safe, *amounts, Enums::RTYPE::NONE, m_eventMarketItemData->Cost,
      [self] {
        if (self) self->PurchaseItem();
      },
      [self] {
        if (self) self->CancelPurchaseFromDetails();
      });
  details->UpdatePurchaseButtonImage(m_currencySprite);
  details->Owner().MoveLast();
}

void EventMarketItemEntry::CancelPurchaseFromDetails() {
  UIManager::Get().CloseUI(GameSettings::Screens().SafeDetailsShopPopupTID(), false);
}

static void ShowCannotAfford(const Ref<LocalizationText>& a_message, const QorvEventMarketComponentInstance& a_market) {
  const QorvEventMarketComponentTemplate* content = a_market.Template();
  const auto currency = New<MadlibBlock>();
  currency->AddArg("NAME", content && content->CurrencyName ? content->CurrencyName->Text() : "");
  HUDFloatyTxt::EmitCenteredFloatyText(a_message, 2, MsgType::GENERIC_LIMITER, currency);
}

void EventMarketItemEntry::PurchaseItem() {
  QorvEventMarketComponentInstance* market = MarketComponentInstance();
  if (!market || !m_eventMarketItemData) return;
  if (market->CurrencyBalance < m_eventMarketItemData->Cost) return ShowCannotAfford(m_cannotAffordLT, *market);
  UIUtils::SetInteractive(m_backgroundButton, false);
  const auto onAnswer = [self = Ref(this), safe = Safe(), from = PlaceOfPrice(),
                         sign = LoadingPopupUI::ShowWhileHeld()](bool, const Ref<LootTableRewards>& a_rewards) {
    LoadingPopupUI::HideLoadingPopup();
    if (!self) {  // the screen was closed, but the rewards must be shown
      EventRewards::Show(a_rewards, safe, from, nullptr);
      return;
    }
    if (self->m_activeEventsUI) {
      self->m_activeEventsUI->UpdateShopResourceBar(self->MarketComponentInstance(), false);
    }
    self->ProcessCollectedLootTableRewards(a_rewards);
    self->RefreshView();
  };
  market->RequestPurchaseItem(m_eventMarketItemData->m_itemTemplateID, 1, onAnswer);
}

Vector3 EventMarketItemEntry::PlaceOfPrice() const {
  return m_costIcon ? m_costIcon->Owner().Position() : m_cost ? m_cost->Owner().Position() : Owner().Position();
}

bool EventMarketItemEntry::ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards) {
  return EventRewards::Show(a_rewards, Safe(), PlaceOfPrice(), &Owner(), [screen = m_activeEventsUI](bool a_isOpened) {
    if (screen) screen->ShowUI(!a_isOpened);
  });
}

}  // namespace qorv
