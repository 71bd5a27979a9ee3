// Part of BattleHUD: leaving scouting, fights and replays, and where the player goes from there.
#include "client/sound/AudioManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/routines/Routine.h"
#include "foundation/ids/GUID.h"
#include "localisation/LocalizationText.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "storage/LocalData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/BattleHUD.h"
#include "ui/combat/FightNotices.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

using LOCATIONTYPE = Location::LOCATIONTYPE;

// From this band on, a defeat with 0 victory points also costs the rank.
static constexpr int32_t c_bandWithRankLoss = 3;

void BattleHUD::HideBuildingPanels() {
  if (!Screens::Buildings()) return;
  Screens::Buildings()->HideBuildingSelectedPanel();
  Screens::Buildings()->HideBuildingOverheadName(false);
}

// These routines continue behind a loading screen. They must not belong to the HUD, because it is hidden in the
// meantime.

static Routine LeaveTestCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  GameInstance* game = Current::Game();
  if (!game) co_return;
  game->Combat->FinalCombatCleanup();
  TownClientManager* town = TownClientManager::Instance();
  if (town && town->Renderer()) {
    town->Renderer()->HideDeploymentZones(true);
    town->Renderer()->SetTileGridActive(false, false);
  }
  if (game->PlayerTown) game->PlayerTown->RefreshActiveCitizens(false);
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ExitWhileInScouting();
  if (Screens::TopBar()) Screens::TopBar()->InPvECombat(false);
  if (FightSummary* summary = Screens::Summary()) summary->ReturnFromTest();
  LoadingScreen::Hide();
}

static Routine LeaveEventCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (FightSummary* summary = Screens::Summary()) {
    summary->ReturnFromEvent();
    Screens::Scouting()->ExitWhileInScouting();
    summary->ReturnFromEventHUD();
  }
  if (GameInstance* game = Current::Game()) game->Combat->ClearPOI();
  co_await While(&Screens::IsLoadingTownOrMap);
  LoadingScreen::Hide();
}

static Routine LeaveQuestCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (TownClientManager::HasInstance()) TownClientManager::Instance()->ReturnHome();
  if (Screens::TopBar()) Screens::TopBar()->HideForCombat(false);
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ExitWhileInScouting();
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  LoadingScreen::Hide();
}

void BattleHUD::ConcedeCombat(bool a_showConcedeConfirm) {
  ClickedOnCloseAllBlocker();
  HideBuildingPanels();
  CombatManager* combat = Current::Combat();
  if (!combat) return;
  using Stage = CombatManager::Stage;
  const Stage stage = combat->CurrentStage;
  if (stage == Stage::PostCombat) return;  // the end of the battle already leads the player on
  if (stage == Stage::OutOfCombat && m_combatType != CombatMode::REPLAY) return;
  if (stage == Stage::PreCombat) {
    combat->RetreatWhileScouting = true;
    OnLeavingScouting();
  }

  if (a_showConcedeConfirm && combat->InCombat()) {
    ConfirmConceding();
  } else if (!combat->InCombat() && m_locationInfo.Type == LOCATIONTYPE::OWNTOWN) {
    LoadingScreen::Show();
    Runnable::Run(LeaveTestCR(), "ConcedeCombatLoadingScreenTestDefenses");
  } else if (!combat->InCombat() && a_showConcedeConfirm && m_locationInfo.Type == LOCATIONTYPE::PVPTOWNS) {
    ShowConcedeDialog(m_confirmRetreatText, TrophyLoss(0));
  } else {
    LeaveAtOnce(a_showConcedeConfirm);
  }
}

// --- Confirmation ---

// The trophies that the player loses by giving up. a_entry is 0 before the first star, and 1 after it.
int32_t BattleHUD::TrophyLoss(size_t a_entry) {
  const CombatManager* combat = Current::Combat();
  if (!combat || !combat->MatchData || a_entry >= combat->MatchData->m_potentialLoss.size()) return 0;
  int32_t loss = combat->MatchData->m_potentialLoss[a_entry];
  const PlayerData* player = PlayerData::Current();
  const bool losesRank =
      player && player->PvP && player->PvP->CurrentBandID() >= c_bandWithRankLoss && player->PvP->VictoryPoints == 0;
  if (losesRank) loss -= GameSettings::Ranks().EloAmountRankMultiplier();
  return loss;
}

