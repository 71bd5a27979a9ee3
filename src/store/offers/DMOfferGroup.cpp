#include "store/offers/DMOfferGroup.h"

#include <algorithm>
#include <limits>

#include "foundation/math/Chance.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"

namespace qorv {

QORV_DESCRIBE(DMOfferGroup) {}

DMOfferGroup::DMOfferGroup(std::string a_groupId) : m_groupId(std::move(a_groupId)) {}

DMOfferGroup::~DMOfferGroup() = default;

// --- Tags ---

std::optional<std::string> DMOfferGroup::GetTag(const Item* a_item, std::string_view a_prefix) {
  if (!a_item) return std::nullopt;
  const auto found =
      std::ranges::find_if(a_item->tags, [&](const std::string& a_tag) { return a_tag.starts_with(a_prefix); });
  if (found == a_item->tags.end()) return std::nullopt;
  std::string value = *found;
  for (size_t at; (at = value.find(a_prefix)) != std::string::npos;) value.erase(at, a_prefix.size());
  return value;
}

DMOfferGroup::GroupType DMOfferGroup::GetGroupType(const Item& a_item) {
  const std::string name = GetTag(&a_item, GROUP_TYPE_TAG).value_or("");
  if (const EnumMember* type = TypeOf<GroupType>().FindMember(name, true)) return static_cast<GroupType>(type->value);
  int32_t number = 0;
  return TryParse(name, number) ? static_cast<GroupType>(number) : GroupType::Single;
}

static int32_t NumberOf(const std::optional<std::string>& a_tag, int32_t a_default) {
  if (!a_tag || a_tag->empty()) return a_default;
  int32_t number = 0;
  TryParse(*a_tag, number);  // 0 if the tag is not a number
  return number;
}

std::optional<std::string> DMOfferGroup::GetGroupID(const Item& a_item) {
  return GetTag(&a_item, GROUP_ID_TAG);
}
int32_t DMOfferGroup::GetWeight(const Item& a_item) {
  return NumberOf(GetTag(&a_item, WEIGHT_TAG), 1);
}
int32_t DMOfferGroup::GetUITID(const Item& a_item) {
  return NumberOf(GetTag(&a_item, UI_TID_TAG), 0);
}
std::string DMOfferGroup::GetCombo(const Item& a_item) {
  return GetTag(&a_item, COMBO_TAG).value_or("");
}
std::optional<std::string> DMOfferGroup::GetUIStickerKey(const Item& a_item) {
  return GetTag(&a_item, UI_STICKER_TAG);
}

// --- Group ---

DMOfferGroup::GroupType DMOfferGroup::OfferGroupType() const {
  if (m_offerType == GroupType::Invalid && !m_dmOffers.empty()) m_offerType = GetGroupType(*m_dmOffers.front());
  return m_offerType;
}

void DMOfferGroup::AddDMOffer(const Ref<Item>& a_item) {
  if (!a_item) return;
  std::erase_if(m_dmOffers, [&](const Ref<Item>& a_offer) { return a_offer->sku == a_item->sku; });
  m_dmOffers.push_back(a_item);
}

void DMOfferGroup::Refresh() {
  for (Ref<Item>& offer : m_dmOffers) {
    if (Item* current = Catalog::Get().GetItem(offer->sku)) offer = Ref<Item>(current);
  }
}

Item* DMOfferGroup::GetItemWithSKU(const std::string& a_sku) const {
  const auto found = std::ranges::find_if(m_dmOffers, [&](const Ref<Item>& a_offer) { return a_offer->sku == a_sku; });
  return found == m_dmOffers.end() ? nullptr : found->Get();
}

int32_t DMOfferGroup::GetUIPrefabTID() const {
  for (const Ref<Item>& offer : m_dmOffers) {
    if (const int32_t tid = GetUITID(*offer)) return tid;
  }
  return 0;
}

LocalizationText* DMOfferGroup::GetCustomTitle() const {
  const Ref<DMOfferSettings> settings = DMOfferSettings::Current();
  for (const Ref<Item>& offer : m_dmOffers) {
    if (LocalizationText* title = settings->GetDMOfferTitleFromSku(offer->sku)) return title;
  }
  return nullptr;
}

Item* DMOfferGroup::GetLowestExpireTime() const {
  Item* first = nullptr;
  float lowest = std::numeric_limits<float>::max();
  for (const Ref<Item>& offer : m_dmOffers) {
    const auto left = static_cast<float>(DMOfferManager::CalculateTimeRemaining(offer->expireTime));
    if (left >= lowest) continue;
    lowest = left;
    first = offer.Get();
  }
  return first;
}

float DMOfferGroup::GetLowestTimeRemaining() const {
  const Item* first = GetLowestExpireTime();
  return first ? static_cast<float>(DMOfferManager::CalculateTimeRemaining(first->expireTime)) : 0;
}

// --- Purchases ---

bool DMOfferGroup::ContainsPurchasedOffer() const {
  const PlayerInfoData* player = Current::Info();
  m_purchased = m_purchased || (player && std::ranges::any_of(m_dmOffers, [&](const Ref<Item>& a_offer) {
                                  return player->ContainsPurchasedOffer(a_offer->sku, a_offer->expireTime);
                                }));
  return m_purchased;
}

void DMOfferGroup::ItemPurchased(const Item& a_item) {
  const Item* bought = GetItemWithSKU(a_item.sku);
  if (!bought || bought->expireTime != a_item.expireTime) return;
  m_purchased = true;
  PlayerInfoData* player = Current::Info();
  if (!player) return;
  bool hasNew = false;
  for (const Ref<Item>& offer : m_dmOffers) {
    hasNew = hasNew || !player->ContainsPurchasedOffer(offer->sku, offer->expireTime);
    player->AddPurchasedDMOffer(offer->sku, offer->expireTime, false);
  }
  // Save once for the whole group.
  if (hasNew) player->SavePurchasedDMOffers();
}

Item* DMOfferGroup::PickRandomOffer() const {
  if (OfferGroupType() != GroupType::Random) return nullptr;
  int32_t sum = 0;
  for (const Ref<Item>& offer : m_dmOffers) sum += GetWeight(*offer);
  int32_t drawn = Chance::Integer(0, sum);
  for (const Ref<Item>& offer : m_dmOffers) {
    drawn -= GetWeight(*offer);
    if (drawn < 0) return offer.Get();
  }
  return nullptr;
}

}  // namespace qorv
