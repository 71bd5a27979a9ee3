// Checks the shipped game data against the classes of the program.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <set>
#include <span>
#include <string>
#include <utility>

#include "client/world/POINode.h"
#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "foundation/patterns/Pattern.h"
#include "foundation/types/TypeInfo.h"
#include "foundation/types/Types.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/TileSize.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PvPRankManager.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapManager.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

Json ReadContent(const std::string& a_path) {
  return Json::Parse(Files::Read("content/" + a_path));
}
Json ReadManifest(const std::string& a_name) {
  return ReadContent("resources/Manifests/" + a_name + ".data");
}

TEST(AuthoredContentTest, PassesTheContentCheck) {
  LogLines logged;
  Content::SetFolder("content");
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
}

// Calls a_check with the text of each source file in these folders.
static void ReadCode(std::initializer_list<const char*> a_folders,
                     const std::function<void(const std::string&)>& a_check) {
  for (const char* folder : a_folders) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      if (entry.is_regular_file()) a_check(Files::Read(entry.path()));
    }
  }
}

// The code finds manifests, and some models and screens, by their ids, and pictures by their paths.
TEST(AuthoredContentTest, ContainsAssetsThatCodeRefersTo) {
  Content::SetFolder("content");
  std::set<std::string> paths, folders;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("content/resources")) {
    const std::filesystem::path path = entry.path().lexically_relative("content/resources");
    paths.insert(std::filesystem::path(path).replace_extension());
    folders.insert(*path.begin());
  }
  const Pattern ids(R"-((\w+_TID) = (\d{5,});)-");  // smaller numbers are ids of records
  const Pattern addresses(R"-("(([A-Z]\w+)/[A-Z][\w/]*)")-");
  int found = 0;
  ReadCode({"src", "server"}, [&](const std::string& a_code) {
    for (auto id = ids.Find(a_code); id; id = ids.Find(a_code, id->End()), ++found) {
      EXPECT_TRUE(Content::Ids().contains(std::stoi(std::string(id->groups[2]))))
          << "No asset has the id " << id->Text();
    }
    for (auto path = addresses.Find(a_code); path; path = addresses.Find(a_code, path->End())) {
      if (!folders.contains(std::string(path->groups[2]))) continue;
      ++found;
      EXPECT_TRUE(paths.contains(std::string(path->groups[1]))) << "There is no asset " << path->Text();
    }
  });
  EXPECT_GT(found, 100);
}

static bool HasComponent(const SceneObject& a_object, const TypeInfo& a_type) {
  for (const Ref<Component>& component : a_object.Components()) {
    if (component->Type().Is(a_type)) return true;
  }
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    if (HasComponent(*a_object.Child(i), a_type)) return true;
  }
  return false;
}

// Otherwise the code that opens the screen, or fills the row of a list, gets nothing.
TEST(AuthoredContentTest, ScreensContainComponentOfTheirName) {
  Content::SetFolder("content");
  int count = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("content/resources/UI")) {
    const TypeInfo* type = entry.path().extension() == ".tree" ? Types::Find(entry.path().stem().string()) : nullptr;
    if (!type || !type->Is(Component::StaticType())) continue;
    const std::filesystem::path address = entry.path().lexically_relative("content/resources");
    const auto tree = Content::Load<SceneObject>(std::filesystem::path(address).replace_extension().string());
    ++count;
    EXPECT_TRUE(tree && HasComponent(*tree, *type)) << address;
  }
  EXPECT_GT(count, 100);
}

