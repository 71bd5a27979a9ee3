#include "analytics/marketing/PromoManager.h"

#include <algorithm>

#include "analytics/marketing/PromoUIObject.h"
#include "assets/AssetFactory.h"
#include "engine/scene/SceneObject.h"
#include "foundation/math/Chance.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "net/QVWWW.h"
#include "platform/device/NativeStore.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/JsonCache.h"
#include "services/login/LoginIDs.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(PromoPersistenceItem) {
  QORV_FIELDS(m_promotionID, m_state, m_triggerCount, m_lastTriggerTimeSecs);
}
QORV_DESCRIBE_STRUCT(PromoPersistenceData) {
  QORV_FIELDS(m_promoItems);
}
QORV_DESCRIBE(PromoManager) {}

using Cache = JsonCache<PromoPersistenceData>;

PromoManager::PromoManager()
    : m_configData(New<PromoConfigurationData>()), m_persistData(std::make_shared<PromoPersistenceData>()) {}
PromoManager::~PromoManager() = default;

// --- Configuration and stored data ---

bool PromoManager::Initialize(int32_t a_configTID) {
  m_promoItems.clear();
  if (!LoadPromotions(a_configTID)) {
    m_configData = New<PromoConfigurationData>();
    return false;
  }
  Prepare();
  return true;
}
void PromoManager::Prepare() {
  if (!LoadPersistData(LoginIDs::CID())) m_persistData = std::make_shared<PromoPersistenceData>();
  BuildPromoItemList();
}
bool PromoManager::LoadPromotions(int32_t a_configTID) {
  return SetPromotions(AssetFactory::Get().LoadAsset<PromoConfigurationData>(a_configTID));
}
bool PromoManager::SetPromotions(Ref<PromoConfigurationData> a_config) {
  if (!a_config) return false;
  m_configData = std::move(a_config);
  return true;
}
bool PromoManager::LoadPersistData(const std::string& a_cid) {
  const Cache::Record known = Cache::GetFromCID(PERSIST_PREFIX, a_cid);
  if (known) m_persistData = known;
  return known != nullptr;
}
bool PromoManager::SavePersistData(const std::string& a_cid) const {
  return Cache::SaveToStorage(m_persistData, PERSIST_PREFIX, a_cid);
}

const PromoConfigurationItem& PromoManager::ConfigOf(const PromoItem& a_item) const {
  return m_configData->m_promoItems[a_item.configItem];
}
PromoPersistenceItem& PromoManager::PersistenceOf(const PromoItem& a_item) const {
  return m_persistData->m_promoItems[a_item.persistItem];
}

void PromoManager::BuildPromoItemList() {
  m_promoItems.clear();
  std::vector<PromoPersistenceItem>& seen = m_persistData->m_promoItems;
  const size_t known = seen.size();
  for (size_t i = 0; i < m_configData->m_promoItems.size(); ++i) {
    const std::string& id = m_configData->m_promoItems[i].m_promotionID;
    if (id.empty()) continue;
    const auto found = std::ranges::find(seen, id, &PromoPersistenceItem::m_promotionID);
    const auto index = static_cast<size_t>(found - seen.begin());
    if (found == seen.end()) seen.push_back({.m_promotionID = id});
    m_promoItems.push_back({i, index});
  }
  if (seen.size() > known) StartSave();
}

// Saves in the next frame, so that several changes are written together.
void PromoManager::StartSave() {
  if (!m_saveCR.Running()) m_saveCR = Runnable::Run(SaveCR(), SAVE_RUNNABLE_NAME);
}
Routine PromoManager::SaveCR() {
  const Ref<PromoManager> self(this);
  co_await NextFrame();
  SavePersistData(LoginIDs::CID());
}

// --- Showing promotions ---

std::string PromoManager::GetActivePromo() {
  const auto now = static_cast<double>(Clock::Utc().ToUnixMilliseconds() / 1000);
  std::vector<PromoItem> possible;
  for (const PromoItem& item : m_promoItems) {
    const PromoConfigurationItem& config = ConfigOf(item);
    PromoPersistenceItem& seen = PersistenceOf(item);
    if (config.m_state == PromotionState::Disabled || seen.m_state == PromotionState::Disabled) continue;
    const bool hasToRest = seen.m_triggerCount >= config.m_triggerCount;
    const int32_t wait = hasToRest ? config.m_inactiveTimeSeconds : config.m_timeBetweenTriggers;
    if (now - seen.m_lastTriggerTimeSecs < wait) continue;
    if (hasToRest) seen.m_triggerCount = 0;
    possible.push_back(item);
  }
  if (possible.empty()) return {};
  const PromoItem drawn = possible[static_cast<size_t>(Chance::Integer(0, static_cast<int>(possible.size())))];
  ++PersistenceOf(drawn).m_triggerCount;
  PersistenceOf(drawn).m_lastTriggerTimeSecs = now;
  StartSave();
  return ConfigOf(drawn).m_promotionID;
}

