/*
 * Registers the building template types for reflection and JSON, answers questions about a
 * template and turns it into records and instances. DataType resolves Function to a record class,
 * CreateData creates and sets up a record of that class, and the CreateInstance overloads wrap a
 * record in an instance. The node functions place authored points at a building by combining its
 * grid position with its quarter turns. The cached record type is the only member of a template
 * that the methods here write.
 */
#include "simulation/town/buildings/BuildingTemplate.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/math/FixedMath.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"
#include "localisation/LocalizationText.h"
#include "serialization/ETLAttributes.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(WallType) {
  QORV_MEMBERS(WallType, NotAWall, Straight, Corner, Cross, Tee, Gate);
}
QORV_DESCRIBE_ENUM(PlacementType) {
  QORV_MEMBERS(PlacementType, None, Construction, Tower);
}
QORV_DESCRIBE_ENUM(BuildingClass) {
  QORV_MEMBERS(BuildingClass, Building, Wall, Gate);
}

QORV_DESCRIBE_STRUCT(BuildingTemplate::Node) {
  type.Namespace("QorvSim.Common");
  type.Name("Node");
  type.In<BuildingTemplate>();
  QORV_FIELDS(m_name, m_pos, m_fwd, m_eulerAngles);
}
QORV_DESCRIBE(NodeBlock) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_entryNodes, m_impactNodes, m_spawnNodes);
}

QORV_DESCRIBE(BuildingTemplate) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.With(New<ETLObjectAttribute>("buildingtemplate"));
  // Only the index of the node block is registered here; m_nodes is not.
  type.Add("m_nodeBlockIndex", &Self::m_nodeBlockIndex).InJson();
  type.Add("Function", &Self::Function).InJson();
  type.Add("TemplateID", &Self::TemplateID).InJson().With(New<ETLDataAttribute>());
  type.Add("PrefabID", &Self::PrefabID).InJson();
  type.Add("AltPrefabID", &Self::AltPrefabID).InJson();
  type.Add("DefaultAppearanceID", &Self::DefaultAppearanceID).InJson();
  type.Add("Themes", &Self::Themes).InJson();
  type.Add("InspectionSpriteTID", &Self::InspectionSpriteTID).InJson();
  type.Add("DisplayName", &Self::DisplayName).InJson();
  type.Add("Description", &Self::Description).InJson();
  type.Add("TextSummary", &Self::TextSummary).InJson();
  type.Add("DebugName", &Self::DebugName).InJson().With(New<ETLDataAttribute>());
  type.Method("DisplayNameKey", &Self::DisplayNameKey).With(New<ETLDataAttribute>());
  type.Add("Dimension", &Self::Dimension).InJson();
  // Unlike the fields around it, this one is registered without InJson.
  QORV_FIELDS(UpgradeToTemplate);
  type.Add("m_buildingIdentifier", &Self::m_buildingIdentifier).InJson();
  type.Add("m_canBeMoved", &Self::m_canBeMoved).InJson();
  type.Add("m_aoeAttack", &Self::m_aoeAttack).InJson();
  type.Add("m_defenseLevel", &Self::m_defenseLevel).InJson();
  type.Add("m_blocksView", &Self::m_blocksView).InJson();
  type.Add("m_movementType", &Self::m_movementType).InJson();
  type.Add("HealthProgression", &Self::HealthProgression).InJson();
  type.Add("m_WallType", &Self::m_WallType).InJson();
  type.Add("m_modifiedDamageCategory", &Self::m_modifiedDamageCategory).InJson();
  type.Add("m_hasSkirt", &Self::m_hasSkirt).InJson();
  type.Add("DeploymentDimesnion", &Self::DeploymentDimesnion).InJson();
  type.Add("DeploymentType", &Self::DeploymentType).InJson();
  type.Add("DeploymentPriority", &Self::DeploymentPriority).InJson();
  type.Add("m_placementType", &Self::m_placementType).InJson();
  type.Add("m_placementCost", &Self::m_placementCost).InJson();
  type.Add("m_maxCopies", &Self::m_maxCopies).InJson();
  type.Add("m_targetingCategory", &Self::m_targetingCategory).InJson();
}

LogSubSystem& BuildingTemplate::SubSys = LogSubSystem::Create("BuildingTemplate", LogLevel::All, LogLevel::Status);

BuildingTemplate::BuildingTemplate() = default;
BuildingTemplate::~BuildingTemplate() = default;

// Levels outside the list are clamped to its ends. With three entries, level 0 becomes 1 and reads
// index 0, while level 5 becomes 3 and reads index 2. The empty list needs its own case, because
// std::clamp is undefined when the upper bound 0 is below the lower bound 1.
int32_t BuildingTemplate::GetHealthForLevel(int32_t a_level) const {
  const auto levels = static_cast<int32_t>(HealthProgression.size());
  return levels == 0 ? 0 : HealthProgression[static_cast<size_t>(std::clamp(a_level, 1, levels) - 1)];
}