// Higher ranks no longer add units. Safes without a loot amount of their own must still contain more tokens there.
TEST(AuthoredContentTest, SafesContainMoreTokensAtHigherRanks) {
  constexpr int32_t c_lastWithUnits = 4;
  Content::SetFolder("content");
  const auto ranks = New<PvPRankManager>();
  const auto loot = New<LootManager>();
  const auto safes = New<SafeManager>();
  for (const Ref<SafeTemplate>& safe : safes->Manifest->SafeTemplates) {
    if (safe->m_lootAmountID >= 1) continue;
    int32_t before = 0;
    for (const Ref<PvPBandTemplate>& rank : ranks->Manifest->PvPBandTemplates) {
      const LootAmountsTemplate* amounts = loot->GetLootAmounts(rank->ID, safe->m_lootAmountCategory);
      ASSERT_TRUE(amounts) << safe->DebugName << " at rank " << rank->ID;
      EXPECT_EQ(amounts->m_level, std::max(rank->ID, 1)) << "Safes show this rank, and contain its units.";
      EXPECT_GE(amounts->m_totalTokens, before + (rank->ID > c_lastWithUnits)) << safe->DebugName << rank->ID;
      before = amounts->m_totalTokens;
    }
  }
}

// The amounts are shown before a safe is opened, but only its loot tables give something.
TEST(AuthoredContentTest, SafesGiveAllResourcesTheyShow) {
  using enum Enums::RTYPE;
  Content::SetFolder("content");
  const auto loot = New<LootManager>();
  const auto safes = New<SafeManager>();
  for (const Ref<SafeTemplate>& safe : safes->Manifest->SafeTemplates) {
    const LootAmountsTemplate* amounts = loot->GetLootAmounts(safe->m_lootAmountID);
    for (const auto& [resource, table] : {std::pair(GOLD, 1), {TP, 2}, {DUST, 3}}) {
      if (!amounts || amounts->GetResourceRange(resource)[1] == 0) continue;
      const auto given = std::ranges::count(safe->LootTableIDs, table, &SafeTemplate::LootEntry::m_lootTableID);
      EXPECT_EQ(given, 1) << safe->DebugName << ", table " << table;
    }
  }
}

// Fighters reach as far as shown from the edge of a tower, but the tower reaches from its centre.
TEST(AuthoredContentTest, ShownRangesTellWhichTowersFightersOutreach) {
  Content::SetFolder("content");
  const auto units = New<UnitManager>();
  const auto buildings = New<BuildingManager>();
  for (const Ref<TowerDataTemplate>& tower : buildings->m_towerdataManifest->TowerDataTemplates) {
    if (tower->m_displayAttackRange < 0) continue;
    const FixedValue fromEdge = tower->m_maxRange - FixedValue(tower->Dimension.X) * HALF_TILE_SIZE;
    for (const Ref<UnitTemplate>& unit : units->Manifest->UnitTemplates) {
      const bool isFartherOnScreen = unit->MaxAttackRange > FixedValue(tower->m_displayAttackRange) * TILE_SIZE;
      EXPECT_EQ(isFartherOnScreen, unit->MaxAttackRange > fromEdge) << unit->DebugName << ", " << tower->DebugName;
    }
  }
}

TEST(AuthoredContentTest, QuestsShowPortraitOfTheirUnit) {
  Content::SetFolder("content");
  const auto units = New<UnitManager>();
  const auto quests = New<QuestManager>();
  for (const Ref<QuestTemplate>& quest : quests->Manifest->QuestTemplates) {
    EXPECT_EQ(quest->GetQuestUnitIcon(), units->FindUnit(quest->CitizenID)->GetIcon()) << quest->DebugName;
  }
}

// The map shows no point without a node.
TEST(AuthoredContentTest, MapPointsHaveNodeOnMapOfTheirRegion) {
  Content::SetFolder("content");
  const auto world = New<WorldMapManager>();
  for (const Ref<RegionTemplate>& region : world->GetRegions()) {
    std::set<int32_t> nodes;
    if (const auto map =
            As<SceneObject>(Content::Resolve(SceneObject::StaticType(), std::to_string(region->m_regionPrefabTID)))) {
      for (const POINode* node : map->GetAllInChildren<POINode>(true)) nodes.insert(node->NodeID());
    }
    const WorldMapManager::POIs* points = world->GetPOIsForRegion(region->m_regionID);
    for (const Ref<MapPOITemplate>& point : points ? *points : WorldMapManager::POIs()) {
      EXPECT_TRUE(nodes.contains(point->m_poiNode)) << point->m_debugName;
    }
  }
}

