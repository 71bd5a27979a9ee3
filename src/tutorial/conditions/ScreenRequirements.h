// Requirements on the screen, town or map that is currently shown, used by tutorials, quests and results. They ignore
// a_participant, keep no state, and return false if an object does not exist or is hidden.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/ports/TownViewPort.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

// --- Objects by name ---

// Always true if the name is empty.
class GameObjectActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(GameObjectActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  std::string m_objectName;
};
// True if the first visible button on or below the object is interactive. Always false if the name is empty.
class ButtonInteractableReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(ButtonInteractableReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  std::string m_buttonName;
};
// True if a building or any other object in the world is selected.
class BuildingSelectedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(BuildingSelectedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Screens ---

class DefenseRewardsOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(DefenseRewardsOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class FriendsPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(FriendsPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class GuildSearchViewOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(GuildSearchViewOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class MissionsPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MissionsPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class OptionsPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(OptionsPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class TravelBrochureOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TravelBrochureOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class WebViewOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(WebViewOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if an offer of any kind is open.
class DMOfferPanelActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(DMOfferPanelActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if a speech bubble of a tutorial is open.
class DialogPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(DialogPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class OpenSafeViewOpenedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(OpenSafeViewOpenedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if the arsenal is closed or has never been open.
class UnitManagementViewClosedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitManagementViewClosedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if the crystal inventory of the arsenal is open.
class CrystalPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CrystalPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class Inspection_UnitDetailsOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(Inspection_UnitDetailsOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class CombatSummaryOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CombatSummaryOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Opened meteors ---

class OpenMeteorViewActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(OpenMeteorViewActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class CrystalRewardRevealedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(CrystalRewardRevealedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class DisplayingArtifactFactionReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(DisplayingArtifactFactionReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  Enums::FACTION m_faction = Enums::FACTION::MILITARY;
};

// --- Town editor ---

class MoveCancelPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveCancelPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if the confirmation panel above a moved building is shown.
class MoveConfirmPanelActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveConfirmPanelActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class MoveModeTabActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveModeTabActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  TownEditHUDUI::ActiveTab m_tabType = TownEditHUDUI::ActiveTab::TOWERS;
};

// --- Location of the player ---

// True if the player's own town is shown and nothing covers it: no map, fight, level-up, loading screen, speech bubble,
// or screen that fills the display. Screens::IsTownFree is stricter: it is false behind any window and during
// tutorials.
class AtHomeReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(AtHomeReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class InPlayerTownReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InPlayerTownReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class TownModeReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TownModeReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  TownMode m_townMode = TownMode::Home;
};
class TownLoadingReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TownLoadingReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True on the world map and on region maps.
class InMapReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InMapReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class InRegionMapReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InRegionMapReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class MeteorFallingRequirement : public ServerShared::Requirement {
  QORV_REQUIREMENT(MeteorFallingRequirement, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// Also true while the player looks at a town before the fight.
class InCombatLocationReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InCombatLocationReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class InCombatReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InCombatReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if the loading screen is hidden.
class GooTransitionClosedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(GooTransitionClosedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class ResourceShowerActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(ResourceShowerActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