std::string BuildingTemplate::DisplayNameKey() const {
  return DisplayName ? DisplayName->SectionKey() : std::string();
}

// Half of the footprint, in tiles: 3 by 2 gives (1.5, 1). Added to the lowest corner, it leads to
// the centre.
FixedVector2 BuildingTemplate::TileOffset() const {
  return {static_cast<float>(Dimension.X) * 0.5f, static_cast<float>(Dimension.Y) * 0.5f};
}

// Straight, corner, cross and tee pieces all count as Wall. The enum needs the qorv prefix inside
// the class, because this method has the same name and hides it.
BuildingClass BuildingTemplate::BuildingClass() const {
  if (m_WallType == WallType::NotAWall) return qorv::BuildingClass::Building;
  return m_WallType == WallType::Gate ? qorv::BuildingClass::Gate : qorv::BuildingClass::Wall;
}

bool BuildingTemplate::IsDefenseBuilding() const {
  return m_targetingCategory == Enums::TARGETINGCATEGORY::DEFENSE ||
         m_targetingCategory == Enums::TARGETINGCATEGORY::AIRDEFENSE;
}

bool BuildingTemplate::IsFood() const {
  return m_buildingIdentifier == PIZZERIA_IDENTIFIER || m_buildingIdentifier == CAFE_IDENTIFIER ||
         m_buildingIdentifier == TAVERN_IDENTIFIER || m_buildingIdentifier == DINER_IDENTIFIER;
}

// Compares the identifier exactly, so the tutorial identifiers do not match. CreateData sets the
// flag of a record from Function instead, so the two fields of a template have to agree.
bool BuildingTemplate::IsStarBuilding() const {
  return m_buildingIdentifier == TOWN_HALL_IDENTIFIER || m_buildingIdentifier == LOCKSMITH_IDENTIFIER ||
         m_buildingIdentifier == RAIDCAR_IDENTIFIER;
}

// Walls and gates have counters of their own in the level data. For other buildings the entries
// with this TemplateID are added up: entries with 2 and 1 give 3, and no entry gives 0.
int32_t BuildingTemplate::GetBuildingMaxIncrease(const TownDataTemplate& a_levelData) const {
  if (BuildingClass() == qorv::BuildingClass::Gate) return a_levelData.m_additionalGatePieces;
  if (BuildingClass() == qorv::BuildingClass::Wall) return a_levelData.m_additionalWallPieces;
  int32_t count = 0;
  for (const auto& entry : a_levelData.m_buildingTemplateDatas) {
    if (entry->BuildingTemplateId == TemplateID) count += entry->BuildingTemplateIndex;
  }
  return count;
}

// Each template can have two placement types, its own and a linked one. The result is true if
// either type of this template has a positive cost and equals either type of the other. For
// example, Tower with cost 2 here matches a template whose linked type is Tower. None never
// matches, even if both sides have it.
bool BuildingTemplate::HasCommonPlacementCost(const BuildingTemplate& a_other) const {
  const PlacementType linked = LinkedBuildingPlacementType();
  const PlacementType otherLinked = a_other.LinkedBuildingPlacementType();
  const auto isShared = [&](PlacementType a_type, int32_t a_cost) {
    return a_type != PlacementType::None && a_cost > 0 && (a_type == otherLinked || a_type == a_other.m_placementType);
  };
  return isShared(m_placementType, m_placementCost) || isShared(linked, LinkedBuildingPlacementCost());
}

// --- Creation of records and instances ---

const TypeInfo& BuildingTemplate::DataType() const {
  // Looked up at the first call and then kept, so a later change of Function would have no effect.
  // If the lookup throws, nothing is kept and the next call tries again.
  if (!m_dataType) m_dataType = &GetTypeFromFunction(Function);
  return *m_dataType;
}

// StarBuilding and Fodder have no record class of their own; they use the base class and differ by
// a flag that CreateData sets. Other functions are appended to the class name, so TowerSupport
// looks for QorvSim.Common.BuildingDataTowerSupport first and then for the same name without the
// namespace.
const TypeInfo& BuildingTemplate::GetTypeFromFunction(const std::string& a_function) {
  if (a_function == "StarBuilding" || a_function == "Fodder") return BuildingData::StaticType();
  const std::string name = "BuildingData" + a_function;
  for (const std::string& fullName : {"QorvSim.Common." + name, name}) {
    const TypeInfo* found = Types::Find(fullName);
    // A type that merely has the right name is not enough: CreateData creates an object of it and
    // casts that to BuildingData.
    if (found && found->Is(BuildingData::StaticType()) && found->CanCreate()) return *found;
  }
  throw std::runtime_error("Unknown type BuildingData" + a_function + " function");
}

