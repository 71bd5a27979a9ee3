// Provides the templates of buildings, defence towers and appearances. They are loaded from three manifests at startup.
#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "serialization/ETLAttributes.h"
#include "simulation/game/CoreManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"

namespace qorv {

// Declarations are enough here, since the header only holds references to these types. Code that
// uses their members must include their headers.
class BuildingAppearanceTemplate;
class RandomManager;
class TowerDataTemplate;

// The assets with the templates.
class BuildingManifestContainer final : public TemplateObject {
  QORV_TYPE(BuildingManifestContainer, TemplateObject)
 public:
  BuildingManifestContainer() = default;
  std::vector<Ref<BuildingTemplate>> m_templates;
  // Templates refer to a block by its position here, through m_nodeBlockIndex, so reordering this
  // list gives them other nodes.
  std::vector<Ref<NodeBlock>> m_nodes;
};
class TowerDataManifestContainer final : public TemplateObject {
  QORV_TYPE(TowerDataManifestContainer, TemplateObject)
 public:
  TowerDataManifestContainer() = default;
  std::vector<Ref<TowerDataTemplate>> m_templates;
  std::vector<Ref<NodeBlock>> m_nodes;
};
class BuildingAppearanceManifestContainer final : public TemplateObject {
  QORV_TYPE(BuildingAppearanceManifestContainer, TemplateObject)
 public:
  BuildingAppearanceManifestContainer() = default;
  std::vector<Ref<BuildingAppearanceTemplate>> AppearanceTemplates;
};

// The lookups are not const because the first one may have to build the index.
class BuildingManifest final : public CoreManifest {
  QORV_TYPE(BuildingManifest, CoreManifest)
 public:
  BuildingManifest() = default;
  std::vector<Ref<BuildingTemplate>> BuildingTemplates;
  std::vector<Ref<NodeBlock>> NodeBlocks;

  bool InitFromAsset(TemplateObject* a_asset) override;
  // If several templates have the same id, or several walls the same shape, the first one is used. Throws if a node
  // block does not exist.
  void OnPostLoad();
  Ref<BuildingTemplate> FindBuilding(int32_t a_templateId);
  Ref<BuildingTemplate> GetWallTemplate(WallType a_shape);

 private:
  // Stays true when the lists are replaced, so whoever replaces them must call OnPostLoad, as
  // InitFromAsset does.
  bool m_isIndexed = false;
  std::unordered_map<int32_t, Ref<BuildingTemplate>> BuildingDictionary;
  // Holds real wall shapes only. Asking for NotAWall therefore gives null.
  std::map<WallType, Ref<BuildingTemplate>> WallDictionary;
};

// Stricter than BuildingManifest: repeated keys throw here, since a silently dropped tower or
// token resource would be hard to notice.
class TowerDataManifest final : public CoreManifest {
  QORV_TYPE(TowerDataManifest, CoreManifest)
 public:
  using ResourceMap = std::map<std::string, Ref<TowerDataTemplate>>;

  TowerDataManifest() = default;
  std::vector<Ref<TowerDataTemplate>> TowerDataTemplates;
  // May be empty, in which case the towers are not linked to nodes.
  std::vector<Ref<NodeBlock>> NodeBlocks;

  // Also loads the lists of the towers' combat effects before it builds the index.
  bool InitFromAsset(TemplateObject* a_asset) override;
  // Throws if a tower id or a token resource occurs twice.
  void OnPostLoad();
  Ref<TowerDataTemplate> FindTowerData(int32_t a_templateId);
  Ref<TowerDataTemplate> FindTowerDataByName(const std::string& a_name) const;  // ignores upper and lower case
  // Refers to the member itself, so its content changes when OnPostLoad runs again.
  const ResourceMap& ResourceIDMap();
  const std::vector<int32_t>* TowersOfBand(int32_t a_lootLevel);  // template ids; null if there are none
  static int32_t GetNumberTowerFactions(const std::vector<int32_t>& a_ids, Enums::FACTION a_faction);

 private:
  // Must be called before a dictionary is read, or a manifest that is not yet indexed would seem
  // empty.
  void EnsureIndexed() {
    if (!m_isIndexed) OnPostLoad();
  }

