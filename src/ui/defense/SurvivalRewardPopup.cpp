#include "ui/defense/SurvivalRewardPopup.h"

#include <algorithm>

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "ui/base/UIUtils.h"
#include "ui/defense/StarAverage.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(SurvivalRewardPopup) {
  QORV_FIELDS(m_info, m_PlayerScoreRectTrans, m_PlayerScoreText, m_bandFillImages, m_infoBandThresholdTexts,
              m_playerOverallScoreText);
  QORV_METHODS(OnCloseClicked);
}

static constexpr float c_lengthOfBand = 220;

SurvivalRewardPopup::SurvivalRewardPopup() = default;
SurvivalRewardPopup::~SurvivalRewardPopup() = default;

void SurvivalRewardPopup::OnEnabled() {
  QorvBaseUI::OnEnabled();
  Init();
}

void SurvivalRewardPopup::Init() {
  const PlayerData* player = PlayerData::Current();
  if (m_info.empty() || !player || std::exchange(m_initStarted, true)) return;
  ShowStarAverage(m_playerOverallScoreText, player->PvP->TotalStarAvg());
  const std::vector<Ref<SurvivalReward>>& tiers = SurvivalRewardManager::Get().Manifest->Rewards;
  for (size_t i = 0; i < std::min(tiers.size(), m_info.size()); ++i) {
    SafeTemplate* safe = SafeManager::Find(tiers[i]->m_lootID);
    LootAmountsTemplate* amounts = safe ? SafeContents::AmountsOf(*safe) : nullptr;
    if (m_info[i] && amounts) m_info[i]->SetupInfoPanel(*safe, *amounts, false);
    if (i < m_infoBandThresholdTexts.size()) ShowBreakpoint(m_infoBandThresholdTexts[i], tiers[i]->m_breakpoint);
  }
}

void SurvivalRewardPopup::Open(int32_t a_bandTier) {
  for (size_t i = 0; i < m_info.size(); ++i) UIUtils::SetActive(m_info[i], static_cast<int32_t>(i) == a_bandTier);
  Init();
  Owner().SetActive(true);
}
void SurvivalRewardPopup::OnCloseClicked() {
  CloseUI(false);
}

void SurvivalRewardPopup::SetPlayerInfo(int32_t a_bandIndex, float a_elo, const Pictures& a_fillAmounts) {
  ShowStarAverage(m_PlayerScoreText, a_elo);
  SetPlayerInfo(a_bandIndex, a_fillAmounts);
}
void SurvivalRewardPopup::SetPlayerInfo(int32_t a_bandIndex, int32_t a_elo, const Pictures& a_fillAmounts) {
  UIUtils::SetMadlibArgs(m_PlayerScoreText, "NUM", a_elo, true);
  SetPlayerInfo(a_bandIndex, a_fillAmounts);
}
void SurvivalRewardPopup::SetPlayerInfo(int32_t a_bandIndex, const Pictures& a_fillAmounts) {
  for (size_t i = 0; i < std::min(m_bandFillImages.size(), a_fillAmounts.size()); ++i) {
    if (m_bandFillImages[i] && a_fillAmounts[i]) m_bandFillImages[i]->SetFillAmount(a_fillAmounts[i]->FillAmount());
  }
  const auto band = static_cast<size_t>(a_bandIndex);
  if (!m_PlayerScoreRectTrans || band >= m_bandFillImages.size() || !m_bandFillImages[band]) return;
  m_PlayerScoreRectTrans->Owner().SetParent(&m_bandFillImages[band]->Owner(), Keep::World);
  m_PlayerScoreRectTrans->SetAtX(m_bandFillImages[band]->FillAmount() * c_lengthOfBand);
}

}  // namespace qorv
