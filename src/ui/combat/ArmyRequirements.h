// Conditions on an army and its crystals, for the hints after a defeat (CombatHintsManager). A condition on crystals is
// met if one crystal or slot of the army matches.
#pragma once

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/ClientRules.h"

namespace qorv {

class CrystalInstance;
class TownArmyList;

// Passes the army to the conditions below.
class CombatHintsArmyListData final : public EventData {
  QORV_TYPE(CombatHintsArmyListData, EventData)
 public:
  CombatHintsArmyListData();
  explicit CombatHintsArmyListData(Ref<TownArmyList> a_army);
  ~CombatHintsArmyListData() override;
  Ref<EventData> Clone() const override;

  Ref<TownArmyList> CombatArmyList;
};

class ArmyCrystalRequirement : public Requirement {
  QORV_TYPE(ArmyCrystalRequirement, Requirement)
 public:
  bool ValidateRequirement(EventParticipant& a_participant) override;
  bool TestRequirement(EventParticipant& a_participant) override;
  // a_crystal is null for an empty slot.
  virtual bool TestCrystalInstance(const CrystalInstance* a_crystal) const = 0;
};

class ReqArmyCanLevelCrystals final : public ArmyCrystalRequirement {
  QORV_TYPE(ReqArmyCanLevelCrystals, ArmyCrystalRequirement)
 public:
  Ref<Requirement> Clone() const override { return New<ReqArmyCanLevelCrystals>(*this); }
  bool TestCrystalInstance(const CrystalInstance* a_crystal) const override;
};

class ReqArmyHasArtifactBelowRarity final : public ArmyCrystalRequirement {
  QORV_TYPE(ReqArmyHasArtifactBelowRarity, ArmyCrystalRequirement)
 public:
  ReqArmyHasArtifactBelowRarity() = default;
  explicit ReqArmyHasArtifactBelowRarity(Enums::RARITY a_rarity) : m_rarity(a_rarity) {}
  Ref<Requirement> Clone() const override { return New<ReqArmyHasArtifactBelowRarity>(*this); }
  bool TestCrystalInstance(const CrystalInstance* a_crystal) const override;

  Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // crystals of this rarity match, too
};

class ReqArmyHasEmptyCrystalSlot final : public ArmyCrystalRequirement {
  QORV_TYPE(ReqArmyHasEmptyCrystalSlot, ArmyCrystalRequirement)
 public:
  Ref<Requirement> Clone() const override { return New<ReqArmyHasEmptyCrystalSlot>(*this); }
  bool TestCrystalInstance(const CrystalInstance* a_crystal) const override { return !a_crystal; }
};

// Met if the player owns the unit, but it is not in the army.
class ReqArmyLacksUnit final : public Requirement {
  QORV_TYPE(ReqArmyLacksUnit, Requirement)
 public:
  Ref<Requirement> Clone() const override { return New<ReqArmyLacksUnit>(*this); }
  bool TestRequirement(EventParticipant& a_participant) override;

  int32_t m_unitID = 0;
};

class ReqArmyCanLevelUnit final : public Requirement {
  QORV_TYPE(ReqArmyCanLevelUnit, Requirement)
 public:
  Ref<Requirement> Clone() const override { return New<ReqArmyCanLevelUnit>(*this); }
  bool TestRequirement(EventParticipant& a_participant) override;
};

}  // namespace qorv
