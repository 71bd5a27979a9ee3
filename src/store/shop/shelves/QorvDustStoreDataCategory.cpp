/*
 * Fills the crystal and meteor shelves of the dust store with the player's daily offers and
 * requests new ones when the reset time has passed. The categories share one request and one
 * waiting list. The reply replaces the player's DustStoreData, then each waiting category picks
 * its template for the new level and announces the change through its next RequiresRefresh.
 * ShowSlots builds the items of both shelves by joining the player's slots with the templates and
 * price tables.
 */
#include "store/shop/shelves/QorvDustStoreDataCategory.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/DustStoreManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreDataCategory) {}
QORV_DESCRIBE(QorvDustStoreCrystalCategory) {}
QORV_DESCRIBE(QorvDustStoreMeteorCategory) {}

std::vector<Ref<QorvDustStoreDataCategory>> QorvDustStoreDataCategory::m_dustStoreCategories;
Ref<VTSRequest> QorvDustStoreDataCategory::s_request;

Ref<DustStoreData> QorvDustStoreDataCategory::Today() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->DustStoreData : nullptr;
}
// Also false while the player, the dust store data or the challenges are missing.
bool QorvDustStoreDataCategory::HasAccess() {
  const PlayerData* player = PlayerData::Current();
  return player && player->DustStoreData && player->Challenges && player->Challenges->CrystalAccessGranted();
}

// --- Daily refresh ---

// Returns a time in the past if the player has no offers yet.
static DateTime ResetTimeOf(const DustStoreData* a_data) {
  return a_data && a_data->m_dailyResetTime ? a_data->m_dailyResetTime->AsDateTime() : TimeUtility::EPOCH_START;
}
// Becomes negative once the reset is due. With a reset at 10:00 and a server time of 9:30, 30
// minutes remain.
TimeSpan QorvDustStoreDataCategory::TimeRemaining() const {
  return ResetTimeOf(Today().Get()) - TimeUtility::Server();
}

// This query also drives the refresh. Once the reset time has passed, it starts the request and
// returns false, and it stays false while waiting. After a successful reply it returns true.
bool QorvDustStoreDataCategory::RequiresRefresh() {
  if (m_isRefreshing) return false;
  if (ResetTimeOf(Today().Get()) < TimeUtility::Server()) {
    RefreshDustStoreData();
    return false;
  }
  // Clears the flag while reading it, so each refresh makes the shelf rebuild its items only once.
  return std::exchange(m_itemsRefreshed, false);
}

void QorvDustStoreDataCategory::RefreshDustStoreData() {
  // The first category sends the request and later ones only join it: if crystals start and
  // meteors follow, the list holds both and one reply serves them.
  m_isRefreshing = true;
  // If the request was canceled, for example because the account has changed, its callback is never called.
  if (!s_request || s_request->IsDone()) {
    // Drops categories still waiting for a canceled request. The current one is added below, after
    // the list has been cleared.
    m_dustStoreCategories.clear();
    s_request = ServerActionManager::SendVTSRequest("QorvStoreAPI/RequestDailyDustStoreRefresh", {},
                                                    &RefreshDustStoreDataResponse,
                                                    {.onFail = [] { RefreshDustStoreDataResponse(nullptr); }});
  }
  m_dustStoreCategories.push_back(Ref<QorvDustStoreDataCategory>(this));
}

// If the request failed, the categories stay empty until the shop is opened again.
void QorvDustStoreDataCategory::RefreshDustStoreDataResponse(const VTSRequest::Response* a_reply) {
  // Request and list are reset before anything can return early, so another category can start a
  // new request after a failure. Taking the list out also keeps the loop below unaffected if a
  // category registers again.
  s_request = nullptr;
  const auto waiting = std::exchange(m_dustStoreCategories, {});
  const auto data = a_reply && a_reply->StatusCode == 0 ? a_reply->Get<Ref<DustStoreData>>() : nullptr;
  PlayerData* player = PlayerData::Current();
  // The waiting categories are not notified here, so m_isRefreshing stays set and they send no
  // further requests.
  if (!data || !player) return;
  // Must come before the notifications, because the categories read their offers through Today().
  player->DustStoreData = data;
  for (const Ref<QorvDustStoreDataCategory>& category : waiting) category->OnRefreshSuccess(*data);
}

// Lets GetStoreItems show items again and makes the next RequiresRefresh report the change.
void QorvDustStoreDataCategory::OnRefreshSuccess(const DustStoreData& /*a_data*/) {
  m_isRefreshing = false;
  m_itemsRefreshed = true;
}

// --- Items ---

constexpr int c_lockedCards = 3;

