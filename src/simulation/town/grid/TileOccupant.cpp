#include "simulation/town/grid/TileOccupant.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(TileOccupant) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(GridPos);
}

LogSubSystem& TileOccupant::SubSys = LogSubSystem::Create("TileOccupant");

TileOccupant::TileOccupant() = default;
TileOccupant::TileOccupant(IntVector2 a_gridPos) : GridPos(a_gridPos) {}
TileOccupant::TileOccupant(const TileOccupant&) = default;
TileOccupant::~TileOccupant() = default;

TargetableInstance* TileOccupant::GetShield() const {
  return m_shields.empty() ? nullptr : m_shields.front().Get();
}
void TileOccupant::AddShield(Ref<TargetableInstance> a_shield) {
  if (std::find(m_shields.begin(), m_shields.end(), a_shield) == m_shields.end()) {
    m_shields.push_back(std::move(a_shield));
  }
}
void TileOccupant::RemoveShield(const TargetableInstance* a_shield) {
  const auto found = std::find(m_shields.begin(), m_shields.end(), a_shield);
  if (found != m_shields.end()) m_shields.erase(found);
}

}  // namespace qorv
