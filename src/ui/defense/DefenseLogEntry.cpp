#include "ui/defense/DefenseLogEntry.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/BattleRecordPvP.h"
#include "ui/base/ImageSwapper.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE(DefenseLogUnitEntry) {
  type.Add("m_unitImage", &Self::m_unitImage);
  type.Add("m_lvlTxt", &Self::m_lvlTxt);
  type.Add("m_lvlImage", &Self::m_lvlImage);
  type.Add("m_deathCount", &Self::m_deathCount);
}
DefenseLogUnitEntry::DefenseLogUnitEntry() = default;
DefenseLogUnitEntry::~DefenseLogUnitEntry() = default;
void DefenseLogUnitEntry::SetupUnitRecord(int32_t /*a_unitTemplateID*/, int32_t /*a_level*/, int32_t /*a_deathCount*/) {
  NotBuilt("DefenseLogUnitEntry::SetupUnitRecord");
}

QORV_DESCRIBE(DefenseLogEntry) {
  type.Add("m_timeSinceAttack", &Self::m_timeSinceAttack);
  type.Add("m_opponentLvlTxt", &Self::m_opponentLvlTxt);
  type.Add("m_opponentNameTxt", &Self::m_opponentNameTxt);
  type.Add("m_opponentELOTxt", &Self::m_opponentELOTxt);
  type.Add("m_opponentRankView", &Self::m_opponentRankView);
  type.Add("m_unitsUsed", &Self::m_unitsUsed);
  type.Add("m_timeRemainingTxt", &Self::m_timeRemainingTxt);
  type.Add("m_damageTxt", &Self::m_damageTxt);
  type.Add("m_Star01", &Self::m_Star01);
  type.Add("m_Star02", &Self::m_Star02);
  type.Add("m_Star03", &Self::m_Star03);
  type.Add("m_playerELOAdjustedTxt", &Self::m_playerELOAdjustedTxt);
  type.Add("m_CollectButtonGO", &Self::m_CollectButtonGO);
  type.Add("m_RemoveButtonGO", &Self::m_RemoveButtonGO);
  type.Add("m_RevengeButtonGO", &Self::m_RevengeButtonGO);
  type.Add("m_WatchButtonGO", &Self::m_WatchButtonGO);
  type.Add("m_ReWatchButtonGO", &Self::m_ReWatchButtonGO);
  type.Add("m_contentParent", &Self::m_contentParent);
  type.Add("m_isNewGO", &Self::m_isNewGO);
  type.Add("m_unknownObject", &Self::m_unknownObject);
  type.Add("m_guildName", &Self::m_guildName);
  type.Add("m_guildIcon", &Self::m_guildIcon);
  type.Add("m_pvpMessageText", &Self::m_pvpMessageText);
  type.Add("ELOIncreaseColor", &Self::ELOIncreaseColor);
  type.Add("ELODecreaseColor", &Self::ELODecreaseColor);
}

LogSubSystem& DefenseLogEntry::SubSys = LogSubSystem::Create("DefenseLogEntry", LogLevel::All);

DefenseLogEntry::DefenseLogEntry() = default;
DefenseLogEntry::~DefenseLogEntry() = default;
SceneObject* DefenseLogEntry::CreateRecord(Ref<BattleRecordPvP> /*a_record*/) {
  NotBuilt("DefenseLogEntry::CreateRecord");
}
double DefenseLogEntry::GetSecondsSinceAttack() const {
  NotBuilt("DefenseLogEntry::GetSecondsSinceAttack");
}
void DefenseLogEntry::WatchButtonClicked() {
  NotBuilt("DefenseLogEntry::WatchButtonClicked");
}
void DefenseLogEntry::RevengeButtonClicked() {
  NotBuilt("DefenseLogEntry::RevengeButtonClicked");
}
void DefenseLogEntry::RemoveButtonClicked() {
  NotBuilt("DefenseLogEntry::RemoveButtonClicked");
}
void DefenseLogEntry::CollectButtonClicked() {
  NotBuilt("DefenseLogEntry::CollectButtonClicked");
}

}  // namespace qorv
