#include "server/battle/RandomBattles.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/BattleState.h"
#include "server/battle/ScriptedAttacker.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

namespace {

using enum Location::LOCATIONTYPE;

constexpr int32_t c_size = 32;
constexpr int32_t c_edge = 4;  // reserved for the attacker

class Dice {
 public:
  explicit Dice(int32_t a_seed) { m_random->ResetSequence(a_seed); }
  int32_t Below(int32_t a_end) { return m_random->NextInt(0, a_end); }
  int32_t Between(int32_t a_first, int32_t a_last) { return m_random->NextInt(a_first, a_last + 1); }
  bool OneIn(int32_t a_count) { return Below(a_count) == 0; }
  template <class T>
  const T& Of(const std::vector<T>& a_list) {
    return a_list[static_cast<size_t>(Below(static_cast<int32_t>(a_list.size())))];
  }
  RandomManager& Random() const { return *m_random; }

 private:
  Ref<RandomManager> m_random = New<RandomManager>();
};

// --- Towns ---

// Creates a random town with walls, roads and buildings.
class RandomTown {
 public:
  explicit RandomTown(Dice& a_dice) : m_dice(a_dice), m_lines(c_size, std::string(c_size, '.')) {}

  Json Draw() {
    for (int32_t rings = m_dice.Below(4); rings > 0; --rings) DrawWalls();
    for (int32_t roads = m_dice.Below(5); roads > 0; --roads) DrawRoad();
    AddKinds();
    PlaceAll(m_stars, m_dice.Between(1, 4));
    PlaceAll(m_houses, m_dice.Below(30));
    PlaceAll(m_towers, m_dice.Below(16));
    PlaceAll(m_units, m_dice.Below(5));
    Json map = Json::Array();
    for (const std::string& line : m_lines) map.Add(line);
    return Json::Object({{"name", "Drawn"},
                         {"level", m_dice.Between(1, 5)},
                         {"legend", std::move(m_legend)},
                         {"zones", Json::Object({{"North", Area(0, 0, c_size, c_edge)},
                                                 {"East", Area(c_size - c_edge, 0, c_edge, c_size)},
                                                 {"South", Area(0, c_size - c_edge, c_size, c_edge)},
                                                 {"West", Area(0, 0, c_edge, c_size)}})},
                         {"map", std::move(map)}});
  }

 private:
  struct Kind {
    char sign;
    IntVector2 size;
  };

  static Json Area(int32_t a_column, int32_t a_line, int32_t a_columns, int32_t a_lines) {
    return Json::Array({a_column, a_line, a_columns, a_lines});
  }
  char& At(int32_t a_column, int32_t a_line) {
    return m_lines[static_cast<size_t>(a_line)][static_cast<size_t>(a_column)];
  }

  // Draws the sides of a rectangle, sometimes with a gap.
  void DrawWalls() {
    const int32_t left = m_dice.Between(c_edge, 20), top = m_dice.Between(c_edge, 20);
    const int32_t right = m_dice.Between(left + 1, c_size - c_edge - 1);
    const int32_t bottom = m_dice.Between(top + 1, c_size - c_edge - 1);
    const int32_t hole = m_dice.Below(60);
    for (int32_t x = left; x <= right; ++x) {
      for (int32_t y = top; y <= bottom; ++y) {
        if ((x == left || x == right || y == top || y == bottom) && x + y != hole) At(x, y) = '#';
      }
    }
  }
  void DrawRoad() {
    const int32_t fixed = m_dice.Between(c_edge, c_size - c_edge - 1);
    const bool goesEast = m_dice.OneIn(2);
    for (int32_t i = m_dice.Below(c_size / 2); i < c_size - c_edge; ++i) {
      char& sign = goesEast ? At(i, fixed) : At(fixed, i);
      sign = sign == '#' || sign == '+' ? '+' : '=';
    }
  }

  void AddKinds() {
    for (const Ref<BuildingTemplate>& kind : BuildingManager::Get().Manifest->BuildingTemplates) {
      if (kind->BuildingClass() != BuildingClass::Building) continue;
      const bool isStar = kind->IsStarBuilding();
      AddKind(isStar ? m_stars : m_houses, kind->Dimension,
              Json::Object({{"building", kind->TemplateID}, {"star", isStar ? m_dice.Between(1, 2) : 0}}));
    }
    for (const Ref<TowerDataTemplate>& kind : BuildingManager::Get().GetTowers()) {
      AddKind(m_towers, kind->Dimension,
              Json::Object({{"tower", kind->TemplateID}, {"level", m_dice.Between(1, kind->GetMaxLevel())}}));
    }
    for (const Ref<UnitTemplate>& kind : UnitManager::Get().Manifest->UnitTemplates) {
      AddKind(m_units, {1, 1},
              Json::Object({{"unit", kind->UnitTemplateID},
                            {"count", m_dice.Between(1, 6)},
                            {"level", m_dice.Between(1, 5)},
                            {"wander", m_dice.OneIn(2)}}));
    }
  }
  void AddKind(std::vector<Kind>& a_list, IntVector2 a_size, Json a_entry) {
    const char sign = static_cast<char>('A' + m_legend.Members().size());
    a_list.push_back({sign, a_size});
    m_legend.Set(std::string_view(&sign, 1), std::move(a_entry));
  }

