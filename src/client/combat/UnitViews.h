// Gives the simulation's units their views, out of the pools. The root of the client installs it.
#pragma once

#include "simulation/ports/UnitViewPort.h"

namespace qorv {

class UnitViews final : public UnitViewPort {
 public:
  InterfaceRef<UnitView> TakeView(int32_t a_basePrefabTID) override;
  void ReleaseView(UnitView& a_view) override;
};

}  // namespace qorv
