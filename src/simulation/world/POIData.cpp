/*
 * Builds and edits the layout of a battle and answers questions about its settings. POILayoutData
 * keeps a grid and its deployment zones together: CreateGrid supplies default zones, and PreSave
 * and PostLoad pass the call on to the grid. ParseDeploymentZones instead computes zones from
 * strips along the edges and returns them without storing them. The rule getters go through Rules,
 * which looks up the template at first use and caches it in m_rules.
 */
#include "simulation/world/POIData.h"

#include <array>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(POIDeploymentZone::Directions) {
  using enum POIDeploymentZone::Directions;
  type.In<POIDeploymentZone>();
  type.Members("North, East, South, West", {North, East, South, West});
}
QORV_DESCRIBE(POIDeploymentZone) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Width, Offset);
}
QORV_DESCRIBE(POILayoutData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Grid, Deployment);
}
QORV_DESCRIBE(POILockedCitizenData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(TemplateID, Level, ForceLevel);
}
QORV_DESCRIBE_STRUCT(CinematicActorEntry) {
  QORV_FIELDS(TemplateID, Name);
}
QORV_DESCRIBE(POIData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(DebugName, SeedPlayerName, Name, EnvironmentType, RegionID, MusicPlayList, AltMusicPlayLists, Level,
              LayoutData, m_combatRuleID, m_initialCameraDistance, m_cameraInitialFocalPoint, m_lockedUnits,
              m_introCinematic, m_outroVictoryCinematic, m_outroDefeatCinematic, m_cinematicStageID, m_cinematicActors);
}

LogSubSystem& POIData::SubSys = LogSubSystem::Create("POIData", LogLevel::All, LogLevel::Status);

// --- The layout ---

POILayoutData::POILayoutData() : Grid(New<POIGrid>()), Deployment(New<DeploymentZoneContainer>()) {}
POILayoutData::~POILayoutData() = default;

void POILayoutData::PreSave() {
  if (Grid) Grid->PreSave();
}
void POILayoutData::PostLoad() {
  if (Grid) Grid->PostLoad();
}

using Direction = POIDeploymentZone::Directions;

// The direction only selects the debug name; the position comes from the two ranges.
static Ref<DeploymentZone> NewZone(Direction a_direction, IntRange a_x, IntRange a_y) {
  static constexpr std::array c_names = {"North", "East", "South", "West"};
  auto zone = New<DeploymentZone>(a_x, a_y, DeploymentType::Deployable, 0, 0);
  zone->DebugName = c_names[static_cast<size_t>(a_direction)];
  return zone;
}

POIGrid& POILayoutData::CreateGrid(int32_t a_sizeX, int32_t a_sizeY) {
  Grid = New<POIGrid>(a_sizeX, a_sizeY);
  // Existing zones stay as they are, even if the new grid has another size.
  if (!Deployment->IsEmpty()) return *Grid;
  // For a 40 by 40 grid x and y are 20, so the east strip spans 20 to 20 + depth across and -20 to
  // 20 along the edge.
  const int32_t x = a_sizeX / 2, y = a_sizeY / 2, depth = DeploymentZone::DefaultDepth;
  Deployment->m_initialZones = {
      NewZone(Direction::North, {-x, x}, {-y - depth, -y}),
      NewZone(Direction::East, {x, x + depth}, {-y, y}),
      NewZone(Direction::South, {-x, x}, {y, y + depth}),
      NewZone(Direction::West, {-x - depth, -x}, {-y, y}),
  };
  return *Grid;
}

// The grid is replaced by a new object, while the zones are changed in place.
void POILayoutData::Rotate(POIGrid::RotateDirection a_direction) {
  Grid = Grid->Rotate(a_direction);
  for (const Ref<DeploymentZone>& zone : Deployment->m_initialZones) RotateZone(*zone, a_direction);
  for (const Ref<ActivatableDeploymentZone>& zone : Deployment->ActivatableZones()) RotateZone(*zone, a_direction);
}
// Swaps the axes and mirrors one of them. A mirrored cell n becomes -n - 1, because cells 0 and -1
// lie on either side of the centre: 0 to 3 turns into -1 to -4.
void POILayoutData::RotateZone(DeploymentZone& a_zone, POIGrid::RotateDirection a_direction) {
  // A copy, because Set overwrites the rectangle from which the new bounds are computed.
  const Rectangle old = a_zone.Rectangle();
  if (a_direction == POIGrid::RotateDirection::Right) {
    a_zone.m_rectangle.Set(IntRange(old.Bottom(), old.Top()), IntRange(-old.Left() - 1, -old.Right() - 1));
  } else {
    a_zone.m_rectangle.Set(IntRange(-old.Bottom() - 1, -old.Top() - 1), IntRange(old.Left(), old.Right()));
  }
}

