/*
 * Loads the templates of buildings, towers and appearances and finds them by id, wall shape, token
 * resource, loot level or building. The manifests keep the lists as loaded and derive dictionaries
 * from them in OnPostLoad, which is marked to run after JSON has been read and otherwise runs at
 * the first indexed lookup. BuildingManager passes queries on to its manifests and gives null, an
 * empty list or a default if a manifest is missing. The dictionaries do not follow later changes
 * of the lists, so OnPostLoad must run again after such a change.
 */
#include "simulation/town/buildings/BuildingManager.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/json/JsonMarks.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/TakeList.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

QORV_DESCRIBE(BuildingManifestContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templates, m_nodes);
}
QORV_DESCRIBE(TowerDataManifestContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templates, m_nodes);
}
QORV_DESCRIBE(BuildingAppearanceManifestContainer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(AppearanceTemplates);
}
// The dictionaries are not described here. OnPostLoad builds them from the two lists once the JSON
// has been read.
QORV_DESCRIBE(BuildingManifest) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("BuildingTemplates", &Self::BuildingTemplates).InJson();
  type.Add("NodeBlocks", &Self::NodeBlocks).InJson();
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(TowerDataManifest) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("TowerDataTemplates", &Self::TowerDataTemplates).InJson();
  type.Add("NodeBlocks", &Self::NodeBlocks).InJson();
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(BuildingAppearanceManifest) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("AppearanceTemplates", &Self::AppearanceTemplates).InJson();
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(BuildingManager) {
  type.Namespace("QorvSim.Common");
  type.Implements<IETLGenerator>();
}

// Uses find and not the index operator, which would insert an empty entry for each unknown key.
// The mapped type must be constructible from nullptr.
template <class Map, class Key>
static typename Map::mapped_type Lookup(const Map& a_map, const Key& a_key) {
  const auto found = a_map.find(a_key);
  return found != a_map.end() ? found->second : nullptr;
}

// Templates with the same index share one NodeBlock, so a change to a block shows in all of them.
static void LinkNodes(BuildingTemplate& a_template, const std::vector<Ref<NodeBlock>>& a_blocks) {
  const int32_t index = a_template.m_nodeBlockIndex;
  // With 3 blocks the indexes 0 to 2 pass, while -1 and 3 throw. The check must precede the cast,
  // which would turn -1 into a huge number.
  if (index < 0 || index >= static_cast<int32_t>(a_blocks.size())) {
    throw std::out_of_range("The building " + std::to_string(a_template.TemplateID) + " has no node block " +
                            std::to_string(index));
  }
  a_template.m_nodes = a_blocks[static_cast<size_t>(index)];
}

// --- Buildings ---

bool BuildingManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<BuildingManifestContainer>(a_asset);
  // An asset of another type is refused before anything in the manifest changes.
  if (!container) return false;
  BuildingTemplates = container->m_templates;
  NodeBlocks = container->m_nodes;
  OnPostLoad();
  return true;
}

void BuildingManifest::OnPostLoad() {
  // OnPostLoad can run more than once, so it starts from empty dictionaries.
  BuildingDictionary.clear();
  WallDictionary.clear();
  for (const Ref<BuildingTemplate>& building : BuildingTemplates) {
    // emplace keeps the existing entry. A later template with the same id is skipped completely,
    // so its wall shape is not entered either.
    if (!BuildingDictionary.emplace(building->TemplateID, building).second) continue;
    if (building->m_WallType != WallType::NotAWall) WallDictionary.emplace(building->m_WallType, building);
  }
  // Goes through the list and not the dictionary, so that skipped duplicates get their nodes as
  // well.
  for (const Ref<BuildingTemplate>& building : BuildingTemplates) LinkNodes(*building, NodeBlocks);
  // Set last: if linking throws during the first indexing, the flag stays false and the next
  // lookup tries again.
  m_isIndexed = true;
}

