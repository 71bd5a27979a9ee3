#include "ui/missions/DefenseLogNewsEntry.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "services/chat/QorvChat.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/defense/AttackerMessage.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {

QORV_DESCRIBE(DefenseLogNewsEntry) {
  QORV_FIELDS(m_logTransform, m_noLogTransform, m_attackerNameTxt, m_attackerLevelTxt, m_attackerELOTxt, m_eloDeltaTxt,
              m_msgParent, m_msgTxt, m_stars);
}

DefenseLogNewsEntry::DefenseLogNewsEntry() = default;
DefenseLogNewsEntry::~DefenseLogNewsEntry() = default;

void DefenseLogNewsEntry::OnCreated() {
  QorvChat::OnDirectMessagesUpdated.Add(this, &DefenseLogNewsEntry::OnPVPMessagesRetrieved);
}

bool DefenseLogNewsEntry::Init() {
  m_displayingRecord = NewspaperUI::GetLatestDefenseReport();
  UIUtils::SetActive(m_logTransform, m_displayingRecord != nullptr);
  UIUtils::SetActive(m_noLogTransform, !m_displayingRecord);
  SetTappable(m_displayingRecord != nullptr);
  if (!m_displayingRecord) return true;
  for (size_t i = 0; i < m_stars.size(); ++i) {
    if (m_stars[i]) m_stars[i]->SetCurrentIndex(m_displayingRecord->m_starsAwarded > static_cast<int32_t>(i));
  }
  UIUtils::SetMadlibArgs(m_attackerNameTxt, "TEXT", EscapeTags(m_displayingRecord->m_attackerName), true);
  UIUtils::SetMadlibArgs(m_attackerLevelTxt, "NUM", std::to_string(m_displayingRecord->m_attackerLevel), true);
  UIUtils::SetMadlibArgs(m_attackerELOTxt, "NUM", AttackerMessage::ShownRating(*m_displayingRecord), true);
  NewspaperUI::ShowChange(m_eloDeltaTxt, m_displayingRecord->m_defenderELOChange);
  SetPVPMessage();
  return true;
}

void DefenseLogNewsEntry::SetPVPMessage() {
  const AttackerMessage message = AttackerMessage::Of(*m_displayingRecord);
  UIUtils::SetActive(m_msgParent, !message.IsEmpty());
  if (!message.IsEmpty()) message.ShowOn(m_msgTxt);
  m_foundCustomPVPMessage = message.isPreGenerated || !message.IsEmpty();
}
void DefenseLogNewsEntry::OnPVPMessagesRetrieved() {
  if (!m_displayingRecord) {
    Init();  // the newspaper was opened before the battle reports arrived
  } else if (!m_foundCustomPVPMessage) {
    SetPVPMessage();
  }
}

void DefenseLogNewsEntry::OnClicked() {
  if (!m_displayingRecord) return;
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenDefenseScreen(false);
  if (ClosePanel) ClosePanel("DefenseLog");
}

}  // namespace qorv