// Each strip lies just outside the grid, and its offset runs clockwise: eastwards in the north,
// down in the east, westwards in the south, up in the west. On a 40 by 40 grid, east and north are
// 19, so offset 2 and width 3 on the east edge give x from 20 to 19 + depth and y from 17 down to
// 15.
std::vector<Ref<DeploymentZone>> POIData::ParseDeploymentZones(const Edges& a_zones, const POIGrid& a_grid) {
  constexpr int32_t c_depth = DeploymentZone::DefaultDepth;
  const int32_t centreY = a_grid.SizeY() % 2 + a_grid.SizeY() / 2;
  const int32_t west = -(a_grid.SizeX() / 2);
  const int32_t east = a_grid.SizeX() % 2 + a_grid.SizeX() / 2 - 1;
  const int32_t north = a_grid.SizeY() - centreY - 1;
  std::vector<Ref<DeploymentZone>> zones;
  for (const auto& [direction, edge] : a_zones) {
    // With width 0 the end would lie before the start, so such an edge gets no zone.
    if (edge.Width == 0) continue;
    const int32_t from = edge.Offset, to = edge.Offset + edge.Width - 1;
    switch (direction) {
      case Direction::North:
        zones.push_back(NewZone(direction, {west + from, west + to}, {north + 1, north + c_depth}));
        break;
      case Direction::East:
        zones.push_back(NewZone(direction, {east + 1, east + c_depth}, {north - from, north - to}));
        break;
      case Direction::South:
        zones.push_back(NewZone(direction, {east - from, east - to}, {-centreY - 1, -centreY - c_depth}));
        break;
      case Direction::West:
        zones.push_back(NewZone(direction, {west - 1, west - c_depth}, {from - centreY, to - centreY}));
        break;
    }
  }
  return zones;
}

// --- The settings of the battle ---

void POILockedCitizenData::GrantLockedCitizen(TownInstance& a_town) const {
  a_town.Data->AddTemporaryCitizen(TemplateID, Level, ForceLevel);
}

POIData::POIData() {
  Clear();
}
POIData::POIData(std::string a_fileName) : POIData() {
  m_fileName = std::move(a_fileName);
  DebugName = DebugNameFromFileName(m_fileName);
}
POIData::~POIData() = default;

// Resets only the name, the region and the layout; the other settings keep their values.
void POIData::Clear() {
  Name = New<LocalizationText>();
  RegionID = -1;
  LayoutData = New<POILayoutData>();
}

static std::string_view BehindLastSlash(std::string_view a_name) {
  const size_t slash = a_name.rfind('/');
  return slash == a_name.npos ? a_name : a_name.substr(slash + 1);
}
// Cuts at the first .json after the last slash: POIs/Forest/Camp.json gives Camp. Without the
// extension, find returns npos and substr keeps the whole name.
std::string POIData::DebugNameFromFileName(std::string_view a_fileName) {
  const std::string_view name = BehindLastSlash(a_fileName);
  return std::string(name.substr(0, name.find(POIExtension)));
}
// Removes only the folders, so POIs/Camp gives SRDmg_Camp, and an extension would stay in the
// name.
std::string POIData::POIDamageLeaderboardName(std::string_view a_poiName) {
  return "SRDmg_" + std::string(BehindLastSlash(a_poiName));
}
std::string POIData::POITimeLeaderboardName(std::string_view a_poiName) {
  return "SRTime_" + std::string(BehindLastSlash(a_poiName));
}

static CombatRulesTemplate* FindRules(int32_t a_id) {
  return CombatRulesManager::Get().GetRules(a_id);
}
// An id without rules leaves m_combatRuleID alone but empties m_rules, so the next call of Rules
// looks up the kept id again.
void POIData::SetCombatRuleID(int32_t a_id) {
  if (a_id == m_combatRuleID) return;
  m_rules = FindRules(a_id);
  if (m_rules) m_combatRuleID = a_id;
}
// The fallback is cached too, so the point's own rules are not looked up again until
// SetCombatRuleID gets a different id. The result is null only if the generic rules are missing as
// well.
CombatRulesTemplate* POIData::Rules() const {
  if (!m_rules) m_rules = FindRules(m_combatRuleID);
  if (!m_rules) m_rules = FindRules(CombatRulesManager::GENERIC_RULESET_ID);
  return m_rules.Get();
}
// Calling Rules fills m_rules, which makes the direct access after it valid. The three getters
// below rely on the same order.
int32_t POIData::MinStarsForVictory() const {
  return Rules() ? m_rules->m_minStarsForVictory : 0;
}
int32_t POIData::InitialCombatTime() const {
  return Rules() ? m_rules->m_initialCombatDuration : 0;
}
float POIData::EnergyRechargeTime() const {
  return Rules() ? m_rules->m_energyRenewalDuration.ToFloat() : 0;
}
int32_t POIData::InitialEnergy() const {
  return Rules() ? m_rules->m_startingEnergy : 0;
}

// Leaves out entries whose template id is 0 or less, so a list of nothing but such entries also
// gives nullopt.
std::optional<std::vector<int32_t>> POIData::LockedCitizenIDs() const {
  std::vector<int32_t> ids;
  for (const Ref<POILockedCitizenData>& citizen : m_lockedUnits) {
    if (citizen->TemplateID > 0) ids.push_back(citizen->TemplateID);
  }
  return ids.empty() ? std::nullopt : std::optional(std::move(ids));
}

bool POIData::HasAnyCinematics() const {
  const CinematicPort& cinematics = CinematicPort::Get();
  return cinematics.IsAvailable(m_introCinematic) || cinematics.IsAvailable(m_outroDefeatCinematic) ||
         cinematics.IsAvailable(m_outroVictoryCinematic);
}

}  // namespace qorv
