#include "server/battle/TownPlan.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <functional>
#include <limits>
#include <map>
#include <random>
#include <utility>

#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/town/land/TowerDeploymentManager.h"
#include "simulation/world/PvPData.h"

namespace qorv {

constexpr char c_ground = '.', c_wall = '#';
constexpr char c_hall = 'T', c_store = 'S', c_locksmith = 'L';
constexpr std::string_view c_houses = "hib";  // indexed by size - 1
constexpr int32_t c_notAllowed =
    std::numeric_limits<int32_t>::min();  // the worth of a place where building is not allowed

static char SignOf(int32_t a_tower) {
  constexpr int32_t c_firstTower = 1101;
  return static_cast<char>('1' + a_tower - c_firstTower);
}

// Calls `a_callback` with the town data of each level up to `a_level`.
template <class Callback>
static void ForLevels(int32_t a_level, Callback a_callback) {
  for (int32_t level = 1; level <= a_level; ++level) {
    if (const TownDataTemplate* data = TownDataManager::Get().FindTownData(level)) a_callback(*data);
  }
}

static std::mt19937 RandomOf(const std::string& a_name) {
  std::seed_seq seed(a_name.begin(), a_name.end());
  return std::mt19937(seed);
}

TownPlan::TownPlan(std::string a_name, int32_t a_level, int32_t a_trophies)
    : m_name(std::move(a_name)), m_level(a_level), m_trophies(a_trophies) {
  constexpr int32_t c_trophiesForTower = 1200;
  const auto count = static_cast<size_t>(2 + m_trophies / c_trophiesForTower);
  size_t slots = 0;
  ForLevels(m_level, [&](const TownDataTemplate& a_data) {
    slots += static_cast<size_t>(a_data.m_additionalDefenseSlots);
    for (const int32_t tower : a_data.m_towersAdded) {
      if (std::ranges::find(m_kinds, tower) == m_kinds.end()) m_kinds.push_back(tower);
    }
  });
  std::mt19937 random = RandomOf(m_name);
  for (size_t i = m_kinds.size(); i > 2; --i)
    std::swap(m_kinds[i - 1], m_kinds[1 + random() % (i - 1)]);  // except the first one
  m_kinds.resize(std::min({m_kinds.size(), slots, count}));
  for (size_t i = 0; i < count; ++i) m_towers.push_back(m_kinds[i % m_kinds.size()]);
}

TownPlan::TownPlan(const Json& a_neighbour)
    : TownPlan(
          a_neighbour["name"].AsText().value_or(""), a_neighbour["level"].AsInt().value_or(1),
          PvPData::GetDisplayELO(a_neighbour["rating"].AsInt().value_or(0), a_neighbour["band"].AsInt().value_or(0))) {}

// Higher trophies raise the level of one kind after the other.
int32_t TownPlan::LevelOf(int32_t a_tower) const {
  constexpr int32_t c_first = 4000, c_next = 800, c_forLevel = 6000;
  const auto place = static_cast<int32_t>(std::ranges::find(m_kinds, a_tower) - m_kinds.begin());
  return 1 + (m_trophies + c_forLevel - c_first - c_next * place) / c_forLevel;
}

// --- Placing the buildings ---

namespace {

constexpr int32_t c_size = 32;

struct Lot {
  int32_t column = 0, line = 0, size = 0;
  int32_t DistanceTo(const Lot& a_other) const;  // distance between the centres, in half tiles
};

class Builder {
 public:
  explicit Builder(const TownPlan& a_plan) : m_plan(a_plan), m_random(RandomOf(a_plan.Name())) {
    m_map.fill(std::string(c_size, c_ground));
  }
  std::array<std::string, c_size> Build();

 private:
  using Score = std::function<int32_t(const Lot&)>;