// Returns the towns of map points and quests with the number of their places.
static std::map<std::string, int> UsedTowns() {
  Content::SetFolder("content");
  const auto world = New<WorldMapManager>();
  const auto quests = New<QuestManager>();
  std::map<std::string, int> uses;
  for (const Ref<RegionTemplate>& region : world->GetRegions()) {
    const WorldMapManager::POIs* points = world->GetPOIsForRegion(region->m_regionID);
    for (const auto& point : points ? *points : WorldMapManager::POIs()) ++uses[point->m_poiLocation];
  }
  for (const Ref<QuestTemplate>& quest : quests->Manifest->QuestTemplates) ++uses[quest->POI];
  EXPECT_GT(uses.size(), 10u);
  return uses;
}

// Other towns have no name on the map, and cannot be attacked.
TEST(AuthoredContentTest, UsedTownsAreListed) {
  const std::map<std::string, int> towns = UsedTowns();
  const auto list = Content::Load<POIInfoListTemplate>("Settings/PointsOfInterest");
  ASSERT_TRUE(list);
  for (const auto& [town, count] : towns) {
    EXPECT_TRUE(list->GetPOIInfo(town)) << town << " is missing in Settings/PointsOfInterest.data";
  }
}

// A second place with the same town would tell the story again.
TEST(AuthoredContentTest, TownsWithCinematicsAreUsedOnce) {
  for (const auto& [town, count] : UsedTowns()) {
    const Ref<POITemplate> place = Content::Load<POITemplate>("POIs/" + town);
    ASSERT_TRUE(place) << town;
    const POIData& layout = *place->POIData();
    const bool hasCinematics =
        std::max({layout.m_introCinematic, layout.m_outroVictoryCinematic, layout.m_outroDefeatCinematic}) > 0;
    EXPECT_TRUE(count == 1 || !hasCinematics) << town;
  }
}

TEST(AuthoredContentTest, BuildingsAndTowersHaveTheirOwnAppearance) {
  Content::SetFolder("content");
  const auto buildings = New<BuildingManager>();
  const auto check = [&](const BuildingTemplate& a_building) {
    const Ref<BuildingAppearanceTemplate> look = buildings->GetAppearanceTemplate(a_building.DefaultAppearanceID);
    EXPECT_TRUE(!look || look->m_buildingTemplateID == a_building.TemplateID) << a_building.DebugName;
  };
  for (const Ref<BuildingTemplate>& building : buildings->Manifest->BuildingTemplates) check(*building);
  for (const Ref<TowerDataTemplate>& tower : buildings->m_towerdataManifest->TowerDataTemplates) check(*tower);
}

// A copied record easily keeps one of these fields.
TEST(AuthoredContentTest, UnitsAndTowersHaveTheirOwnNamesPortraitsAndTokens) {
  Content::SetFolder("content");
  const auto units = New<UnitManager>();
  const auto buildings = New<BuildingManager>();
  std::set<std::pair<std::string, std::string>> used;
  const auto check = [&](const std::string& a_owner, const std::map<std::string, std::string>& a_fields) {
    for (const auto& [field, value] : a_fields) {
      const bool isNew = used.emplace(field, value).second;
      EXPECT_TRUE(value.empty() || isNew) << a_owner << " has the " << field << " of another record: " << value;
    }
  };
  for (const Ref<UnitTemplate>& unit : units->Manifest->UnitTemplates) {
    check(unit->DebugName, {{"m_displayName", unit->DisplayNameKey()},
                            {"m_numUnitText", unit->NumUnitText()->SectionKey()},
                            {"m_spriteTID", std::to_string(unit->GetIcon())},
                            {"InspectionSpriteTID", std::to_string(unit->GetInspectionIcon())},
                            {"m_tokenResourceID", unit->TokenResourceID()}});
  }
  for (const Ref<TowerDataTemplate>& tower : buildings->m_towerdataManifest->TowerDataTemplates) {
    check(tower->DebugName, {{"DisplayName", tower->DisplayNameKey()},
                             {"InspectionSpriteTID", std::to_string(tower->GetInspectionIcon())},
                             {"m_tokenResourceID", tower->TokenResourceID()}});
  }
}

