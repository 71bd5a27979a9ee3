#include "simulation/town/land/TowerDeploymentArea.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingTemplate.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(TowerDeploymentArea::LevelData) {
  type.Namespace("QorvSim.Common");
  type.Name("LevelData");
  type.In<TowerDeploymentArea>();
  QORV_FIELDS(m_addedTiles, m_totalEnergy);
}
QORV_DESCRIBE(TowerDeploymentArea) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("TemplateID", &Self::TemplateID).InJson();
  type.Add("m_allowTowerCopies", &Self::m_allowTowerCopies).InJson();
  type.Add("m_debugName", &Self::m_debugName).InJson();
  type.Add("m_levels", &Self::m_levels).InJson();
}
QORV_DESCRIBE(TowerDeploymentAreaInstance) {
  type.Namespace("QorvSim.Common");
}

std::vector<IntVector2> TowerDeploymentArea::GetAddedTiles(int32_t a_beginLevel, int32_t a_endLevel) const {
  return GetTiles(std::max(a_beginLevel, 1), a_endLevel);
}

std::vector<IntVector2> TowerDeploymentArea::GetTiles(int32_t a_beginLevel, int32_t a_endLevel) const {
  std::vector<IntVector2> tiles;
  const int32_t end = std::min(a_endLevel, static_cast<int32_t>(m_levels.size()));
  for (int32_t level = a_beginLevel; level < end; ++level) {
    const std::vector<IntVector2>& added = m_levels[static_cast<size_t>(level)].m_addedTiles;
    tiles.insert(tiles.end(), added.begin(), added.end());
  }
  return tiles;
}

int32_t TowerDeploymentArea::GetEnergy(int32_t a_level) const {
  if (a_level <= 0 || m_levels.empty()) return 0;
  return m_levels[std::min(static_cast<size_t>(a_level), m_levels.size()) - 1].m_totalEnergy;
}

TowerDeploymentAreaInstance::TowerDeploymentAreaInstance(Ref<TowerDeploymentArea> a_template, int32_t a_level)
    : Template(std::move(a_template)), m_tiles(Template->GetTilesAtLevel(a_level)), m_level(a_level) {}
TowerDeploymentAreaInstance::~TowerDeploymentAreaInstance() = default;

void TowerDeploymentAreaInstance::LevelDeployArea(int32_t a_newLevel) {
  if (a_newLevel <= m_level) return;
  const std::vector<IntVector2> added = Template->GetAddedTiles(m_level, a_newLevel);
  m_tiles.insert(m_tiles.end(), added.begin(), added.end());
  m_level = a_newLevel;
}

int32_t TowerDeploymentAreaInstance::GetRemainingEnergy() const {
  return HasEnergyLimit() ? Template->GetEnergy(m_level) - m_containedEnergy : TowerDeploymentArea::c_noLimit;
}
bool TowerDeploymentAreaInstance::ContainsTile(IntVector2 a_tile) const {
  return std::find(m_tiles.begin(), m_tiles.end(), a_tile) != m_tiles.end();
}
bool TowerDeploymentAreaInstance::Contains(const BuildingData& a_data) const {
  return std::find(m_containedBuildings.begin(), m_containedBuildings.end(), &a_data) != m_containedBuildings.end();
}

static int32_t EnergyOf(const BuildingData& a_data) {
  return a_data.Template()->RequiresTowerDeploymentArea() ? a_data.Template()->PlacementCost() : 0;
}

bool TowerDeploymentAreaInstance::CanPlaceBuilding(const BuildingData& a_data, IntVector2 a_gridPos) const {
  const BuildingTemplate& kind = *a_data.Template();
  for (int32_t x = 0; x < kind.Dimension.X; ++x) {
    for (int32_t y = 0; y < kind.Dimension.Y; ++y) {
      if (!ContainsTile(a_gridPos + IntVector2(x, y))) return false;
    }
  }
  if (Contains(a_data)) return true;
  const int32_t cost = EnergyOf(a_data);
  if (cost > 0 && Template->GetEnergy(m_level) >= 0 && GetRemainingEnergy() < cost) return false;
  return Template->m_allowTowerCopies ||
         std::none_of(m_containedBuildings.begin(), m_containedBuildings.end(),
                      [&](const Ref<BuildingData>& a_other) { return a_other->m_templateId == a_data.m_templateId; });
}

void TowerDeploymentAreaInstance::PlaceBuilding(BuildingData& a_data) {
  if (Contains(a_data)) return;
  m_containedBuildings.push_back(&a_data);
  m_containedEnergy += EnergyOf(a_data);
  a_data.TowerAreaID = Template->TemplateID;
  EnergyChanged.Raise();
}
void TowerDeploymentAreaInstance::RemoveBuilding(BuildingData& a_data) {
  if (std::erase(m_containedBuildings, Ref<BuildingData>(&a_data)) == 0) return;
  m_containedEnergy -= EnergyOf(a_data);
  a_data.TowerAreaID = -1;
  EnergyChanged.Raise();
}

}  // namespace qorv
