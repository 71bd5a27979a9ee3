#include "console/commands/TutorialCommands.h"

#include <algorithm>
#include <initializer_list>
#include <string>
#include <vector>

#include "assets/AssetCacher.h"
#include "client/town/TownClientManager.h"
#include "console/CSR.h"
#include "console/CSRCommands.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "console/commands/ProgressCommands.h"
#include "console/commands/SafeCommands.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/LevelPayment.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "tutorial/results/HudResults.h"
#include "tutorial/results/ProgressResults.h"
#include "tutorial/results/WorldResults.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(TutorialCommands) {
  Command(type, "SetActiveTutorialComplete", &Self::SetActiveTutorialComplete);
  Command(type, "MarkTutorialComplete", &Self::MarkTutorialComplete).Parameter("a_tutorialId");
  Command(type, "SkipTutorial", &Self::SkipTutorial)
      .Parameter("a_skipEquipCrystals", false)
      .Parameter("a_skipPvETutorials", false);
  Command(type, "SkipToCrystalTutorials", &Self::SkipToCrystalTutorials).Parameter("a_skipEquipTutorials", false);
  Command(type, "SkipToMeteors", &Self::SkipToMeteors);
  Command(type, "ResetTutorial", &Self::ResetTutorial).Parameter("a_id");
}

static constexpr int32_t c_naming = 1048;
static constexpr int32_t c_namingTID = 519593657;

static TutorialManager& Tutorials() {
  return *Ref(TutorialManager::Instance());
}

void TutorialCommands::SetActiveTutorialComplete() {
  TutorialManager& tutorials = Tutorials();
  const Ref<TutorialSequence> active = tutorials.ActiveTutorial();
  if (!active) return;
  tutorials.AbortTutorial(active.Get());
  tutorials.MarkTutorialComplete(active->ID());
}
void TutorialCommands::MarkTutorialComplete(int32_t a_tutorialId) {
  Tutorials().MarkTutorialComplete(a_tutorialId);
}

static void AskServerToReset(int32_t a_id) {
  const auto action = New<CSRResetTutorialAction>();
  action->m_id = a_id;
  ConsoleGame::Send(action);
}

// Resets the tutorial in TutorialManager and on the server. The client's copy of the player's record keeps it as
// completed until the record is loaded again.
void TutorialCommands::ResetTutorial(int32_t a_id) {
  TutorialManager& tutorials = Tutorials();
  std::vector<int32_t> completed = tutorials.CompletedTutorials();
  if (std::erase(completed, a_id) > 0) tutorials.Initialize(std::move(completed));
  AskServerToReset(a_id);
}

// --- SkipTutorial ---

static void MarkIntroduction() {
  TutorialManager& tutorials = Tutorials();
  if (tutorials.HasCompletedFinalInitialTutorial()) return;
  tutorials.MarkTutorialComplete(tutorials.FinalInitialTutorialID());
  for (int32_t id = 1040; id <= 1049; ++id) tutorials.MarkTutorialComplete(id);
  // Sent in the same batch, so that the next start asks for the name if the program ends before the player has entered
  // it.
  AskServerToReset(c_naming);
  tutorials.MarkTutorialComplete(19);
  for (int32_t id = 400; id <= 412; ++id) tutorials.MarkTutorialComplete(id);
}
static void Mark(std::initializer_list<int32_t> a_ids) {
  for (const int32_t id : a_ids) Tutorials().MarkTutorialComplete(id);
}

static void GoHome(WorldRegionTownNameHUDUI& a_topBar) {
  TownClientManager& towns = *Ref(TownClientManager::Instance());
  towns.SetTownMode(TownMode::PvP);  // in TownMode::Home, nothing would be loaded
  towns.ReturnHome();
  if (Screens::Fight() && Screens::Fight()->IsScouting()) Screens::Scouting()->ExitWhileInScouting();
  a_topBar.HideForCombat(false);
}

static void RunResult(ServerShared::Result&& a_result) {
  a_result.RunResult(*New<GameEventParticipant>());
}

