// A part of the content check (Content::CheckAll). Checks that all records, assets and texts exist that records and
// trees refer to by id or name, and that ids are unique.
#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Content.h"
#include "engine/content/TemplateObject.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/ObjectList.h"
#include "foundation/types/TypeInfo.h"
#include "foundation/types/Value.h"
#include "localisation/LocalizationText.h"
#include "serialization/formats/PropertyType.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/world/POIData.h"

namespace qorv {

namespace {

// Where to find the records of each kind: the id of the manifest, the path of its list, and the field that identifies a
// record. Some kinds have two lists.
struct Records {
  // Appears in the messages and joins this table to the others: c_endings, c_references and
  // c_choices find their records by exactly this text.
  const char* kind;
  int32_t manifest;
  // A point leads through an embedded structure, as in
  // m_mapComponentTemplates.m_componentTemplates. ListOf splits at the first point only, so deeper
  // paths are not possible.
  const char* list;
  const char* key;
};
// Rows with the same kind are pooled: an id is a known "building or tower" if either manifest has
// it, and an id in both counts as a duplicate. One list can also serve several kinds, as for
// "safe" and "reward SAFE". No table below refers to some kinds, such as "quest"; their rows only
// serve to find duplicate ids.
constexpr Records c_records[] = {
    {"building", 1004999307, "m_templates", "TemplateID"},
    {"building or tower", 1004999307, "m_templates", "TemplateID"},
    {"building or tower", 1637974102, "m_templates", "TemplateID"},
    {"tower", 1637974102, "m_templates", "TemplateID"},
    {"appearance", 1388439940, "AppearanceTemplates", "m_templateID"},
    {"unit", 1254059265, "m_templates", "UnitTemplateID"},
    {"unit or tower", 1254059265, "m_templates", "UnitTemplateID"},
    {"unit or tower", 1637974102, "m_templates", "TemplateID"},
    {"power", 1576535230, "CombatPowerTemplates", "m_templateID"},
    {"presentation collection", 1653693878, "m_presentationEffects", "m_collectionID"},
    {"rule set", 1934280373, "Rules", "m_templateID"},
    {"exhaustion", 2127547259, "m_exhaustionTemplates", "m_templateID"},
    {"town level", 1988953658, "TownDataTemplates", "m_townHallLevel"},
    {"level table of units", 295952800, "LevelInfoTemplates", "m_rarity"},
    {"level table of towers", 52825748, "LevelInfoTemplates", "m_rarity"},
    {"mission", 1613499645, "MissionTemplates", "m_templateID"},
    {"mission group", 1613499645, "MissionGroupTemplates", "m_templateID"},
    {"loot table", 1506576570, "LootTemplates", "m_templateID"},
    {"generated loot table", 2120447002, "LootTemplates", "m_templateID"},
    {"loot amount", 503621688, "AmountTemplates", "m_templateID"},
    {"category of loot amounts", 503621688, "AmountTemplates", "m_lootCategory"},
    {"loot history", 211944681, "Templates", "Name"},
    {"safe", 1940921804, "m_templates", "TemplateID"},
    {"price table", 1417500734, "PriceTables", "m_templateID"},
    {"cost table", 589040957, "m_costTableTemplates", "m_templateID"},
    {"crystal generator", 629395801, "m_clientGenerators", "GeneratorID"},
    {"table of crystal slots", 629395801, "m_slotEntries", "m_tableName"},
    {"region", 712458237, "RegionTemplates", "m_regionID"},
    {"point of interest", 932440522, "m_templates", "m_templateID"},
    {"reward bar", 1091358736, "Templates", "m_templateID"},
    {"live event", 232725451, "m_eventTemplates", "m_templateID"},
    {"event part Thermometer", 1091358736, "Templates", "m_templateID"},
    {"event part Map", 232725451, "m_mapComponentTemplates.m_componentTemplates", "m_templateID"},
    {"event part Market", 232725451, "m_marketComponentTemplates.m_componentTemplates", "m_templateID"},
    {"event part PriceChange", 232725451, "m_priceChangeComponentTemplates.m_componentTemplates", "m_templateID"},
    {"event part Leaderboard", 232725451, "m_leaderboardComponentTemplates.m_componentTemplates", "m_templateID"},
    {"event controller WORLDEVENT", 232725451, "m_worldEventLifetimeControllers.m_lifetimeControllerTempates",
     "TemplateID"},
    {"event controller MISSIONEVENT", 232725451, "m_missionEventLifetimeControllers.m_lifetimeControllerTempates",
     "TemplateID"},
    {"event model Unit", 1254059265, "m_templates", "UnitTemplateID"},
    {"event model Building", 1637974102, "m_templates", "TemplateID"},
    {"reward SAFE", 1940921804, "m_templates", "TemplateID"},
    {"reward LOOT", 1506576570, "LootTemplates", "m_templateID"},
    {"booster of live events", 1158757442, "EventBoosters", "m_boosterID"},
    {"band", 1564327912, "PvPBandTemplates", "ID"},
    {"offered booster", 1149883518, "m_templates", "m_templateID"},
    {"combat hint", 430944860, "CombatHintsMessageTemplates", "m_templateID"},
    {"deep link", 1492340183, "DeepLinkDataTemplates", "m_id"},
    {"controller of map points", 704811235, "PeriodicPOIControllerTemplates", "m_templateID"},
    {"reward of fights for town level", 329486756, "CombatRewards", "m_Level"},
    {"quest", 1455087182, "QuestTemplates", "TemplateID"},
    {"tier of guild safes", 1374936152, "GuildSafes", "m_tier"},
    {"group of map points", 932440522, "m_templates", "m_periodicPOIControllerGroupID"},
    {"shop of band", 1032380548, "PvpBandShopTemplates", "PvpBandID"},
};

// Fields whose names end like this refer to records of this kind, unless c_references contains the field. "asset" is
// anything with a template id. Negative numbers, 0, "" and "NONE" refer to nothing.
struct Ending {
  std::string_view name;
  const char* kind;
};
// No ending here is the end of another one, so their order does not matter. Case does: POIID and
// poiID need an entry each. Exceptions belong in c_references, such as
// UnitTemplate.ActivePowerTID, which has to be a power and not just any asset.
constexpr Ending c_endings[] = {
    {"EffectsID", "presentation collection"},
    {"FXID", "presentation collection"},
    {"POIID", "point of interest"},
    {"PrefabID", "asset"},
    {"TID", "asset"},
    {"TIDs", "asset"},
    {"TutorialID", "tutorial"},
    {"UnitID", "unit or tower"},
    {"actorName", "actor"},
    {"citID", "unit"},
    {"citizenID", "unit"},
    {"easingKey", "easing curve of the stage"},
    {"fxName", "effect on the stage"},
    {"poiID", "point of interest"},
    {"regionID", "region"},
    {"safeID", "safe"},
    {"transformKey", "place on the stage"},
    {"tutorialID", "tutorial"},
    {"unitID", "unit or tower"},
};

// All other fields that refer to records, and the kind of the record.
const std::map<std::string_view, const char*> c_references = {
    {"AbilityIconStopDragAction.m_unitID", "unit"},
    {"ActivePowerResult.m_powerTemplateId", "power"},
    {"ArmyListElementSelectedAction.m_unitID", "unit"},
    {"AttachPopupToBuildingAction.m_BldgTID", "building or tower"},
    {"AttachPopupToUnitCrystalSlotAction.m_unitID", "unit"},
    {"BlockCrystalSlotInteractionAction.m_exceptionUnitID", "unit"},
    {"BlockDragAndDropAction.m_exceptions", "unit"},
    {"BlockWorldMapInteraction.m_exceptions", "region"},
    {"BuildingAppearanceTemplate.m_buildingTemplateID", "building or tower"},
    {"BuildingAppearanceTemplate.m_prefabID", "asset"},
    {"BuildingSelectedAction.m_BldgTID", "building or tower"},
    {"BuildingTemplate.DefaultAppearanceID", "appearance"},
    {"BuildingTemplateData.BuildingTemplateId", "building"},
    {"CinematicActorEntry.TemplateID", "unit"},
    {"ClientGeneratorInformation.SlotTable", "table of crystal slots"},
    {"CombatHintsTemplate.m_messageTemplateIDs", "combat hint"},
    {"CombatPowerTemplate.m_dependentPowers", "power"},
    {"CombatResultSummonCreature.m_creatureIDs", "unit"},
    {"CombatReward.m_Level", "town level"},
    {"CostTableAddress.TemplateID", "cost table"},
    {"DMBoosterTemplate.m_prefabID", "unit or tower"},
    {"DialogPopupAction.m_iconImage", "asset"},
    {"DustStoreCrystalCategoryTemplate.m_playerLevel", "town level"},
    {"DustStoreCrystalSlotOption.m_dustStorePriceTableID", "price table"},
    {"DustStoreCrystalSlotOption.m_generatorID", "crystal generator"},
    {"DustStoreMeteorCategoryTemplate.m_playerLevel", "town level"},
    {"DustStoreMeteorSlotOption.m_dustStorePriceTableID", "price table"},
    {"EndPowerCooldownResult.m_unitID", "unit"},
    {"EventRunsReq.m_eventID", "live event"},
    {"ExternalMessageRewardTemplate.m_rewardTemplateId", "safe"},
    {"GameDataContainer.m_dailyMissionGroupID", "mission group"},
    {"GameDataContainer.m_pvpDailyMissionID", "mission"},
    {"LevelData.m_templateIDs", "unit or tower"},
    {"LootEntry.m_lootTableID", "loot table"},
    {"LootTableTemplate.HistoryName", "loot history"},
    {"MapPOITemplate.m_exhaustionTemplateID", "exhaustion"},
    {"MapPOITemplate.m_lootRewardsStars0", "safe"},
    {"MapPOITemplate.m_lootRewardsStars1", "safe"},
    {"MapPOITemplate.m_lootRewardsStars2", "safe"},
    {"MapPOITemplate.m_lootRewardsStars3", "safe"},
    {"MapPOITemplate.m_poiLocation", "layout"},
    {"MapPOITemplate.m_unlockPOIComplete", "point of interest"},
    {"MissionGroupTemplate.m_missionIDs", "mission"},
    {"PNMessageTemplate.m_deepLinkID", "deep link"},
    {"POIBuilding.TemplateID", "building or tower"},
    {"POIData.RegionID", "region"},
    {"POIData.m_cinematicStageID", "asset"},
    {"POIData.m_combatRuleID", "rule set"},
    {"POIData.m_introCinematic", "asset"},
    {"POIData.m_outroDefeatCinematic", "asset"},
    {"POIData.m_outroVictoryCinematic", "asset"},
    {"POILockedCitizenData.TemplateID", "unit"},
    {"POIMonsterGroup.TemplateID", "unit"},
    {"PeriodicPOIControllerTemplate.m_poiGroups", "group of map points"},
    {"PowerListenerAction.m_unitID", "unit"},
    {"PvpBandShopTemplate.PvpBandID", "band"},
    {"QorvCinematicShowDialogAction.m_fallbackIconID", "asset"},
    {"QorvCinematicShowDialogAction.m_unitID", "unit"},
    {"QorvEventLeaderboardComponentTemplate.m_rewardProgressBarID", "reward bar"},
    {"QorvEventMarketComponentTemplate.m_rewardProgressBarID", "reward bar"},
    {"QorvEventMarketItemTemplate.SafeID", "safe"},
    {"QorvEventPriceChangeComponentTemplate.m_baseCostTableID", "cost table"},
    {"QorvEventPriceChangeComponentTemplate.m_eventCostTableID", "cost table"},
    {"QorvEventSelector.m_data", "live event"},
    {"QorvEventTemplate.m_boosterID", "booster of live events"},
    {"QuestTemplate.CitizenID", "unit"},
    {"QuestTemplate.m_AudioSoundBankID", "asset"},
    {"QueueTutorialResult.m_tutorialID", "asset"},
    {"RegionHasAccessiblePeriodicPOIReq.m_periodicPOIControllerID", "controller of map points"},
    {"RegionTemplate.m_unlockPOICompleted", "point of interest"},
    {"ReqMissionMapRegionID.m_requiredMapRegionID", "point of interest"},
    {"ResAddActiveEventCurrency.m_eventMarketTID", "event part Market"},
    {"ResAddBooster.m_BoosterID", "offered booster"},
    {"ResAddCrate.m_templateID", "safe"},
    {"ResAddCrystal.m_generatorID", "crystal generator"},
    {"ResAddDefenseRewardTokens.TowerDataTemplateID", "tower"},
    {"ResAddGeneratedUnitListReward.GeneratedTableID", "generated loot table"},
    {"ResAddRewardTokens.m_citizenTemplateID", "unit"},
    {"ResAddSafe.m_templateID", "safe"},
    {"ResCFGrantLootBundle.m_lootID", "safe"},
    {"ResRollLootTable.m_lootTableID", "loot table"},
    {"ResSpawnBuilding.AppearanceID", "appearance"},
    {"ResSpawnBuilding.BuildingID", "building or tower"},
    {"ResSpawnCreatureByGoo.m_creatureIDs", "unit"},
    {"RewardBreakpoint.m_rewardIDs", "safe"},
    {"RewardCycleManifestContainer.AvailablePvPSafes", "safe"},
    {"SafeTemplate.m_lootAmountCategory", "category of loot amounts"},
    {"SafeTemplate.m_lootAmountID", "loot amount"},
    {"SerializedCombatEffectInfo.m_presentationCollectionID", "presentation collection"},
    {"SpecificSoundGroup.m_soundBank", "asset"},
    {"SurvivalReward.m_lootID", "safe"},
    {"TokenGiftingLimitTemplate.m_pvpBandID", "band"},
    {"TowerDataTemplate.IdleUnitID", "unit"},
    {"TowerDataTemplate.SupportBuildingTemplateID", "building or tower"},
    {"TowerDataTemplate.m_rarity", "level table of towers"},
    {"TowerDataTemplate.m_tokenResourceID", "currency"},
    {"TowerInUnitAttackRangeAction.m_unitID", "unit"},
    {"TownDataTemplate.m_awardedSafeID", "safe"},
    {"TownDataTemplate.m_citizensAdded", "unit"},
    {"TownDataTemplate.m_towersAdded", "tower"},
    {"TutorialSequence.m_predecessor", "tutorial"},
    {"UnitCrystalSlotListenAction.m_unitID", "unit"},
    {"UnitDraggedAndDroppedAction.m_unitID", "unit"},
    {"UnitSummonEffect.m_summonID", "unit"},
    {"UnitTemplate.ActivePowerTID", "power"},
    {"UnitTemplate.Rarity", "level table of units"},
    {"UnitTemplate.m_secondaryUnitID", "unit"},
    {"UnitTemplate.m_tokenResourceID", "currency"},
    {"UnitViewIteractableAction.m_unitIDs", "unit or tower"},
    {"WaitForUnitPowerOffCooldownAction.m_unitID", "unit"},
    {"WaitForUnitSpawnAction.m_unitID", "unit"},
    {"ZoomInOnUnitTargetAction.m_unitID", "unit"},
};

// For these fields the kind of the record also depends on another field of the same object. Its value is appended to
// the kind.
struct Choice {
  std::string_view field;
  const char* by;
  // Ends with a space, because the value follows directly: "event part " and Map give "event part
  // Map". The result must be a kind in c_records, or each nonempty reference with that value is
  // reported.
  const char* kind;
};
constexpr Choice c_choices[] = {
    {"QorvEventComponentData.m_componentID", "m_componentType", "event part "},
    {"QorvEventLifetimeControllerData.m_controllerTemplateID", "m_controllerType", "event controller "},
    {"QorvEventTemplate.m_previewModelID", "m_previewModelType", "event model "},
    {"RewardCycleEntry.RewardID", "IDType", "reward "},
};

// Tests the text form, so numbers and names follow the same rule: "-1" and "0" refer to nothing,
// "10" refers to a record. The test for an empty text has to come first, because front() needs at
// least one character.
bool IsEmptyReference(const std::string& a_key) {
  return a_key.empty() || a_key == "0" || a_key.front() == '-' || a_key == "NONE";
}

// Works in two passes. The constructor goes through the content once and collects the ids and
// names of each kind. Check then walks the fields of one asset after another and looks up what
// they refer to. Known records and text keys are kept between assets, so one object should serve
// the whole run.
class RecordCheck {
 public:
  RecordCheck() { FindRecords(); }

