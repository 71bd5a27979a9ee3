#include "server/battle/TownDefinition.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "foundation/files/Files.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/deployment/ClosestStarBuildingDestroyed.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/POIData.h"

namespace qorv {

namespace {

constexpr int32_t c_size = 32;

[[noreturn]] void Fail(const std::string& a_what) {
  throw std::runtime_error(a_what);
}

int32_t Number(const Json& a_object, std::string_view a_name, int32_t a_default) {
  const Json* value = a_object.Find(a_name);
  if (!value) return a_default;
  if (value->GetKind() != Json::Kind::Integer) Fail(fmt::format("\"{}\" must be an integer", a_name));
  return value->AsInt().value();
}

// Throws if the object has other members. A misspelt name would otherwise be ignored.
void CheckNames(const Json& a_object, std::initializer_list<std::string_view> a_names) {
  if (!a_object.IsObject()) return;
  for (const JsonMember& member : a_object.Members()) {
    if (std::ranges::find(a_names, member.name) == a_names.end()) Fail(fmt::format("unknown name \"{}\"", member.name));
  }
}

bool IsOnMap(int32_t a_column, int32_t a_line) {
  return a_column >= 0 && a_column < c_size && a_line >= 0 && a_line < c_size;
}

// Places the characters of the map on the grid of a layout.
class Drawer {
 public:
  Drawer(const Json& a_definition, POIGrid& a_grid) : m_legend(a_definition["legend"]), m_grid(a_grid) {
    for (const Json& line : a_definition["map"].Items()) m_lines.push_back(line.AsText().value_or(""));
    if (m_lines.size() != c_size) Fail(fmt::format("the map has {} lines instead of {}", m_lines.size(), c_size));
    for (size_t i = 0; i < c_size; ++i) {
      if (m_lines[i].size() != c_size)
        Fail(fmt::format("line {} has {} characters instead of {}", i, m_lines[i].size(), c_size));
    }
  }

  void Draw() {
    for (int32_t line = 0; line < c_size; ++line) {
      for (int32_t column = 0; column < c_size; ++column) {
        const IntVector2 place{column - c_size / 2, line - c_size / 2};
        if (!m_grid.GetObject(place, true)) Place(Sign(column, line), column, line);
      }
    }
    m_grid.PreSave();
  }

 private:
  char Sign(int32_t a_column, int32_t a_line) const {
    return m_lines[static_cast<size_t>(a_line)][static_cast<size_t>(a_column)];
  }

  void Place(char a_sign, int32_t a_column, int32_t a_line) {
    if (a_sign == '.') return;
    const Ref<POIObject> object = Make(a_sign);
    const bool fits = a_column + object->Size.X <= c_size && a_line + object->Size.Y <= c_size;
    for (int32_t i = 0; fits && i < object->Size.X * object->Size.Y; ++i) {
      if (Sign(a_column + i % object->Size.X, a_line + i / object->Size.X) != a_sign) object->Size = {};
    }
    // Both the layout and the map count rows from the north.
    if (!fits || object->Size == IntVector2() ||
        !m_grid.AddObject(object, a_column - c_size / 2, a_line - c_size / 2)) {
      Fail(fmt::format("\"{}\" at column {} of line {} does not cover its whole area", a_sign, a_column, a_line));
    }
  }

  Ref<POIObject> Make(char a_sign) {
    if (a_sign == '=') return New<POIRoad>();
    if (a_sign == '#' || a_sign == '+') {
      const Ref<POIWall> wall = a_sign == '#' ? New<POIWall>() : Ref<POIWall>(New<POIGate>());
      wall->Tier = 1;
      return wall;
    }
    const Json& entry = m_legend[std::string_view(&a_sign, 1)];
    if (!entry.IsObject()) Fail(fmt::format("\"{}\" is missing in the legend", a_sign));
    CheckNames(entry, {"building", "tower", "unit", "star", "level", "count", "wander"});
    if (entry.Find("unit")) return MakeGroup(entry);
    return MakeBuilding(entry);
  }

  static Ref<POIObject> MakeGroup(const Json& a_entry) {
    const int32_t id = Number(a_entry, "unit", 0);
    const Ref<UnitTemplate> kind = UnitManager::Get().FindUnit(id);
    if (!kind) Fail(fmt::format("unknown unit {}", id));
    auto group = New<POIMonsterGroup>(kind.Get());
    group->SetCount(Number(a_entry, "count", 1));
    group->SetLevel(Number(a_entry, "level", 1));
    group->SetWander(a_entry["wander"].AsBool().value_or(false));
    return group;
  }

