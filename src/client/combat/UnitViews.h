// Provides the simulation with the views of units, using object pools.
#pragma once

#include "simulation/ports/UnitViewPort.h"

namespace qorv {

class UnitViews final : public UnitViewPort {
 public:
  InterfaceRef<UnitView> AcquireView(int32_t a_basePrefabTID) override;
  void ReleaseView(UnitView& a_view) override;
};

}  // namespace qorv