  // Returns the faults of this asset only. A scene tree is walked object by object, a data asset
  // from its own fields; for other assets the result is empty. Places in trees begin with the path
  // and the type of the component.
  std::vector<std::string> Check(const EngineObject& a_asset) {
    if (const auto* tree = dynamic_cast<const SceneObject*>(&a_asset)) VisitTree(*tree);
    if (dynamic_cast<const DataAsset*>(&a_asset)) VisitFields(a_asset.Type(), &a_asset, "");
    // Empties the list as well, so the next asset does not report these faults again.
    return std::exchange(m_faults, {});
  }
  const std::set<std::string>& Duplicates() const { return m_duplicates; }

 private:
  static Ref<DataAsset> Find(int32_t a_id) {
    return As<DataAsset>(Content::Resolve(DataAsset::StaticType(), std::to_string(a_id)));
  }

  // Sorts the records of all data assets into m_known. Ids of stages are only gathered on the way
  // and looked up at the end; the set keeps a stage that many towns use from being read
  // repeatedly. The default stage is included even if no town names it.
  void FindRecords() {
    std::set<std::string> stages = {std::to_string(POIData::DEFAULT_CINEMATIC_STAGE_TID)};
    for (const auto& [id, path] : Content::Ids()) {
      // Done before the filter below, so everything with an id counts as an asset, even if it is
      // no data file or cannot be loaded.
      m_known["asset"].insert(std::to_string(id));
      if (!path.ends_with(".data")) continue;
      const Ref<DataAsset> asset = Find(id);
      for (const Records& records : c_records) {
        // References to these kinds are then not checked, as otherwise one unreadable manifest
        // would make every reference to its records look wrong.
        if (!asset && records.manifest == id) m_unreadable.insert(records.kind);
      }
      if (!asset) continue;
      if (asset->Type().Name() == "TutorialSequence") AddRecord("tutorial", *asset, "m_id");
      if (asset->Type().Name() == "POITemplate") {
        const Ref<Object> layout = Field(*asset, "m_poiInfo").GetObject();
        AddRecord("layout", *layout, "m_keyName");
        if (const Ref<Object> town = Field(*layout, "m_poiData").GetObject()) {
          AddNames("actor", Field(*town, "m_cinematicActors"), "Name");
          stages.insert(Field(*town, "m_cinematicStageID").ToText());
        }
      }
      for (const Records& records : c_records) {
        if (records.manifest != id) continue;
        for (const Value& record : ItemsOf(ListOf(*asset, records.list))) {
          if (record.GetObject()) AddRecord(records.kind, *record.GetObject(), records.key);
        }
      }
    }
    // Currencies come from Exchange and not from a manifest, so they have no row in c_records and
    // no check for duplicates.
    for (const Ref<Currency>& currency : Exchange::GetCurrencyList()) {
      m_known["currency"].insert(currency->ID());
    }
    for (const std::string& id : stages) {
      // Without this test, an id of 0 would be looked up as a stage, and a failed lookup turns off
      // the check of all names on stages.
      if (!IsEmptyReference(id)) FindStage(id);
    }
  }
  // Finds the names that cinematics use for parts of this stage.
  void FindStage(const std::string& a_id) {
    const auto stage = As<SceneObject>(Content::Resolve(SceneObject::StaticType(), a_id));
    // The names of all stages are pooled: a name counts as known if any stage has it, not just the
    // stage of the cinematic in question.
    for (const auto& [kind, list] : {std::pair{"place on the stage", "m_stageTransforms"},
                                     {"easing curve of the stage", "m_easingCurveData"},
                                     {"effect on the stage", "m_stageParticleSystems"}}) {
      // One unreadable stage makes the whole kind uncertain, so no name of this kind is reported
      // any more.
      if (!stage) m_unreadable.insert(kind);
      for (const Ref<Component>& component : stage ? stage->Components() : std::vector<Ref<Component>>()) {
        if (component->Type().FindField(list)) AddNames(kind, Field(*component, list), "m_name");
      }
    }
  }
  void AddNames(const char* a_kind, const Value& a_structures, std::string_view a_key) {
    for (const Value& structure : ItemsOf(a_structures)) {
      m_known[a_kind].insert(structure.Type().FindField(a_key)->Get(structure.Data()).ToText());
    }
  }
  // A second record with the same key adds a message, unless the key field is one that records may
  // share. Each kind has its own set, so the same id in two kinds is no duplicate, while a
  // duplicate in a list that serves two kinds is reported for both.
  void AddRecord(const char* a_kind, const Object& a_record, std::string_view a_key) {
    const std::string key = Field(a_record, a_key).ToText();
    if (m_known[a_kind].insert(key).second) return;
    // Presentation collections, categories of loot amounts and groups of map points consist of several records. Two
    // tutorials can share an id if only one of them can begin.
    const std::string_view shared[] = {"m_collectionID", "m_lootCategory", "m_periodicPOIControllerGroupID", "m_id"};
    if (std::ranges::find(shared, a_key) != std::end(shared)) return;
    m_duplicates.insert(fmt::format("There are two records with the id of {} {}", a_kind, key));
  }
  // The type must have a field of that name, because the result of FindField is used without a
  // test. The names in c_records therefore have to match the fields exactly.
  static Value Field(const Object& a_object, std::string_view a_name) {
    return a_object.Type().FindField(a_name)->Get(&a_object);
  }

