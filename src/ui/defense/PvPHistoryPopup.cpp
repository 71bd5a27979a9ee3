#include "ui/defense/PvPHistoryPopup.h"

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "ui/base/UIUtils.h"
#include "ui/defense/StarAverage.h"

namespace qorv {

QORV_DESCRIBE(DefenseHistoryEntry) {
  QORV_FIELDS(m_starText);
}

DefenseHistoryEntry::DefenseHistoryEntry() = default;
DefenseHistoryEntry::~DefenseHistoryEntry() = default;

void DefenseHistoryEntry::Init(int32_t a_stars) {
  UIUtils::SetMadlibArgs(m_starText, "NUM", a_stars, true);
}

QORV_DESCRIBE(PvPHistoryPopup) {
  QORV_FIELDS(m_animator, m_attackStarAvgText, m_defenseStarAvgText, m_defenseHistoryEntryTID,
              m_historyAttackEntryParent, m_historyDefenseEntryParent);
}

PvPHistoryPopup::PvPHistoryPopup() = default;
PvPHistoryPopup::~PvPHistoryPopup() = default;

void PvPHistoryPopup::Show(bool a_show) {
  Owner().SetActive(true);  // inactive until it is first shown
  UIUtils::SetBool(m_animator, "bShow", a_show);
}

void PvPHistoryPopup::OnEnabled() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  ShowStarAverage(m_attackStarAvgText, player->PvP->AttackStarAvg());
  ShowStarAverage(m_defenseStarAvgText, player->PvP->DefenseStarAvg());
  AddEntries(player->PvP->PreviousAttacks(), m_historyAttackEntryParent, m_attackHistoryEntries);
  AddEntries(player->PvP->Shared->PreviousDefenses, m_historyDefenseEntryParent, m_defenseHistoryEntries);
}

void PvPHistoryPopup::AddEntries(const std::vector<int32_t>& a_stars, const Ref<SceneObject>& a_parent,
                                 Entries& a_entries) {
  AssetCacher& assets = AssetCacher::Get();
  for (size_t i = a_entries.size(); i < a_stars.size(); ++i) {
    auto* entry = assets.InstantiateComponent<DefenseHistoryEntry>(m_defenseHistoryEntryTID, a_parent.Get());
    if (!entry) return;
    entry->Init(a_stars[i]);
    a_entries.push_back(entry);
  }
}

}  // namespace qorv