// The town editor counts the copies of a building by its identifier.
TEST(AuthoredContentTest, HousesWithLimitHaveTheirOwnIdentifier) {
  Content::SetFolder("content");
  const auto buildings = New<BuildingManager>();
  const auto levels = New<TownDataManager>();
  std::map<std::string, int> uses;
  for (const Ref<BuildingTemplate>& building : buildings->Manifest->BuildingTemplates) ++uses[building->Identifier()];
  for (const int32_t id : levels->GetAllFodder()) {
    const Ref<BuildingTemplate> house = buildings->FindBuilding(id);
    ASSERT_TRUE(house) << id;
    EXPECT_TRUE(house->m_maxCopies < 0 || uses[house->Identifier()] == 1)
        << house->DebugName << " needs an m_buildingIdentifier that no other building has.";
  }
}

// The local server reads some of these files only when a player needs them, and ignores misspelt names in them.
TEST(AuthoredContentTest, FilesOfLocalServerAreValid) {
  std::set<std::string> words;
  ReadCode({"server", "src/store"}, [&](const std::string& a_code) {
    constexpr const char* c_letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    for (size_t start = 0, end = 0; (start = a_code.find_first_of(c_letters, end)) != a_code.npos;) {
      end = std::min(a_code.find_first_not_of(c_letters, start), a_code.size());
      words.emplace(a_code, start, end - start);
    }
  });
  std::string file;
  const std::function<void(const Json&)> check = [&](const Json& a_json) {
    for (const Json& item : a_json.IsArray() ? a_json.Items() : std::span<const Json>()) check(item);
    for (const JsonMember& member : a_json.IsObject() ? a_json.Members() : std::span<const JsonMember>()) {
      EXPECT_TRUE(words.contains(member.name)) << file << ": the server does not read \"" << member.name << '"';
      check(member.value);
    }
  };
  for (const auto& entry : std::filesystem::directory_iterator("content/server")) {
    file = entry.path();
    try {
      check(Json::Parse(Files::Read(file)));
    } catch (const std::exception& error) {
      ADD_FAILURE() << file << ": " << error.what();
    }
  }
}

// Unknown items are missing in the shop, and a letter with an unknown gift is never displayed.
TEST(AuthoredContentTest, ShopAndLettersOfLocalServerContainExistingItems) {
  std::set<std::string> goods, items;
  const Json factory = ReadContent("resources/ItemFactory.data"), catalog = ReadContent("server/Catalog.json");
  for (const Json& creator : factory["m_creatorList"].Items()) goods.insert(creator["Name"].AsText().value_or(""));
  const Json letters = ReadContent("server/Letters.json");
  for (const Json& letter : letters["letters"].Items()) {
    const std::string gift = letter["gift"]["itemId"].AsText().value_or("");
    EXPECT_TRUE(goods.contains(gift)) << "Letters.json: day " << letter["day"].ToText() << " gives " << gift;
  }
  for (const Json& item : catalog["bundles"].Items()) {
    const std::string sku = item["sku"].AsText().value_or("");
    items.insert(sku);
    const std::string image = item["image"].AsText().value_or("");
    EXPECT_TRUE(image.empty() || Files::Exists("content/resources/Icons/" + image + ".png")) << sku << ": " << image;
    std::string amount = item["description"].AsText().value_or("");
    std::erase(amount, ',');
    const bool isAmount = !amount.empty() && amount.find_first_not_of("0123456789") == amount.npos;
    EXPECT_TRUE(!isAmount || amount == item["products"][0]["quantity"].ToText()) << sku << " promises " << amount;
  }
  for (const Json& category : catalog["categories"].Items()) {
    for (const Json& sku : category["skus"].Items()) {
      EXPECT_TRUE(items.contains(sku.AsText().value_or(""))) << "Catalog.json: there is no item " << sku.ToText();
    }
  }
}

