/*
 * Answers yes-or-no questions about what the client shows right now, such as whether a window is
 * open, a meteor is falling or the player is at home. Each TestRequirement starts from a manager,
 * a screen holder or a named object and looks it up afresh, so results can change between two
 * calls. Small templates carry the shared work: they search below a scene object for a component
 * type and accept it only while it runs. A null manager or screen counts as not shown. AtHomeReq
 * combines many of the other tests.
 */
#include "tutorial/conditions/ScreenRequirements.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "client/world/MeteorStrike.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/net/WebView.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "platform/scene/GameObject_Extension.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/rules/GameStateRequirements.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/conditions/ClientRequirements.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/WonCrates.h"
#include "ui/friends/FriendsUI.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/options/OptionsView.h"
#include "ui/ranks/ConfirmPvPBrochureUI.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

// Each field that the header declares for one of these types is listed in its description here.
// The types with empty braces declare none.
QORV_DESCRIBE(GameObjectActiveReq) {
  QORV_FIELDS(m_objectName);
}
QORV_DESCRIBE(ButtonInteractableReq) {
  QORV_FIELDS(m_buttonName);
}
QORV_DESCRIBE(BuildingSelectedReq) {}
QORV_DESCRIBE(DefenseRewardsOpenReq) {}
QORV_DESCRIBE(FriendsPanelOpenReq) {}
QORV_DESCRIBE(GuildSearchViewOpenReq) {}
QORV_DESCRIBE(MissionsPanelOpenReq) {}
QORV_DESCRIBE(OptionsPanelOpenReq) {}
QORV_DESCRIBE(TravelBrochureOpenReq) {}
QORV_DESCRIBE(WebViewOpenReq) {}
QORV_DESCRIBE(DMOfferPanelActiveReq) {}
QORV_DESCRIBE(DialogPanelOpenReq) {}
QORV_DESCRIBE(OpenSafeViewOpenedReq) {}
QORV_DESCRIBE(UnitManagementViewClosedReq) {}
QORV_DESCRIBE(CrystalPanelOpenReq) {}
QORV_DESCRIBE(Inspection_UnitDetailsOpenReq) {}
QORV_DESCRIBE(CombatSummaryOpenReq) {}
QORV_DESCRIBE(OpenMeteorViewActiveReq) {}
QORV_DESCRIBE(CrystalRewardRevealedReq) {}
QORV_DESCRIBE(DisplayingArtifactFactionReq) {
  QORV_FIELDS(m_faction);
}
QORV_DESCRIBE(MoveCancelPanelOpenReq) {}
QORV_DESCRIBE(MoveConfirmPanelActiveReq) {}
QORV_DESCRIBE(MoveModeTabActiveReq) {
  QORV_FIELDS(m_tabType);
}
QORV_DESCRIBE(AtHomeReq) {}
QORV_DESCRIBE(InPlayerTownReq) {}
QORV_DESCRIBE(TownModeReq) {
  QORV_FIELDS(m_townMode);
}
QORV_DESCRIBE(TownLoadingReq) {}
QORV_DESCRIBE(InMapReq) {}
QORV_DESCRIBE(InRegionMapReq) {}
QORV_DESCRIBE(MeteorFallingRequirement) {}
QORV_DESCRIBE(InCombatLocationReq) {}
QORV_DESCRIBE(InCombatReq) {}
QORV_DESCRIBE(GooTransitionClosedReq) {}
QORV_DESCRIBE(ResourceShowerActiveReq) {}

// Null and a component that is not running give the same answer, so callers can pass the result of
// a lookup without checking it first.
template <class T>
static bool IsShown(const T* a_component) {
  return a_component && a_component->Running();
}
// Returns the first visible component of this type on or below a_root. a_root itself must be visible.
template <class T>
static T* FindShown(const SceneObject& a_root) {
  // The vector needs a name of its own: searching a temporary with std::ranges::find_if would give
  // std::ranges::dangling instead of an iterator that can be read below.
  const std::vector<T*> found = a_root.GetAllInChildren<T>();
  const auto shown = std::ranges::find_if(found, IsShown<T>);
  return shown == found.end() ? nullptr : *shown;
}
// The component type alone decides the match, so a screen counts wherever it sits below the canvas
// owner. One outside that hierarchy is not found and reads as closed.
template <class Screen>
static bool IsOnCanvas() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && FindShown<Screen>(canvas->Owner());
}

