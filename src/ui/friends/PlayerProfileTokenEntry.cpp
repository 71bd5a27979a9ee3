#include "ui/friends/PlayerProfileTokenEntry.h"

#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(PlayerProfileTokenEntry) {
  QORV_FIELDS(m_portrait);
}

PlayerProfileTokenEntry::PlayerProfileTokenEntry() = default;
PlayerProfileTokenEntry::~PlayerProfileTokenEntry() = default;

void PlayerProfileTokenEntry::Init(const UnitTemplate* a_unit) {
  if (a_unit) SpriteDisplayData::UpdateImage(m_portrait, a_unit->GetIcon());
}
void PlayerProfileTokenEntry::Init(const TowerDataTemplate* a_tower) {
  if (a_tower) SpriteDisplayData::UpdateImage(m_portrait, a_tower->GetInspectionIcon());
}

}  // namespace qorv
