#include "ui/defense/PvPHistoryPopup.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DefenseHistoryEntry) {
  type.Add("m_starText", &Self::m_starText);
}
DefenseHistoryEntry::DefenseHistoryEntry() = default;
DefenseHistoryEntry::~DefenseHistoryEntry() = default;
void DefenseHistoryEntry::Init(int32_t /*a_stars*/) {
  NotBuilt("DefenseHistoryEntry::Init");
}

QORV_DESCRIBE(PvPHistoryPopup) {
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_attackStarAvgText", &Self::m_attackStarAvgText);
  type.Add("m_defenseStarAvgText", &Self::m_defenseStarAvgText);
  type.Add("m_defenseHistoryEntryTID", &Self::m_defenseHistoryEntryTID);
  type.Add("m_historyAttackEntryParent", &Self::m_historyAttackEntryParent);
  type.Add("m_historyDefenseEntryParent", &Self::m_historyDefenseEntryParent);
}
PvPHistoryPopup::PvPHistoryPopup() = default;
PvPHistoryPopup::~PvPHistoryPopup() = default;
void PvPHistoryPopup::Show(bool /*a_show*/) {
  NotBuilt("PvPHistoryPopup::Show");
}
void PvPHistoryPopup::OnEnabled() {}

}  // namespace qorv