  bool m_isIndexed = false;
  std::unordered_map<int32_t, Ref<TowerDataTemplate>> TowerDataDictionary;
  // From loot level to template ids. Levels below 1 do not occur.
  std::map<int32_t, std::vector<int32_t>> BandRewardDictionary;
  // From token resource to its one tower.
  ResourceMap m_resourceIDMap;
};

class BuildingAppearanceManifest final : public CoreManifest {
  QORV_TYPE(BuildingAppearanceManifest, CoreManifest)
 public:
  using Appearances = std::vector<Ref<BuildingAppearanceTemplate>>;

  BuildingAppearanceManifest() = default;
  Appearances AppearanceTemplates;

  bool InitFromAsset(TemplateObject* a_asset) override;
  void OnPostLoad();  // the first of duplicate appearances is used
  Ref<BuildingAppearanceTemplate> FindAppearance(int32_t a_appearanceID);
  // Null if the building has no appearances, otherwise a list with at least one. Its order is that
  // of AppearanceTemplates and decides which level gets which appearance.
  const Appearances* AppearancesOf(int32_t a_buildingTemplateId);

 private:
  void EnsureIndexed() {
    if (!m_isIndexed) OnPostLoad();
  }

  bool m_isIndexed = false;
  std::unordered_map<int32_t, Ref<BuildingAppearanceTemplate>> AppearanceTemplateDictionary;
  std::unordered_map<int32_t, Appearances> BuildingAppearanceDictionary;
};

// Owns the manifests and adds the null checks and random choices. Its const lookups can still
// write, because the first one may build the index of a manifest.
class BuildingManager final : public ManagerOf<BuildingManager>, public IETLGenerator {
  QORV_TYPE(BuildingManager, CoreManager)
 public:
  using Appearances = BuildingAppearanceManifest::Appearances;

  static constexpr int32_t BUILDING_MANIFEST_TID = 1004999307;
  static constexpr int32_t TOWER_MANIFEST_TID = 1637974102;
  static constexpr int32_t BUILDING_APPEARANCE_MANIFEST_TID = 1388439940;

  BuildingManager();
  ~BuildingManager() override;

  // The manifests are public and can be null, so code that uses them directly has to check.
  Ref<BuildingManifest> Manifest;
  Ref<TowerDataManifest> m_towerdataManifest;
  Ref<BuildingAppearanceManifest> m_appearanceManifest;

  void InitializeManager() override;

  // These return null if nothing is found.
  Ref<BuildingTemplate> FindBuilding(int32_t a_templateId) const;
  Ref<BuildingTemplate> FindBuilding(std::string_view a_identifier) const;
  Ref<BuildingTemplate> GetWallTemplate(WallType a_shape) const;

  Ref<TowerDataTemplate> FindTowerData(int32_t a_templateId) const;
  Enums::FACTION GetTowerFaction(int32_t a_templateId) const;  // GENERIC if the tower is unknown
  const std::vector<Ref<TowerDataTemplate>>& GetTowers() const;
  // Returns 0 if there are no towers, and then draws nothing.
  int32_t GetRandomTowerID(RandomManager& a_random) const;  // draws one random number
  bool IsTowerResource(const std::string& a_resourceID) const;
  Ref<TowerDataTemplate> GetResourceTemplate(const std::string& a_resourceID) const;
  // Without a value if the band is unknown.
  std::optional<std::vector<Ref<TowerDataTemplate>>> GetNewTowersAtPvPBand(int32_t a_band) const;
  const TowerDataManifest::ResourceMap* ResourceIDMap() const;

  Ref<BuildingAppearanceTemplate> GetAppearanceTemplate(int32_t a_appearanceID) const;
  const Appearances* GetBuildingAppearances(int32_t a_templateId) const;
  // Levels count from 1 and are limited to the number of appearances.
  Ref<BuildingAppearanceTemplate> GetBuildingAppearanceForLevel(int32_t a_templateId, int32_t a_level) const;
  // Draws one number, or none if the building has no appearances.
  Ref<BuildingAppearanceTemplate> GetRandomAppearanceTemplate(int32_t a_templateId, RandomManager& a_random) const;

  // Buildings come first, then appearances. A missing manifest only leaves out its own part.
  std::vector<Ref<Object>> GetETLObjects() override;
};

}  // namespace qorv