// Calls a_check with each list in the manifests and its name.
static void CheckLists(const std::function<void(const std::string&, const Json&)>& a_check) {
  const std::function<void(const std::string&, const Json&)> visit = [&](const std::string& a_name,
                                                                         const Json& a_json) {
    if (a_json.IsArray()) {
      a_check(a_name, a_json);
      for (const Json& item : a_json.Items()) visit(a_name, item);
    } else if (a_json.IsObject()) {
      for (const JsonMember& member : a_json.Members()) visit(member.name, member.value);
    }
  };
  for (const auto& entry : std::filesystem::directory_iterator("content/resources/Manifests")) {
    visit("", Json::Parse(Files::Read(entry.path())));
  }
}

// The lists contain a value for each level. An additional digit makes a value at least ten times as large.
TEST(AuthoredContentTest, CostsAndRewardsGrowSteadily) {
  const std::set<std::string> names = {"HealthProgression",      "m_costValues",          "m_currencyCostToLevel",
                                       "m_forcedResetCost",      "m_healthAtLevel",       "m_libraryResetCost",
                                       "m_refundAmount",         "m_rewardTokensToLevel", "m_starsReward",
                                       "m_townExperienceReward", "m_upgradeCost"};
  int count = 0;
  CheckLists([&](const std::string& a_name, const Json& a_list) {
    if (!names.contains(a_name)) return;
    ++count;
    for (size_t i = 1; i < a_list.Items().size(); ++i) {
      const double before = a_list[i - 1].AsNumber().value_or(0), after = a_list[i].AsNumber().value_or(0);
      EXPECT_TRUE(after >= before && (before == 0 || after < before * 10)) << a_name << ": " << a_list.ToText();
    }
  });
  EXPECT_GT(count, 50);
}

// Without a price, the game would give something away.
TEST(AuthoredContentTest, EachRecordHasAPriceIfOthersInItsListHave) {
  CheckLists([](const std::string& a_list, const Json& a_records) {
    std::set<std::string> prices;
    for (const Json& record : a_records.Items()) {
      for (const JsonMember& member : record.IsObject() ? record.Members() : std::span<const JsonMember>()) {
        const bool isPrice = member.name.find("Cost") != std::string::npos || member.name == "m_costModifier";
        if (isPrice || member.name.find("Price") != std::string::npos) prices.insert(member.name);
      }
    }
    for (const std::string& price : prices) {
      for (const Json& record : a_records.Items()) {
        EXPECT_TRUE(record.Find(price)) << a_list << " without " << price << ": " << record.ToText().substr(0, 200);
      }
    }
  });
}

// Players who lack gold or dust can pay with gems instead. Finds rates with a digit too many.
TEST(AuthoredContentTest, MissingResourcesCostAboutAsMuchAsInShop) {
  const Json catalog = ReadContent("server/Catalog.json"), rates = ReadManifest("PayThroughManifestContainer");
  const std::map<std::string, std::string> goods = {{"GOLD", "QV-QS-BASIC-1"}, {"DUST", "QV-QS-BASIC-2"}};
  size_t found = 0;
  for (const Json& rate : rates["m_paythroughTemplates"].Items()) {
    const std::string resource = rate["m_primaryResourceType"].AsText().value_or("");
    if (!goods.contains(resource)) continue;
    ++found;
    std::set<double> prices;
    for (const Json& item : catalog["bundles"].Items()) {
      const Json& product = item["products"][0];
      if (item["products"].Items().size() != 1 || product["itemId"].AsText() != goods.at(resource)) continue;
      prices.insert(item["sale"].AsNumber().value_or(0) / product["quantity"].AsNumber().value_or(1));
    }
    ASSERT_FALSE(prices.empty()) << resource;
    const double price = rate["m_costModifier"].AsNumber().value_or(0);
    EXPECT_TRUE(price > *prices.begin() / 5 && price < *prices.rbegin() * 5) << price << " gems for one " << resource;
  }
  EXPECT_EQ(found, goods.size());
}

