// The content of the world map: its regions, its points of interest, and the controllers of the periodic points. The
// player's own data is in PlayerMapData, WorldMapInstance and LimitedTimePOIData.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "simulation/game/CoreManager.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/RegionTemplate.h"

namespace qorv {

// The assets with the regions, points of interest and controllers.
class RegionManifestContainer : public TemplateObject {
  QORV_TYPE(RegionManifestContainer, TemplateObject)
 public:
  std::vector<Ref<RegionTemplate>> RegionTemplates;
};
class MapPOIManifestContainer : public TemplateObject {
  QORV_TYPE(MapPOIManifestContainer, TemplateObject)
 public:
  std::vector<Ref<MapPOITemplate>> m_templates;
};
class PeriodicPOIControllerManifestContainer : public TemplateObject {
  QORV_TYPE(PeriodicPOIControllerManifestContainer, TemplateObject)
 public:
  std::vector<Ref<PeriodicPOIControllerTemplate>> PeriodicPOIControllerTemplates;
};

class WorldMapManager : public ManagerOf<WorldMapManager> {
  QORV_TYPE(WorldMapManager, CoreManager)
 public:
  static constexpr int32_t REGION_MANIFEST_TID = 712458237;
  static constexpr int32_t MAP_POI_MANIFEST_TID = 932440522;
  static constexpr int32_t PERIODIC_POI_CONTROLLER_MANIFEST_TID = 704811235;
  static constexpr int32_t METEOR_POI_CONTROLLER_ID = 1;

  using Ids = std::vector<int32_t>;
  using POIs = std::vector<Ref<MapPOITemplate>>;

  // The manifests create their indexes when they are loaded from an asset. If they were read from text, the first
  // lookup creates them. If two regions or two points have the same id, this throws.
  class RegionManifest : public CoreManifest {
    QORV_TYPE(RegionManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    RegionTemplate* GetRegionTemplate(int32_t a_regionID) const;

    std::vector<Ref<RegionTemplate>> RegionTemplates;
    std::optional<std::unordered_map<int32_t, Ref<RegionTemplate>>> RegionDictionary;
    std::unordered_map<int32_t, Ids> WorldMapNodeDictionary;
  };
  class MapPOIManifest : public CoreManifest {
    QORV_TYPE(MapPOIManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    POIs POITemplates;
    std::optional<std::unordered_map<int32_t, Ref<MapPOITemplate>>> POIDictionary;
    std::unordered_map<int32_t, POIs> RegionToPOIDictionary;
  };
  class PeriodicPOIControllerManifest : public CoreManifest {
    QORV_TYPE(PeriodicPOIControllerManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    PeriodicPOIControllerTemplate* FindControllerByGroupID(int32_t a_groupID) const;
    bool GroupIDExists(int32_t a_groupID) const { return FindControllerByGroupID(a_groupID) != nullptr; }

    std::vector<Ref<PeriodicPOIControllerTemplate>> PeriodicPOIControllerTemplates;
    // The first of duplicates is used.
    std::optional<std::unordered_map<int32_t, Ref<PeriodicPOIControllerTemplate>>> PeriodicPOIControllerDictionary;
    std::unordered_map<int32_t, Ref<PeriodicPOIControllerTemplate>> PeriodicPOIControllersByGroupID;
  };

  WorldMapManager();
  ~WorldMapManager() override;
  void InitializeManager() override;

  // --- Regions; null if there is none ---
  RegionTemplate* GetRegionTemplate(int32_t a_regionID) const;
  const std::vector<Ref<RegionTemplate>>& GetRegions() const;
  const Ids* GetRegionTemplates(int32_t a_worldMapNode) const;

  // --- Points of interest; null if there is none ---
  MapPOITemplate* GetPOITemplate(int32_t a_poiID) const;
  const POIs* GetPOIsForRegion(int32_t a_regionID) const;
  POIs GetPOIsForNode(int32_t a_regionID, int32_t a_poiNode) const;
  MapPOITemplate* GetLastMainlinePOI(int32_t a_regionID) const;

  // --- Periodic points; null if there is none ---
  PeriodicPOIControllerTemplate* GetPeriodicPOIController(int32_t a_controllerID) const;
  PeriodicPOIControllerTemplate* GetPeriodicPOIControllerByGroupID(int32_t a_groupID) const;
  PeriodicPOIControllerTemplate* GetPeriodicControllerForPOI(int32_t a_poiID) const;
  PeriodicPOIControllerTemplate* FindControllerByGroupID(int32_t a_groupID) const;
  bool PeriodicPOIControllerGroupIDExists(int32_t a_groupID) const { return FindControllerByGroupID(a_groupID); }
  bool IsPeriodicPOIControllerGroupIDValid(int32_t a_groupID) const { return FindGroup(a_groupID) != nullptr; }
  Ids GetPeriodicPOIControllerGroups() const;
  const Ids* GetPOIsForPeriodicPOIControllerGroup(int32_t a_groupID) const { return FindGroup(a_groupID); }
  const std::vector<Ref<PeriodicPOIControllerTemplate>>& GetAllPeriodicPOIControllerTemplates() const;
  bool IsPeriodicTutorialPOI(int32_t a_poiID) const;
  // Whether the point belongs to a tutorial that the player has not completed yet. If the point has no tutorial, the
  // first function returns false and the second one true.
  bool POITriggersPeriodicPOITutorial(const PlayerInstance& a_player, const MapPOITemplate& a_poiTemplate) const;
  bool POIIsNotTutorialOrTutorialNotCompleted(const PlayerInstance& a_player,
                                              const MapPOITemplate& a_poiTemplate) const;

  Ref<RegionManifest> m_regionManifest;
  Ref<MapPOIManifest> m_poiManifest;
  Ref<PeriodicPOIControllerManifest> m_periodicPOIControllerManifest;

 private:
  const Ids* FindGroup(int32_t a_groupID) const;
  std::optional<bool> IsTutorialOpen(const PlayerInstance& a_player, const MapPOITemplate& a_poiTemplate) const;

  // The points of each group, without those of tutorials. The groups are in the order in which they first appear.
  std::vector<std::pair<int32_t, Ids>> m_periodicPOIControllerGroups;
};

}  // namespace qorv