// a_make creates the item for a slot. It returns null if there is no data for the goods.
template <class Item, class Category, class Slots, class Make>
void QorvDustStoreDataCategory::ShowSlots(std::vector<Ref<QorvStoreItem>>& a_fill, const Category& a_category,
                                          Slots DustStoreData::* a_slots, const Make& a_make) const {
  a_fill.clear();
  // The old offers are no longer valid while new ones are being requested, so the shelf stays
  // empty.
  if (IsRefreshing()) return;
  if (!MeetsRequirements()) {
    // Items made without arguments have no slot data and serve as locked cards.
    for (int i = 0; i < c_lockedCards; ++i) a_fill.push_back(New<Item>());
    return;
  }
  const Ref<DustStoreData> today = Today();
  // Today() must not be null from here on. a_slots selects the crystal or the meteor list of the
  // same data.
  const Slots& slots = (*today).*a_slots;
  // Template and player data may differ in length: with 6 slots in the template and 4 in the data,
  // only indexes 0 to 3 are read.
  const int32_t count = std::min(a_category->SlotCount(), static_cast<int32_t>(slots.size()));
  for (int32_t index = 0; index < count; ++index) {
    const auto& data = slots[static_cast<size_t>(index)];
    const auto* slot = a_category->GetSlotTemplate(index);
    const auto* option = slot && data ? slot->GetSlotOption(data->m_selectedOptionIndex) : nullptr;
    auto* prices = option ? DustStoreManager::Get().GetPriceTableTemplate(option->m_dustStorePriceTableID) : nullptr;
    // A gap in the data or templates hides this slot only. Past this line slot, data and option
    // are all set, since the price table was found through them.
    if (!prices) continue;
    // slotIndex is the position in the player's data, not in a_fill. If the middle one of three
    // slots is skipped, the items carry 0 and 2, and purchases still name the right slot.
    const DustStoreSlotItem::Terms terms{.slotIndex = index,
                                         .dailyPurchaseLimit = slot->m_dailyPurchaseLimit,
                                         .optionIndex = data->m_selectedOptionIndex,
                                         .resourceType = option->m_resourceType,
                                         .priceTable = Ref<DustStorePriceTableTemplate>(prices),
                                         .resetTime = ResetTimeOf(today.Get())};
    if (const Ref<Item> item = a_make(terms, data, *option)) a_fill.push_back(item);
  }
}

// --- QorvDustStoreCrystalCategory ---

static Ref<DustStoreCrystalCategoryTemplate> CrystalsOf(const DustStoreData* a_data) {
  return Ref<DustStoreCrystalCategoryTemplate>(
      a_data ? DustStoreManager::Get().GetCrystalCategoryTemplate(a_data->m_categoryTemplateLevel) : nullptr);
}

// Without player data the template stays null until OnRefreshSuccess supplies it.
QorvDustStoreCrystalCategory::QorvDustStoreCrystalCategory() : m_categoryTemplate(CrystalsOf(Today().Get())) {}
QorvDustStoreCrystalCategory::~QorvDustStoreCrystalCategory() = default;

std::string QorvDustStoreCrystalCategory::displayName() const {
  return New<LocalizationText>("DustStoreCrystal", "Title")->Text();
}

// The level of the category may change with the town level.
void QorvDustStoreCrystalCategory::OnRefreshSuccess(const DustStoreData& a_data) {
  // The template is exchanged before the base class marks the items as refreshed, so slots and
  // template belong to the same level.
  m_categoryTemplate = CrystalsOf(&a_data);
  Super::OnRefreshSuccess(a_data);
}

void QorvDustStoreCrystalCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  using Item = QorvDustStoreCrystalSlotItem;
  ShowSlots<Item>(a_fill, m_categoryTemplate, &DustStoreData::m_crystalSlotData,
                  [](const auto& a_terms, const auto& a_data, const DustStoreCrystalSlotOption& a_option) -> Ref<Item> {
                    const auto* generator = CrystalAttributeManager::Get().GetClientGenerator(a_option.m_generatorID);
                    // A null item makes ShowSlots skip the slot if its generator is unknown.
                    return generator ? New<Item>(a_terms, a_data, *generator) : nullptr;
                  });
}

// --- QorvDustStoreMeteorCategory ---

static Ref<DustStoreMeteorCategoryTemplate> MeteorsOf(const DustStoreData* a_data) {
  // Uses the same level as the crystals, but looks it up among the meteor templates.
  return Ref<DustStoreMeteorCategoryTemplate>(
      a_data ? DustStoreManager::Get().GetMeteorCategoryTemplate(a_data->m_categoryTemplateLevel) : nullptr);
}

QorvDustStoreMeteorCategory::QorvDustStoreMeteorCategory() : m_categoryTemplate(MeteorsOf(Today().Get())) {}
QorvDustStoreMeteorCategory::~QorvDustStoreMeteorCategory() = default;

std::string QorvDustStoreMeteorCategory::displayName() const {
  return New<LocalizationText>("DustStoreMeteor", "Title")->Text();
}

void QorvDustStoreMeteorCategory::OnRefreshSuccess(const DustStoreData& a_data) {
  // As with the crystals, the template must match the new data before the shelf is rebuilt.
  m_categoryTemplate = MeteorsOf(&a_data);
  Super::OnRefreshSuccess(a_data);
}

void QorvDustStoreMeteorCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  using Item = QorvDustStoreMeteorSlotItem;
  ShowSlots<Item>(a_fill, m_categoryTemplate, &DustStoreData::m_meteorSlotData,
                  [](const auto& a_terms, const auto& a_data, const DustStoreMeteorSlotOption& a_option) -> Ref<Item> {
                    // The goods of a meteor slot are a safe. If the option names one that
                    // SafeManager doesn't find, the slot is left out.
                    const Ref<SafeTemplate> safe(SafeManager::Find(a_option.m_safeID));
                    return safe ? New<Item>(a_terms, a_data, safe) : nullptr;
                  });
}

}  // namespace qorv
