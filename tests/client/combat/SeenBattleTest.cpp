// Complete battles with all views and effects.
#include <set>

#include "assets/AssetFactory.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/combat/UnitViews.h"
#include "client/effects/EffectViews.h"
#include "client/effects/QorvEffect.h"
#include "client/sound/AudioManager.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "platform/pools/GameObjectPool.h"
#include "server/battle/Battle.h"
#include "server/battle/BattleState.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {
namespace {

constexpr float c_tick = 1 / 30.0f;
constexpr int32_t c_airStrike = 1;
constexpr int32_t c_shieldWall = 2;
constexpr int32_t c_burningGround = 5000110;
constexpr int32_t c_shield = 5000107;

struct SeenBattleTest : testing::Test {
  TestClock clock;
  UnitViews units;
  EffectViews effects;
  std::optional<UnitViewPort::Installation> unitViews;
  std::optional<EffectViewPort::Installation> effectViews;
  std::set<int32_t> seen;  // template ids of effects that were visible

  SeenBattleTest() {
    Battle::StartManagers("content");
    AssetFactory::Instance();
  }
  void Show(bool a_isShown) {
    unitViews.reset();
    effectViews.reset();
    if (!a_isShown) return;
    unitViews.emplace(units);
    effectViews.emplace(effects);
  }

  // Deploys all types of units in turn. Returns a checksum of the battle's states.
  uint64_t Fight(const TownDefinition& a_town) {
    const std::vector<int32_t> army = ScriptedAttacker::AllUnits();
    Battle battle(a_town, Battle::Place::Point, army, 3);
    battle.Visit(4711);
    battle.Start();
    uint64_t sum = 0;
    size_t next = 0;
    for (int tick = 0; battle.IsRunning() && tick < 3000; ++tick) {
      const int32_t unit = army[next % army.size()];
      if (tick % 20 == 0 && battle.CanPay(unit)) {
        battle.Deploy(unit, GridData::GridToWorldCoordinatesCentered(14, 3));
        ++next;
      }
      if (tick == 300) {
        battle.Combat().Powers().ActivatePower(c_airStrike, {0, 0, 0});
        battle.Combat().Powers().ActivatePower(c_shieldWall, battle.Town().Attackers().front()->Position());
      }
      battle.Tick();
      TestClock::Frames(1, c_tick);
      sum = CombineChecksums(sum, std::hash<std::string>()(StateOf(battle.Game())));
      if (tick % 5 == 0) Look();
    }
    battle.End();
    TestClock::Frames(120, c_tick);
    for (const QorvEffect* effect : Effects()) EXPECT_FALSE(effect->Owner().Shown()) << effect->Name();
    return sum;
  }
  // Removes the list of effects from the first line, because it also contains visual effects.
  static std::string StateOf(const GameInstance& a_game) {
    std::string state = DescribeBattle(a_game);
    const size_t end = state.find('\n');
    const size_t effects = std::min(state.find(" effect "), end);
    return state.erase(effects, end - effects);
  }
  void Look() {
    for (const QorvEffect* effect : Effects()) {
      if (effect->Owner().Shown()) seen.insert(TemplateID::IdOf(effect->Get<TemplateID>()));
    }
  }
  static std::vector<QorvEffect*> Effects() {
    std::vector<QorvEffect*> found;
    for (Component* component : Scenes::All(QorvEffect::StaticType()))
      found.push_back(static_cast<QorvEffect*>(component));
    return found;
  }
};

}  // namespace

TEST_F(SeenBattleTest, ViewsDoNotInfluenceBattle) {
  const TownDefinition town = TownDefinition::Load("content", "Hamlet");
  Show(false);
  const uint64_t unseen = Fight(town);
  EXPECT_TRUE(Scenes::All(UnitRenderBehavior::StaticType()).empty());
  Show(true);
  EXPECT_EQ(Fight(town), unseen);
  for (const int32_t effect : {c_burningGround, c_shield}) EXPECT_TRUE(seen.contains(effect)) << effect;
}

TEST_F(SeenBattleTest, AllDescribedEffectsExist) {
  const auto& descriptions = DelayedEffectManager::Get().Manifest->PresentationEffects;
  EXPECT_GT(descriptions.size(), 30u);
  for (const Ref<PresentationEffectInfo>& description : descriptions) {
    for (const int32_t tid : description->TemplateIDs()) {
      if (tid == 0) continue;
      EXPECT_NE(GameObjectPool::GetPrefabForPool<QorvEffect>(tid), nullptr) << description->m_debugName;
    }
  }
}

}  // namespace qorv
