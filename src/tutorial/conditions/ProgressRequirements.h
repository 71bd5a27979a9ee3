// What the player owns and has reached: conditions of tutorials, quests and effects. They read the player's own record,
// whatever event they are asked about; before he is there they answer no.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/ClientRules.h"
#include "simulation/economy/rules/Requirement.h"

namespace qorv {

// --- What he owns ---

// At least.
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
// Also one that is being unlocked, or waits to be opened.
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
// In the army.
class UnitEquippedReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitEquippedReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};
// Something new, or that can rise, and was not looked at.
class TroopsHaveActionsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TroopsHaveActionsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class TowersHaveActionsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowersHaveActionsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Crystals ---

// Those that units wear do not count.
class HasCrystalsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(HasCrystalsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// Nor here. All four must be just so.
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
  int32_t m_unitID = 0;  // below 1: any unit, and any slot
  int32_t m_minLevel = 0;
  int32_t m_slot = -1;  // of the crystal; -1: any
};

// --- The town ---

class PlayerNameSetReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerNameSetReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
class PlayerCanLevelReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerCanLevelReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};
// All points for towers are used.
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
// A tower has no slot yet, though one is free.
class TowerLacksSlotReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TowerLacksSlotReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- How far he has come ---

class TutorialCompleteReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(TutorialCompleteReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_tutorialID = 0;
};
// The last tutorial ended that long ago, or there was none in this run. After the one that is named a breath is enough.
// No notice of progress is read right now, and no other window than the lesson's own is open.
class NothingTaughtReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(NothingTaughtReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  float m_seconds = 0;
  int32_t m_goesOnAfter = 0;
  std::string m_window;  // the lesson's own; none for lessons of the town and the maps
};
// The server has switched it on.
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
// That event has begun, and is not over.
class EventRunsReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(EventRunsReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_eventID = 0;
};
// He was asked whether the game may send him notices.
class PNRegistrationHandledReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PNRegistrationHandledReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

// --- Fights ---

// He looks at it, before the fight.
class PlayerEnteredPOIReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(PlayerEnteredPOIReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_poiID = 0;
};
// Energy for units, at least.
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
// One of them fights, and his power can be used at once.
class UnitPowerReadyReq : public ServerShared::Requirement {
  QORV_REQUIREMENT(UnitPowerReadyReq, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};

// --- For the older rules: hints after a defeat, and when to ask for a rating ---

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