// The game cannot open a screen, or show an icon, whose id is missing here.
TEST(AuthoredContentTest, SettingsContainIdsOfAllScreensAndIcons) {
  Content::SetFolder("content");
  int count = 0;
  for (const char* name : {"CrystalLooks", "GameData", "Meteors", "Ranks", "Screens", "TokenLooks"}) {
    const auto settings = Content::Load<DataAsset>(std::string("Settings/") + name);
    ASSERT_TRUE(settings) << name;
    for (const FieldInfo* field : settings->Type().AllFields()) {
      if (!field->Name().ends_with("TID") || field->Name() == "m_tid") continue;
      ++count;
      EXPECT_GT(field->Get(settings.Get()).To<int32_t>(), 0) << name << ".data: " << field->Name();
    }
  }
  EXPECT_GT(count, 50);
}

// Calls a_check with each member of all objects in the JSON.
static void CheckMembers(const Json& a_json, const std::function<void(const JsonMember&)>& a_check) {
  for (const Json& item : a_json.IsArray() ? a_json.Items() : std::span<const Json>()) CheckMembers(item, a_check);
  for (const JsonMember& member : a_json.IsObject() ? a_json.Members() : std::span<const JsonMember>()) {
    a_check(member);
    CheckMembers(member.value, a_check);
  }
}

