// The assets for towns in one environment: outskirts, roads, the tile grid and the plots of buildings.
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

  Enums::ENVITYPE EnvironmentType = Enums::ENVITYPE::FOREST;
  int32_t OutskirtTID = 0;
  int32_t OutskirtMeteorTID = 0;  // used while there is a meteor outside the town
  TIDs RoadVariantTIDs;
  TIDs RoadShapeTIDs;
  TIDs PlotLandTIDs;  // by the size of the building, starting with 1; this applies to all lists below
  TIDs PlotHoleTIDs;
  TIDs PlotShadowTIDs;
  TIDs PlotBaseDefTIDs;
  TIDs PlotBaseGuardTIDs;
  TIDs PlotBaseFodderTIDs;
  int32_t PlotLandTowerTID = 0;
  int32_t PlotBaseGooRefineryTID = 0;
  int32_t TileGridTID = 0;
  int32_t DeploymentZoneTID = 0;
  int32_t TownEditDeploymentZoneTID = 0;
};

}  // namespace qorv