int32_t PromoManager::GetMainArtTID(const std::string& a_promoId) const {
  for (const PromoItem& item : m_promoItems) {
    const PromoConfigurationItem& config = ConfigOf(item);
    if (config.m_promotionID == a_promoId && config.m_mainArtTID != 0) return config.m_mainArtTID;
  }
  return 0;
}
int32_t PromoManager::GetSubArtTID(const std::string& a_promoId, const std::string& a_tag) const {
  for (const PromoItem& item : m_promoItems) {
    if (ConfigOf(item).m_promotionID != a_promoId) continue;
    for (const PromoSubArtItem& art : ConfigOf(item).m_subArts) {
      if (!art.m_tag.empty() && art.m_tag == a_tag && art.m_subArtTID != 0) return art.m_subArtTID;
    }
  }
  return 0;
}

SceneObject* PromoManager::GetMainArt(const std::string& a_promoId, SceneObject* a_parent, OnClick a_onClick,
                                      float a_autoDestroyAfter) const {
  return GetArt(GetMainArtTID(a_promoId), a_promoId, a_parent, std::move(a_onClick), a_autoDestroyAfter);
}
SceneObject* PromoManager::GetSubArt(const std::string& a_promoId, const std::string& a_tag, SceneObject* a_parent,
                                     OnClick a_onClick, float a_autoDestroyAfter) const {
  return GetArt(GetSubArtTID(a_promoId, a_tag), a_promoId, a_parent, std::move(a_onClick), a_autoDestroyAfter);
}

SceneObject* PromoManager::GetArt(int32_t a_artTid, const std::string& a_promoId, SceneObject* a_parent,
                                  OnClick a_onClick, float a_autoDestroyAfter) {
  auto* art = a_artTid != 0 ? AssetFactory::Get().InstantiateComponent<PromoUIObject>(a_artTid) : nullptr;
  if (!art) return nullptr;
  if (a_parent) {
    art->Owner().SetParent(a_parent, Keep::Local);
    art->Owner().SetLocalScale({1, 1, 1});
    art->Owner().SetLocalPosition({});
  }
  art->PromoID = a_promoId;
  art->OnClickCallback = std::move(a_onClick);
  art->DestroyTime = a_autoDestroyAfter;
  return &art->Owner();
}

std::vector<std::string> PromoManager::GetAllPromoIds(bool a_includeDisabled) const {
  std::vector<std::string> ids;
  for (const PromoItem& item : m_promoItems) {
    const bool isShown = a_includeDisabled || PersistenceOf(item).m_state != PromotionState::Disabled;
    if (isShown && !ConfigOf(item).m_subArts.empty()) ids.push_back(ConfigOf(item).m_promotionID);
  }
  return ids;
}

// --- Reactions of the player ---

void PromoManager::DisablePromo(const std::string& a_promoId) {
  bool hasChanged = false;
  for (const PromoItem& item : m_promoItems) {
    if (PersistenceOf(item).m_promotionID != a_promoId) continue;
    hasChanged = hasChanged || PersistenceOf(item).m_state != PromotionState::Disabled;
    PersistenceOf(item).m_state = PromotionState::Disabled;
  }
  if (hasChanged) StartSave();
}

void PromoManager::OpenStoreForItem(const std::string& a_promoId) {
  if (!a_promoId.empty()) Runnable::Run(OpenStoreCR(a_promoId), OPEN_STORE_RUNNABLE_NAME);
}

Routine PromoManager::OpenStoreCR(std::string a_promoId) {
  const Ref<PromoManager> self(this);
  const auto found = std::ranges::find_if(
      m_promoItems, [&](const PromoItem& a_item) { return ConfigOf(a_item).m_promotionID == a_promoId; });
  if (found == m_promoItems.end()) co_return;
  const PromoConfigurationItem item = ConfigOf(*found);
  const auto told = std::ranges::find_if(item.m_analyticInfo, [](const PromoAnalyticItem& a_told) {
    return !a_told.m_platform.empty() && a_told.m_platform == OS::GetOperatingSystem();
  });
  if (told != item.m_analyticInfo.end() && !told->m_analyticURL.empty()) {
    const Ref<QVWWW::Request> request = QVWWW::RequestContents(told->m_analyticURL);
    for (float waited = 0; !request->isDone() && waited < ANALYTIC_URL_TIMEOUT; waited += Clock::Step()) {
      co_await NextFrame();
    }
  }
  NativeStore::Open(item.m_bundleID, item.m_itunesID);
}

}  // namespace qorv