// The classes allow more kinds of missions and rewards than the game supports.
TEST(AuthoredContentTest, MissionsAndRewardsHaveNoKindsWithoutEffect) {
  const std::string neverCounted =
      " ReqGainedNewCitizen ReqGainedNewTower ReqMissionAcceptCloseFriendInvite ReqMissionAcceptFriendInvite "
      "ReqMissionCollectCloseFriendReward ReqMissionGoldTransactionType ReqMissionSendCloseFriendInvite "
      "ReqMissionSendFriendInvite ReqMissionTPTransactionType ReqPurchasedItems ReqUpgradeCrystal "
      "ReqUseRandomFactionUnit ResIncrementProgressByBuildingsDestroyed ResIncrementProgressByCrystalLevelChange "
      "ResIncrementProgressByPvPRankChange ";
  // The client reports a complete mission to the server, but not its progress.
  const std::string countedByClient =
      " ReqAcquireMeteorsFromFactionRegion ReqBuyToken ReqCardRequested ReqCleanseUnit ReqCombatActivity "
      "ReqConnectToFacebook ReqEventFactionTowersDestroyed ReqJoinGuild ReqMissionTutorialComplete "
      "ReqMissionUnitAcquired ReqPlayerHasDonatedMaxTokens ReqRequestFactionTokens ReqRequestFactionTowerTokens "
      "ReqRequestFactionUnitTokens ReqRequestTokens ReqTestDefenses ReqTowersUsedForDefenseReward "
      "ReqUpgradeCrystalLevel ReqUseFactionUnitsInEventMap ReqUseFactionUnitsInMeteorMap ReqUseFactionUnitsInPVP "
      "ReqUseUnitInMeteorMap ReqUseUnitInPVP ReqWatchReplay ReqWonDefense ResAcquireMeteorsFactionRegion "
      "ResDestroyFactionTowers ResIncrementProgressByBuildingAppearanceSwaps ResTowersUsedForDefenseReward "
      "ResUseFactionUnitsEventMap ResUseFactionUnitsMeteorMap ResUseFactionUnitsPVP ResUseRandomFactionUnit ";
  const std::string countedInMissions =
      " ReqCrystalGained ReqCrystalSold ReqMissionMeteorsCollected ReqRarityEquip ReqUpgradeCitizen "
      "ReqUpgradeCitizenLevel ReqUpgradeDefenseTower ReqUpgradeTower ResIncrementProgressByCitizenLevelChange "
      "ResIncrementProgressByDefenseFrags ResIncrementProgressByDefenseTowerLevelChange "
      "ResIncrementProgressByEnergySpent ResIncrementProgressByMeteorsCollected ResMatchProgressToLibraryCount ";
  const std::string lost =
      " ResAddActiveEventCurrency ResAddCrate ResAddCreature ResAddExperience ResAddRandomDefenseRewardTokens "
      "ResAddRandomRewardTokens ResAddSafe ";
  const std::string neverSent =
      " CloseFriendAchievedMedal CloseFriendInviteAccepted DonationRequestComplete FriendRequestReceived "
      "GuildRequestApproved GuildRequestReceived GuildSafeNextTier ";
  struct Unsupported {
    const char* manifest;
    const char* member;
    std::string values;
    const char* reason;
  };
  const Unsupported all[] = {
      {"LootManifestContainer", "type", lost, "Safes give nothing for it, or show an empty card."},
      {"MissionManifestContainer", "m_rewardType", " Food ", "No screen shows food."},
      {"MissionManifestContainer", "type", neverCounted, "The mission cannot be completed."},
      {"QorvEventManifestContainer", "m_controllerType", " MISSIONEVENT ", "The event never begins."},
      {"QorvEventManifestContainer", "m_type", " POICompleted PvpBand ", "The market demands a town level instead."},
      {"QorvPushNotificationsDataContainer", "m_notifType", neverSent, "Nothing sends this notification."},
      {"QuestManifestContainer", "RewardType", " CRATE GOLD TP XP ", "Players only get a SAFE."},
      {"RewardCycleManifestContainer", "IDType", " LOOT ", "Players only get a SAFE."},
      {"RewardProgressBarManifestContainer", "type", neverCounted + countedByClient + countedInMissions,
       "Live events do not count it."},
  };
  const auto isIn = [](const std::string& a_values, const JsonMember& a_member) {
    return a_values.find(' ' + a_member.value.AsText().value_or("") + ' ') != std::string::npos;
  };
  for (const Unsupported& kind : all) {
    CheckMembers(ReadManifest(kind.manifest), [&](const JsonMember& a_member) {
      EXPECT_FALSE(a_member.name == kind.member && isIn(kind.values, a_member))
          << kind.manifest << ": " << a_member.value.ToText() << " is not supported. " << kind.reason;
    });
  }
  const Json missions = ReadManifest("MissionManifestContainer");
  for (const Json& mission : missions["MissionTemplates"].Items()) {
    CheckMembers(mission["m_results"], [&](const JsonMember& a_member) {
      const bool isLost = a_member.name == "type" && isIn(countedByClient, a_member) && mission["m_goal"].AsInt() != 1;
      EXPECT_FALSE(isLost) << "Mission " << mission["m_templateID"].ToText() << ": " << a_member.value.ToText()
                           << " requires the goal 1. Higher progress would be lost at the next start.";
    });
  }
}

// Players who do not open the safe of their guild, or collect the rewards of a live event, get them by letter. Letters
// can only contain items.
TEST(AuthoredContentTest, SafesThatLettersContainAreItems) {
  std::set<std::string> items;
  const Json factory = ReadContent("resources/ItemFactory.data");
  for (const Json& creator : factory["m_creatorList"].Items()) items.insert(creator["Name"].AsText().value_or(""));
  const auto check = [&](const char* a_manifest, const Json& a_safe) {
    const std::string name = "Safe" + a_safe.ToText();
    EXPECT_TRUE(items.contains(name)) << a_manifest << ": ItemFactory.data needs " << name
                                      << ", or players who do not collect it in time may lose it.";
  };
  for (const char* manifest :
       {"GuildSafeManifestContainer", "QorvEventManifestContainer", "RewardProgressBarManifestContainer"}) {
    CheckMembers(ReadManifest(manifest), [&](const JsonMember& a_member) {
      if (a_member.name == "m_safeID") check(manifest, a_member.value);
      if (a_member.name == "m_rewardIDs") {
        for (const Json& safe : a_member.value.Items()) check(manifest, safe);
      }
      // The rest of the event's currency is exchanged for the cheapest goods.
      if (a_member.name == "Items" && !a_member.value.Items().empty()) {
        const auto cost = [](const Json& a_item) { return a_item["Cost"].AsInt().value_or(0); };
        check(manifest, (*std::ranges::min_element(a_member.value.Items(), {}, cost))["SafeID"]);
      }
    });
  }
}