Ref<BuildingTemplate> BuildingManifest::FindBuilding(int32_t a_templateId) {
  if (!m_isIndexed) OnPostLoad();
  return Lookup(BuildingDictionary, a_templateId);
}
Ref<BuildingTemplate> BuildingManifest::GetWallTemplate(WallType a_shape) {
  if (!m_isIndexed) OnPostLoad();
  return Lookup(WallDictionary, a_shape);
}

// --- Towers ---

bool TowerDataManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<TowerDataManifestContainer>(a_asset);
  if (!container) return false;
  TowerDataTemplates = container->m_templates;
  // LoadLists is called only for towers that come from an asset. OnPostLoad, which also serves the
  // JSON path, does not do it. Empty entries among the effects and results are skipped.
  for (const Ref<TowerDataTemplate>& tower : TowerDataTemplates) {
    for (const auto* effects :
         {&tower->AttackEffectData, &tower->ActivateEffectData, &tower->DeathEffectData, &tower->ScoutingEffectData}) {
      for (const Ref<CombatEffectLevelData>& effect : *effects) {
        if (!effect) continue;
        for (const Ref<CombatEffectLevelResults>& results : effect->AllResults()) {
          if (results) results->LoadLists();
        }
      }
    }
  }
  NodeBlocks = container->m_nodes;
  // Must follow the copying of both lists, because the index and the node links are made from
  // them.
  OnPostLoad();
  return true;
}

void TowerDataManifest::OnPostLoad() {
  TowerDataDictionary.clear();
  BandRewardDictionary.clear();
  m_resourceIDMap.clear();
  for (const Ref<TowerDataTemplate>& tower : TowerDataTemplates) {
    // Unlike for buildings, a repeated id is an error. The dictionaries may then be partly filled,
    // but the next run clears them first.
    if (!TowerDataDictionary.emplace(tower->TemplateID, tower).second) {
      throw std::runtime_error("Duplicate tower id " + std::to_string(tower->TemplateID));
    }
    const std::string& resource = tower->TokenResourceID();
    // Towers without a token resource stay out of the map, so several of them do not count as
    // duplicates.
    if (!resource.empty() && !m_resourceIDMap.emplace(resource, tower).second) {
      throw std::runtime_error("Two towers use the tokens " + resource);
    }
    // Towers with a loot level below 1 belong to no band. The ids keep the order of the list: if
    // towers 7 and 9 both have level 2, band 2 holds 7, 9.
    if (tower->m_lootLevel >= 1) BandRewardDictionary[tower->m_lootLevel].push_back(tower->TemplateID);
  }
  // Without any blocks the towers are left unlinked. As soon as one block exists, every tower
  // needs a valid index, or LinkNodes throws.
  if (!NodeBlocks.empty()) {
    for (const Ref<TowerDataTemplate>& tower : TowerDataTemplates) LinkNodes(*tower, NodeBlocks);
  }
  m_isIndexed = true;
}

Ref<TowerDataTemplate> TowerDataManifest::FindTowerData(int32_t a_templateId) {
  EnsureIndexed();
  return Lookup(TowerDataDictionary, a_templateId);
}
Ref<TowerDataTemplate> TowerDataManifest::FindTowerDataByName(const std::string& a_name) const {
  // Searches the list itself, so it needs no index and can be const. The first match wins.
  const auto found = std::find_if(TowerDataTemplates.begin(), TowerDataTemplates.end(),
                                  [&](const auto& a_tower) { return EqualsIgnoreCase(a_tower->DebugName, a_name); });
  return found != TowerDataTemplates.end() ? *found : nullptr;
}
const TowerDataManifest::ResourceMap& TowerDataManifest::ResourceIDMap() {
  EnsureIndexed();
  return m_resourceIDMap;
}
const std::vector<int32_t>* TowerDataManifest::TowersOfBand(int32_t a_lootLevel) {
  EnsureIndexed();
  const auto found = BandRewardDictionary.find(a_lootLevel);
  // The pointer leads into the dictionary and becomes invalid when OnPostLoad clears it.
  return found != BandRewardDictionary.end() ? &found->second : nullptr;
}
int32_t TowerDataManifest::GetNumberTowerFactions(const std::vector<int32_t>& a_ids, Enums::FACTION a_faction) {
  // Unknown ids are not counted, and repeated ids count each time: for 5, 5, 8 with only tower 5
  // in the faction, the result is 2.
  return static_cast<int32_t>(std::count_if(a_ids.begin(), a_ids.end(), [&](int32_t a_id) {
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_id);
    return tower && tower->m_faction == a_faction;
  }));
}

