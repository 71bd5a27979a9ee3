/*
 * Checks how worn crystals change a unit's values and how crystal sets answer combat events. The
 * tests describe modifiers and sets in `crystals`, put crystals on the first squad member and run
 * `fight`, or they attach a CrystalSetResultHandler to the combat themselves. A handler reacts
 * between Initialize and CleanUp, and the damage it causes is read after an update of the combat
 * effects. Some tests compare copies of the random generator, because the rolls of a set come from
 * the game's shared sequence and a replay has to repeat them.
 */
#include <gtest/gtest.h>

#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalPropertyModification.h"
#include "simulation/economy/crystals/CrystalSetResultHandler.h"
#include "tests/simulation/combat/TestFight.h"
#include "tests/simulation/economy/crystals/TestCrystals.h"

namespace qorv {
namespace {

using Category = TestCrystals::Category;
using Kind = TestCrystals::Type;
using Operator = TestCrystals::Operator;
using Trigger = TestCrystals::Trigger;
using Side = TestFight::Side;

struct CrystalModificationTest : testing::Test {
  void Wear(const std::vector<Ref<CrystalInstance>>& a_crystals) {
    TestCrystals::Wear(*fight.squad[0]->CrystalSlotData, a_crystals);
  }
  // Puts pieces of set 3 on slots 1 to a_pieces, so a test that needs their effect has to describe
  // its set under index 3.
  void WearSet(int32_t a_pieces) {
    for (int32_t slot = 1; slot <= a_pieces; ++slot) Wear({TestCrystals::Crystal(slot, "", 3)});
  }
  // Needs a started fight. The unit is looked up one tick after Deploy as the last attacker of the
  // town.
  Ref<UnitInstance> Deployed() {
    fight.Deploy({0, 0, 60});
    fight.Tick();
    return fight.Town().Attackers().back();
  }
  // Returns the damage of the next hit on the building.
  int32_t NextHit(BuildingInstance& a_building) {
    // If nothing hits within 600 ticks, the result is 0, and a test that expects damage fails
    // instead of hanging.
    const int32_t before = a_building.HP;
    fight.TicksUntil([&] { return a_building.HP < before; }, 600);
    return before - a_building.HP;
  }