// New players get the achievements in New.json, existing ones at their next start.
TEST(AuthoredContentTest, PlayersGetAllAchievements) {
  std::map<int32_t, std::string> given;
  const Json player = ReadContent("players/New.json");
  for (const Json& group : player["Obj"]["Challenges"]["m_playerMissionData"]["m_missionGroups"].Items()) {
    Json missions = Json::Array();
    for (const Json& mission : group["SUB"].Items()) missions.Add(mission["TID"]);
    given[group["TID"].AsInt().value_or(0)] = missions.ToText();
  }
  const Json manifest = ReadManifest("MissionManifestContainer");
  for (const Json& group : manifest["MissionGroupTemplates"].Items()) {
    if (group["m_tag"].AsText() == "Daily") continue;
    const int32_t id = group["m_templateID"].AsInt().value_or(0);
    EXPECT_EQ(given[id], group["m_missionIDs"].ToText()) << "players/New.json: m_missionGroups, " << id;
    EXPECT_EQ(group["m_rewardType"].AsText(), "None") << id << ": only its missions can be collected.";
  }
}

// Live events and the local server's plan and catalog for them are in separate files, which must match.
TEST(AuthoredContentTest, LocalServerContainsAllLiveEvents) {
  const auto texts = [](const Json& a_list, const char* a_field) {
    std::set<std::string> found;
    for (const Json& item : a_list.Items()) found.insert((*a_field ? item[a_field] : item).AsText().value_or(""));
    return found;
  };
  const Json plan = ReadContent("server/Events.json"), catalog = ReadContent("server/Catalog.json");
  const auto planned = texts(plan["calendar"], "event");
  const Json events = ReadManifest("QorvEventManifestContainer");
  for (const Json& controller : events["m_worldEventLifetimeControllers"]["m_lifetimeControllerTempates"].Items()) {
    for (const Json& map : controller["m_worldEventMap"].Items()) {
      for (const std::string& name : texts(map["m_entries"], "m_data")) EXPECT_TRUE(planned.contains(name)) << name;
    }
  }
  for (const Json& event : events["m_eventTemplates"].Items()) {
    const auto parts = event["m_components"].Items();
    for (size_t i = 1; i < parts.size(); ++i) {
      const std::string type = parts[i]["m_componentType"].AsText().value_or("");
      EXPECT_TRUE(type != "Map" && type != "Leaderboard")
          << event["DebugName"].ToText() << ": the screen only shows a " << type << " that is the first component.";
    }
  }
  const auto people = texts(ReadContent("server/Neighbours.json")["people"], "name");
  for (const std::string& name : texts(plan["raiders"], "")) EXPECT_TRUE(people.contains(name)) << name;

  std::set<std::string> products;
  for (const Json& bundle : catalog["bundles"].Items()) products.merge(texts(bundle["products"], "itemId"));
  const auto bundles = texts(catalog["bundles"], "sku");
  const Json boosters = ReadManifest("QorvEventBoosterManifestContainer");
  for (const std::string& sku : texts(boosters["EventBoosters"], "m_bundleSKU"))
    EXPECT_TRUE(bundles.contains(sku)) << sku;
  for (const std::string& sku : texts(boosters["EventBoosters"], "m_productSKU"))
    EXPECT_TRUE(products.contains(sku)) << sku;
}

}  // namespace
}  // namespace qorv