namespace {

// The unit that new players upgrade first. Its tokens come from the safes that SkipTutorial opens.
struct FirstLevelUp {
  static constexpr int32_t c_unit = 5;
  static constexpr float c_patience = 30;  // seconds
  struct Answers : Object {
    int32_t count = 0;
  };

  // Returns null while the player's data is being loaded again.
  static CitizenData* Unit() {
    const TownInstance* town = Current::PlayerTown();
    return town ? town->Data->GetCitizenDataByID(c_unit) : nullptr;
  }
  static bool IsDue() {
    const CitizenData* unit = Unit();
    return unit && (unit->RewardTokens() > 2 || unit->Level() > 1);
  }

  static void Buy() {
    const int32_t cost = Unit()->GetCurrencyCostToLevelUp();
    if (!ConsoleGame::PlayerTown().LevelUpCitizen(c_unit, {Enums::RTYPE::GOLD, cost})) return;
    ConsoleGame::Data().PlayerExhaustionData->ClearAllExhaustionForInstance(c_unit, ConsoleGame::Game());
    const auto action = New<UpgradeCitizenAction>();
    action->m_citizenTemplateID = c_unit;
    action->m_primaryType = Enums::RTYPE::GOLD;
    action->m_primarySpent = cost;
    action->m_handleID = QorvUserManager::LocalPlayerHandleID();
    ConsoleGame::Send(action);
  }
};

}  // namespace

static void RestartNamingTutorial() {
  TutorialManager& tutorials = Tutorials();
  tutorials.ResetTutorialManager();
  TutorialCommands::ResetTutorial(c_naming);
  if (const auto naming = AssetCacher::Get().CacheAsset<TutorialSequence>(c_namingTID)) {
    tutorials.QueueTutorial(naming);
  }
  RunResult(TurnOffSelectedPanelRes());
  RunResult(SetCanRequestPNFlag());
}

// Shows everything that the tutorials would have revealed one by one. The tutorial that asks for the name hides most of
// it.
static void ShowAll() {
  if (TownHUDUI* buttons = Screens::TownHUD()) {
    buttons->SetTownButtonsActive(true);
    buttons->UpdateHUDMapButtons();
  }
  RunResult(ShowResourceIndicatorsResult(true));
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->SetResourcesInteractable(true);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->TownNameplate()->SetRankPanelActive(true);
    bar->TownNameplate()->SetELOPanelActive(true);
  }
  RunResult(RefreshQuestsResult());
}

// Returns true if another account has signed in, whose town must not be changed.
static bool HasLeft(const std::string& a_player) {
  const std::string present = QorvUserManager::LocalPlayerHandleID();  // empty during the login
  return !present.empty() && present != a_player;
}

static Routine CatchUp(Ref<FirstLevelUp::Answers> a_safes, int32_t a_safeCount) {
  // Waits until the town is shown, in case the player is just returning to it.
  const std::string player = QorvUserManager::LocalPlayerHandleID();
  co_await NextFrame();
  co_await While([] { return Ref(TownClientManager::Instance())->IsLoadingTown(); });
  if (HasLeft(player)) co_return;
  LoadingScreen::Show();
  const double start = Clock::Game();
  const auto isWaiting = [&] {
    return a_safes->count < a_safeCount && Clock::Game() - start < FirstLevelUp::c_patience && !HasLeft(player);
  };
  while (!FirstLevelUp::IsDue() && isWaiting()) co_await NextFrame();
  if (HasLeft(player)) {
    LoadingScreen::Hide();
    co_return;
  }

  const CitizenData* unit = FirstLevelUp::Unit();
  if (!FirstLevelUp::IsDue()) {
    CSR::Error(Fill("The safes brought too few tokens of citizen {0}: he stays as he is", FirstLevelUp::c_unit));
  } else if (unit->Level() <= 1 && unit->HasTokensToLevelUp() &&
             ConsoleGame::Info().GetResourceBalance(Enums::RTYPE::GOLD) >= unit->GetCurrencyCostToLevelUp()) {
    FirstLevelUp::Buy();
  }
  co_await NextFrame();

  LoadingScreen::Hide();
  if (HasLeft(player)) co_return;
  RestartNamingTutorial();
  const auto isNamed = [] {
    const TownInstance* town = Current::PlayerTown();
    return town && !town->DisplayName().empty();
  };
  while (!HasLeft(player) && !isNamed()) co_await NextFrame();
  if (HasLeft(player)) co_return;

  ConsoleGame::PlayerTown().Data->XP->LevelUp();
  PvPData& standing = *ConsoleGame::Data().PvP;
  standing.SetCurrentBandID(1);
  standing.VictoryPoints = 1;
  RunResult(EnablePvPForPlayerResult());
  ShowAll();
}

