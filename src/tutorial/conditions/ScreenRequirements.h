// Which screen, town or map the player sees at this moment: what tutorials wait for, quests and effects ask. Only what
// is shown counts, and what is missing answers no. None of them looks at the event, none remembers anything.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/ports/TownViewPort.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

// --- Anything by its name ---

// No name: always.
class GameObjectActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(GameObjectActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  std::string m_objectName;
};
// The first button on or below the object. No name: never.
class ButtonInteractableReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(ButtonInteractableReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  std::string m_buttonName;
};
// Or something else of the world.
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
// An offer of any kind.
class DMOfferPanelActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(DMOfferPanelActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// What somebody says in a tutorial.
class DialogPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(DialogPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class OpenSafeViewOpenedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(OpenSafeViewOpenedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// The arsenal; also before it was ever open.
class UnitManagementViewClosedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitManagementViewClosedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// In the arsenal.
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

// --- The editor of the town ---

class MoveCancelPanelOpenReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveCancelPanelOpenReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// Over a building that is held.
class MoveConfirmPanelActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveConfirmPanelActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class MoveModeTabActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveModeTabActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  TownEditHUDUI::ActiveTab m_tabType = TownEditHUDUI::ActiveTab::TOWERS;
};

// --- Where the player is ---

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
// The world, or a region.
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
// Also while he looks before a fight.
class InCombatLocationReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InCombatLocationReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class InCombatReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(InCombatReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// No clouds.
class GooTransitionClosedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(GooTransitionClosedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class ResourceShowerActiveReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(ResourceShowerActiveReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