void BattleHUD::ConfirmConceding() {
  const CombatManager& combat = *Current::Combat();
  if (m_locationInfo.Type != LOCATIONTYPE::PVPTOWNS) {
    ShowConcedeDialog(EndConfirmationText(), 0);
  } else if (combat.StarsAwarded < combat.LastCombatLocation().MinVictoryStars) {
    ShowConcedeDialog(m_confirmRetreatText, TrophyLoss(combat.StarsAwarded > 0 ? 1 : 0));
  } else {
    ShowConcedeDialog(m_confirmEarlyWinText, 0);
  }
}

void BattleHUD::ShowConcedeDialog(const Ref<LocalizationText>& a_question, int32_t a_trophies) {
  // The messages of the fight are drawn above the box, and the fight continues while the player reads the question.
  FightNotices::Remove();
  const Ref<BattleHUD> self(this);
  m_concedeDialog = QorvPlatformMessageBox::QorvYesNo(nullptr, a_question, [self] {
    if (self) self->Conceded();
  });
  if (!m_concedeDialog) return;
  // Must be reset however the box is closed, because boxes are reused for other questions.
  m_concedeDialog->Get<UIPrefab>()->OnKill.Add(this, &BattleHUD::ConcedeDialogClosed);
  m_concedeDialog->DontResetResourcesOnClose();
  m_concedeDialog->SetEloChange(a_trophies);
}

void BattleHUD::ConcedeDialogClosed() {
  m_concedeDialog = nullptr;
}

void BattleHUD::Conceded() {
  m_concedeDialog = nullptr;
  if (AudioManager* audio = AudioManager::Instance()) audio->Play("COMBAT_Retreat");
  BeforeConceding();
  CombatManager* combat = Current::Combat();
  if (!combat) return;
  if (combat->InCombat()) {
    combat->BailOutOfCombat = true;
  } else if (m_locationInfo.Type == LOCATIONTYPE::PVPTOWNS) {
    const Location place = m_locationInfo;
    if (Screens::Fight() && Screens::Fight()->IsScouting()) Screens::Scouting()->ExitWhileInScouting();
    combat->HandlePvPScoutingConceded(place);
  } else if (ScoutingPhase* scouting = Screens::Scouting()) {
    scouting->ExitWhileInScouting();
  }
  combat->FinalCombatCleanup();
  StopPreCombatTimer();
}

// --- Leaving without confirmation ---

// Uploads a battle whose result the server has not received.
static void UploadUnfinishedBattle(CombatManager& a_combat) {
  const QorvSimClient& client = QorvSimClient::Get();
  if (!client.LocalDataContainer) return;
  const Ref<BattleRecordPvP> battle = client.LocalDataContainer->LastActivePvPBattle();
  if (!battle) return;
  if (battle->m_guid.empty()) {
    GUID id;
    id.GenerateID();
    battle->m_guid = id.ToString();
  }
  a_combat.UploadDelayedPvPBattleResults(battle, nullptr, true);
}

void BattleHUD::LeaveAtOnce(bool a_isRequestedByPlayer) {
  CombatManager& combat = *Current::Combat();
  const LOCATIONTYPE type = m_locationInfo.Type;
  const bool leadsHome = type == LOCATIONTYPE::QUEST || m_locationInfo.LoadedFromCSR ||
                         (type == LOCATIONTYPE::TUTORIAL && combat.ForceReturnToTown);
  combat.ForceReturnToTown = false;
  combat.FinalCombatCleanup();
  if (type == LOCATIONTYPE::EVENT) {
    LoadingScreen::Show();
    Runnable::Run(LeaveEventCR(), "ConcedeCombatLoadingScreenEventPOI");
    return;
  }
  if (type == LOCATIONTYPE::REPLAY) {
    combat.Game->Input->EndPlayback();  // restores the random seed
    if (FightSummary* summary = Screens::Summary()) summary->ReturnHomeAfterReplay();
  } else if (leadsHome) {
    if (FightScreens* fight = Screens::Fight()) fight->SetQuestTutorialDialogActive(false);
    LoadingScreen::Show();
    Runnable::Run(LeaveQuestCR(), "ConcedeCombatLoadingScreenShownQuest");
  } else {
    if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ExitWhileInScouting();
    if (TownClientManager::HasInstance()) TownClientManager::Instance()->ReturnToMapWithLoadingScreen();
  }
  if (a_isRequestedByPlayer) return;
  UploadUnfinishedBattle(combat);
  if (type != LOCATIONTYPE::QUEST && Screens::TopBar()) Screens::TopBar()->EnteringMapHUD();
  combat.ClearPOI();
}

}  // namespace qorv
