#include "ui/ranks/RankIconPanel.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/ranks/RankSettings.h"
#include "ui/ranks/RankVictoryPointView.h"

namespace qorv {

QORV_DESCRIBE(RankIconPanel) {
  QORV_FIELDS(m_rankIcon, m_rankGlowIcon, m_rankTitleBG, m_rankTitleText, m_rankLevelText, m_rankFlavorText,
              m_victoryPointPips, m_victoryPointBG, m_animator, m_celebration, m_rank10FX, m_initAsPlayer,
              m_initWithPlayerRewardBand, m_showName, m_showVictoryPoints);
  QORV_METHODS(SetNextRank, ShowCelebration);
}

static constexpr int32_t c_topRank = 10;
static constexpr float c_narrowestLargeIcon = 125;
static constexpr float c_secondsBeforeChange = 0.5f;

RankIconPanel::RankIconPanel() = default;
RankIconPanel::~RankIconPanel() = default;

static const PvPBandTemplate* FindBand(int32_t a_rank) {
  return PvPRankManager::Get().GetPvPBand(a_rank);
}
static int32_t PointsNeeded(int32_t a_rank) {
  const PvPBandTemplate* band = FindBand(a_rank);
  return band ? band->VictoryPointsNeeded : 0;
}
static RankIconPanel::Band PlayerBand() {
  const PlayerData* player = PlayerData::Current();
  return player ? SurvivalRewardManager::Get().GetSurvivalRewardBand(player->PvP->TotalStarAvg())
                : RankIconPanel::Band::NONE;
}

// --- Content ---

void RankIconPanel::OnEnabled() {
  if (m_initAsPlayer && PlayerData::Current()) InitAsLocalPlayer(m_initWithPlayerRewardBand);
}

void RankIconPanel::InitAsLocalPlayer(bool a_initWithRewardBand) {
  const PlayerData* player = PlayerData::Current();
  if (player) Init(*player->PvP, a_initWithRewardBand ? PlayerBand() : Band::NONE);
}
void RankIconPanel::Init(const PvPData& a_rankData, Band a_rewardBand) {
  Init(a_rankData.CurrentBandID(), a_rewardBand, a_rankData.VictoryPoints);
}
void RankIconPanel::Init(int32_t a_rank, Band a_rewardBand, int32_t a_victoryPoints) {
  m_rank = a_rank;
  m_victoryPoints = a_victoryPoints;
  SetBand(a_rewardBand);
  SetLevel(a_rank);
  const PvPBandTemplate* band = FindBand(a_rank);
  if (band) UIUtils::SetText(m_rankFlavorText, band->FlavorText);
  UIUtils::SetActive(m_rankTitleBG, m_showName);
  UIUtils::SetActive(m_rankTitleText, m_showName);
  if (m_showName && band) UIUtils::SetText(m_rankTitleText, band->DisplayName);
  UIUtils::SetActive(m_rank10FX, a_rank == c_topRank);
  UpdateVictoryPoints();
}

void RankIconPanel::AdoptPlayerBand() {
  SetBand(PlayerBand());
}
void RankIconPanel::SetBand(Band a_band) {
  if (!m_rankIcon) return;
  const bool isSmall = m_rankIcon->Place().Width() < c_narrowestLargeIcon;
  const int32_t icon = GameSettings::Ranks().GetIconForPVPRank(m_rank, a_band, isSmall);
  SpriteDisplayData::UpdateImage(m_rankIcon, icon);
  SpriteDisplayData::UpdateImage(m_rankGlowIcon, icon);
}
void RankIconPanel::SetLevel(int32_t a_level) {
  if (m_rankLevelText) m_rankLevelText->SetText(std::to_string(a_level));
}

void RankIconPanel::ShowVictoryPoints(bool a_show) {
  m_showVictoryPoints = a_show;
  UpdateVictoryPoints();
}
void RankIconPanel::UpdateVictoryPoints() {
  const bool areShown = m_showVictoryPoints && m_victoryPoints != -1;
  const int32_t needed = areShown ? PointsNeeded(m_rank) : 0;
  for (int32_t i = 0; i < static_cast<int32_t>(m_victoryPointPips.size()); ++i) {
    const Ref<RankVictoryPointView>& pip = m_victoryPointPips[static_cast<size_t>(i)];
    UIUtils::SetActive(pip, i < needed);
    if (pip && i < needed) pip->SetOn(i < m_victoryPoints);
  }
  UIUtils::SetActive(m_victoryPointBG, areShown);
}

// --- Changes after a battle ---

void RankIconPanel::AnimateInVictoryPoint(Ref<PvPData> a_newRank, Band a_newBand) {
  m_upcomingRank = std::move(a_newRank);
  m_upcomingBand = a_newBand;
  if (!m_showVictoryPoints) return;
  const auto isEmpty = [](const Ref<RankVictoryPointView>& a_pip) { return a_pip->Owner().Active() && !a_pip->On(); };
  const auto empty = std::ranges::find_if(m_victoryPointPips, isEmpty);
  if (empty != m_victoryPointPips.end()) (*empty)->ShowGain(true);
  if (m_rank != c_topRank && empty - m_victoryPointPips.begin() > PointsNeeded(m_rank)) ChangeRank("RankUp");
}
void RankIconPanel::AnimateOutVictoryPoint(Ref<PvPData> a_newRank, Band a_newBand) {
  m_upcomingRank = std::move(a_newRank);
  m_upcomingBand = a_newBand;
  if (!m_showVictoryPoints) return;
  const auto isFull = [](const Ref<RankVictoryPointView>& a_pip) { return a_pip->Owner().Active() && a_pip->On(); };
  const auto full = std::find_if(m_victoryPointPips.rbegin(), m_victoryPointPips.rend(), isFull);
  if (full != m_victoryPointPips.rend()) {
    (*full)->ShowLoss(true);
  } else {
    ChangeRank("RankDown");
  }
}

void RankIconPanel::ChangeRank(const char* a_trigger) {
  if (m_animator) {
    Start(ChangeRankCR(a_trigger));
  } else {
    SetNextRank();
  }
}
Routine RankIconPanel::ChangeRankCR(const char* a_trigger) {
  co_await Seconds(c_secondsBeforeChange);
  UIUtils::SetTrigger(m_animator, a_trigger);
}

void RankIconPanel::SetNextRank() {
  if (m_upcomingRank) Init(*m_upcomingRank, m_upcomingBand);
}
void RankIconPanel::ShowCelebration() {
  UIUtils::SetActive(m_celebration, true);
}

}  // namespace qorv
