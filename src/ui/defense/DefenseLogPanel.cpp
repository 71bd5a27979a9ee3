#include "ui/defense/DefenseLogPanel.h"

#include <algorithm>
#include <ranges>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScrollView.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "services/chat/QorvChat.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/defense/DefenseLogEntry.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/DailyMissions.h"

namespace qorv {

QORV_DESCRIBE(DefenseLogPanel) {
  QORV_FIELDS(m_scrollRect, m_listAttachObj, m_noRecapsPrompt, m_defenseRewardsNotice, m_revengeNotice,
              m_DefenseLogRecordTID);
  QORV_METHODS(OnTestDefensesButtonClicked, CloseButtonClicked);
}

LogSubSystem& DefenseLogPanel::SubSys = LogSubSystem::Create("deflog", LogLevel::All);

DefenseLogPanel::DefenseLogPanel() = default;
DefenseLogPanel::~DefenseLogPanel() = default;

bool DefenseLogPanel::HasActions() {
  const TownInstance* town = Current::PlayerTown();
  return town && town->HasUnviewedBattleRecord();
}
bool DefenseLogPanel::HasActions2() {
  const PlayerData* player = PlayerData::Current();
  return player && player->PvP->HasCratesToOpen();
}

void DefenseLogPanel::OnStarted() {
  ScrollToTop();
}
void DefenseLogPanel::OnCreated() {
  QorvChat::OnDirectMessagesUpdated.AddWhileRunning(this, &DefenseLogPanel::OnMessagesUpdated);
}
void DefenseLogPanel::OnEnabled() {
  Start(UpdateTimesCR());
}
void DefenseLogPanel::OnDisabled() {
  UIUtils::SetActive(m_noRecapsPrompt, false);
  UIUtils::SetActive(m_defenseRewardsNotice, false);
  Clear();
}
void DefenseLogPanel::OnDestroyed() {
  Clear();
}

// --- Rows ---

void DefenseLogPanel::SetupPanel(DefenseRewardsUI* a_parent) {
  m_parent = a_parent;
  DailyMissions::RequestUpdates();
  Clear();
  CreateRecords();
  QorvChat::UpdateDirectMessages();               // attackers may send a message after the attack
  BattleRecordPvP::MarkAllBattleRecordsViewed();  // the rows keep their "new" badges
  UIUtils::SetActive(m_defenseRewardsNotice, HasActions2());
  Start(AllowTapsCR());
}

void DefenseLogPanel::OnMessagesUpdated() {
  for (const Ref<DefenseLogEntry>& entry : m_battleRecords) entry->ShowAttackerMessage();
}

Routine DefenseLogPanel::UpdateTimesCR() {
  while (true) {
    co_await RealSeconds(1);
    for (const Ref<DefenseLogEntry>& entry : m_battleRecords) entry->ShowTimeSinceAttack();
  }
}

// Enables the buttons for replays and revenge at the end of the frame, so that the tap that has opened the log does not
// press one of them.
Routine DefenseLogPanel::AllowTapsCR() {
  co_await EndOfFrame();
  for (const Ref<DefenseLogEntry>& entry : m_battleRecords) entry->CanInteractWithButtons = true;
}

static void ReportWonDefense() {
  const auto action = New<WonDefenseAction>();
  action->m_wonDefense = true;
  ServerActionManager::SendAction(action);
  TellMissions({New<MissionWonDefenseData>()}, ToldTo::Both);
}

void DefenseLogPanel::CreateRecords() {
  const TownInstance* town = Current::PlayerTown();
  AssetCacher& assets = AssetCacher::Get();
  const std::vector<Ref<BattleRecordPvP>> records =
      town && m_listAttachObj ? town->PendingResults : std::vector<Ref<BattleRecordPvP>>();
  // The newest record first, because tutorials point to the object that was created first.
  for (const Ref<BattleRecordPvP>& record : records | std::views::reverse) {
    auto* entry = assets.InstantiateComponent<DefenseLogEntry>(m_DefenseLogRecordTID, m_listAttachObj.Get());
    if (!entry) break;
    m_rows.push_back(&entry->Owner());
    if (!entry->CreateRecord(record)) continue;
    m_battleRecords.push_back(entry);
    entry->ClosePanel.Add(this, &DefenseLogPanel::CloseButtonClicked);
    entry->Removed.Add(this, &DefenseLogPanel::RecordRemoved);
    if (record->m_starsAwarded <= 1) ReportWonDefense();
  }
  SortRecords();
  ShowNotices();
  ScrollToTop();
}

void DefenseLogPanel::RecordRemoved(DefenseLogEntry* a_entry) {
  std::erase(m_battleRecords, Ref(a_entry));
  std::erase(m_rows, Ref(&a_entry->Owner()));
  ShowNotices();
}

void DefenseLogPanel::ShowNotices() {
  UIUtils::SetActive(m_noRecapsPrompt, m_battleRecords.empty());
  UIUtils::SetActive(m_revengeNotice, std::ranges::any_of(m_battleRecords, &DefenseLogEntry::OffersRevenge));
}

int32_t DefenseLogPanel::DefenseLogEntrySorter::Compare(const Key& a_x, const Key& a_y) {
  if (a_x.secondsSinceAttack != a_y.secondsSinceAttack) {
    return a_x.secondsSinceAttack < a_y.secondsSinceAttack ? -1 : 1;
  }
  return a_x.isWatched == a_y.isWatched ? 0 : a_x.isWatched ? -1 : 1;
}
int32_t DefenseLogPanel::DefenseLogEntrySorter::Compare(const DefenseLogEntry& a_x, const DefenseLogEntry& a_y) {
  return Compare(KeyOf(a_x), KeyOf(a_y));
}
DefenseLogPanel::DefenseLogEntrySorter::Key DefenseLogPanel::DefenseLogEntrySorter::KeyOf(
    const DefenseLogEntry& a_entry) {
  return {a_entry.GetSecondsSinceAttack(), a_entry.Record()->m_hasBeenWatched};
}

// Moves the rows below those of records that cannot be displayed.
void DefenseLogPanel::SortRecords() {
  // Determines each key only once, because the time since the attack changes.
  std::vector<std::pair<DefenseLogEntrySorter::Key, Ref<DefenseLogEntry>>> sorted;
  for (const Ref<DefenseLogEntry>& entry : m_battleRecords) {
    sorted.emplace_back(DefenseLogEntrySorter::KeyOf(*entry), entry);
  }
  std::ranges::stable_sort(sorted, [](const auto& a_x, const auto& a_y) {
    return DefenseLogEntrySorter::Compare(a_x.first, a_y.first) < 0;
  });
  for (size_t i = 0; i < sorted.size(); ++i) {
    m_battleRecords[i] = sorted[i].second;
    m_battleRecords[i]->Owner().MoveLast();
  }
}

void DefenseLogPanel::Clear() {
  for (const Ref<SceneObject>& row : m_rows) {
    if (row) Destroy(row);
  }
  m_rows.clear();
  m_battleRecords.clear();
}
void DefenseLogPanel::ScrollToTop() {
  if (m_scrollRect) m_scrollRect->SetPositionY(1);
}

// --- Buttons ---

void DefenseLogPanel::OnTestDefensesButtonClicked() {
  if (auto* fullScreen = Get<FullScreenUI>()) fullScreen->SetManageInTownButtons(false);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OwnTownAttackButtonClicked();
  CloseButtonClicked();
}
void DefenseLogPanel::CloseButtonClicked() {
  if (m_parent) m_parent->BaseClose(true);
}

}  // namespace qorv