void TutorialCommands::SkipTutorial(bool a_skipEquipCrystals, bool a_skipPvETutorials) {
  const GameInstance& game = ConsoleGame::Game();
  const PlayerData& player = ConsoleGame::Data();
  WorldRegionTownNameHUDUI& topBar = *Ref(WorldRegionTownNameHUDUI::Instance());
  if (ConsoleGame::Combat().InCombat()) {
    return CSR::Error("Cannot skip tutorial while in combat. Please exit combat to skip the tutorial");
  }
  SetActiveTutorialComplete();
  MarkIntroduction();
  if (a_skipPvETutorials) Mark({20, 21});
  if (a_skipEquipCrystals) Mark({100, 101, 102, 109});
  if (game.CurrentTown != game.PlayerTown) GoHome(topBar);
  RunResult(ShowResourceIndicatorsResult());

  const auto answers = New<FirstLevelUp::Answers>();
  for (const int32_t safe : {11, 13}) {
    SafeCommands::Open(safe, [answers](const LootTableRewards*) { ++answers->count; });
  }
  SafeCommands::AddSafe(21);
  if (!player.PvP->NextReportTimer()) {
    StartPlayerDefenseRewardResult reward;
    reward.m_rewardBand = Enums::SURVIVALREWARDBAND::GOLD;
    RunResult(std::move(reward));
  }
  RunResult(DestroyTutorialMissionPanelRes());
  topBar.TownNameplate()->SetRankPanelActive(true);
  CSRCommands::Run(CatchUp(answers, 2));
}

// --- Skipping more tutorials ---

static void CompleteMainline(int32_t a_firstRegion, int32_t a_lastRegion) {
  for (const Ref<RegionData>& region : ConsoleGame::Data().MapData->RegionsData) {
    if (region->m_templateID < a_firstRegion || region->m_templateID > a_lastRegion) continue;
    for (const Ref<MapPOIData>& point : region->m_pois) {
      const MapPOITemplate* info = point->Template();
      if (!info || !info->m_isMainline) continue;
      point->SetHighestRewardCollected(3);
      point->SetIsUnlocked(true);
      point->IsAvailable = true;
      point->SetRegionPeriodicPOIViewed(true);
      const auto action = New<CSRCompletePOIAction>();
      action->m_poiID = info->m_templateID;
      ConsoleGame::Send(action);
      info->ForEachReward([](int32_t a_safeID) {
        if (a_safeID > 0) SafeCommands::AddAndOpenSafe(a_safeID, 1);
      });
    }
  }
}

static constexpr int32_t c_lastBeforeMeteors = 3;  // the id of a region

void TutorialCommands::SkipToCrystalTutorials(bool a_skipEquipTutorials) {
  if (ConsoleGame::Combat().InCombat()) {
    return CSR::Error("Cannot skip to crystal tutorials while in combat. Please exit combat to skip the tutorial");
  }
  SkipTutorial(a_skipEquipTutorials, true);
  CompleteMainline(std::numeric_limits<int32_t>::min(), c_lastBeforeMeteors);
}
void TutorialCommands::SkipToMeteors() {
  if (ConsoleGame::Combat().InCombat()) {
    return CSR::Error("Cannot skip to meteors while in combat. Please exit combat to skip the tutorial");
  }
  SkipToCrystalTutorials(true);
  CompleteMainline(c_lastBeforeMeteors + 1, std::numeric_limits<int32_t>::max());
  ProgressCommands::UnlockArtifactAccess();
}

}  // namespace qorv