  void PlaceAll(const std::vector<Kind>& a_kinds, int32_t a_count) {
    constexpr int32_t c_attempts = 20;
    for (int32_t i = 0; i < a_count && !a_kinds.empty(); ++i) {
      const Kind& kind = m_dice.Of(a_kinds);
      for (int32_t attempt = 0; attempt < c_attempts && !Place(kind); ++attempt) continue;
    }
  }
  // Returns false next to a building of the same kind, because TownDefinition could not distinguish the two.
  bool Place(const Kind& a_kind) {
    const int32_t left = m_dice.Between(c_edge, c_size - c_edge - a_kind.size.X);
    const int32_t top = m_dice.Between(c_edge, c_size - c_edge - a_kind.size.Y);
    for (int32_t x = left - 1; x <= left + a_kind.size.X; ++x) {
      for (int32_t y = top - 1; y <= top + a_kind.size.Y; ++y) {
        const bool isBeside = x < left || y < top || x == left + a_kind.size.X || y == top + a_kind.size.Y;
        if (isBeside ? At(x, y) == a_kind.sign : At(x, y) != '.') return false;
      }
    }
    for (int32_t x = 0; x < a_kind.size.X; ++x) {
      for (int32_t y = 0; y < a_kind.size.Y; ++y) At(left + x, top + y) = a_kind.sign;
    }
    return true;
  }

  Dice& m_dice;
  std::vector<std::string> m_lines;
  Json m_legend = Json::Object();
  std::vector<Kind> m_stars, m_houses, m_towers, m_units;
};

// --- Battles ---

// A battle that depends only on its number.
class RandomBattle {
 public:
  RandomBattle(const std::vector<TownDefinition>& a_towns, int32_t a_number)
      : m_dice(a_number), m_point(ChoosePoint(a_number)) {
    constexpr size_t c_drawn = 2;  // generated towns per authored town
    const auto choice = static_cast<size_t>(m_dice.Below(static_cast<int32_t>(a_towns.size() * (1 + c_drawn) + 1)));
    if (m_point) {
      m_town.emplace(*std::ranges::find(a_towns, m_point->m_poiLocation, &TownDefinition::Name));
    } else {
      m_town.emplace(choice < a_towns.size() ? a_towns[choice] : TownDefinition(RandomTown(m_dice).Draw()));
    }
    const bool isPoint = m_point || m_dice.OneIn(2);
    const bool isDeclared = m_dice.OneIn(2);
    m_battle.emplace(*m_town, isPoint ? Battle::Place::Point : Battle::Place::PlayerTown, RandomSquad());
    if (isDeclared) m_battle->location.Type = isPoint ? SUPPLYRUN : PVPTOWNS;
    name = fmt::format("{} as {}{}", m_town->Name(), isPoint ? "a point" : "a player's town",
                       isDeclared ? ", declared" : "");
    // A recording does not store the energy: its replay uses the general rules.
    m_battle->location.InitialGoo = CombatRulesManager::Get().GetGenericRules()->m_startingEnergy;
    m_battle->energyAlwaysFull = m_dice.OneIn(4);
    m_battle->Visit(m_dice.Below(1000000));
    if (!isPoint) PlaceGuards();
    if (m_dice.OneIn(4)) m_maxTicks = m_dice.Between(1, c_maxTicks);
    m_battle->Ticks(m_dice.Below(200));  // during scouting, defenders move
    m_battle->Start();
    // Random actions rarely destroy a star building of a strong town.
    if (m_point && m_dice.OneIn(2)) m_planner.emplace(*m_battle, AttackStrategy(), a_number);
  }

  Battle& GetBattle() { return *m_battle; }

  // Simulates a tick. Returns false if the battle is over, or the player gives up.
  bool Tick() {
    if (!m_battle->IsRunning() || m_ticks == m_maxTicks) return false;
    Act();
    m_battle->Tick();
    ++m_ticks;
    return true;
  }

