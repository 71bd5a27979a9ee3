// Lets the arsenal screen change the appearance of a building: a container with one slot. ReplaceOccupant sets the
// appearance.
#pragma once

#include "simulation/player/ITemplateSlotContainer.h"
#include "simulation/town/buildings/BuildingInstance.h"

namespace qorv {

class BuildingDataSwappable final : public BuildingInstance, public ITemplateSlotContainer {
  QORV_TYPE(BuildingDataSwappable, BuildingInstance)
 public:
  BuildingDataSwappable(Ref<BuildingInstance> a_shown, GameInstance* a_game);

  BuildingInstance& Shown() const { return *m_shown; }

  int32_t GetSlotCount() const override { return 1; }
  // Both always return the template id of the building.
  int32_t FindOccupant(int32_t /*a_id*/) const override { return m_occupantID; }
  int32_t GetOccupant(int32_t /*a_slot*/) const override { return m_occupantID; }
  bool ReplaceOccupant(int32_t a_slot, int32_t a_appearanceID) override;
  bool SwapSlottedOccupant(int32_t /*a_slot1*/, int32_t /*a_slot2*/) override { return true; }
  bool IsSlotLocked(int32_t /*a_slot*/) const override { return false; }

 private:
  const Ref<BuildingInstance> m_shown;  // the building on the grid
  const int32_t m_occupantID;
};

}  // namespace qorv
