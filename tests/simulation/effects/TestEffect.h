// A battle for tests of result blocks, which run without the effect that would normally trigger them.
//
//   TargetSelectCombatResultData block;
//   block.m_damage = Damage(10);
//   block.RunResults(*Landing(aim, target, source));
//   EXPECT_EQ(Reached(), ...);
#pragma once

#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

struct TestEffect : testing::Test {
  using Side = TargetableInstance::BattleSide;
  using Targets = std::vector<const TargetableInstance*>;
  using DamageType = CombatResultApplyDamage::DamageType;

  TestBattle battle;
  UnitTemplate& kind = battle.AddUnitKind(1);
  Ref<CombatEffectTargetData> reached = New<CombatEffectTargetData>();

  TestEffect() { kind.LevelData[0]->Health = 1000; }

  void Start() {
    battle.Load();
    battle.StartCombat();
  }
  // Spawns a unit that stands still.
  Ref<UnitInstance> Spawn(Side a_side, FixedVector3 a_position, int32_t a_kind = 1) {
    Ref<UnitInstance> unit = battle.Spawn(a_kind, a_side, a_position);
    unit->IsLogicStopped = true;
    return unit;
  }

  // Returns the participant of an effect that has landed. The effect started at a_source unless it is null.
  Ref<CombatEffectParticipant> Landing(FixedVector3 a_aim, const Ref<TargetableInstance>& a_target,
                                       const Ref<TargetableInstance>& a_source) {
    Ref<CombatEffectParticipant> participant =
        battle.game->Combat->CreateNewCombatEffectParticipant(a_target.Get(), a_source.Get());
    participant->AddCombatEffectData(New<TargetPositionData>(a_aim));
    if (a_source) participant->AddCombatEffectData(New<OriginPositionData>(a_source->Position()));
    reached = New<CombatEffectTargetData>();
    participant->AddCombatEffectData(reached);
    return participant;
  }
  // Returns the targets that the last landing has hit, in order.
  Targets Reached() const {
    Targets targets;
    for (const Ref<TargetableInstance>& target : *reached->m_effectedTargets) targets.push_back(target.Get());
    return targets;
  }

  static Ref<ValueProvider> Fixed(int32_t a_value) {
    return New<ValueProvider>(ValueProvider::ValueType::NotScalable, a_value, 0, 0);
  }
  static Ref<CombatResultApplyDamage> Damage(int32_t a_amount) {
    return New<CombatResultApplyDamage>(DamageType::Normal, Fixed(a_amount), FixedValue(), Enums::DAMAGEMODCAT::NONE,
                                        FixedValue());
  }
  // Returns how many random numbers a_action draws.
  template <class Action>
  int32_t Draws(Action a_action) {
    RandomManager random = *battle.game->Random;
    a_action();
    RandomManager after = *battle.game->Random;
    const int32_t next = after.NextInt(0, 1 << 30);
    for (int32_t draws = 0; draws < 1000; ++draws) {
      if (RandomManager(random).NextInt(0, 1 << 30) == next) return draws;
      random.NextInt(0, 2);
    }
    return -1;
  }
};

}  // namespace qorv
