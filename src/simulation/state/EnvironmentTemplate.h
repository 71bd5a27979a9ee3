// The assets that make up the land of towns of one environment: outskirts, roads, the tile grid, the plots of
// buildings.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class EnvironmentTemplate : public TemplateObject {
  QORV_TYPE(EnvironmentTemplate, TemplateObject)
 public:
  using TIDs = std::vector<int32_t>;

  Enums::ENVITYPE EnvironmentType() const { return m_environmentType; }
  int32_t OutskirtTID() const { return m_outskirtTID; }
  int32_t OutskirtMeteorTID() const { return m_outskirtMeteorTID; }  // while a meteor lies outside the town
  const TIDs& RoadVariantTIDs() const { return m_roadVariantTIDs; }
  const TIDs& RoadShapeTIDs() const { return m_roadShapeTIDs; }
  // By the size of the building, from 1 on.
  const TIDs& PlotLandTIDs() const { return m_plotLandTIDs; }
  const TIDs& PlotHoleTIDs() const { return m_plotHoleTIDs; }
  const TIDs& PlotShadowTIDs() const { return m_plotShadowTIDs; }
  const TIDs& PlotBaseDefTIDs() const { return m_plotBaseDefTIDs; }
  const TIDs& PlotBaseGuardTIDs() const { return m_plotBaseGuardTIDs; }
  const TIDs& PlotBaseFodderTIDs() const { return m_plotBaseFodderTIDs; }
  int32_t PlotLandTowerTID() const { return m_plotLandTowerTID; }
  int32_t PlotBaseGooRefineryTID() const { return m_plotBaseGooRefineryTID; }
  int32_t TileGridTID() const { return m_tileGridTID; }
  int32_t DeploymentZoneTID() const { return m_deploymentZoneTID; }
  int32_t TownEditDeploymentZoneTID() const { return m_townEditDeploymentZoneTID; }

 private:
  Enums::ENVITYPE m_environmentType = Enums::ENVITYPE::FOREST;
  int32_t m_outskirtTID = 0;
  int32_t m_outskirtMeteorTID = 0;
  TIDs m_roadVariantTIDs;
  TIDs m_roadShapeTIDs;
  TIDs m_plotLandTIDs;
  int32_t m_plotLandTowerTID = 0;
  TIDs m_plotHoleTIDs;
  TIDs m_plotShadowTIDs;
  TIDs m_plotBaseDefTIDs;
  TIDs m_plotBaseGuardTIDs;
  TIDs m_plotBaseFodderTIDs;
  int32_t m_plotBaseGooRefineryTID = 0;
  int32_t m_tileGridTID = 0;
  int32_t m_deploymentZoneTID = 0;
  int32_t m_townEditDeploymentZoneTID = 0;
};

}  // namespace qorv