  // Without a point, find returns npos and the whole path is one field. For
  // m_mapComponentTemplates.m_componentTemplates, point is 23: the first 23 characters name the
  // structure, the rest after the point names the list inside it.
  static Value ListOf(const Object& a_manifest, const std::string& a_path) {
    const size_t point = a_path.find('.');
    const Value part = Field(a_manifest, a_path.substr(0, point).c_str());
    return point == a_path.npos ? part : part.Type().FindField(a_path.substr(point + 1))->Get(part.Data());
  }

  // Recurses into the children, so objects are checked at any depth, each with its own path in the
  // messages.
  void VisitTree(const SceneObject& a_object) {
    for (const Ref<Component>& component : a_object.Components()) {
      VisitFields(component->Type(), component.Get(), TreePath::Of(a_object) + ": " + component->Type().Name());
    }
    for (int i = 0; i < a_object.ChildCount(); ++i) VisitTree(*a_object.Child(i));
  }
  // Decides how to go on with each field: one that refers to records is compared with the known
  // keys, any other is searched for further objects. a_type must describe the object at a_address.
  // Visit and VisitObject come back here for nested structures and objects.
  void VisitFields(const TypeInfo& a_type, const void* a_address, const std::string& a_place) {
    for (const FieldInfo* field : a_type.AllFields()) {
      const void* address = field->Address(a_address);
      if (!address) continue;
      const std::string place = a_place + "." + field->Name();
      const std::string kind = KindOf(a_type, *field, a_address);
      if (!kind.empty()) {
        CheckNames(kind, field->Stored(), address, place);
      } else {
        Visit(field->Stored(), address, place);
      }
    }
  }
  // Returns an empty string if the field does not refer to records.
  static std::string KindOf(const TypeInfo& a_type, const FieldInfo& a_field, const void* a_record) {
    // The most exact rule wins: first c_choices, then the full name in c_references, then the
    // ending. AttachPopupToBuildingAction.m_BldgTID ends with TID, but is found in c_references
    // first and so has to be a building or tower.
    for (const Choice& choice : c_choices) {
      if (choice.field != a_type.Name() + "." + a_field.Name()) continue;
      return choice.kind + a_type.FindField(choice.by)->Get(a_record).ToText();
    }
    // An entry for the class that declares the field also holds for derived classes. One for the
    // object's own type is tried first and takes precedence.
    for (const TypeInfo* type : {&a_type, &a_field.Declaring()}) {
      const auto found = c_references.find(type->Name() + "." + a_field.Name());
      if (found != c_references.end()) return found->second;
    }
    for (const Ending& ending : c_endings) {
      if (a_field.Name().ends_with(ending.name)) return ending.kind;
    }
    return "";
  }

