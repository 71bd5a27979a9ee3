// Conditions on an army and its crystals, for the hints after a defeat. One crystal or slot that fits is enough.
#pragma once

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/ClientRules.h"

namespace qorv {

class CrystalInstance;
class TownArmyList;

// Which army is asked about.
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
  // None for an empty slot.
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

  Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // this one counts too
};

class ReqArmyHasEmptyCrystalSlot final : public ArmyCrystalRequirement {
  QORV_TYPE(ReqArmyHasEmptyCrystalSlot, ArmyCrystalRequirement)
 public:
  Ref<Requirement> Clone() const override { return New<ReqArmyHasEmptyCrystalSlot>(*this); }
  bool TestCrystalInstance(const CrystalInstance* a_crystal) const override { return !a_crystal; }
};

// Somebody who is known in the town, but did not come along.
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
