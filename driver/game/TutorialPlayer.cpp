#include "driver/game/TutorialPlayer.h"

#include <algorithm>
#include <array>

#include "client/start/QorvSimClient.h"
#include "driver/game/TestFingers.h"
#include "driver/screens/SeenScreen.h"
#include "driver/servers/TestGameServer.h"
#include "engine/screen/Control.h"
#include "engine/screen/Display.h"
#include "foundation/time/Clock.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "tutorial/StepSequenceAction.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

static constexpr const char* c_firstUnaidedFight = "1043";  // id of the tutorial with the first fight without help

static SeenScreen Shown() {
  return SeenScreen(&MainUICanvas::Instance()->Owner());
}
static Vector2 OnDisplay(float a_across, float a_up) {
  return {a_across * static_cast<float>(Display::Width()), a_up * static_cast<float>(Display::Height())};
}
static bool PressShown(const char* a_path) {
  const SceneObject* found = Shown().Find(a_path);
  const Control* control = found && found->Shown() ? found->GetInParents<Control>() : nullptr;
  return control && control->Usable() && Shown().Press(a_path).empty();
}

// --- Following the tutorial's hand ---

static const SceneObject* Hand() {
  const SceneObject* hand = Shown().Find("TutorialHand(Clone)");
  return hand && hand->Shown() ? hand : nullptr;
}

// Returns true if a screen was opened on top of the hand.
static bool IsCovered(const SceneObject& a_hand) {
  const SceneObject* screens = a_hand.Parent();
  bool liesAbove = false;
  for (int i = 0; screens && i < screens->ChildCount(); ++i) {
    const SceneObject& screen = *screens->Child(i);
    if (liesAbove && screen.Shown() && screen.Name() == "UnitDetailsUI(Clone)") return true;
    liesAbove |= &screen == &a_hand;
  }
  return false;
}

bool TutorialPlayer::FollowHand() {
  if (!Hand() || IsCovered(*Hand())) return false;
  std::vector<Vector2> way;
  for (int i = 0; i < 25 && Hand(); ++i) {
    way.push_back(Hand()->Position().XY());
    TestGameServer::Step(0.1f);
  }
  if (!Hand()) return true;
  // After a drag, the hand jumps back to its start, which is farther than it moves within any other step.
  size_t start = 0;
  float longest = 0;
  for (size_t i = 1; i < way.size(); ++i) {
    const float step = (way[i] - way[i - 1]).Magnitude();
    if (step > longest) start = i;
    longest = std::max(longest, step);
  }
  const Vector2 end = *std::ranges::max_element(way, {}, [&](Vector2 a_at) { return (a_at - way[start]).Magnitude(); });
  constexpr float c_leastDrag = 25;
  if ((end - way[start]).Magnitude() > c_leastDrag) {
    TestFingers::Drag(way[start], end);
    return true;
  }
  TestFingers::TapPixel(way.back());
  if (TutorialTargets::IsInCombat()) Fight();  // the hand pointed at a unit's card, which must also be deployed
  return true;
}

// --- Acting on what the screen asks for ---

// Returns true if the player can afford to level up a unit.
static bool HasGold() {
  constexpr int32_t c_pair = 150;
  return Current::Player() && Current::Player()->GoldBalance() >= c_pair;
}
static SceneObject* FindUpgradableUnit(bool a_isHighlighted) {
  const ArsenalUI* arsenal = ArsenalUI::Instance();
  const TownInstance* town = Current::PlayerTown();
  if (!arsenal || !town || !HasGold()) return nullptr;
  for (const Ref<ArsenalSelectedUnitEntry>& slot : arsenal->ArsenalSlots()) {
    const CitizenData* unit = slot ? town->Data->GetCitizenDataByID(slot->GetUnitID()) : nullptr;
    if (!unit || !unit->HasTokensToLevelUp()) continue;
    if (!a_isHighlighted || SeenScreen(&slot->Owner()).IsShown("Home/Highlight")) return &slot->Owner();
  }
  return nullptr;
}

static constexpr const char* c_message = "QorvPlatformMessageBox(Clone)/MessageBoxButton_Green";

bool TutorialPlayer::CloseMessage() {
  return PressShown(c_message);
}

bool TutorialPlayer::RespondToScreen() {
  const SeenScreen screens = Shown();
  if (screens.IsShown("TownNamer(Clone)/Accept")) {
    if (!PressShown("TownNamer(Clone)/Accept")) screens.Type("TownNamer(Clone)/Field", name);
    return true;
  }
  if (SafeOpenUI::IsOpen()) {
    TestFingers::TapPixel(OnDisplay(0.5f, 0.2f));
    return true;
  }
  if (HasGold() && PressShown("UnitDetailsUI(Clone)/Upgrade/Button")) return true;
  constexpr std::array c_buttons = {"RMTPurchasePrompt(Clone)/Cancel", "TownLevelUpDetailsUI(Clone)/Continue",
                                    "TutorialDialogPopup(Clone)/Speech", "CombatSummaryUI(Clone)/BG",
                                    "UnitDetailsUI(Clone)/Tap"};
  const auto pressed = std::ranges::find_if(c_buttons, PressShown);
  if (pressed != c_buttons.end()) return true;
  if (screens.IsShown("UnitDetailsUI(Clone)")) {
    return !needsHints && PressShown("UnitDetailsUI(Clone)/Window/Close");
  }
  if (screens.IsShown("ArsenalUI(Clone)")) {
    SceneObject* slot = FindUpgradableUnit(needsHints);
    return slot ? SeenScreen(slot).Press("Home").empty() : !needsHints && PressShown("ArsenalUI(Clone)/Close");
  }
  return PressShown("Scouting/Attack");
}