  // Adds the record of the ended battle, if the server replays such battles.
  void AddRecord(RandomBattles::Result& a_result) const {
    const bool isPlayerTown = m_battle->Game().Input->Recording()->m_pvp;
    if (m_battle->energyAlwaysFull || !(isPlayerTown || m_point)) return;
    Ref<BattleRecord> record = New<BattleRecordPvP>();
    if (m_point) {
      const auto run = New<BattleRecordSupplyRun>();
      run->m_poiTemplateID = m_point->m_templateID;
      record = run;
    }
    const CombatManager& combat = m_battle->Combat();
    record->m_starsAwarded = combat.RemainingTownHealthPercent() == 0 ? combat.MaxStars : combat.StarsAwarded;
    record->m_replayData = m_battle->Received("");
    a_result.record = Json::Parse(SerializerBridge::ToJson(record))["Obj"];
    if (isPlayerTown) a_result.town = m_town->PlayerTown();
  }

  void Interrupt() {
    Battle& battle = *m_battle;
    const bool isReplayed = m_dice.OneIn(3);
    Fight(m_dice.Below(c_maxTicks));
    if (isReplayed) {
      battle.End();
      battle.Replay();
      battle.Ticks(m_dice.Below(c_maxTicks));
    }
    switch (m_dice.Below(5)) {
      case 0:  // the player gives up
        if (battle.IsRunning()) battle.Combat().EndCombat(true);
        break;
      case 1:  // the player's data is reloaded
        battle.Combat().ShutdownCombat(true);
        battle.Visit(1);
        break;
      case 2:  // another town is shown immediately
        battle.Visit(1);
        battle.Ticks(m_dice.Below(10));
        break;
      case 3:  // another town is shown and attacked
        battle.Visit(1);
        battle.Start();
        Fight(m_dice.Below(c_maxTicks));
        break;
      default:
        battle.DestroyGame();
        break;
    }
  }

  std::string name;

 private:
  static constexpr int32_t c_maxTicks = 3000;

  void Act() {
    constexpr size_t c_mostUnits = 100;
    Battle& battle = *m_battle;
    if (m_planner) return m_planner->Act();
    if (m_dice.OneIn(30) && battle.Town().Attackers().size() < c_mostUnits) {
      const UnitTemplate& unit = *m_dice.Of(battle.squad)->Template();
      const FixedVector3 place = PointOn(RandomTile());
      if (battle.CanPay(unit.UnitTemplateID) && battle.CanDeploy(unit, place)) {
        battle.Deploy(unit.UnitTemplateID, place);
      }
    }
    if (m_dice.OneIn(60)) {
      const int32_t id = m_dice.Of(battle.squad)->Template()->ActivePowerTID;
      const CombatPower* power = battle.Combat().FindCombatPower(id);
      if (power && power->IsReady() && power->HasSources()) {
        battle.Combat().Powers().ActivatePower(id, PointOn(RandomTile()));
      }
    }
  }

  static const MapPOITemplate* ChoosePoint(int32_t a_number) {
    constexpr int32_t c_interval = 4;
    const auto& points = WorldMapManager::Get().m_poiManifest->POITemplates;
    return a_number % c_interval == 0 ? points[static_cast<size_t>(a_number / c_interval) % points.size()].Get()
                                      : nullptr;
  }

  void Fight(int32_t a_ticks) {
    for (int32_t i = 0; i < a_ticks && m_battle->IsRunning(); ++i) {
      Act();
      m_battle->Tick();
    }
  }

  std::vector<Ref<CitizenData>> RandomSquad() {
    const auto& kinds = UnitManager::Get().Manifest->UnitTemplates;
    std::vector<Ref<CitizenData>> squad;
    for (const Ref<UnitTemplate>& unit : kinds) {
      if (unit->IsCitizen && !m_dice.OneIn(3)) squad.push_back(RandomCitizen(*unit));
    }
    if (squad.empty()) squad.push_back(RandomCitizen(*kinds.front()));
    return squad;
  }
  Ref<CitizenData> RandomCitizen(const UnitTemplate& a_kind) {
    const auto citizen = New<CitizenData>(a_kind.UnitTemplateID, m_dice.Between(1, a_kind.GetMaxLevel()));
    CrystalInventory crystals;
    // One slot stays empty, because a full crystal set would be reported to the server.
    for (int32_t slot = 1; slot < CrystalSlotData::c_slotCount; ++slot) {
      if (m_dice.OneIn(3)) continue;
      crystals.AddExistingCrystal(New<CrystalInstance>(RandomCrystal(slot), m_dice.Between(1, 5)));
      citizen->CrystalSlotData->EquipCrystal(0, crystals);
    }
    return citizen;
  }
  Ref<CrystalAttributeData> RandomCrystal(int32_t a_slot) {
    const auto& modifiers = CrystalAttributeManager::Get().Manifest->m_propertyModifierEntries;
    auto crystal = New<CrystalAttributeData>();
    crystal->Slot = a_slot;
    crystal->Faction = Enums::FACTION::GENERIC;
    crystal->Rarity = Enums::RARITY::COMMON;
    crystal->SetIndex = m_dice.Of(CrystalSetManager::Get().Manifest->m_setData)->SetIndex;
    crystal->PrimaryModifierName = m_dice.Of(modifiers)->ModifierName;
    crystal->SecondaryModifierNames = {m_dice.Of(modifiers)->ModifierName};
    return crystal;
  }

