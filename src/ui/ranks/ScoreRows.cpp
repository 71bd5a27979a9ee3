#include "ui/ranks/ScoreRows.h"

#include "assets/AssetCacher.h"
#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "net/PersistManager.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/scores/ScoreData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildMemberEntry.h"
#include "ui/ranks/RankLeaderboardUI.h"

namespace qorv {

QORV_DESCRIBE(ScoreRows) {
  QORV_FIELDS(m_numEntries, m_entryAttachPoint, m_entryViewTID);
}

ScoreRows::ScoreRows() = default;
ScoreRows::~ScoreRows() = default;

Routine ScoreRows::Build(Ref<RankLeaderboardUI> a_screen) {
  m_screen = std::move(a_screen);
  for (const Ref<GuildMemberEntry>& entry : m_entries) {
    if (entry) entry->Owner().SetActive(false);
  }
  while (static_cast<int32_t>(m_entries.size()) < m_numEntries) {
    Ref<GuildMemberEntry> entry(AssetCacher::Get().InstantiateComponent<GuildMemberEntry>(m_entryViewTID));
    m_entries.push_back(entry);
    if (!entry) continue;
    entry->del_ShowDetails.Add(this, &ScoreRows::OnShowDetails);
    entry->Owner().SetParent(m_entryAttachPoint.Get(), Keep::Local);
    entry->Owner().SetActive(false);
    co_await NextFrame();
  }
}

void ScoreRows::Show(const Scores& a_scores) {
  const std::string local = QorvUserManager::LocalPlayerHandleID();
  for (size_t i = 0; i < a_scores.size() && i < m_entries.size(); ++i) {
    const Ref<GuildMemberEntry>& entry = m_entries[i];
    const Ref<ScoreData>& score = a_scores[i];
    if (!entry) continue;
    const std::string player = score->playerHandle() ? score->playerHandle()->id() : "";
    const bool isLocal = !player.empty() && player == local;
    entry->Owner().SetActive(true);
    entry->UpdateView(score, isLocal);
    if (player.empty()) continue;
    PersistManager::Get().GetPlayerSummaryInfo(player, [entry, score, isLocal](Ref<PlayerSummaryData> a_summary) {
      // The row may show another player by now.
      if (entry && a_summary && entry->Score() == score.Get()) entry->UpdateView(a_summary, score, isLocal, -1);
    });
  }
}

void ScoreRows::OnShowDetails(GuildMemberEntry& a_entry) {
  if (!a_entry.SummaryData()) return;
  if (!m_playerInfoDetails) {
    const int32_t profile = GameSettings::Screens().PlayerProfileDetailsTID();
    m_playerInfoDetails = UIManager::Get().OpenUI<PlayerProfileDetailsUI>(profile);
    if (m_playerInfoDetails)
      m_playerInfoDetails->del_OnTownVisited.Add(m_screen.Get(), &RankLeaderboardUI::CloseLeaderboardUI);
  }
  if (!m_playerInfoDetails) return;
  m_playerInfoDetails->UpdateView(a_entry.SummaryData(), a_entry.Score(), a_entry.IsPlayer(), -1);
  m_playerInfoDetails->Owner().SetActive(true);
}

}  // namespace qorv