// Deploys a unit that the energy allows.
bool TutorialPlayer::Fight() {
  const CombatManager* combat = Current::Combat();
  const BattleSquadPanel* army = TutorialTargets::ArmyBar();
  const CombatHUDUI* hud = MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>();
  if (!combat || !combat->InCombat() || combat->IsReplay() || !army || !hud || army->Entries().empty()) return false;
  if (fightsToLose > 0 && CurrentStep().starts_with(c_firstUnaidedFight) && PressShown("Battle/End")) {
    --fightsToLose;
    return true;
  }
  if (deploysNoUnits && CurrentStep().starts_with(c_firstUnaidedFight)) return true;
  const bool isChosen = Hand() && army->Selected();
  const Ref<BattleSquadEntry> next = isChosen ? army->Selected() : army->Entries()[m_deployed % army->Entries().size()];
  if (!next || !hud->CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) return true;
  if (army->Selected() != next && !SeenScreen(&next->Owner()).Press("Card").empty()) {
    ++m_deployed;
    return true;
  }
  // Tries random places in view until the unit is deployed, but not the button that skips the tutorials.
  for (int tries = 0; tries < 30; ++tries) {
    const float across = 0.16f + 0.001f * static_cast<float>(m_random() % 790);
    const Vector2 place = OnDisplay(across, 0.36f + 0.001f * static_cast<float>(m_random() % 500));
    const FixedValue before = combat->Goo;
    TestFingers::TapPixel(place);
    if (combat->Goo >= before) continue;
    ++m_deployed;
    break;
  }
  return true;
}

// Returns true if repeated actions had no effect because the player opened a screen himself.
bool TutorialPlayer::IsStuck() {
  constexpr int c_mostActions = 10;
  const std::string place = CurrentStep();
  m_actionsInStep = place == m_lastStep ? m_actionsInStep + 1 : 0;
  m_lastStep = place;
  return m_actionsInStep >= c_mostActions && !TutorialTargets::IsInCombat();
}
// Closes the topmost screen by its button, because the back key is disabled during a tutorial.
bool TutorialPlayer::CloseTopScreen() {
  m_actionsInStep = 0;
  const SceneObject* open = Shown().Find("Inset/Screens");
  for (int i = open ? open->ChildCount() : 0; i-- > 0;) {
    SceneObject* screen = open->Child(i);
    if (!screen->Shown() || !screen->Get<UIPrefab>()) continue;
    if (SeenScreen(screen).Press("Close").empty() || SeenScreen(screen).Press("Done").empty()) return true;
  }
  return Screens::IsMapOpen() && (PressShown("Buttons/Home") || PressShown("Buttons/Map"));
}
// Goes back if the player has left the town without a tutorial.
bool TutorialPlayer::ReturnToTown() {
  if (!CurrentStep().empty()) return false;
  const SceneObject* open = Shown().Find("Inset/Screens");
  bool isAway = Screens::IsMapOpen();
  for (int i = 0; open && i < open->ChildCount(); ++i) isAway |= open->Child(i)->Shown();
  if (isAway) SeenScreen::PressBack();
  return isAway;
}

bool TutorialPlayer::Act() {
  // A message may be shown above a loading screen that waits for its answer.
  TestGameServer::Frames(
      [] { return !MainUICanvas::Instance() || (!LoadingScreen::IsHidden() && !Shown().IsShown(c_message)); });
  TestGameServer::Pass(delay);
  if (!MainUICanvas::Instance() || CloseMessage() || !LoadingScreen::IsHidden()) return true;
  const bool isSpeechShown = Shown().IsShown("TutorialDialogPopup(Clone)/Speech");
  if (!needsHints && IsStuck() && CloseTopScreen()) return true;
  return (isSpeechShown && RespondToScreen()) || FollowHand() || RespondToScreen() || Fight() || ReturnToTown();
}

// --- The current tutorial step ---

static std::string StepsOf(StatefulActionList& a_list) {
  for (size_t i = 0; i < a_list.Actions().Count(); ++i) {
    const auto steps = a_list.Actions().At(i).GetObject<StepSequenceAction>();
    for (size_t j = 0; steps && j < steps->Steps().Count(); ++j) {
      const auto step = steps->Steps().At(j).GetObject<StepSequenceAction::Step>();
      if (step && step->StepActions().IsStarted()) return "/" + step->Name() + StepsOf(step->StepActions());
    }
  }
  return "";
}
std::string TutorialPlayer::CurrentStep() {
  TutorialSequence* active = TutorialManager::HasInstance() ? TutorialManager::Instance()->ActiveTutorial() : nullptr;
  return active ? std::to_string(active->ID()) + StepsOf(active->TutorialActions()) : "";
}

}  // namespace qorv
