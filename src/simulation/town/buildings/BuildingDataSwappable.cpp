#include "simulation/town/buildings/BuildingDataSwappable.h"

#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingData.h"

namespace qorv {

QORV_DESCRIBE(BuildingDataSwappable) {}

BuildingDataSwappable::BuildingDataSwappable(Ref<BuildingInstance> a_shown, GameInstance* a_game)
    : BuildingInstance(a_shown->Data, a_game), m_shown(std::move(a_shown)), m_occupantID(m_shown->TemplateID()) {}

bool BuildingDataSwappable::ReplaceOccupant(int32_t /*a_slot*/, int32_t a_appearanceID) {
  m_shown->SwapTemplate(a_appearanceID);
  return true;
}

}  // namespace qorv
