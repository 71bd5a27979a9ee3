#include "ui/ranks/RankIconPanel.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/world/PvPData.h"
#include "ui/ranks/RankVictoryPointView.h"

namespace qorv {

QORV_DESCRIBE(RankIconPanel) {
  type.Add("m_rankIcon", &Self::m_rankIcon);
  type.Add("m_rankGlowIcon", &Self::m_rankGlowIcon);
  type.Add("m_rankTitleBG", &Self::m_rankTitleBG);
  type.Add("m_rankTitleText", &Self::m_rankTitleText);
  type.Add("m_rankLevelText", &Self::m_rankLevelText);
  type.Add("m_rankFlavorText", &Self::m_rankFlavorText);
  type.Add("m_victoryPointPips", &Self::m_victoryPointPips);
  type.Add("m_victoryPointBG", &Self::m_victoryPointBG);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_celebration", &Self::m_celebration);
  type.Add("m_rank10FX", &Self::m_rank10FX);
  type.Add("m_initAsPlayer", &Self::m_initAsPlayer);
  type.Add("m_initWithPlayerRewardBand", &Self::m_initWithPlayerRewardBand);
  type.Add("m_showName", &Self::m_showName);
  type.Add("m_showVictoryPoints", &Self::m_showVictoryPoints);
  type.Method("SetNextRank", &Self::SetNextRank);
  type.Method("ShowCelebration", &Self::ShowCelebration);
}

RankIconPanel::RankIconPanel() = default;
RankIconPanel::~RankIconPanel() = default;

void RankIconPanel::InitAsLocalPlayer(bool /*a_initWithRewardBand*/) {
  NotBuilt("RankIconPanel::InitAsLocalPlayer");
}

void RankIconPanel::Init(int32_t /*a_rank*/, Band /*a_rewardBand*/, int32_t /*a_victoryPoints*/) {
  NotBuilt("RankIconPanel::Init");
}

void RankIconPanel::Init(const PvPData& a_rankData, Band a_rewardBand) {
  Init(a_rankData.CurrentBandID(), a_rewardBand, a_rankData.VictoryPoints);
}

void RankIconPanel::AdoptPlayerBand() {
  NotBuilt("RankIconPanel::AdoptPlayerBand");
}

void RankIconPanel::SetBand(Band /*a_band*/) {
  NotBuilt("RankIconPanel::SetBand");
}

void RankIconPanel::SetLevel(int32_t /*a_level*/) {
  NotBuilt("RankIconPanel::SetLevel");
}

void RankIconPanel::ShowVictoryPoints(bool /*a_show*/) {
  NotBuilt("RankIconPanel::ShowVictoryPoints");
}

void RankIconPanel::AnimateInVictoryPoint(Ref<PvPData> /*a_newRank*/, Band /*a_newBand*/) {
  NotBuilt("RankIconPanel::AnimateInVictoryPoint");
}

void RankIconPanel::AnimateOutVictoryPoint(Ref<PvPData> /*a_newRank*/, Band /*a_newBand*/) {
  NotBuilt("RankIconPanel::AnimateOutVictoryPoint");
}

void RankIconPanel::SetNextRank() {
  NotBuilt("RankIconPanel::SetNextRank");
}

void RankIconPanel::ShowCelebration() {
  NotBuilt("RankIconPanel::ShowCelebration");
}

}  // namespace qorv