  // Takes lists apart down to single values, so one table entry covers an id as well as a list of
  // ids. The third element of m_missionIDs gets a place that ends in m_missionIDs[2].
  void CheckNames(const std::string& a_kind, const TypeInfo& a_type, const void* a_address,
                  const std::string& a_place) {
    if (a_type.Kind() == TypeKind::List) {
      const ListOperations& list = a_type.List();
      for (size_t i = 0; i < list.count(a_address); ++i) {
        CheckNames(a_kind, a_type.Element(), list.at(const_cast<void*>(a_address), i),
                   fmt::format("{}[{}]", a_place, i));
      }
      return;
    }
    const std::string key = Value(a_type, a_address).ToText();
    // m_known[a_kind] creates an empty set for a kind that nothing has filled. A misspelt kind in
    // the tables therefore shows up as a fault for each nonempty reference of that kind.
    if (IsEmptyReference(key) || m_known[a_kind].contains(key) || m_unreadable.contains(a_kind)) return;
    m_faults.push_back(fmt::format("{}: there is no {} {}", a_place, a_kind, key));
  }

  // Searches a value that does not itself refer to a record. Embedded structures and objects are
  // visited in place, references only if they are set. The remaining kinds end the search.
  void Visit(const TypeInfo& a_type, const void* a_address, const std::string& a_place) {
    switch (a_type.Kind()) {
      case TypeKind::Structure:
        return VisitFields(a_type, a_address, a_place);
      case TypeKind::Class:
        return VisitObject(*static_cast<const Object*>(a_address), a_place);
      case TypeKind::Reference: {
        const Value object(a_type, a_address);
        if (object.GetObject()) VisitObject(*object.GetObject(), a_place);
        return;
      }
      case TypeKind::List:
        for (size_t i = 0; i < a_type.List().count(a_address); ++i) {
          Visit(a_type.Element(), a_type.List().at(const_cast<void*>(a_address), i), fmt::format("{}[{}]", a_place, i));
        }
        return;
      default:
        return;
    }
  }
  // Goes by the actual type of the object. Texts and object lists need treatment of their own, so
  // they must be caught before VisitFields takes over. Stopping at assets also ends cycles of
  // references that run through other assets.
  void VisitObject(const Object& a_object, const std::string& a_place) {
    // Assets have files of their own, which are checked separately.
    if (a_object.Type().Is(EngineObject::StaticType())) return;
    if (const auto* text = dynamic_cast<const LocalizationText*>(&a_object)) return CheckText(*text, a_place);
    if (auto* list = dynamic_cast<ObjectList*>(const_cast<Object*>(&a_object))) {
      for (size_t i = 0; i < list->Count(); ++i) {
        const Value item = list->At(i);
        if (item.GetObject()) VisitObject(*item.GetObject(), fmt::format("{}[{}]", a_place, i));
      }
      return;
    }
    VisitFields(a_object.Type(), &a_object, a_place);
  }
  // In a text file, each line with a key is followed by a line with its text.
  void CheckText(const LocalizationText& a_text, const std::string& a_place) {
    if (!a_text.Key()) return;
    // The entry is made before the file is loaded, so each section is loaded at most once, even if
    // that fails. After a failed load its set stays empty and every key of the section is
    // reported.
    const auto [section, isNew] = m_texts.try_emplace(a_text.Section());
    const Ref<TextResource> file = isNew ? Content::Load<TextResource>("Strings/" + a_text.Section()) : nullptr;
    if (file) {
      std::istringstream lines{std::string(file->Text())};
      // Reads two lines at a time and keeps the first. From the lines a, Attack, b, Build the keys
      // are a and b; a last key without a line after it is not added.
      for (std::string key, text; std::getline(lines, key) && std::getline(lines, text);) section->second.insert(key);
    }
    if (section->second.contains(*a_text.Key())) return;
    m_faults.push_back(a_place + ": there is no text " + a_text.SectionKey());
  }

