// Requirements on the player's possessions and progress, used by tutorials, quests and results. They ignore
// a_participant and always refer to the local player. They return false if data that they need is not loaded yet.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/ClientRules.h"
#include "simulation/economy/rules/Requirement.h"

namespace qorv {

// --- Possessions ---

// True if the player has at least this amount of the resource.
class PlayerAtResourceAmountReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerAtResourceAmountReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_value = 0;
};
class LocksmithEmptyReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LocksmithEmptyReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if a new safe would be lost, because the locksmith has no free slot.
class LocksmithFullReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LocksmithFullReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// Safes that are being unlocked or are ready to be opened count as well.
class LocksmithHasSafeReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(LocksmithHasSafeReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_safeID = 0;
};
class PlayerHasUnitReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerHasUnitReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};
// True if the unit is in the player's army.
class UnitEquippedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitEquippedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};
// True if a unit is new or can be upgraded, and the player has not looked at it since.
class TroopsHaveActionsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TroopsHaveActionsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class TowersHaveActionsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowersHaveActionsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Crystals ---

// Crystals that units wear do not count.
class HasCrystalsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(HasCrystalsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if the inventory contains a crystal that matches all four fields. Crystals that units wear do not count.
class PlayerHasCrystalOfTypeReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerHasCrystalOfTypeReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_slotNum = 0;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  Enums::CrystalModifierCategory m_modCat = Enums::CrystalModifierCategory::CombatPower;
  Enums::CrystalModifierType m_modType = Enums::CrystalModifierType::AreaRange;
};
class PlayerHasEquippedCrystalReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerHasEquippedCrystalReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class UnitHasCrystalReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitHasCrystalReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;  // below 1: any unit; m_slot is ignored then
  int32_t m_minLevel = 0;
  int32_t m_slot = -1;  // the slot of the crystal; -1: any
};

// --- Town ---

class PlayerNameSetReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerNameSetReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class PlayerCanLevelReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerCanLevelReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if all tower points of the town are used.
class PlayerAtMaxTowerEnergyReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerAtMaxTowerEnergyReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class TowerSlotFilledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowerSlotFilledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_slotID = 0;
};
class TowerSlotsFilledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowerSlotsFilledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if the town has at least m_count towers. Towers that the player is placing or moving do not count.
class TowersBuiltReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowersBuiltReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_count = 0;
};
// True if there is a free tower slot, and a tower that is not in a slot.
class TowerLacksSlotReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowerLacksSlotReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True if a tower has a slot but does not stand in the town, although the tower points are sufficient.
class TowerUnbuiltReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowerUnbuiltReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Progress ---

class TutorialCompleteReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TutorialCompleteReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_tutorialID = 0;
};
// True if another tutorial would not disturb the player: the last one ended at least m_seconds ago (at most 5 seconds
// if it was m_goesOnAfter), no progress notification is visible, and no window other than m_window is open.
class NothingTaughtReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(NothingTaughtReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  float m_seconds = 0;
  int32_t m_goesOnAfter = 0;
  // The name of the window that the tutorial explains; empty for tutorials in the town and on maps.
  std::string m_window;
};
// True if the server has enabled this optional tutorial.
class OptionalTutorialEnabledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(OptionalTutorialEnabledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_id = 0;
};
class MoveModeTutorialCompleteReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(MoveModeTutorialCompleteReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class QuestCompletedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(QuestCompletedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_questID = 0;
};
class PlayerHasCompletedQuestsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerHasCompletedQuestsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class PlayerAttemptedPOIReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerAttemptedPOIReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_poiID = 0;
};
class PlayerCanAccessEventsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerCanAccessEventsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// True while this live event is running.
class EventRunsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(EventRunsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_eventID = 0;
};
// True if the player has been asked to allow push notifications.
class PNRegistrationHandledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PNRegistrationHandledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Fights ---

// True while the player looks at this point of interest before the fight.
class PlayerEnteredPOIReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerEnteredPOIReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_poiID = 0;
};
// True if the player has at least this much energy for deploying units.
class PlayerAtGooValueReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerAtGooValueReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_value = 0;
};
class UnitHasTargetReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitHasTargetReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};
// True if the unit takes part in the fight and its power is ready.
class UnitPowerReadyReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitPowerReadyReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};

// True if this building of the shown town has not been destroyed.
class BuildingStandsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(BuildingStandsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_buildingID = 0;
};

// --- Requirements of the older rule engine, for hints after a defeat and the rating prompt ---

class ReqLocalPlayerLevel : public Requirement {
  QORV_TYPE(ReqLocalPlayerLevel, Requirement)
 public:
  explicit ReqLocalPlayerLevel(int32_t a_level = 0) : m_requiredLevel(a_level) {}
  Ref<Requirement> Clone() const override { return New<ReqLocalPlayerLevel>(*this); }
  bool TestRequirement(EventParticipant& a_participant) override;
  int32_t m_requiredLevel;
};
class ReqLocalPOICompleted : public Requirement {
  QORV_TYPE(ReqLocalPOICompleted, Requirement)
 public:
  explicit ReqLocalPOICompleted(int32_t a_poiID = 0) : m_poiID(a_poiID) {}
  Ref<Requirement> Clone() const override { return New<ReqLocalPOICompleted>(*this); }
  bool TestRequirement(EventParticipant& a_participant) override;
  int32_t m_poiID;
};

}  // namespace qorv
