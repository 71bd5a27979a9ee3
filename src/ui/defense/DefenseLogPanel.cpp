#include "ui/defense/DefenseLogPanel.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScrollView.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/BattleRecordPvP.h"
#include "ui/defense/DefenseLogEntry.h"
#include "ui/defense/DefenseRewardsUI.h"

namespace qorv {

QORV_DESCRIBE(DefenseLogPanel) {
  type.Add("m_scrollRect", &Self::m_scrollRect);
  type.Add("m_listAttachObj", &Self::m_listAttachObj);
  type.Add("m_noRecapsPrompt", &Self::m_noRecapsPrompt);
  type.Add("m_defenseRewardsNotice", &Self::m_defenseRewardsNotice);
  type.Add("m_DefenseLogRecordTID", &Self::m_DefenseLogRecordTID);
}
int32_t DefenseLogPanel::DefenseLogEntrySorter::Compare(const DefenseLogEntry& /*a_x*/,
                                                        const DefenseLogEntry& /*a_y*/) {
  NotBuilt("DefenseLogPanel::DefenseLogEntrySorter::Compare");
}

LogSubSystem& DefenseLogPanel::SubSys = LogSubSystem::Create("deflog", LogLevel::All);

DefenseLogPanel::DefenseLogPanel() = default;
DefenseLogPanel::~DefenseLogPanel() = default;
bool DefenseLogPanel::HasActions() {
  NotBuilt("DefenseLogPanel::HasActions");
}
bool DefenseLogPanel::HasActions2() {
  NotBuilt("DefenseLogPanel::HasActions2");
}
void DefenseLogPanel::SetupPanel(DefenseRewardsUI* /*a_parent*/) {
  NotBuilt("DefenseLogPanel::SetupPanel");
}
void DefenseLogPanel::ScrollToTop() {
  NotBuilt("DefenseLogPanel::ScrollToTop");
}
void DefenseLogPanel::Clear() {
  NotBuilt("DefenseLogPanel::Clear");
}
void DefenseLogPanel::OnTestDefensesButtonClicked() {
  NotBuilt("DefenseLogPanel::OnTestDefensesButtonClicked");
}
void DefenseLogPanel::CloseButtonClicked() {
  NotBuilt("DefenseLogPanel::CloseButtonClicked");
}
void DefenseLogPanel::OnStarted() {}
void DefenseLogPanel::OnEnabled() {}
void DefenseLogPanel::OnDisabled() {}
void DefenseLogPanel::OnDestroyed() {}

}  // namespace qorv