  // Members are constructed in this order, so the crystal managers exist before the fight is
  // built.
  TestCrystals crystals;
  TestFight fight;
};

}  // namespace

TEST_F(CrystalModificationTest, ModifiesWearerButNotSpawnedUnits) {
  crystals.Modifier("Share", Category::Instance, Kind::Damage, Operator::Percent, FixedValue(0.25f));
  crystals.Modifier("Flat", Category::Instance, Kind::Damage, Operator::Flat, FixedValue(5));
  crystals.Modifier("Health", Category::Instance, Kind::Health, Operator::Flat, FixedValue(5.5f));
  Wear({TestCrystals::Crystal(1, "Share"), TestCrystals::Crystal(2, "Share"), TestCrystals::Crystal(3, "Flat"),
        TestCrystals::Crystal(4, "Health"), TestCrystals::Crystal(5, "Health")});
  fight.soldier.AttackEffectData = {TestFight::Damage(100)};
  fight.soldier.LevelData[0]->Health = 200;
  fight.manager->Manifest->BuildingTemplates[1]->HealthProgression = {1000};
  fight.AddUnitKind(2);
  fight.Load();
  fight.Start(Location::LOCATIONTYPE::OWNTOWN);
  const Ref<UnitInstance> unit = Deployed();
  // Each 5.5 is cut to 5 before it is added: 200 + 5 + 5 = 210. Adding the fractions first would
  // give 211.
  EXPECT_EQ(unit->MaxHP(), 210);
  EXPECT_EQ(unit->HP, 210);
  // The shares add up and apply to the base damage alone: 100 + 100 * (0.25 + 0.25) + 5 = 155.
  // Compounding the shares or including the flat 5 in their base would give more.
  EXPECT_EQ(NextHit(*fight.Star(1)), 155);

  const Ref<UnitInstance> spawn = TownInstance::CreateCombatant(*fight.game, 2, Side::Attacker, 1, false, true, false);
  // The wearer is handed over together with the spawned unit, yet the 10 health from its crystals
  // must not show up in the spawned unit's 120.
  fight.Town().AddCombatant(spawn, false, unit.Get());
  EXPECT_EQ(spawn->MaxHP(), 120);
}

TEST_F(CrystalModificationTest, PreviewUsesNextLevel) {
  crystals.Modifier("Health", Category::Instance, Kind::Health, Operator::Flat, FixedValue(10), FixedValue(1));
  crystals.Modifier("Speed", Category::Instance, Kind::MoveSpeed, Operator::Percent, FixedValue(0.1f));
  const auto crystal = TestCrystals::Crystal(1, "Health", 3, Enums::RARITY::EPIC);
  crystal->AttributeData->SecondaryModifierNames = {"Unknown", "Speed", "Speed"};
  Wear({crystal});
  // Captures the values instead of displaying them. Flat health is applied to 100 and the speed
  // share to zero, so `speed` holds the bare share.
  struct View final : CrystalModificationView {
    void AddIntPropertyModifier(Kind, PropertyModifierDelegate<int32_t> a_flat,
                                PropertyModifierDelegate<FixedValue>) override {
      health = a_flat(100);
    }
    void AddFixedValuePropertyModifier(Kind, PropertyModifierDelegate<FixedValue>,
                                       PropertyModifierDelegate<FixedValue> a_scalar) override {
      speed = a_scalar(FixedValue()).m_rawValue;
    }
    int32_t health = 0, speed = 0;
  };
  // nullptr asks for the current values, a crystal for those it would have one level higher. The
  // fresh view keeps 0 for a kind that receives no modifier.
  const auto show = [&](CrystalInstance* a_levelUp) {
    View view;
    fight.squad[0]
        ->CrystalSlotData->GetModificationContainer(1, a_levelUp)
        ->ApplyToContainerView(view, Category::Instance);
    return std::pair(view.health, view.speed);
  };
  // Level 1 unlocks just the first secondary modifier, "Unknown". It has no template and adds
  // nothing, so speed stays 0.
  EXPECT_EQ(show(nullptr), std::pair(110, 0));
  // Level 2 raises health to 100 + 10 + 1 and unlocks the first "Speed"; the second one needs
  // level 3. One share of 0.1 is 0.1 * 16384 = 1638.4 in raw form, cut to 1638.
  EXPECT_EQ(show(crystal.Get()), std::pair(111, 1638));
  EXPECT_EQ(crystal->Level, 1);
  // Level 3 is the last one, so the modifier for the next level has to stay at the last value, 10
  // + 1 + 1 = 12.
  crystal->Level = 3;
  EXPECT_EQ(crystal->GetNextLevelPrimaryPropertyModifier()->Value(), FixedValue(12));
}

TEST_F(CrystalModificationTest, PieceCountSelectsSetTier) {
  crystals.Set(3, Trigger::OnAttack, FixedValue(2), 7);
  const CrystalSetTemplate& set = *CrystalSetManager::Find(3);
  EXPECT_EQ(set.GetSetPieceRequirements(), (std::vector<int32_t>{2, 4}));
  // Indexed by piece count; -1 means that no tier is reached. Three pieces keep the tier for two,
  // and five keep the tier for four.
  const int32_t tiers[] = {-1, -1, 0, 0, 1, 1};
  for (int32_t pieces = 0; pieces <= 5; ++pieces) {
    const int32_t tier = tiers[pieces];
    EXPECT_EQ(set.GetSetEffectData(pieces), tier < 0 ? nullptr : set.EffectData[static_cast<size_t>(tier)].Get());
  }
  WearSet(3);
  // Set 99 has no template. Its crystal must neither create a handler nor count as a fourth piece
  // of set 3, which would select the higher tier.
  Wear({TestCrystals::Crystal(4, "", 99)});
  const auto container = fight.squad[0]->CrystalSlotData->GetModificationContainer(1);
  ASSERT_EQ(container->m_setHandlerMap.size(), 1u);
  EXPECT_EQ(container->m_setHandlerMap[0].second->SetPieceCount, 3);
}

// Each case raises one event and states the damage that the set deals to either unit.
TEST_F(CrystalModificationTest, SetsReactOnlyToTheirTrigger) {
  fight.AddUnitKind(2);
  fight.Load();
  fight.StartCombat();
  const auto own = fight.Spawn(1, Side::Attacker, {0, 0, 0});
  const auto other = fight.Spawn(2, Side::Defender, {300, 0, 0});
  CombatManager& combat = fight.Combat();
  // The 7 damage hits the attacked unit for both attack triggers, the activated unit for Activate
  // and the unit passed first for OnSpawnCreature. The rows with 0, 0 raise the event for the
  // wrong unit or use a set without a trigger.
  const struct {
    Trigger trigger;
    std::function<void()> happens;
    int32_t ownLoss, otherLoss;
  } cases[] = {
      {Trigger::OnAttack, [&] { combat.NotifyInstanceAttack(own.Get(), other.Get()); }, 0, 7},
      {Trigger::OnAttack, [&] { combat.NotifyInstanceAttack(other.Get(), own.Get()); }, 0, 0},
      {Trigger::OnAttacked, [&] { combat.NotifyInstanceAttack(other.Get(), own.Get()); }, 7, 0},
      {Trigger::OnAttacked, [&] { combat.NotifyInstanceAttack(own.Get(), other.Get()); }, 0, 0},
      {Trigger::Activate, [&] { combat.NotifyInstanceActivate(own.Get()); }, 7, 0},
      {Trigger::Activate, [&] { combat.NotifyInstanceActivate(other.Get()); }, 0, 0},
      {Trigger::OnSpawnCreature, [&] { combat.NotifyInstanceSpawned(other.Get(), own.Get()); }, 0, 7},
      {Trigger::None, [&] { combat.NotifyInstanceAttack(own.Get(), other.Get()); }, 0, 0},
  };
  int32_t index = 100;
  for (const auto& [trigger, happens, ownLoss, otherLoss] : cases) {
    // Sets of earlier cases stay in the manifest, so each case takes a new index, from 101 on. A
    // chance of 2 lies above any roll between 0 and 1, which makes the set certain to trigger.
    crystals.Set(++index, trigger, FixedValue(2), 7);
    CrystalSetResultHandler handler(CrystalSetManager::Find(index), 1);
    handler.SetPieceCount = 2;
    handler.Initialize(combat);
    const int32_t ownHP = own->HP, otherHP = other->HP;
    happens();
    combat.m_combatEffects->LogicUpdate();
    EXPECT_EQ(ownHP - own->HP, ownLoss) << index;
    EXPECT_EQ(otherHP - other->HP, otherLoss) << index;
    // The HP is still compared with the value from before the first event, so the same loss means
    // that the repeated event had no effect after CleanUp.
    handler.CleanUp(combat);
    happens();
    combat.m_combatEffects->LogicUpdate();
    EXPECT_EQ(ownHP - own->HP, ownLoss) << index;
  }
}

TEST_F(CrystalModificationTest, DrawsOneRandomNumberPerTrigger) {
  // With a chance of zero no damage is expected, which shows that a failed roll uses up a random
  // number too.
  crystals.Set(3, Trigger::OnAttack, FixedValue(), 7);
  fight.Load();
  fight.StartCombat();
  const auto own = fight.Spawn(1, Side::Attacker, {0, 0, 0});
  CrystalSetResultHandler handler(CrystalSetManager::Find(3), 1);
  handler.SetPieceCount = 3;
  handler.Initialize(fight.Combat());
  // The copy is advanced by one draw per event. If both generators then return the same next
  // number, the three events took exactly three draws.
  RandomManager other = *fight.game->Random;
  const int32_t hp = own->HP;
  for (int32_t i = 0; i < 3; ++i) {
    fight.Combat().NotifyInstanceAttack(own.Get(), own.Get());
    other.NextFixed(FixedValue::ZERO, FixedValue::ONE);
  }
  fight.Combat().m_combatEffects->LogicUpdate();
  EXPECT_EQ(own->HP, hp);
  EXPECT_EQ(fight.game->Random->NextInt(0, 1 << 30), other.NextInt(0, 1 << 30));
  handler.CleanUp(fight.Combat());
}

TEST_F(CrystalModificationTest, TargetDeathTriggersSetsOfItsAttackers) {
  crystals.Set(3, Trigger::OnTargetDeath, FixedValue(2), 7);
  crystals.Set(4, Trigger::OnTargetDeathBuilding, FixedValue(2), 7);
  fight.AddUnitKind(2);
  fight.Load();
  fight.StartCombat();
  // Both handlers listen to the same deaths. The victim is a unit, so a single draw means that the
  // set for buildings did not roll.
  CrystalSetResultHandler units(CrystalSetManager::Find(3), 1), buildings(CrystalSetManager::Find(4), 1);
  for (CrystalSetResultHandler* handler : {&units, &buildings}) {
    handler->SetPieceCount = 2;
    handler->Initialize(fight.Combat());
  }
  const auto fighter = fight.Spawn(1, Side::Attacker, {0, 0, 0});
  // This unit is given no target, so it must not add a second roll when the victim dies.
  fight.Spawn(1, Side::Attacker, {10, 0, 0});
  const auto victim = fight.Spawn(2, Side::Defender, {300, 0, 0});
  fighter->EngagedTarget = victim;
  // Counts the random numbers that a_happens draws, by advancing `before` until its next number
  // equals that of `after`. The probes use the copies a and b, so comparing moves neither
  // sequence. Up to 4 draws are recognized; more give -1.
  const auto draws = [&](auto a_happens) {
    RandomManager before = *fight.game->Random;
    a_happens();
    const RandomManager after = *fight.game->Random;
    for (int32_t count = 0; count < 5; ++count, before.NextFixed(FixedValue::ZERO, FixedValue::ONE)) {
      RandomManager a = before, b = after;
      if (a.NextInt(0, 1 << 30) == b.NextInt(0, 1 << 30)) return count;
    }
    return -1;
  };
  EXPECT_EQ(draws([&] { fight.Combat().NotifyUnitDeath(victim.Get(), nullptr); }), 1);
  // The fighter's own death is not the death of its target. Once it is reported dead, the victim's
  // death rolls nothing either.
  EXPECT_EQ(draws([&] { fight.Combat().NotifyUnitDeath(fighter.Get(), nullptr); }), 0);
  EXPECT_EQ(draws([&] { fight.Combat().NotifyUnitDeath(victim.Get(), nullptr); }), 0);
  for (CrystalSetResultHandler* handler : {&units, &buildings}) handler->CleanUp(fight.Combat());
}

TEST_F(CrystalModificationTest, LeavingBeforeFirstTickDeactivatesSets) {
  crystals.Set(3, Trigger::OnAttack, FixedValue(2), 7);
  WearSet(2);
  fight.Load();
  CombatManager& combat = fight.Combat();
  fight.location.Type = Location::LOCATIONTYPE::OWNTOWN;
  combat.SetLocation(fight.location);
  // No tick runs between DeclareAttack and leaving, so both ways out have to remove the
  // subscription themselves. The second pass also shows that an attack can be declared again after
  // a cleanup.
  for (const bool isReload : {false, true}) {
    combat.DeclareAttack();
    EXPECT_TRUE(combat.OnInstanceAttack.Has());
    isReload ? fight.Town().Leave() : combat.FinalCombatCleanup();
    EXPECT_FALSE(combat.OnInstanceAttack.Has());
  }
}

TEST_F(CrystalModificationTest, ReplayTriggersSetsInSameTicks) {
  crystals.Set(3, Trigger::OnAttack, FixedValue(0.5f), 100);
  WearSet(3);
  fight.manager->Manifest->BuildingTemplates[1]->HealthProgression = {10000};
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);
  // The live attack starts from 4711 and the generator is set to 42 before the replay, so equal
  // states show that the replay does not depend on the current sequence.
  fight.game->Random->ResetSequence(4711);
  fight.Start(Location::LOCATIONTYPE::OWNTOWN);
  fight.Deploy({0, 0, 60});
  const std::vector<std::string> live = fight.States(600);
  // 18 hits of 10 damage, some of them with 100 extra damage from the set.
  const int32_t loss = 10000 - fight.Star(1)->HP;
  // The strict bounds prove that the set triggered at least once but not on each hit. Otherwise
  // equal states would say little about the rolls.
  EXPECT_GT(loss, 180);
  EXPECT_LT(loss, 180 + 1800);
  fight.Combat().ShutdownCombat(true);

  fight.squad[0]->CrystalSlotData = nullptr;  // the recording contains the crystals
  fight.game->Random->ResetSequence(42);
  fight.Replay(fight.Received(town));
  for (size_t i = 0; i < live.size(); ++i) {
    fight.Tick();
    ASSERT_EQ(fight.State(), live[i]) << "in tick " << i;
  }
  fight.Combat().ShutdownCombat(true);
}

}  // namespace qorv
