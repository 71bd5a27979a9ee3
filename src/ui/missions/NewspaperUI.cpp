#include "ui/missions/NewspaperUI.h"

#include "client/NotBuilt.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

QORV_DESCRIBE(NewspaperUI) {
  type.Add("m_rotatingEntries", &Self::m_rotatingEntries);
  type.Add("m_defaultRotatingEntry", &Self::m_defaultRotatingEntry);
  type.Add("m_alwaysOnEntries", &Self::m_alwaysOnEntries);
  type.Add("m_tipText", &Self::m_tipText);
  type.Add("m_rotateDelaySeconds", &Self::m_rotateDelaySeconds);
  type.Add("m_tipRotateDelaySeconds", &Self::m_tipRotateDelaySeconds);
  type.Add("m_tipsLT", &Self::m_tipsLT);
}
NewspaperUI::NewspaperUI() = default;
NewspaperUI::~NewspaperUI() = default;
void NewspaperUI::ClosePanel(const std::string& /*a_closedSource*/) {
  NotBuilt("NewspaperUI::ClosePanel");
}
void NewspaperUI::RefreshPanel(NewspaperEntry* /*a_entry*/) {
  NotBuilt("NewspaperUI::RefreshPanel");
}
BattleRecordPvP* NewspaperUI::GetLatestDefenseReport() {
  NotBuilt("NewspaperUI::GetLatestDefenseReport");
}
NewspaperUI::Events NewspaperUI::GetCompletedEvents() {
  NotBuilt("NewspaperUI::GetCompletedEvents");
}
NewspaperUI::Events NewspaperUI::GetEventsStartingToday() {
  NotBuilt("NewspaperUI::GetEventsStartingToday");
}
NewspaperUI::Events NewspaperUI::GetEventsEndingToday() {
  NotBuilt("NewspaperUI::GetEventsEndingToday");
}
NewspaperUI::Events NewspaperUI::GetActiveEvents() {
  NotBuilt("NewspaperUI::GetActiveEvents");
}
NewspaperUI::Events NewspaperUI::GetPreviewEvents() {
  NotBuilt("NewspaperUI::GetPreviewEvents");
}
std::vector<std::pair<Ref<QorvEventThermometerComponentInstance>, int32_t>> NewspaperUI::GetUncollectedRewards() {
  NotBuilt("NewspaperUI::GetUncollectedRewards");
}
int32_t NewspaperUI::GetTotalELOChange() {
  NotBuilt("NewspaperUI::GetTotalELOChange");
}
int32_t NewspaperUI::GetAttackELOChange() {
  NotBuilt("NewspaperUI::GetAttackELOChange");
}
int32_t NewspaperUI::GetDefenseELOChange() {
  NotBuilt("NewspaperUI::GetDefenseELOChange");
}
float NewspaperUI::GetTotalStarAvgChange() {
  NotBuilt("NewspaperUI::GetTotalStarAvgChange");
}
float NewspaperUI::GetAttackStarAvgChange() {
  NotBuilt("NewspaperUI::GetAttackStarAvgChange");
}
float NewspaperUI::GetDefenseStarAvgChange() {
  NotBuilt("NewspaperUI::GetDefenseStarAvgChange");
}
bool NewspaperUI::PlayerInGuild() {
  NotBuilt("NewspaperUI::PlayerInGuild");
}
GuildSafePackage* NewspaperUI::GetGuildSafe() {
  NotBuilt("NewspaperUI::GetGuildSafe");
}
bool NewspaperUI::HasDMOffers() {
  NotBuilt("NewspaperUI::HasDMOffers");
}
std::vector<Ref<Item>> NewspaperUI::GetActiveDMs() {
  NotBuilt("NewspaperUI::GetActiveDMs");
}
std::vector<Ref<MapPOITemplate>> NewspaperUI::GetActivePeriodicPOIs() {
  NotBuilt("NewspaperUI::GetActivePeriodicPOIs");
}
void NewspaperUI::OnEnabled() {}

}  // namespace qorv
