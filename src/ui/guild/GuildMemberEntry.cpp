#include "ui/guild/GuildMemberEntry.h"

#include "client/start/QorvSimClient.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/types/Describe.h"
#include "net/PlayerSummaryData.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/ScoreData.h"
#include "ui/base/UIUtils.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

QORV_DESCRIBE(GuildMemberEntry) {
  QORV_FIELDS(m_placeText, m_nameText, m_levelText, m_levelObject, m_scoreText, m_rankIcon, m_localMark);
  QORV_METHODS(OnClicked);
}

GuildMemberEntry::GuildMemberEntry() = default;
GuildMemberEntry::~GuildMemberEntry() = default;

PlayerSummaryData* GuildMemberEntry::Summary() const {
  return m_summary.Get();
}
ScoreData* GuildMemberEntry::Score() const {
  return m_score.Get();
}

// Scores hold the rating in their lower half, and the rank in their upper one.
static int64_t ShownRating(int64_t a_score) {
  const QorvSimClient* client = QorvSimClient::Instance();
  const int64_t perRank = client && client->RankSettings() ? client->RankSettings()->EloAmountRankMultiplier() : 0;
  return static_cast<int32_t>(a_score) + (a_score >> 32) * perRank;
}

static std::string NameOf(const ScoreData& a_score) {
  if (a_score.user() && !a_score.user()->userName().empty()) return a_score.user()->userName();
  return a_score.playerHandle() ? a_score.playerHandle()->userName() : a_score.guildName();
}

void GuildMemberEntry::UpdateView(Ref<ScoreData> a_score, bool a_isLocal) {
  UpdateView(nullptr, std::move(a_score), a_isLocal, -1);
}

void GuildMemberEntry::UpdateView(Ref<PlayerSummaryData> a_summary, Ref<ScoreData> a_score, bool a_isLocal,
                                  int32_t a_rankOverride) {
  m_summary = std::move(a_summary);
  m_score = std::move(a_score);
  m_isLocal = a_isLocal;
  UIUtils::SetActive(m_localMark, a_isLocal);
  if (m_score) {
    const int32_t place = a_rankOverride < 0 ? m_score->rank() : a_rankOverride;
    if (m_placeText) m_placeText->SetText(std::to_string(place));
    if (m_nameText) m_nameText->SetText(WithoutTags(NameOf(*m_score)));
    if (m_scoreText) m_scoreText->SetText(FormatNumber(ShownRating(m_score->value), "N0", Culture::Current()));
  }
  UIUtils::SetActive(m_levelObject, m_summary != nullptr);
  UIUtils::SetActive(m_rankIcon, m_summary != nullptr);
  if (!m_summary) return;
  if (m_levelText) m_levelText->SetText(std::to_string(m_summary->TownLevel));
  if (m_rankIcon) m_rankIcon->Init(m_summary->PvPRank, m_summary->RewardBand, -1);
}

}  // namespace qorv