// --- Appearances ---

bool BuildingAppearanceManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, AppearanceTemplates, a_asset, &BuildingAppearanceManifestContainer::AppearanceTemplates);
}

void BuildingAppearanceManifest::OnPostLoad() {
  AppearanceTemplateDictionary.clear();
  BuildingAppearanceDictionary.clear();
  for (const Ref<BuildingAppearanceTemplate>& appearance : AppearanceTemplates) {
    // A duplicate must not reach the second dictionary, where it would shift the later appearances
    // by one level.
    if (!AppearanceTemplateDictionary.emplace(appearance->m_templateID, appearance).second) continue;
    // The list is created together with its first appearance, so no list in this dictionary is
    // empty. The choices by level and at random depend on that.
    BuildingAppearanceDictionary[appearance->m_buildingTemplateID].push_back(appearance);
  }
  m_isIndexed = true;
}

Ref<BuildingAppearanceTemplate> BuildingAppearanceManifest::FindAppearance(int32_t a_appearanceID) {
  EnsureIndexed();
  return Lookup(AppearanceTemplateDictionary, a_appearanceID);
}
const BuildingAppearanceManifest::Appearances* BuildingAppearanceManifest::AppearancesOf(int32_t a_buildingTemplateId) {
  EnsureIndexed();
  const auto found = BuildingAppearanceDictionary.find(a_buildingTemplateId);
  return found != BuildingAppearanceDictionary.end() ? &found->second : nullptr;
}

// --- BuildingManager ---

BuildingManager::BuildingManager() {
  // A virtual call in a constructor reaches this class's own version, and the qualified name makes
  // that plain.
  BuildingManager::InitializeManager();
}
BuildingManager::~BuildingManager() = default;
void BuildingManager::InitializeManager() {
  // The queries below check their manifest for null, so each of the three can be missing without
  // affecting the other two.
  Manifest = LoadManifestJSON<BuildingManifest>(BUILDING_MANIFEST_TID);
  m_towerdataManifest = LoadManifestJSON<TowerDataManifest>(TOWER_MANIFEST_TID);
  m_appearanceManifest = LoadManifestJSON<BuildingAppearanceManifest>(BUILDING_APPEARANCE_MANIFEST_TID);
}

Ref<BuildingTemplate> BuildingManager::FindBuilding(int32_t a_templateId) const {
  return Manifest ? Manifest->FindBuilding(a_templateId) : nullptr;
}
Ref<BuildingTemplate> BuildingManager::FindBuilding(std::string_view a_identifier) const {
  if (!Manifest) return nullptr;
  // Identifiers are not indexed, so each call walks through the list. The comparison is exact,
  // including upper and lower case.
  for (const Ref<BuildingTemplate>& building : Manifest->BuildingTemplates) {
    if (building->m_buildingIdentifier == a_identifier) return building;
  }
  return nullptr;
}
Ref<BuildingTemplate> BuildingManager::GetWallTemplate(WallType a_shape) const {
  return Manifest ? Manifest->GetWallTemplate(a_shape) : nullptr;
}