// --- Objects by name ---

bool GameObjectActiveReq::TestRequirement(Participant&) {
  // The empty name is tested first, so a requirement without a name passes without a lookup.
  return m_objectName.empty() || TutorialTargets::Find(m_objectName);
}
bool ButtonInteractableReq::TestRequirement(Participant&) {
  const SceneObject* object = TutorialTargets::Find(m_buttonName);
  // If a visible button that is not interactive comes before an interactive one, the result is
  // false, because the search stops at the first visible button.
  const Button* button = object ? FindShown<Button>(*object) : nullptr;
  return button && button->Interactive();
}
bool BuildingSelectedReq::TestRequirement(Participant&) {
  const InputManager* input = InputManager::Instance();
  return input && input->GetSelectedObject();
}

// --- Screens ---

bool DefenseRewardsOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<DefenseRewardsUI>();
}
bool FriendsPanelOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<FriendsUI>();
}
bool GuildSearchViewOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<GuildSearchUI>();
}
bool MissionsPanelOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<DailyMissionsPanel>();
}
bool OptionsPanelOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<OptionsView>();
}
bool TravelBrochureOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<ConfirmPvPBrochureUI>();
}
bool WebViewOpenReq::TestRequirement(Participant&) {
  return IsOnCanvas<WebView>();
}
bool DMOfferPanelActiveReq::TestRequirement(Participant&) {
  return IsOnCanvas<DMOfferUI>();
}
bool DialogPanelOpenReq::TestRequirement(Participant&) {
  // The dialog is searched below the scene object named "Canvas", not through MainUICanvas as in
  // IsOnCanvas. If that name is not found, this test is false and AtHomeReq no longer notices an
  // open dialog.
  const SceneObject* canvas = Scenes::Find("Canvas");
  return canvas && FindShown<TutorialDialogPopup>(*canvas);
}
bool OpenSafeViewOpenedReq::TestRequirement(Participant&) {
  return SafeOpenUI::IsOpen();
}
bool UnitManagementViewClosedReq::TestRequirement(Participant&) {
  // A null pointer is the passing case here. CrystalPanelOpenReq needs the same pointer to be set,
  // so the two cannot both hold at one moment.
  return !TutorialTargets::Arsenal();
}
bool CrystalPanelOpenReq::TestRequirement(Participant&) {
  return TutorialTargets::Arsenal() && IsShown(TutorialTargets::Arsenal()->CrystalInventory());
}
bool Inspection_UnitDetailsOpenReq::TestRequirement(Participant&) {
  return Screens::Inspection() && IsShown(Screens::Inspection()->UnitDetails());
}
bool CombatSummaryOpenReq::TestRequirement(Participant&) {
  // Visibility comes from the summary's own IsActive, not from Running, so IsShown and its null
  // check do not apply and the pointer is tested by hand.
  const CombatSummaryUI* summary = Screens::Summary() ? Screens::Summary()->CombatSummary() : nullptr;
  return summary && summary->IsActive();
}

// --- Opened meteors ---

template <class Test>
static bool AnyCrystal(Test a_test) {
  // An entry must pass three tests in turn: it is running, its state is not HIDDEN, and a_test
  // accepts its crystal. The crystal is handed over unchecked, so a_test must cope with null.
  // Without a meteor screen or entries the result is false.
  const OpenMeteorUI* meteors = Screens::Crates() ? Screens::Crates()->OpenMeteor() : nullptr;
  return meteors && std::ranges::any_of(meteors->Owner().GetAllInChildren<CrystalRewardEntry>(),
                                        [&](const CrystalRewardEntry* a_entry) {
                                          return IsShown(a_entry) &&
                                                 a_entry->State() != CrystalRewardEntry::DisplayState::HIDDEN &&
                                                 a_test(a_entry->CrystalInstance());
                                        });
}
bool OpenMeteorViewActiveReq::TestRequirement(Participant&) {
  return TutorialTargets::OpenMeteor();
}
bool CrystalRewardRevealedReq::TestRequirement(Participant&) {
  // Ignores the pointer, so a revealed entry counts even if its crystal is null.
  return AnyCrystal([](const CrystalInstance*) { return true; });
}
bool DisplayingArtifactFactionReq::TestRequirement(Participant&) {
  return AnyCrystal([this](const CrystalInstance* a_crystal) {
    // One matching crystal is enough. With m_faction at MILITARY, a GENERIC and a MILITARY crystal
    // give true, while a GENERIC one alone gives false.
    return a_crystal && a_crystal->AttributeData && a_crystal->AttributeData->Faction == m_faction;
  });
}

