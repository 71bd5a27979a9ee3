// The content for live events: the events, their components, and the controllers that start them. The player's own data
// is in QorvEventData.
#pragma once

#include <unordered_map>
#include <vector>

#include "simulation/economy/missions/MissionEventLifetimeControllerTemplate.h"
#include "simulation/game/CoreManager.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "simulation/world/events/QorvEventTemplate.h"
#include "simulation/world/events/WorldEventLifetimeControllerTemplate.h"

namespace qorv {

// A list from the content with an index by id. The first of duplicates is used.
template <class T>
class LifetimeControllerContainer {
 public:
  // Rebuilds the index from the list, so it has to run again whenever the list has been filled or
  // changed. Entries must not be null, because their ids are read here.
  void InitContainer() {
    LifetimeControllerMap.clear();
    // try_emplace leaves an existing key alone. With two entries of id 7, the first one stays in
    // the index and the second can only be reached through the list.
    for (const Ref<T>& entry : m_lifetimeControllerTempates)
      LifetimeControllerMap.try_emplace(entry->TemplateID, entry);
  }
  // Searches the index and not the list, so it returns null for an entry that was added after the
  // last InitContainer. The pointer is borrowed from the Ref in the index.
  T* GetTemplate(int32_t a_id) const {
    const auto found = LifetimeControllerMap.find(a_id);
    return found == LifetimeControllerMap.end() ? nullptr : found->second.Get();
  }

  std::vector<Ref<T>> m_lifetimeControllerTempates;
  // Holds its own Refs, so an indexed template stays alive even if the list lets go of it.
  std::unordered_map<int32_t, Ref<T>> LifetimeControllerMap;
};
// Works like LifetimeControllerContainer, but takes the key from m_templateID and refuses ids that
// are not positive.
template <class T>
class ComponentTemplateContainer {
 public:
  void InitContainer() {
    ComponentTemplateMap.clear();
    for (const Ref<T>& entry : m_componentTemplates) ComponentTemplateMap.try_emplace(entry->m_templateID, entry);
  }
  T* GetTemplate(int32_t a_id) const {
    // An id of zero or below gives null without a search, even if an entry with such an id was
    // indexed.
    const auto found = a_id > 0 ? ComponentTemplateMap.find(a_id) : ComponentTemplateMap.end();
    return found == ComponentTemplateMap.end() ? nullptr : found->second.Get();
  }
  // The index keeps its own Refs, so GetTemplate still finds the templates after this. The next
  // InitContainer then empties the index as well, unless the list has been filled again.
  void Clear() { m_componentTemplates.clear(); }  // does not clear the index

  std::vector<Ref<T>> m_componentTemplates;
  std::unordered_map<int32_t, Ref<T>> ComponentTemplateMap;
};

// World and mission controllers are kept in two containers with separate indexes, so the same id
// may occur in both.
class WorldEventLifetimeControllerContainer : public LifetimeControllerContainer<WorldEventLifetimeControllerTemplate> {
  QORV_STRUCT(WorldEventLifetimeControllerContainer)
};
class MissionEventLifetimeControllerContainer
    : public LifetimeControllerContainer<MissionEventLifetimeControllerTemplate> {
  QORV_STRUCT(MissionEventLifetimeControllerContainer)
};
class LeaderboardComponentTemplateContainer : public ComponentTemplateContainer<QorvEventLeaderboardComponentTemplate> {
  QORV_STRUCT(LeaderboardComponentTemplateContainer)
};
class MapComponentTemplateContainer : public ComponentTemplateContainer<QorvEventMapComponentTemplate> {
  QORV_STRUCT(MapComponentTemplateContainer)
};
class MarketComponentTemplateContainer : public ComponentTemplateContainer<QorvEventMarketComponentTemplate> {
  QORV_STRUCT(MarketComponentTemplateContainer)
};
class PriceChangeComponentTemplateContainer : public ComponentTemplateContainer<QorvEventPriceChangeComponentTemplate> {
  QORV_STRUCT(PriceChangeComponentTemplateContainer)
};

// The lists that the asset and the manifest have in common.
struct QorvEventLists {
  // A plain list without an index. The manifest adds EventTemplateMap for searches by id.
  std::vector<Ref<QorvEventTemplate>> m_eventTemplates;
  WorldEventLifetimeControllerContainer m_worldEventLifetimeControllers;
  MissionEventLifetimeControllerContainer m_missionEventLifetimeControllers;
  LeaderboardComponentTemplateContainer m_leaderboardComponentTemplates;
  MapComponentTemplateContainer m_mapComponentTemplates;
  MarketComponentTemplateContainer m_marketComponentTemplates;
  PriceChangeComponentTemplateContainer m_priceChangeComponentTemplates;
};

class QorvEventManifestContainer : public TemplateObject, public QorvEventLists {
  QORV_TYPE(QorvEventManifestContainer, TemplateObject)
};

// Shares the base QorvEventLists with the asset class, so the lists can be handed over as one
// value. The indexes inside the containers are part of that value.
class QorvEventManifest : public CoreManifest, public QorvEventLists {
  QORV_TYPE(QorvEventManifest, CoreManifest)
 public:
  bool InitFromAsset(TemplateObject* a_asset) override;
  void OnPostLoad();
  std::unordered_map<int32_t, Ref<QorvEventTemplate>> EventTemplateMap;
};

// Answers questions about the event content by id. The templates belong to the manifest, and the
// pointers returned here are borrowed from it.
class QorvEventManager : public ManagerOf<QorvEventManager> {
  QORV_TYPE(QorvEventManager, CoreManager)
 public:
  static constexpr int32_t QORV_EVENT_MANIFEST_TID = 232725451;
  using LifetimeControllerType = QorvEventTemplate::LifetimeControllerType;
  using Templates = std::vector<Ref<QorvEventTemplate>>;

  QorvEventManager();
  ~QorvEventManager() override;
  void InitializeManager() override;

  // The Get functions return null if there is no such template.
  bool IsValidEventTemplateID(int32_t a_id) const { return GetEventTemplate(a_id) != nullptr; }
  QorvEventTemplate* GetEventTemplate(int32_t a_id) const;
  // The result holds Refs, so its templates stay alive even if the manifest is replaced while the
  // caller works with them.
  Templates FindAllEventsForBoosterID(int32_t a_boosterID) const;
  // Ignores the type of the controller.
  Templates FindAllEventsForLifetimeControllerID(int32_t a_lifeTimeControllerID) const;
  // Needs the type as well as the id, because the id alone does not tell a world controller from a
  // mission controller.
  QorvEventLifetimeControllerTemplate* GetLifetimeControllerTemplate(LifetimeControllerType a_type, int32_t a_id) const;
  QorvEventMapComponentTemplate* GetMapComponentTemplate(int32_t a_id) const;
  QorvEventMarketComponentTemplate* GetMarketComponentTemplate(int32_t a_id) const;
  QorvEventPriceChangeComponentTemplate* GetPriceChangeComponentTemplate(int32_t a_id) const;
  QorvEventLeaderboardComponentTemplate* GetLeaderboardComponentTemplate(int32_t a_id) const;

  // Shortcut through the manager's single instance, for callers that need just one event. Check
  // the result for null.
  static QorvEventTemplate* FindEvent(int32_t a_id) { return Get().GetEventTemplate(a_id); }

  // Code that reads the lists directly has to check this first.
  Ref<QorvEventManifest> Manifest;  // may be null
};

}  // namespace qorv
