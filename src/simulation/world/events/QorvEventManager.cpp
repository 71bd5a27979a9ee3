/*
 * Loads the manifest of live event content and finds templates in it by ID or by a property. The
 * manifest can be filled from JSON or from a container asset, and both ways end in OnPostLoad,
 * which builds the ID map and prepares the component and controller containers. The lookups depend
 * on that step having run. Without a manifest they return null or an empty list, so callers have
 * to expect a missing template.
 */
#include "simulation/world/events/QorvEventManager.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(WorldEventLifetimeControllerContainer) {
  QORV_FIELDS(m_lifetimeControllerTempates);
}
QORV_DESCRIBE_STRUCT(MissionEventLifetimeControllerContainer) {
  QORV_FIELDS(m_lifetimeControllerTempates);
}
QORV_DESCRIBE_STRUCT(LeaderboardComponentTemplateContainer) {
  QORV_FIELDS(m_componentTemplates);
}
QORV_DESCRIBE_STRUCT(MapComponentTemplateContainer) {
  QORV_FIELDS(m_componentTemplates);
}
QORV_DESCRIBE_STRUCT(MarketComponentTemplateContainer) {
  QORV_FIELDS(m_componentTemplates);
}
QORV_DESCRIBE_STRUCT(PriceChangeComponentTemplateContainer) {
  QORV_FIELDS(m_componentTemplates);
}

// Shared by the asset container and the manifest so that both use the same field names. A
// container added here also needs its InitContainer call in OnPostLoad.
template <class T>
static void DescribeLists(TypeBuilder<T>& type) {
  type.Add("m_eventTemplates", &T::m_eventTemplates);
  type.Add("m_worldEventLifetimeControllers", &T::m_worldEventLifetimeControllers);
  type.Add("m_missionEventLifetimeControllers", &T::m_missionEventLifetimeControllers);
  type.Add("m_leaderboardComponentTemplates", &T::m_leaderboardComponentTemplates);
  type.Add("m_mapComponentTemplates", &T::m_mapComponentTemplates);
  type.Add("m_marketComponentTemplates", &T::m_marketComponentTemplates);
  type.Add("m_priceChangeComponentTemplates", &T::m_priceChangeComponentTemplates);
}
QORV_DESCRIBE(QorvEventManifestContainer) {
  DescribeLists(type);
}
QORV_DESCRIBE(QorvEventManifest) {
  DescribeLists(type);
  // The mark has OnPostLoad run after the manifest is read from JSON. InitFromAsset does not go
  // through the reader and therefore calls it itself.
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(QorvEventManager) {}

bool QorvEventManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<QorvEventManifestContainer>(a_asset);
  // An asset of another type is refused before anything is assigned, so the current content stays
  // in place.
  if (!container) return false;
  // Replaces only the lists that both types share through QorvEventLists. OnPostLoad has to follow
  // so that the map is rebuilt from the new lists.
  static_cast<QorvEventLists&>(*this) = *container;
  OnPostLoad();
  return true;
}

void QorvEventManifest::OnPostLoad() {
  // The map must be emptied first, because try_emplace does not overwrite entries from an earlier
  // load.
  EventTemplateMap.clear();
  // If two templates share an ID, the first in the list wins: with two entries for 12,
  // GetEventTemplate(12) returns the earlier one, while the searches through the list still find
  // both.
  for (const auto& event : m_eventTemplates) EventTemplateMap.try_emplace(event->m_templateID, event);
  m_worldEventLifetimeControllers.InitContainer();
  m_missionEventLifetimeControllers.InitContainer();
  m_leaderboardComponentTemplates.InitContainer();
  m_mapComponentTemplates.InitContainer();
  m_marketComponentTemplates.InitContainer();
  m_priceChangeComponentTemplates.InitContainer();
}

QorvEventManager::QorvEventManager() {
  InitializeManager();
}
QorvEventManager::~QorvEventManager() = default;

void QorvEventManager::InitializeManager() {
  // If loading yields no manifest, the manager still exists and its lookups find nothing.
  Manifest = LoadManifestJSON<QorvEventManifest>(QORV_EVENT_MANIFEST_TID);
}

QorvEventTemplate* QorvEventManager::GetEventTemplate(int32_t a_id) const {
  // IDs start at 1. An instance that was never given a template has the ID 0 and gets null without
  // a search.
  if (!Manifest || a_id <= 0) return nullptr;
  const auto found = Manifest->EventTemplateMap.find(a_id);
  return found == Manifest->EventTemplateMap.end() ? nullptr : found->second.Get();
}

// Walks the whole list for each call and keeps the manifest's order. The result holds references,
// so the templates found stay alive as long as the caller keeps it.
template <class Test>
static QorvEventManager::Templates FindAll(const Ref<QorvEventManifest>& a_manifest, const Test& a_test) {
  QorvEventManager::Templates found;
  if (!a_manifest) return found;
  for (const auto& event : a_manifest->m_eventTemplates) {
    if (a_test(*event)) found.push_back(event);
  }
  return found;
}
QorvEventManager::Templates QorvEventManager::FindAllEventsForBoosterID(int32_t a_boosterID) const {
  return FindAll(Manifest, [&](const QorvEventTemplate& a_event) { return a_event.m_boosterID == a_boosterID; });
}
QorvEventManager::Templates QorvEventManager::FindAllEventsForLifetimeControllerID(
    int32_t a_lifeTimeControllerID) const {
  return FindAll(Manifest, [&](const QorvEventTemplate& a_event) {
    // Templates without controller data are passed over before the ID is read. Only the ID is
    // compared, not the type of the controller.
    return a_event.m_lifetimeControllerData &&
           a_event.m_lifetimeControllerData->m_controllerTemplateID == a_lifeTimeControllerID;
  });
}

// The two kinds of controller are kept in separate containers, so an ID has a meaning only
// together with its type. Any other type gives null.
QorvEventLifetimeControllerTemplate* QorvEventManager::GetLifetimeControllerTemplate(LifetimeControllerType a_type,
                                                                                     int32_t a_id) const {
  if (!Manifest) return nullptr;
  if (a_type == LifetimeControllerType::MISSIONEVENT) {
    return Manifest->m_missionEventLifetimeControllers.GetTemplate(a_id);
  }
  if (a_type == LifetimeControllerType::WORLDEVENT) {
    return Manifest->m_worldEventLifetimeControllers.GetTemplate(a_id);
  }
  return nullptr;
}

// Each kind of component has its own container, so the ID must come from a component of the same
// kind. This holds for the three getters below as well.
QorvEventMapComponentTemplate* QorvEventManager::GetMapComponentTemplate(int32_t a_id) const {
  return Manifest ? Manifest->m_mapComponentTemplates.GetTemplate(a_id) : nullptr;
}
QorvEventMarketComponentTemplate* QorvEventManager::GetMarketComponentTemplate(int32_t a_id) const {
  return Manifest ? Manifest->m_marketComponentTemplates.GetTemplate(a_id) : nullptr;
}
QorvEventPriceChangeComponentTemplate* QorvEventManager::GetPriceChangeComponentTemplate(int32_t a_id) const {
  return Manifest ? Manifest->m_priceChangeComponentTemplates.GetTemplate(a_id) : nullptr;
}
// Leaderboard components call this from Template() with their component ID and keep a result that
// is not null.
QorvEventLeaderboardComponentTemplate* QorvEventManager::GetLeaderboardComponentTemplate(int32_t a_id) const {
  return Manifest ? Manifest->m_leaderboardComponentTemplates.GetTemplate(a_id) : nullptr;
}

}  // namespace qorv
