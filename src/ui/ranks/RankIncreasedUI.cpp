#include "ui/ranks/RankIncreasedUI.h"

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/ranks/RankView.h"

namespace qorv {

QORV_DESCRIBE(RankIncreasedUI) {
  QORV_FIELDS(m_animator, m_bgPanel, m_celebration, m_rankViews);
  QORV_METHODS(Animator_ShowNextRank, OnRankOutroStarted, Animator_Finish);
}

RankIncreasedUI::RankIncreasedUI() = default;
RankIncreasedUI::~RankIncreasedUI() = default;

void RankIncreasedUI::OpenRankIncrease() {
  const PlayerData* player = PlayerData::Current();
  const int32_t screen = GameSettings::Screens().RankIncreaseUITID();
  SceneObject* canvas = MainUICanvas::HasInstance() ? &MainUICanvas::Instance()->Owner() : nullptr;
  auto* ranks =
      player && player->PvP ? AssetCacher::Get().InstantiateComponent<RankIncreasedUI>(screen, canvas) : nullptr;
  if (ranks) ranks->SetupIdle(player->PvP);
}

void RankIncreasedUI::SetupRankViews() {
  const auto& manifest = PvPRankManager::Get().Manifest;
  if (!manifest) return;
  const auto& bands = manifest->PvPBandTemplates;
  const int32_t current = m_startRank->CurrentBandID();
  for (size_t i = 0; i < bands.size() && i < m_rankViews.size(); ++i) {
    const Ref<RankView>& view = m_rankViews[i];
    if (!view) continue;
    m_bandIDToRankView[bands[i]->ID] = view;
    if (m_defaultViewID == -1) m_defaultViewID = bands[i]->ID;
    view->Init(*bands[i]);
    view->Owner().SetActive(bands[i]->ID == current);
  }
  if (RankView* view = GetRankView(current)) view->Owner().SetActive(true);
}
RankView* RankIncreasedUI::GetRankView(int32_t a_bandID) const {
  for (const int32_t id : {a_bandID, m_defaultViewID}) {
    const auto found = m_bandIDToRankView.find(id);
    if (found != m_bandIDToRankView.end() && found->second) return found->second.Get();
  }
  return nullptr;
}

// --- Idle ---

void RankIncreasedUI::SetupIdle(Ref<PvPData> a_rank) {
  m_startRank = std::move(a_rank);
  SetupRankViews();
  UIUtils::SetActive(m_bgPanel, false);
  RankView* view = GetRankView(m_startRank->CurrentBandID());
  if (!view) return;
  UIUtils::SetInteger(view->animator(), "StartingLevel", m_startRank->VictoryPoints);
  const std::string state = "Rank_Level" + std::to_string(m_startRank->VictoryPoints) + "_Idle";
  if (view->animator()) view->animator()->Play(state, 1);
  view->ShowTitle(false);
}

void RankIncreasedUI::HideAnimations(bool a_animateIcon, bool a_hidePips) {
  UIUtils::SetTrigger(m_animator, "Idle");
  RankView* view = m_startRank ? GetRankView(m_startRank->CurrentBandID()) : nullptr;
  if (!view) return;
  view->AllowLeveling(false);
  if (!a_animateIcon) view->AnimateIcon(false);
  view->AnimateBG(false);
  view->PulsePips(false);
  view->ShowFlavorText(false);
  if (a_hidePips) view->HidePips();
}

// --- Animated change ---

void RankIncreasedUI::SetupAnimatedRankChange(Ref<PvPData> a_startingRank, const BattleResultPvP& a_rankChange) {
  m_startRank = std::move(a_startingRank);
  m_nextRank = a_rankChange.m_newRankData;
  SetupRankViews();
  if (RankView* view = GetRankView(m_startRank->CurrentBandID())) {
    UIUtils::SetInteger(view->animator(), "StartingLevel", m_startRank->VictoryPoints);
    UIUtils::SetInteger(view->animator(), "VictoryPointDelta", a_rankChange.m_attackerVPChange);
    if (!a_rankChange.m_bandChanged) UIUtils::SetTrigger(view->animator(), "Done");
  }
  UIUtils::SetTrigger(m_animator, "Intro");
}

void RankIncreasedUI::Animator_ShowNextRank() {
  Start(ShowNextRankCR());
}
Routine RankIncreasedUI::ShowNextRankCR() {
  co_await EndOfFrame();
  RankView* view = m_nextRank ? GetRankView(m_nextRank->CurrentBandID()) : nullptr;
  if (!view) co_return;
  for (const Ref<RankView>& other : m_rankViews) UIUtils::SetActive(other, other.Get() == view);
  view->WaitForClick(m_waitForClick);
  const bool isPromotion = m_startRank->CurrentBandID() < m_nextRank->CurrentBandID();
  const PvPBandTemplate* band = PvPRankManager::Get().GetPvPBand(m_nextRank->CurrentBandID());
  UIUtils::SetInteger(view->animator(), "StartingLevel", isPromotion || !band ? 0 : band->VictoryPointsNeeded);
  if (!isPromotion) UIUtils::SetInteger(view->animator(), "VictoryPointDelta", -1);
  UIUtils::SetTrigger(view->animator(), "Done");
  if (isPromotion) UIUtils::SetActive(m_celebration, true);
}

void RankIncreasedUI::WaitForClick(bool a_wait) {
  m_waitForClick = a_wait;
  if (!m_startRank) return;
  RankView* view = GetRankView(m_startRank->CurrentBandID());
  const bool changes = m_nextRank && m_nextRank->CurrentBandID() != m_startRank->CurrentBandID();
  if (changes && view && !view->Owner().Active()) view = GetRankView(m_nextRank->CurrentBandID());
  if (view && view->Owner().Active()) view->WaitForClick(a_wait);
}

void RankIncreasedUI::OnRankOutroStarted() {
  UIUtils::SetTrigger(m_animator, "Exit");
}
void RankIncreasedUI::Animator_Finish() {
  Destroy(&Owner());
}

}  // namespace qorv
