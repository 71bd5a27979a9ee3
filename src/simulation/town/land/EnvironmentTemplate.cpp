#include "simulation/town/land/EnvironmentTemplate.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentTemplate) {
  type.Add("m_environmentType", &Self::EnvironmentType);
  type.Add("m_outskirtTID", &Self::OutskirtTID);
  type.Add("m_outskirtMeteorTID", &Self::OutskirtMeteorTID);
  type.Add("m_roadVariantTIDs", &Self::RoadVariantTIDs);
  type.Add("m_roadShapeTIDs", &Self::RoadShapeTIDs);
  type.Add("m_plotLandTIDs", &Self::PlotLandTIDs);
  type.Add("m_plotLandTowerTID", &Self::PlotLandTowerTID);
  type.Add("m_plotHoleTIDs", &Self::PlotHoleTIDs);
  type.Add("m_plotShadowTIDs", &Self::PlotShadowTIDs);
  type.Add("m_plotBaseDefTIDs", &Self::PlotBaseDefTIDs);
  type.Add("m_plotBaseGuardTIDs", &Self::PlotBaseGuardTIDs);
  type.Add("m_plotBaseFodderTIDs", &Self::PlotBaseFodderTIDs);
  type.Add("m_plotBaseGooRefineryTID", &Self::PlotBaseGooRefineryTID);
  type.Add("m_tileGridTID", &Self::TileGridTID);
  type.Add("m_deploymentZoneTID", &Self::DeploymentZoneTID);
  type.Add("m_townEditDeploymentZoneTID", &Self::TownEditDeploymentZoneTID);
}

}  // namespace qorv
