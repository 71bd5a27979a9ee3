#include "simulation/state/EnvironmentTemplate.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentTemplate) {
  type.Add("m_environmentType", &Self::m_environmentType);
  type.Add("m_outskirtTID", &Self::m_outskirtTID);
  type.Add("m_outskirtMeteorTID", &Self::m_outskirtMeteorTID);
  type.Add("m_roadVariantTIDs", &Self::m_roadVariantTIDs);
  type.Add("m_roadShapeTIDs", &Self::m_roadShapeTIDs);
  type.Add("m_plotLandTIDs", &Self::m_plotLandTIDs);
  type.Add("m_plotLandTowerTID", &Self::m_plotLandTowerTID);
  type.Add("m_plotHoleTIDs", &Self::m_plotHoleTIDs);
  type.Add("m_plotShadowTIDs", &Self::m_plotShadowTIDs);
  type.Add("m_plotBaseDefTIDs", &Self::m_plotBaseDefTIDs);
  type.Add("m_plotBaseGuardTIDs", &Self::m_plotBaseGuardTIDs);
  type.Add("m_plotBaseFodderTIDs", &Self::m_plotBaseFodderTIDs);
  type.Add("m_plotBaseGooRefineryTID", &Self::m_plotBaseGooRefineryTID);
  type.Add("m_tileGridTID", &Self::m_tileGridTID);
  type.Add("m_deploymentZoneTID", &Self::m_deploymentZoneTID);
  type.Add("m_townEditDeploymentZoneTID", &Self::m_townEditDeploymentZoneTID);
}

}  // namespace qorv
