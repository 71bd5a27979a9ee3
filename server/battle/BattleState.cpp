#include "server/battle/BattleState.h"

#include <algorithm>

#include "foundation/text/Numbers.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

namespace {

struct Checksum {
  uint64_t sum = 0;
  void Line(const char*, int32_t a_id) { Add("", a_id); }
  void Add(const char*, int64_t a_value) { sum = CombineChecksums(sum, static_cast<uint64_t>(a_value)); }
};

struct Description {
  std::string text;
  void Line(const char* a_name, int32_t a_id) {
    if (!text.empty()) text += '\n';
    text += a_name + ToText(a_id);
  }
  void Add(const char* a_name, int64_t a_value) { text += ' ' + (a_name + ToText(a_value)); }
};

int32_t IdOf(const TargetableInstance* a_instance) {
  return a_instance ? a_instance->InstanceID() : -1;
}

template <class Sink>
void AddPosition(const char* a_name, FixedVector3 a_position, Sink& a_sink) {
  a_sink.Add(a_name, a_position.x.m_rawValue);
  a_sink.Add(",", a_position.y.m_rawValue);
  a_sink.Add(",", a_position.z.m_rawValue);
}

template <class Sink>
void AddTarget(const TargetableInstance& a_target, Sink& a_sink) {
  a_sink.Add("hp ", a_target.HP);
  a_sink.Add("after reserved damage ", a_target.GetHPAfterAllReservedDamage());
  a_sink.Add("rotation ", a_target.Rotation());
  if (!a_target.StatusEffects()) return;
  a_target.StatusEffects()->ForEach([&](const StatusEffect& a_effect) {
    a_sink.Add("status ", a_effect.Elapsed());
    a_sink.Add("of ", a_effect.Duration());
  });
}

template <class Sink>
void Visit(const GameInstance& a_game, Sink& a_sink) {
  const CombatManager& combat = *a_game.Combat;
  a_sink.Line("tick ", a_game.Logic->FrameNumber());
  a_sink.Add("stage ", static_cast<int64_t>(combat.CurrentStage));
  a_sink.Add("energy ", combat.Goo.m_rawValue);
  a_sink.Add("ticks left ", combat.RemainingCombatTicks);
  a_sink.Add("stars ", combat.StarsAwarded);
  a_sink.Add("buildings ", combat.SurvivingBuildings);
  a_sink.Add("health ", combat.RemainingTownHealthPercent());
  a_sink.Add("participants ", combat.ParticipantCount());
  RandomManager random = *a_game.Random;
  a_sink.Add("next random number ", random.NextInt(0, INT32_MAX));
  combat.m_combatEffects->FindEffectInstances([&](const CombatEffect& a_effect) {
    a_sink.Add("effect ", a_effect.ElapsedTime());
    return false;
  });

  const TownInstance& town = *a_game.CurrentTown;
  for (const auto* buildings : {&town.Buildings(), &town.Walls()}) {
    for (const Ref<BuildingInstance>& building : *buildings) {
      a_sink.Line(building->IsWall() ? "wall " : "building ", building->InstanceID());
      AddTarget(*building, a_sink);
      const TowerControl* tower = building->TowerControl.Get();
      if (!tower) continue;
      a_sink.Add("tower rotation ", tower->GetRotation());
      for (int32_t gun = 0; gun < tower->GunCount(); ++gun) a_sink.Add("target ", IdOf(tower->GetTarget(gun)));
    }
  }
  for (const auto* side : {&town.Attackers(), &town.Defenders()}) {
    for (const Ref<UnitInstance>& unit : *side) {
      a_sink.Line(unit->IsAttacker() ? "attacker " : "defender ", unit->InstanceID());
      a_sink.Add("kind ", unit->TemplateID());
      AddPosition("at ", unit->Position(), a_sink);
      if (unit->MovingToLocation()) AddPosition("moves to ", unit->MoveTarget(), a_sink);
      AddTarget(*unit, a_sink);
      a_sink.Add("target ", IdOf(unit->CurrentTarget().Instance.Get()));
      a_sink.Add("next target ", IdOf(unit->SuggestedTarget().Instance.Get()));
      a_sink.Add("cooldown ", std::max(unit->AttackCooldownTime(), 0));
    }
  }
}

}  // namespace

uint64_t BattleChecksum(const GameInstance& a_game) {
  Checksum checksum;
  Visit(a_game, checksum);
  return checksum.sum;
}

std::string DescribeBattle(const GameInstance& a_game) {
  Description description;
  Visit(a_game, description);
  return std::move(description.text);
}

}  // namespace qorv