  Ref<POIObject> MakeBuilding(const Json& a_entry) {
    const bool isTower = a_entry.Find("tower") != nullptr;
    const int32_t id = Number(a_entry, isTower ? "tower" : "building", 0);
    const BuildingManager& manager = BuildingManager::Get();
    const Ref<BuildingTemplate> kind =
        isTower ? Ref<BuildingTemplate>(manager.FindTowerData(id)) : manager.FindBuilding(id);
    if (!kind) Fail(fmt::format("unknown {} {}", isTower ? "tower" : "building", id));
    const int32_t stars = Number(a_entry, "star", 0);
    auto building = New<POIBuilding>(id, kind->Dimension, 1, m_grid.GetNextBuildingID(), stars > 0);
    building->IsDefenseTower = isTower;
    building->Tier = Number(a_entry, "level", 1);
    building->m_starValue = stars;
    return building;
  }

  const Json& m_legend;
  POIGrid& m_grid;
  std::vector<std::string> m_lines;
};

// Converts columns and lines of the map to tiles, whose origin is the centre and which grow to the north and east.
template <class Zone>
Ref<Zone> MakeZone(std::string a_name, const Json& a_area) {
  if (a_area.Items().size() != 4) Fail("a zone must be [column, line, columns, lines]");
  const auto at = [&](size_t a_index) { return a_area[a_index].AsInt().value_or(0); };
  if (!IsOnMap(at(0), at(1)) || at(2) < 1 || at(3) < 1 || !IsOnMap(at(0) + at(2) - 1, at(1) + at(3) - 1)) {
    Fail(fmt::format("the zone {} is not on the map", a_name));
  }
  const int32_t left = at(0) - c_size / 2;
  const int32_t top = c_size / 2 - 1 - at(1);
  auto zone =
      New<Zone>(IntRange(left, left + at(2) - 1), IntRange(top - at(3) + 1, top), DeploymentType::Deployable, 0, 0);
  zone->DebugName = std::move(a_name);
  return zone;
}

void AddZones(const Json& a_definition, DeploymentZoneContainer& a_zones) {
  const Json& zones = a_definition["zones"];
  for (const JsonMember& zone : zones.Members()) {
    a_zones.m_initialZones.push_back(MakeZone<DeploymentZone>(zone.name, zone.value));
  }
  const Json& ring = a_definition["ring"];
  for (const Json& area : ring.Items()) {
    const auto index = static_cast<int32_t>(a_zones.m_activatableZones.size());
    const auto zone = MakeZone<ClosestStarBuildingDestroyed>(fmt::format("Ring {}", index), area);
    zone->m_linkedIndex = index;
    a_zones.m_activatableZones.push_back(zone);
  }
  a_zones.ConvertToSerializedDeploymentZones();
  int32_t id = 0;
  for (const auto& zone : a_zones.m_initialZones) zone->ID = ++id;
  for (const auto& zone : a_zones.m_activatableZones) zone->ID = ++id;
}

void LendUnits(const Json& a_definition, POIData& a_layout) {
  const Json* lent = a_definition.Find("lent");
  if (!lent) return;
  const Json& units = (*lent)["units"];
  for (const Json& unit : units.Items()) {
    a_layout.m_lockedUnits.push_back(
        New<POILockedCitizenData>(unit.AsInt().value_or(0), Number(*lent, "level", 1), true));
  }
}

void PlaceCamera(const Json& a_definition, POIData& a_layout) {
  const Json* camera = a_definition.Find("camera");
  if (!camera) return;
  if (camera->Items().size() != 3) Fail("the camera must be [column, line, distance]");
  const auto at = [&](size_t a_index) { return (*camera)[a_index].AsInt().value_or(0); };
  if (!IsOnMap(at(0), at(1))) Fail("the camera does not look at the map");
  a_layout.m_cameraInitialFocalPoint =
      GridData::GridToWorldCoordinatesCentered(IntVector2(at(0) - c_size / 2, c_size / 2 - 1 - at(1)));
  a_layout.m_initialCameraDistance = static_cast<float>(at(2));
}

void AddFilms(const Json& a_definition, POIData& a_layout) {
  const Json* films = a_definition.Find("films");
  if (!films) return;
  CheckNames(*films, {"intro", "won", "lost", "actors"});
  a_layout.m_introCinematic = Number(*films, "intro", -1);
  a_layout.m_outroVictoryCinematic = Number(*films, "won", -1);
  a_layout.m_outroDefeatCinematic = Number(*films, "lost", -1);
  const Json& actors = (*films)["actors"];
  for (const JsonMember& actor : actors.Members()) {
    a_layout.m_cinematicActors.push_back({actor.value.AsInt().value_or(0), actor.name});
  }
}

}  // namespace

TownDefinition TownDefinition::Load(const std::string& a_content, const std::string& a_name) {
  try {
    return TownDefinition(Json::Parse(Files::Read(a_content + "/towns/" + a_name + ".town")));
  } catch (const std::exception& error) {
    throw std::runtime_error("Invalid town " + a_name + ": " + error.what());
  }
}

TownDefinition::TownDefinition(const Json& a_definition)
    : m_name(a_definition["name"].AsText().value_or("")),
      m_id(Number(a_definition, "id", 0)),
      m_layout(New<POIData>()) {
  CheckNames(a_definition, {"name", "id", "region", "level", "rules", "idea", "attackers", "camera", "legend", "zones",
                            "ring", "map", "lent", "films", "newcomers"});
  m_layout->DebugName = m_name;
  m_layout->Name = New<LocalizationText>("MapPOI", m_name);
  m_layout->RegionID = Number(a_definition, "region", -1);
  m_layout->Level = Number(a_definition, "level", 1);
  m_layout->m_combatRuleID = Number(a_definition, "rules", 1);
  m_idea = a_definition["idea"].AsText().value_or("");
  if (const Json* attackers = a_definition.Find("attackers")) {
    const Json& units = (*attackers)["units"];
    for (const Json& unit : units.Items()) m_attackers.push_back(unit.AsInt().value_or(0));
    m_attackersLevel = Number(*attackers, "level", 1);
  }
  CheckNames(a_definition["attackers"], {"units", "level"});
  CheckNames(a_definition["lent"], {"units", "level"});
  LendUnits(a_definition, *m_layout);
  PlaceCamera(a_definition, *m_layout);
  AddFilms(a_definition, *m_layout);
  m_isForNewcomers = a_definition["newcomers"].AsBool().value_or(false);
  AddZones(a_definition, *m_layout->LayoutData->Deployment);
  Drawer(a_definition, *m_layout->LayoutData->Grid).Draw();
}

std::vector<std::string> TownDefinition::Names(const std::string& a_content) {
  constexpr std::string_view c_ending = ".town";
  std::vector<std::string> names = Files::List(a_content + "/towns");
  std::erase_if(names, [&](const std::string& a_name) { return !a_name.ends_with(c_ending); });
  for (std::string& name : names) name.resize(name.size() - c_ending.size());
  return names;
}

TownDefinition::TownDefinition(const TownDefinition&) = default;
TownDefinition::~TownDefinition() = default;

POIData& TownDefinition::Layout() const {
  return *m_layout;
}

// --- The content file ---

static Json FileForm(IntVector2 a_value) {
  return Json::Array({a_value.X, a_value.Y});
}

static Json FileForm(const POIBuilding& a_building) {
  Json json = Json::Object({{"m_id", a_building.m_id},
                            {"TemplateID", a_building.TemplateID},
                            {"Size", FileForm(a_building.Size)},
                            {"Location", FileForm(a_building.Location)}});
  if (a_building.Tier != 1) json.Set("Tier", a_building.Tier);
  if (a_building.IsDefenseTower) json.Set("IsDefenseTower", true);
  if (a_building.MainPOIBuilding) {
    json.Set("MainPOIBuilding", true);
    json.Set("m_starValue", a_building.m_starValue);
  }
  return json;
}

static Json FileForm(const POIMonsterGroup& a_group) {
  Json json = Json::Object({{"TemplateID", a_group.TemplateID},
                            {"Location", FileForm(a_group.Location)},
                            {"m_count", a_group.Count()},
                            {"m_level", a_group.Level()}});
  if (a_group.Wander()) json.Set("m_wander", true);
  return json;
}

static Json FileForm(const DeploymentZone& a_zone) {
  const Rectangle& area = a_zone.Rectangle();
  return Json::Object({{"DebugName", a_zone.DebugName},
                       {"ID", a_zone.ID},
                       {"m_rectangle", Json::Array({Json::Array({area.Left(), area.Right()}),
                                                    Json::Array({area.Top(), area.Bottom()})})}});
}

static Json FileForm(const ClosestStarBuildingDestroyed& a_zone) {
  Json json = Json::Object({{"type", "ClosestStarBuildingDestroyed"}, {"m_linkedIndex", a_zone.m_linkedIndex}});
  const Json zone = FileForm(static_cast<const DeploymentZone&>(a_zone));
  for (const JsonMember& member : zone.Members()) json.Set(member.name, member.value);
  return json;
}

template <class T, class List>
static Json FileForms(const List& a_list) {
  Json json = Json::Array();
  for (const auto& item : a_list) json.Add(FileForm(static_cast<const T&>(*item)));
  return json;
}

// Adds the optional fields that few towns use.
static void AddRareParts(const POIData& a_layout, Json& a_point) {
  if (a_layout.m_initialCameraDistance > 0) {
    const FixedVector3& focus = a_layout.m_cameraInitialFocalPoint;
    a_point.Set("m_initialCameraDistance", static_cast<int32_t>(a_layout.m_initialCameraDistance));
    a_point.Set("m_cameraInitialFocalPoint",
                Json::Object({{"x", focus.x.ToInt()}, {"y", focus.y.ToInt()}, {"z", focus.z.ToInt()}}));
  }
  if (!a_layout.m_lockedUnits.empty()) {
    Json lent = Json::Array();
    for (const Ref<POILockedCitizenData>& unit : a_layout.m_lockedUnits) {
      lent.Add(Json::Object({{"TemplateID", unit->TemplateID}, {"Level", unit->Level}, {"ForceLevel", true}}));
    }
    a_point.Set("m_lockedUnits", std::move(lent));
  }
  const bool hasFilms =
      std::max({a_layout.m_introCinematic, a_layout.m_outroVictoryCinematic, a_layout.m_outroDefeatCinematic}) > 0;
  if (!hasFilms) return;
  a_point.Set("m_introCinematic", a_layout.m_introCinematic);
  a_point.Set("m_outroVictoryCinematic", a_layout.m_outroVictoryCinematic);
  a_point.Set("m_outroDefeatCinematic", a_layout.m_outroDefeatCinematic);
  Json actors = Json::Array();
  for (const CinematicActorEntry& actor : a_layout.m_cinematicActors) {
    actors.Add(Json::Object({{"TemplateID", actor.TemplateID}, {"Name", actor.Name}}));
  }
  a_point.Set("m_cinematicActors", std::move(actors));
}

std::string TownDefinition::PointFile() const {
  const POIGrid& grid = *m_layout->LayoutData->Grid;
  const DeploymentZoneContainer& zones = *m_layout->LayoutData->Deployment;
  const Json name = Json::Object({{"m_localizationSection", m_layout->Name->Section()}, {"m_localizationKey", m_name}});
  const Json layout = Json::Object(
      {{"Grid", Json::Object({{"Dimensions", FileForm(grid.Dimensions)},
                              {"EncodedMap", grid.EncodedMap},
                              {"EncodedWalls", grid.EncodedWalls},
                              {"Buildings", FileForms<POIBuilding>(grid.Buildings)},
                              {"Monsters", FileForms<POIMonsterGroup>(grid.Monsters)},
                              {"m_nextBuildingID", grid.m_nextBuildingID}})},
       {"Deployment",
        Json::Object({{"m_initialZones", FileForms<DeploymentZone>(zones.m_initialZones)},
                      {"m_activatableZones", FileForms<ClosestStarBuildingDestroyed>(zones.m_activatableZones)}})}});
  Json point = Json::Object({{"DebugName", m_name},
                             {"Name", name},
                             {"RegionID", m_layout->RegionID},
                             {"Level", m_layout->Level},
                             {"m_combatRuleID", m_layout->m_combatRuleID},
                             {"LayoutData", layout}});
  AddRareParts(*m_layout, point);
  return Json::Object({{"type", "POITemplate"},
                       {"id", m_id},
                       {"m_poiInfo", Json::Object({{"m_keyName", m_name},
                                                   {"m_name", name},
                                                   {"m_tid", m_id},
                                                   {"m_level", m_layout->Level},
                                                   {"m_minStars", m_layout->MinStarsForVictory()},
                                                   {"m_poiData", point}})}})
             .ToText(JsonLayout::Indented) +
         '\n';
}

// --- A player's town ---

Json TownDefinition::PlayerTown() const {
  const Ref<TownData> town = POIData::MakeTownData(m_layout.Get(), nullptr, false);
  town->TownName = m_name;
  town->Grid->m_autoRouteRoads = true;
  town->Grid->CopyGridContentsToLists();
  return Json::Parse(SerializerBridge::ToJson(town))["Obj"];
}

}  // namespace qorv
