// The stored record of one building in a town: template, appearance and position. Layouts are lists of these records.
// In a running game a BuildingInstance wraps each record. Defence towers and their support buildings have subclasses.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

class BuildingAppearanceTemplate;
class BuildingDataFodder;
class BuildingDataStarBuilding;
class BuildingInstance;
class BuildingView;
class DateTime;
class GameInstance;
class LocalizationText;
class QSJsonReader;
class TownData;

// Implemented by records that have their own level. Other buildings have the level of the town.
class IBuildingDataLevelProvider {
 public:
  virtual ~IBuildingDataLevelProvider() = default;
  virtual int32_t GetLevel() const = 0;
};

class BuildingData : public Object {
  QORV_TYPE(BuildingData, Object)
 public:
  // Bit flags.
  enum class BuildingFlags : int32_t { None, StarBuilding, Fodder };

  BuildingData();
  // Assigns an id from the town's grid if a_townData is not null.
  BuildingData(Ref<BuildingTemplate> a_template, TownData* a_townData);
  explicit BuildingData(QSJsonReader& a_reader);
  explicit BuildingData(const BuildingDataStarBuilding& a_old);
  explicit BuildingData(const BuildingDataFodder& a_old);
  ~BuildingData() override;

  // Does the work of the constructor with a template, for records that are created through their TypeInfo.
  void SetUp(Ref<BuildingTemplate> a_template, TownData* a_townData);

  // Both return null if the id is unknown.
  static Ref<BuildingData> CreateBuilding(int32_t a_templateId, TownData* a_townData);
  static Ref<BuildingData> CreateTower(int32_t a_templateId, TownData* a_townData);
  // Reads a record of any class except defence towers, which have their own reader. Returns null if the object has no
  // members.
  static Ref<BuildingData> ReadBuilding(QSJsonReader& a_reader);

  int32_t m_buildingId = 0;  // unique in the town; 0: not assigned yet
  int32_t m_templateId = 0;
  int32_t TowerAreaID = 0;         // id of the tower deployment area that contains it; -1 after it was removed from one
  int32_t m_buildingRotation = 0;  // degrees
  bool m_isPlaced = false;
  bool m_isGhostWall = false;  // preview while the player places walls
  GameInstance* Game = nullptr;

  BuildingTemplate* Template() const {
    if (!m_template) m_template = LoadTemplate();
    return m_template.Get();
  }
  void SetTemplate(Ref<BuildingTemplate> a_template);  // also sets m_templateId
  int32_t AppearanceID() const { return m_appearanceID; }
  void SetAppearanceID(int32_t a_id);  // ignores unknown ids
  BuildingAppearanceTemplate* AppearanceTemplate() const;
  void SetAppearanceTemplate(Ref<BuildingAppearanceTemplate> a_appearance);
  IntVector2 GridPos() const { return m_gridPos; }
  void SetGridPos(IntVector2 a_gridPos) { m_gridPos = a_gridPos; }
  bool StarBuilding() const { return HasFlag(BuildingFlags::StarBuilding); }
  void SetStarBuilding(bool a_is) { SetFlag(BuildingFlags::StarBuilding, a_is); }
  bool IsFodder() const { return HasFlag(BuildingFlags::Fodder); }
  void SetIsFodder(bool a_is) { SetFlag(BuildingFlags::Fodder, a_is); }
  int32_t StarValue() const { return m_starValue > 1 ? m_starValue : 1; }
  void SetStarValue(int32_t a_value) { m_starValue = a_value; }

  LocalizationText* GetName() const;
  void CopyFrom(const BuildingData& a_other);
  void SetBuildingTemplate(int32_t a_appearanceID, Ref<BuildingTemplate> a_newTemplate);
  void ChangeTemplate(const BuildingAppearanceTemplate& a_appearance);

  virtual TargetableInstance::TargetingFlags DefaultIgnoreTargetingFlags() const {
    return TargetableInstance::TargetingFlags::None;
  }
  // Call after the town's records have been read. Connects the record with the game.
  virtual void PostConstructInit(GameInstance* a_game);
  virtual Ref<BuildingTemplate> LoadTemplate() const;
  // Returns the appearances that the player can choose.
  virtual std::vector<Ref<BuildingAppearanceTemplate>> GetAlternativeBuildings(bool a_removeSelf, bool a_sort) const;
  virtual int32_t GetHealthForLevel(int32_t a_level) const;
  virtual void UpdateAfterUpgrade(BuildingTemplate* /*a_old*/, BuildingTemplate* /*a_new*/) {}
  virtual void CatchUp(const DateTime& /*a_dateTime*/, double /*a_elapsedSeconds*/) {}
  virtual void OnActiveChanged(bool /*a_value*/) {}
  virtual InterfaceRef<BuildingView> Instantiate() const;
  virtual int32_t GetMainBuildingID() const { return m_buildingId; }
  virtual void OnStartCombat(BuildingInstance& /*a_building*/) {}
  virtual void OnEndCombat(BuildingInstance& /*a_building*/) {}
  virtual void OnStunStart(BuildingInstance& /*a_building*/) {}
  virtual void OnStunEnd(BuildingInstance& /*a_building*/) {}
  virtual void OnDestruction(BuildingInstance& a_building, TargetableInstance* a_destroyer);
  virtual bool IsCopy(const std::vector<Ref<TargetableInstance>>& /*a_allTargets*/) const { return false; }

 private:
  bool HasFlag(BuildingFlags a_flag) const {
    return (static_cast<int32_t>(m_flags) & static_cast<int32_t>(a_flag)) != 0;
  }
  void SetFlag(BuildingFlags a_flag, bool a_on);
  void CopyOldRecord(const BuildingData& a_old);

  mutable Ref<BuildingTemplate> m_template;
  int32_t m_appearanceID = 0;
  mutable Ref<BuildingAppearanceTemplate> m_appearanceTemplate;
  BuildingFlags m_flags = BuildingFlags::None;
  IntVector2 m_gridPos;
  int32_t m_starValue = 0;
};

QORV_ENUM(BuildingData::BuildingFlags)

// Classes of older layouts. BuildingData has constructors that convert them.
class BuildingDataFodder final : public BuildingData {
  QORV_TYPE(BuildingDataFodder, BuildingData)
 public:
  using BuildingData::BuildingData;
};
class BuildingDataStarBuilding final : public BuildingData {
  QORV_TYPE(BuildingDataStarBuilding, BuildingData)
 public:
  using BuildingData::BuildingData;
};

}  // namespace qorv