  int32_t Random(int32_t a_count) { return static_cast<int32_t>(m_random() % static_cast<uint32_t>(a_count)); }
  char& At(int32_t a_column, int32_t a_line) {
    return m_map[static_cast<size_t>(a_line)][static_cast<size_t>(a_column)];
  }
  int32_t BuiltAround(const Lot& a_lot);
  Lot Place(char a_sign, int32_t a_size,
            const Score& a_score);  // returns the place with the highest score, or a lot of size 0
  void PlaceImportantBuildings();
  void PlaceWalls();
  void SurroundWithWalls(const std::vector<Lot>& a_lots, int32_t a_room);
  bool HasThickWalls();
  void PlaceTowers();
  void PlaceHouses();

  const TownPlan& m_plan;
  std::mt19937 m_random;
  int32_t m_walls = 0;  // number of walls left
  std::array<std::string, c_size> m_map;
  std::vector<Lot> m_important;  // the important buildings; the town hall is first
};

int32_t Lot::DistanceTo(const Lot& a_other) const {
  return std::abs(2 * column + size - 2 * a_other.column - a_other.size) +
         std::abs(2 * line + size - 2 * a_other.line - a_other.size);
}

// Returns true if the default layout has a road on this tile.
bool IsStreet(int32_t a_column, int32_t a_line) {
  static const GridData::RoadArray roads =
      GridData::GetRoadArray(c_size, c_size, std::string(RoadBuilder::DEFAULT_ROADS));
  return roads[static_cast<size_t>(a_column)][static_cast<size_t>(c_size - 1 - a_line)] != 0;
}

template <class Counts>
int32_t CountAround(const Lot& a_lot, Counts a_counts) {
  int32_t count = 0;
  for (int32_t i = 0; i < a_lot.size; ++i) {
    count += a_counts(a_lot.column + i, a_lot.line - 1);
    count += a_counts(a_lot.column + i, a_lot.line + a_lot.size);
    count += a_counts(a_lot.column - 1, a_lot.line + i);
    count += a_counts(a_lot.column + a_lot.size, a_lot.line + i);
  }
  return count;
}
int32_t StreetsAround(const Lot& a_lot) {
  return CountAround(a_lot, &IsStreet);
}
int32_t Builder::BuiltAround(const Lot& a_lot) {
  return CountAround(a_lot, [&](int32_t a_column, int32_t a_line) { return At(a_column, a_line) != c_ground; });
}

Lot Builder::Place(char a_sign, int32_t a_size, const Score& a_score) {
  constexpr int32_t c_edge = 4;  // columns and lines at the edge that must stay free
  const auto isFree = [&](const Lot& a_lot) {
    for (int32_t i = 0; i < a_size * a_size; ++i) {
      const int32_t column = a_lot.column + i % a_size, line = a_lot.line + i / a_size;
      if (At(column, line) != c_ground || IsStreet(column, line)) return false;
    }
    return true;
  };
  Lot best;
  int32_t most = c_notAllowed;
  for (int32_t line = c_edge; line <= c_size - c_edge - a_size; ++line) {
    for (int32_t column = c_edge; column <= c_size - c_edge - a_size; ++column) {
      const Lot lot{column, line, a_size};
      int32_t score = isFree(lot) ? a_score(lot) : c_notAllowed;
      if (score == c_notAllowed || (score += Random(6)) <= most) continue;
      most = score;
      best = lot;
    }
  }
  for (int32_t i = 0; i < best.size * best.size; ++i) At(best.column + i % a_size, best.line + i / a_size) = a_sign;
  return best;
}

// Places the town hall near the centre, and the other two important buildings on different sides of it.
void Builder::PlaceImportantBuildings() {
  const Lot middle{14, 14, 4};
  const Lot heart{12 + Random(7), 12 + Random(7), 1};
  const Lot hall =
      Place(c_hall, 3, [&](const Lot& a_lot) { return 4 * StreetsAround(a_lot) - 3 * a_lot.DistanceTo(heart); });
  m_important = {hall};
  for (const auto& [sign, size] : {std::pair(c_store, 3), std::pair(c_locksmith, 2)}) {
    const int32_t away = 14 + Random(12);
    m_important.push_back(Place(sign, size, [&, size = size](const Lot& a_lot) {
      const int32_t apart = std::min(a_lot.DistanceTo(m_important.back()), 24);
      return 4 * StreetsAround(a_lot) + 2 * apart - 3 * std::abs(a_lot.DistanceTo(hall) - away) -
             a_lot.DistanceTo(middle) - 4 * BuiltAround(a_lot);
    }));
  }
}

// Builds a wall around the lots with at least `a_room` tiles between. Walls must not run along a street.
void Builder::SurroundWithWalls(const std::vector<Lot>& a_lots, int32_t a_room) {
  constexpr int32_t c_first = 5, c_last = 26, c_maxStreetTiles = 5, c_maxRoom = 4;
  int32_t left = c_last, top = c_last, right = c_first, bottom = c_first;
  for (const Lot& lot : a_lots) {
    left = std::clamp(lot.column - a_room - 1, c_first, left);
    top = std::clamp(lot.line - a_room - 1, c_first, top);
    right = std::clamp(lot.column + lot.size + a_room, right, c_last);
    bottom = std::clamp(lot.line + lot.size + a_room, bottom, c_last);
  }
  const auto followsColumn = [&](int32_t a_column) {
    int32_t count = 0;
    for (int32_t line = top; line <= bottom; ++line) count += IsStreet(a_column, line);
    return count > c_maxStreetTiles;
  };
  const auto followsLine = [&](int32_t a_line) {
    int32_t count = 0;
    for (int32_t column = left; column <= right; ++column) count += IsStreet(column, a_line);
    return count > c_maxStreetTiles;
  };
  while (left > c_first && followsColumn(left)) --left;
  while (right < c_last && followsColumn(right)) ++right;
  while (top > c_first && followsLine(top)) --top;
  while (bottom < c_last && followsLine(bottom)) ++bottom;

  const auto before = m_map;
  int32_t pieces = 0;
  for (int32_t line = top; line <= bottom; ++line) {
    for (int32_t column = left; column <= right; ++column) {
      const bool isEdge = line == top || line == bottom || column == left || column == right;
      if (!isEdge || At(column, line) != c_ground) continue;
      At(column, line) = c_wall;
      ++pieces;
    }
  }
  if (pieces <= m_walls && !HasThickWalls()) {
    m_walls -= pieces;
    return;
  }
  m_map = before;
  if (a_room < c_maxRoom) SurroundWithWalls(a_lots, a_room + 1);
}

// Returns true if two walls run next to each other.
bool Builder::HasThickWalls() {
  for (int32_t line = 1; line < c_size; ++line) {
    for (int32_t column = 1; column < c_size; ++column) {
      if (At(column, line) == c_wall && At(column - 1, line) == c_wall && At(column, line - 1) == c_wall &&
          At(column - 1, line - 1) == c_wall) {
        return true;
      }
    }
  }
  return false;
}

void Builder::PlaceWalls() {
  constexpr int32_t c_firstWalls = 1250, c_secondWalls = 4000, c_untilOthers = 1000;
  if (m_plan.Trophies() < c_firstWalls) return;
  const std::vector<Lot> hall = {m_important[0]};
  const int32_t custom = Random(4);
  if (custom == 0 || m_plan.Trophies() >= c_secondWalls + c_untilOthers * custom)
    SurroundWithWalls(m_important, 1 + Random(2));
  if (custom != 0) SurroundWithWalls(hall, 2 + Random(2));
  if (custom == 2) SurroundWithWalls({m_important[1]}, 1 + Random(2));
  if (custom == 3) SurroundWithWalls({m_important[2]}, 2);
}

// Places each tower near an important building and away from the other towers.
void Builder::PlaceTowers() {
  const std::vector<Ref<TowerDeploymentArea>>& areas = TowerDeploymentManager::Get().Manifest->DeploymentAreas;
  std::array<std::array<bool, c_size>, c_size> allowed{};
  for (const Ref<TowerDeploymentArea>& area : areas) {
    for (const IntVector2 tile : area->GetTilesAtLevel(m_plan.Level())) {
      allowed[static_cast<size_t>(c_size / 2 - 1 - tile.Y)][static_cast<size_t>(tile.X + c_size / 2)] = true;
    }
  }
  const auto isAllowed = [&](const Lot& a_lot) {
    for (int32_t i = 0; i < a_lot.size * a_lot.size; ++i) {
      if (!allowed[static_cast<size_t>(a_lot.line + i / a_lot.size)]
                  [static_cast<size_t>(a_lot.column + i % a_lot.size)])
        return false;
    }
    return true;
  };
  std::vector<Lot> others;
  for (size_t i = 0; i < m_plan.Towers().size(); ++i) {
    const Lot& guarded = m_important[(i + 1) / 2 % m_important.size()];
    others.push_back(Place(SignOf(m_plan.Towers()[i]), 2, [&](const Lot& a_lot) {
      if (!isAllowed(a_lot)) return c_notAllowed;
      int32_t apart = 16;
      for (const Lot& other : others) apart = std::min(apart, a_lot.DistanceTo(other));
      return 3 * apart - 3 * std::abs(a_lot.DistanceTo(guarded) - 9) - 2 * BuiltAround(a_lot) +
             2 * StreetsAround(a_lot);
    }));
  }
}

// Places houses in rows along the streets, the largest first.
void Builder::PlaceHouses() {
  std::map<int32_t, int32_t> counts;  // by template id, which equals the size
  ForLevels(m_plan.Level(), [&](const TownDataTemplate& a_data) {
    for (const auto& gain : a_data.m_buildingTemplateDatas) {
      counts[gain->BuildingTemplateId] += gain->BuildingTemplateIndex;
    }
  });
  for (int32_t size = 3; size > 0; --size) {
    std::vector<Lot> row;
    for (int32_t i = 0; i < counts[size]; ++i) {
      const Lot lot = Place(c_houses[static_cast<size_t>(size - 1)], size, [&](const Lot& a_lot) {
        const bool goesOn = std::ranges::any_of(row, [&](const Lot& a_other) {
          return a_lot.DistanceTo(a_other) == 2 * size &&
                 (a_lot.line == a_other.line || a_lot.column == a_other.column);
        });
        return 8 * std::min(StreetsAround(a_lot), size) + 24 * goesOn - 6 * BuiltAround(a_lot) -
               a_lot.DistanceTo(m_important[0]);
      });
      if (lot.size > 0) row.push_back(lot);
    }
  }
}

std::array<std::string, c_size> Builder::Build() {
  ForLevels(m_plan.Level(), [&](const TownDataTemplate& a_data) { m_walls += a_data.m_additionalWallPieces; });
  PlaceImportantBuildings();
  PlaceWalls();
  PlaceTowers();
  PlaceHouses();
  return m_map;
}

}  // namespace

Json TownPlan::Draw() const {
  Json legend = Json::Parse(R"({
    "T": {"building": 1201, "star": 1}, "S": {"building": 1202, "star": 1}, "L": {"building": 1203, "star": 1},
    "h": {"building": 1}, "i": {"building": 2}, "b": {"building": 3}
  })");
  for (const int32_t tower : m_towers) {
    legend.Set(std::string(1, SignOf(tower)), Json::Object({{"tower", tower}, {"level", LevelOf(tower)}}));
  }
  Json attackers = Json::Array();
  ForLevels(m_level, [&](const TownDataTemplate& a_data) {
    for (const int32_t unit : a_data.m_citizensAdded) attackers.Add(unit);
  });
  Json map = Json::Array();
  for (const std::string& line : Builder(*this).Build()) map.Add(line);
  return Json::Object({{"name", m_name},
                       {"level", m_level},
                       {"attackers", Json::Object({{"units", attackers}, {"level", m_level * 2 / 3}})},
                       {"legend", legend},
                       {"zones", Json::Parse(R"({"North": [0, 0, 32, 4], "East": [28, 4, 4, 24],
                                                 "South": [0, 28, 32, 4], "West": [0, 4, 4, 24]})")},
                       {"map", map}});
}

}  // namespace qorv