  // Adds defenders; a point has its own in its layout.
  void PlaceGuards() {
    GameInstance& game = m_battle->Game();
    for (int32_t count = m_dice.Below(8); count > 0; --count) {
      const Ref<UnitInstance> guard = TownInstance::CreateCombatant(
          game, m_dice.Of(UnitManager::Get().Manifest->UnitTemplates)->UnitTemplateID,
          TargetableInstance::BattleSide::Defender, m_dice.Between(1, 5), false, true, m_dice.OneIn(2));
      const GridData& grid = *game.CurrentTown->Data->Grid;
      guard->AddToWorld(grid.FindValidSpawnPosition(guard->PassageRules(), PointOn(RandomTile()), true));
      game.CurrentTown->AddCombatant(guard, false, nullptr);
    }
  }
  IntVector2 RandomTile() {
    return {m_dice.Between(-c_size / 2, c_size / 2 - 1), m_dice.Between(-c_size / 2, c_size / 2 - 1)};
  }
  FixedVector3 PointOn(IntVector2 a_tile) { return GridData::RandomWorldPointOnTile(a_tile, m_dice.Random()); }

  int32_t m_ticks = 0;
  int32_t m_maxTicks = INT32_MAX;  // ticks until the player gives up
  Dice m_dice;
  const MapPOITemplate* const m_point;  // null if the battle is not at a point of the map
  std::optional<TownDefinition> m_town;
  std::optional<Battle> m_battle;
  std::optional<ScriptedAttacker> m_planner;  // if empty, the player acts at random
};

// Describes the state of the battle after the given number of ticks.
std::string DescribeAt(const std::vector<TownDefinition>& a_towns, int32_t a_number, size_t a_ticks) {
  RandomBattle again(a_towns, a_number);
  for (size_t i = 0; i < a_ticks; ++i) again.Tick();
  return DescribeBattle(again.GetBattle().Game());
}

std::string FirstDifference(const std::string& a_battle, const std::string& a_replay) {
  const auto line = [](const std::string& a_text, size_t a_at) {
    const size_t start = a_at == 0 ? 0 : a_text.rfind('\n', a_at - 1) + 1;
    return a_text.substr(start, a_text.find('\n', start) - start);
  };
  const auto [left, right] = std::ranges::mismatch(a_battle, a_replay);
  const auto at = static_cast<size_t>(left - a_battle.begin());
  return fmt::format("  battle: {}\n  replay: {}", line(a_battle, at), line(a_replay, at));
}

}  // namespace

RandomBattles::RandomBattles(const std::string& a_content) {
  for (const std::string& town : TownDefinition::Names(a_content))
    m_towns.push_back(TownDefinition::Load(a_content, town));
}

RandomBattles::Result RandomBattles::Verify(int32_t a_number) const {
  Result result;
  std::vector<uint64_t> ticks;
  std::string name, replay;
  {
    RandomBattle random(m_towns, a_number);
    Battle& battle = random.GetBattle();
    name = random.name;
    while (random.Tick()) ticks.push_back(BattleChecksum(battle.Game()));
    battle.End();
    random.AddRecord(result);
    battle.Replay();
    size_t tick = 0;
    do {
      battle.Tick();
    } while (BattleChecksum(battle.Game()) == ticks[tick] && ++tick < ticks.size());
    if (tick < ticks.size()) {
      replay = DescribeBattle(battle.Game());
      ticks.resize(tick + 1);
    } else if (battle.Combat().BuildingDestructionOutOfSync) {
      throw BattleDifference(fmt::format("Battle {} ({}): buildings were destroyed in other ticks", a_number, name));
    }
  }
  if (!replay.empty()) {
    throw BattleDifference(fmt::format("Battle {} ({}) differs after {} ticks:\n{}", a_number, name, ticks.size(),
                                       FirstDifference(DescribeAt(m_towns, a_number, ticks.size()), replay)));
  }
  for (const uint64_t tick : ticks) result.checksum = CombineChecksums(result.checksum, tick);
  return result;
}

void RandomBattles::Describe(int32_t a_number, const std::function<void(const std::string&)>& a_print) const {
  RandomBattle battle(m_towns, a_number);
  while (battle.Tick()) a_print(DescribeBattle(battle.GetBattle().Game()));
}

void RandomBattles::Interrupt(int32_t a_number) const {
  RandomBattle(m_towns, a_number).Interrupt();
}

}  // namespace qorv