  std::map<std::string, std::set<std::string>> m_texts;  // keys by section
  // Ids or names by kind, in the form that ToText gives them.
  std::map<std::string, std::set<std::string>> m_known;
  std::set<std::string> m_unreadable;  // kinds whose manifest cannot be loaded, which is reported for its own file
  // Whole messages. As a set, it holds just one even if three records share an id.
  std::set<std::string> m_duplicates;
  std::vector<std::string> m_faults;
};

std::optional<RecordCheck> s_check;  // only set during Content::CheckAll

// Registers both checks at static initialization; the value itself is not used. The RecordCheck is
// only made for the first asset, so the content is not read that early. The check without an asset
// reports what concerns the content as a whole.
[[maybe_unused]] const bool s_registered = [] {
  Content::AddCheck([](const EngineObject& a_asset) {
    if (!s_check) s_check.emplace();
    return s_check->Check(a_asset);
  });
  Content::AddCheck([]() -> std::vector<std::string> {
    if (!s_check) return {};
    // Copied before the reset, because Duplicates returns a reference into s_check. The reset
    // makes the next run read the content anew.
    const std::vector<std::string> faults(s_check->Duplicates().begin(), s_check->Duplicates().end());
    s_check.reset();
    return faults;
  });
  return true;
}();

}  // namespace

}  // namespace qorv
