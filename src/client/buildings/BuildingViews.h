// Creates and releases the views of buildings for the simulation.
#pragma once

#include "simulation/ports/BuildingViewPort.h"

namespace qorv {

class BuildingViews final : public BuildingViewPort {
 public:
  InterfaceRef<BuildingView> AcquireView(int32_t a_prefabID) override;
  void ReleaseView(BuildingView& a_view, int32_t a_prefabID) override;
};

}  // namespace qorv