// a_townData can be null, as the overload with a level shows. The flags are set after SetUp has
// linked the record to this template.
Ref<BuildingData> BuildingTemplate::CreateData(TownData* a_townData) {
  Ref<BuildingData> record = Cast<BuildingData>(DataType().Create());
  record->SetUp(this, a_townData);
  if (Function == "StarBuilding") {
    record->SetStarBuilding(true);
  } else if (Function == "Fodder") {
    record->SetIsFodder(true);
  }
  return record;
}

// Null if there is no game or the game has no current town.
static TownData* CurrentTownData(const GameInstance* a_game) {
  return a_game && a_game->CurrentTown ? a_game->CurrentTown->Data.Get() : nullptr;
}

// The new record belongs to the current town of the game, if there is one, but starts as not
// placed.
Ref<BuildingInstance> BuildingTemplate::CreateInstance(GameInstance* a_game) {
  Ref<BuildingData> record = CreateData(CurrentTownData(a_game));
  record->m_isPlaced = false;
  return New<BuildingInstance>(record, a_game);
}
// For use with town data alone: the instance is given no game.
Ref<BuildingInstance> BuildingTemplate::CreateInstance(TownData* a_townData) {
  Ref<BuildingData> record = CreateData(a_townData);
  record->m_isPlaced = false;
  return New<BuildingInstance>(record, nullptr);
}
Ref<BuildingInstance> BuildingTemplate::CreateInstance(GameInstance* a_game, int32_t a_level) {
  // The record gets no town data here, even if the game has a current town.
  Ref<BuildingData> record = CreateData(nullptr);
  record->m_isPlaced = false;
  return New<BuildingInstance>(record, a_game, a_level);
}
// Wraps an existing record and leaves its m_isPlaced as it is, unlike the other overloads. Only a
// null record is replaced by a new one.
Ref<BuildingInstance> BuildingTemplate::CreateInstance(Ref<BuildingData> a_record, GameInstance* a_game) {
  if (!a_record) a_record = CreateData(CurrentTownData(a_game));
  return New<BuildingInstance>(a_record, a_game);
}

// Adds half of the footprint to the world position of the lowest tile. For a building of 2 by 2
// tiles that is one TILE_SIZE along each axis.
FixedVector3 BuildingTemplate::GetBuildingPositionForTilePosition(int32_t a_x, int32_t a_y) const {
  return (GridData::GenerateGridToWorldCoordinates(a_x, a_y) + TileOffset() * TILE_SIZE).x_y();
}

// --- Nodes ---

BuildingTemplate::Node::Node(const SceneObject& a_transform)
    : m_name(a_transform.Name()),
      m_pos(a_transform.Position()),
      m_fwd(a_transform.Forward()),
      m_eulerAngles(a_transform.Rotation().ToEuler()) {}

// Turns the node towards the centre. A node on the positive x axis has the angle 0, so its yaw is
// minus a quarter circle, which looks along negative x. On the positive z axis the angle is a
// quarter, and the yaw of minus a half circle looks along negative z.
BuildingTemplate::Node BuildingTemplate::CreateNode(FixedValue a_x, FixedValue a_z) {
  const int32_t yaw = -FixedMath::Atan2(a_z, a_x) - FixedMath::c_quarterCircle;
  Node node;
  node.m_pos = {a_x, FixedValue::ZERO, a_z};
  node.m_eulerAngles = {0, yaw, 0};
  // Derived from the same yaw as m_eulerAngles, so the two agree.
  node.m_fwd = FixedVector3::Forward(yaw);
  return node;
}

// Expects 0 to 3 quarter turns. Other values are not wrapped around and leave the vector as it is.
static FixedVector3 Spin(FixedVector3 a_vector, int32_t a_quarterTurns) {
  switch (a_quarterTurns) {
    case 1:
      return a_vector.Spin90();
    case 2:
      return a_vector.Spin180();
    case 3:
      return a_vector.Spin270();
    default:
      return a_vector;
  }
}

// Turning the position alone is enough, because m_pos is relative to the centre of the footprint.
FixedVector3 BuildingTemplate::Node::GetLocalPosition(const BuildingInstance& a_building) const {
  return Spin(m_pos, a_building.QuarterTurns());
}
// Meaningful only while the building has a tile, since GetWorldGridPos returns zero otherwise.
FixedVector3 BuildingTemplate::Node::GetPosition(const BuildingInstance& a_building) const {
  return a_building.GetWorldGridPos() + GetLocalPosition(a_building);
}
// A direction is only turned, not moved to the position of the building.
FixedVector3 BuildingTemplate::Node::GetForwardVector(const BuildingInstance& a_building) const {
  return Spin(m_fwd, a_building.QuarterTurns());
}

}  // namespace qorv