Ref<TowerDataTemplate> BuildingManager::FindTowerData(int32_t a_templateId) const {
  return m_towerdataManifest ? m_towerdataManifest->FindTowerData(a_templateId) : nullptr;
}
Enums::FACTION BuildingManager::GetTowerFaction(int32_t a_templateId) const {
  const Ref<TowerDataTemplate> tower = FindTowerData(a_templateId);
  return tower ? tower->m_faction : Enums::FACTION::GENERIC;
}
const std::vector<Ref<TowerDataTemplate>>& BuildingManager::GetTowers() const {
  // A static empty list lets the method return a reference even without a manifest.
  static const std::vector<Ref<TowerDataTemplate>> none;
  return m_towerdataManifest ? m_towerdataManifest->TowerDataTemplates : none;
}
int32_t BuildingManager::GetRandomTowerID(RandomManager& a_random) const {
  const std::vector<Ref<TowerDataTemplate>>& towers = GetTowers();
  // Without towers the result is 0 and no random number is drawn.
  if (towers.empty()) return 0;
  // Relies on NextInt excluding its upper bound: with 4 towers the index must lie between 0 and 3.
  return towers[static_cast<size_t>(a_random.NextInt(0, static_cast<int32_t>(towers.size())))]->TemplateID;
}
const TowerDataManifest::ResourceMap* BuildingManager::ResourceIDMap() const {
  return m_towerdataManifest ? &m_towerdataManifest->ResourceIDMap() : nullptr;
}
bool BuildingManager::IsTowerResource(const std::string& a_resourceID) const {
  return static_cast<bool>(GetResourceTemplate(a_resourceID));
}
Ref<TowerDataTemplate> BuildingManager::GetResourceTemplate(const std::string& a_resourceID) const {
  return m_towerdataManifest ? Lookup(m_towerdataManifest->ResourceIDMap(), a_resourceID) : nullptr;
}
std::optional<std::vector<Ref<TowerDataTemplate>>> BuildingManager::GetNewTowersAtPvPBand(int32_t a_band) const {
  const std::vector<int32_t>* ids = m_towerdataManifest ? m_towerdataManifest->TowersOfBand(a_band) : nullptr;
  // No value means that the band has no towers or the manifest is missing.
  if (!ids) return std::nullopt;
  std::vector<Ref<TowerDataTemplate>> towers;
  for (int32_t id : *ids) {
    if (Ref<TowerDataTemplate> tower = FindTowerData(id)) towers.push_back(std::move(tower));
  }
  return towers;
}

Ref<BuildingAppearanceTemplate> BuildingManager::GetAppearanceTemplate(int32_t a_appearanceID) const {
  return m_appearanceManifest ? m_appearanceManifest->FindAppearance(a_appearanceID) : nullptr;
}
const BuildingManager::Appearances* BuildingManager::GetBuildingAppearances(int32_t a_templateId) const {
  return m_appearanceManifest ? m_appearanceManifest->AppearancesOf(a_templateId) : nullptr;
}
Ref<BuildingAppearanceTemplate> BuildingManager::GetBuildingAppearanceForLevel(int32_t a_templateId,
                                                                               int32_t a_level) const {
  const Appearances* appearances = GetBuildingAppearances(a_templateId);
  if (!appearances) return nullptr;
  // Level 1 is the first appearance, and levels outside the list use the nearest end. With 3
  // appearances, level 0 gives index 0, level 2 index 1 and level 7 index 2. The list must not be
  // empty, because clamp needs an upper bound of at least 1.
  return (*appearances)[static_cast<size_t>(std::clamp(a_level, 1, static_cast<int32_t>(appearances->size())) - 1)];
}
Ref<BuildingAppearanceTemplate> BuildingManager::GetRandomAppearanceTemplate(int32_t a_templateId,
                                                                             RandomManager& a_random) const {
  const Appearances* appearances = GetBuildingAppearances(a_templateId);
  // Returns before the draw, so a building without appearances leaves a_random unchanged. A single
  // appearance still takes a draw.
  if (!appearances) return nullptr;
  return (*appearances)[static_cast<size_t>(a_random.NextInt(0, static_cast<int32_t>(appearances->size())))];
}

std::vector<Ref<Object>> BuildingManager::GetETLObjects() {
  std::vector<Ref<Object>> objects;
  // Takes the full lists and not the dictionaries, so duplicates that lookups ignore are included.
  // Towers are not part of the result.
  if (Manifest) objects.assign(Manifest->BuildingTemplates.begin(), Manifest->BuildingTemplates.end());
  if (m_appearanceManifest) {
    const Appearances& appearances = m_appearanceManifest->AppearanceTemplates;
    objects.insert(objects.end(), appearances.begin(), appearances.end());
  }
  return objects;
}

}  // namespace qorv