// --- Town editor ---

static const TownEditHUDUI* Editor() {
  // Turns a hidden editor into null, so callers test one pointer for both existence and
  // visibility.
  const TownEditHUDUI* editor = Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
  return IsShown(editor) ? editor : nullptr;
}
bool MoveCancelPanelOpenReq::TestRequirement(Participant&) {
  return Editor();
}
bool MoveConfirmPanelActiveReq::TestRequirement(Participant&) {
  return Screens::Buildings() && IsShown(Screens::Buildings()->MoveConfirmPanel());
}
bool MoveModeTabActiveReq::TestRequirement(Participant&) {
  // The null test must come first. While the editor is hidden no tab counts as active, whatever
  // CurrentTab would return.
  return Editor() && Editor()->CurrentTab() == m_tabType;
}

// --- Location of the player ---

static bool IsInTown(TownMode a_mode) {
  // Compares only the mode. Whether the town is still loading or covered is not asked, so a caller
  // that cares must test that too, as AtHomeReq does.
  const TownClientManager* towns = TownClientManager::Instance();
  return towns && towns->TownMode() == a_mode;
}
template <class... Requirements>
static bool IsAnyMet(Participant& a_participant) {
  // Default-constructs one requirement per type and stops at the first that is true; an empty list
  // gives false. Fields keep their defaults, so TownModeReq, for example, could only be tested for
  // TownMode::Home this way.
  return (Requirements().TestRequirement(a_participant) || ...);
}
bool AtHomeReq::TestRequirement(Participant& a_participant) {
  // If the mode is Home and the map is open, IsInTown passes but InMapReq is met, so the result is
  // false. A new screen that should count as covering the town needs an entry here unless a listed
  // test already detects it.
  return IsInTown(TownMode::Home) && LoadingScreen::IsHidden() && !TutorialTargets::Arsenal() && !Editor() &&
         !IsAnyMet<InMapReq, InCombatLocationReq, CombatSummaryOpenReq, OpenSafeViewOpenedReq, LevelUpSummaryOpenReq,
                   LevelUpSeqActiveReq, ReqFullScreenOpen, DialogPanelOpenReq>(a_participant);
}
bool InPlayerTownReq::TestRequirement(Participant&) {
  return IsInTown(TownMode::Home);
}
bool TownModeReq::TestRequirement(Participant&) {
  return IsInTown(m_townMode);
}
bool TownLoadingReq::TestRequirement(Participant&) {
  const TownClientManager* towns = TownClientManager::Instance();
  return towns && towns->IsLoadingTown();
}
bool InMapReq::TestRequirement(Participant&) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map && map->MapIsOpen();
}
bool InRegionMapReq::TestRequirement(Participant&) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map && map->WorldMapState() == WORLDMAP_STATE::OPEN_REGION;
}
bool MeteorFallingRequirement::TestRequirement(Participant&) {
  // The container is static, but it is read only while a manager instance exists.
  const SceneObject* map =
      TownClientManager::HasInstance() ? TownClientManager::WorldMapRegionContainer.Get() : nullptr;
  return map && std::ranges::any_of(map->GetAllInChildren<MeteorStrike>(), [](const MeteorStrike* a_meteor) {
           // A meteor that has hit no longer counts, even if its component is still running.
           return IsShown(a_meteor) && !a_meteor->HasHit();
         });
}
bool InCombatLocationReq::TestRequirement(Participant&) {
  return Screens::Fight() && IsShown(Screens::Fight()->CombatHUD());
}
bool InCombatReq::TestRequirement(Participant&) {
  return TutorialTargets::IsInCombat();
}
bool GooTransitionClosedReq::TestRequirement(Participant&) {
  return LoadingScreen::IsHidden();
}
bool ResourceShowerActiveReq::TestRequirement(Participant&) {
  return Screens::TownHUD() && Screens::TownHUD()->HasActiveShowers();
}

}  // namespace qorv
