#include "Records.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/json/JsonRecords.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

// --- What is stored ---

template <class T>
static Json Write(const T& a_value) {
  return ToJson(a_value, SerializerBridge::JsonSettings());
}

// The order in which they came means nothing.
static Json WriteSet(std::vector<int32_t> a_ids) {
  std::ranges::sort(a_ids);
  return Write(a_ids);
}

static Json OfInfo(const PlayerInfoData& a_info) {
  return Json::Object({{"m_locksmith", Write(a_info.Locksmith)},
                       {"m_locksmithFullRewardData", Write(a_info.SlotsFullRewardData)},
                       {"TokenGiftingData", Write(a_info.TokenGiftingData)},
                       {"m_purchaseStorage", Write(a_info.PurchaseStorage)},
                       {"m_offerPurchaseData", Write(a_info.OfferPurchaseData)},
                       {"ResourceAmount", Write(a_info.Resources)},
                       {"Army", Write(a_info.Army)},
                       {"CrystalInventory", Write(a_info.CrystalInventory)},
                       {"ViewedMail", Write(a_info.ViewedMail)},
                       {"m_viewedDMOffers", Write(a_info.ViewedDMOffers)},
                       {"m_viewedAchievements", WriteSet(a_info.ViewedAchievements)},
                       {"m_pnFilters", Write(a_info.PNFilters)},
                       {"m_canRequestPN", a_info.CanRequestPN},
                       {"m_requestedPN", a_info.RequestedPN},
                       {"m_PNEnabled", a_info.PNEnabled},
                       {"m_convertPNData", a_info.ConvertPNData},
                       {"m_showUnitRecommendations", a_info.ShowUnitRecommendations},
                       {"m_useSmartFilter", a_info.UseSmartFilter},
                       {"m_flashGuildButton", a_info.FlashGuildButton},
                       {"HasRenamedTown", a_info.HasRenamedTown},
                       {"m_externalMessageDownloads", a_info.ExternalMessageDownloads},
                       {"ActiveChatChannel", a_info.ActiveChatChannel},
                       {"m_lastReceivedServerPNTime", Write(a_info.LastReceivedServerPN)},
                       {"m_lastAccessTime", Write(a_info.LastAccessTime)},
                       {"m_guildSafeAlertLastSeenTime", Write(a_info.GuildSafeAlertLastSeen())},
                       {"m_newspaperLastSeenTime", Write(a_info.NewspaperLastSeen())},
                       {"m_lastMoveModeLevelSeen", a_info.LastMoveModeLevelSeen()},
                       {"m_surveyMapsCompleted", a_info.SurveyMapsCompleted()}});
}

static Json OfChallenges(const ChallengeData& a_data) {
  return Json::Object({{"m_completedQuests", WriteSet(a_data.m_completedQuests)},
                       {"m_completedTutorials", WriteSet(a_data.m_completedTutorials)},
                       {"m_moveModeTutorialComplete", a_data.MoveModeTutorialComplete()},
                       {"m_crystalAccessGranted", a_data.CrystalAccessGranted()},
                       {"m_limitedTimePOIData", Write(a_data.m_limitedTimePOIData)},
                       {"m_playerMissionData", Write(a_data.m_playerMissionData)},
                       {"m_currentDailyRegionIndex", a_data.m_currentDailyRegionIndex},
                       {"m_convertedDailyMissions", a_data.m_convertedDailyMissions}});
}

// Who is tired, by kind. A record whose time is over counts no more.
static Json OfExhaustion(const PlayerExhaustionData* a_data) {
  Json kinds = Json::Object();
  for (const int32_t id : a_data ? a_data->GetAllCurrentExhaustionIDs() : std::vector<int32_t>()) {
    kinds.Set(std::to_string(id), WriteSet(a_data->TryGetExhaustionData(id)->GetAllExhaustedIDs()));
  }
  return kinds;
}

Json Records::Of(const PlayerData& a_player) {
  return Json::Object({{"Town", Write(a_player.Town)},
                       {"MapData", Write(a_player.MapData)},
                       {"Challenges", OfChallenges(*a_player.Challenges)},
                       {"PvP", Write(a_player.PvP)},
                       {"Info", OfInfo(*a_player.Info)},
                       {"PlayerExhaustionData", OfExhaustion(a_player.PlayerExhaustionData.Get())},
                       {"QorvEventData", Write(a_player.QorvEventData)},
                       {"CostTableData", Write(a_player.CostTableData)},
                       {"DustStoreData", Write(a_player.DustStoreData)},
                       {"m_clientGuildData", Write(a_player.ClientGuildData)}});
}

// --- How two differ ---

namespace {

constexpr std::array c_mayDiffer = {
    "/Town/MaxTownWalls",      // no record is read with it
    "/Info/ViewedMail",        // nobody is told of it
    "/Info/m_lastAccessTime",  // the server's own, like the next one
    "/Info/TokenGiftingData/m_totalTokensGifted",
    "/PvP/Shared",  // others attack meanwhile: the client learns of it with the reports
    "/Challenges/m_playerMissionData/m_missionGroups/16",  // so it does of whom the defence has killed
    // What the player has seen last, which the client fills in when it is shown.
    "/PvP/m_previousAttackStarAvg",
    "/PvP/m_previousDefenseStarAvg",
    "/PvP/m_previousTotalELO",
};

class Comparison {
 public:
  void Compare(const std::string& a_path, const Json& a_server, const Json& a_client) {
    if (a_server == a_client || (IsNothing(a_server) && IsNothing(a_client)) || MayDiffer(a_path, a_server, a_client)) {
      return;
    }
    if (IsSameMoment(a_server, a_client)) return;
    if (a_server.IsObject() && a_client.IsObject()) return CompareMembers(a_path, a_server, a_client);
    if (a_server.IsArray() && a_client.IsArray()) return CompareItems(a_path, a_server, a_client);
    faults.push_back(fmt::format("{}: {} in place of {}", a_path, a_client.ToText(), a_server.ToText()));
  }

  std::vector<std::string> faults;

 private:
  static bool MayDiffer(const std::string& a_path, const Json& a_server, const Json& a_client) {
    // The client opens a point once nothing speaks against it, the server with the first fight there.
    if (a_path.find("/POI/") != a_path.npos && a_path.ends_with("/FLG")) {
      constexpr auto c_open = int32_t(MapPOIData::POIFlags::Unlocked);
      return (a_server.AsInt().value_or(0) | c_open) == (a_client.AsInt().value_or(0) | c_open);
    }
    // The client chooses a unit's next quest at each start; the server once one was done.
    if (a_path.ends_with("/QST")) return IsNothing(a_server);
    // Goods that were bought are new to the client until it has shown them.
    if (a_path.ends_with("/m_isNew")) return true;
    return std::ranges::count(c_mayDiffer, a_path) > 0;
  }

  // What nobody has touched yet need not be there.
  static bool IsNothing(const Json& a_value) {
    if (a_value.IsObject()) {
      return std::ranges::all_of(a_value.Members(), [](const JsonMember& a_member) {
        return a_member.name == "TID" || IsNothing(a_member.value);
      });
    }
    if (a_value.IsArray()) return a_value.Items().empty();
    return a_value.IsText() ? a_value.AsText()->empty() : a_value.AsNumber().value_or(0) <= 0;
  }

  // The two clocks are some seconds apart.
  static bool IsSameMoment(const Json& a_server, const Json& a_client) {
    constexpr double c_first = 1e12, c_apart = 60e3;  // milliseconds
    const double server = a_server.AsNumber().value_or(0), client = a_client.AsNumber().value_or(0);
    return server > c_first && client > c_first && std::abs(server - client) < c_apart;
  }

  void CompareMembers(const std::string& a_path, const Json& a_server, const Json& a_client) {
    for (const JsonMember& member : a_server.Members()) {
      Compare(a_path + "/" + member.name, member.value, a_client[member.name]);
    }
    for (const JsonMember& member : a_client.Members()) {
      if (!a_server.Find(member.name)) Compare(a_path + "/" + member.name, Json(), member.value);
    }
  }

  // What tells an item of a list from the others; empty: its place does.
  static std::string IdOf(const Json& a_item) {
    std::string id;
    for (const char* name :
         {"BID", "TID", "m_templateId", "GMTActiveEndTime", "m_instanceIdentifier", "m_componentId"}) {
      if (const Json* part = a_item.Find(name)) id += (id.empty() ? "" : " ") + part->ToText();
    }
    return id;
  }
  static Json ById(const Json& a_list) {
    Json items = Json::Object();
    for (const Json& item : a_list.Items()) {
      const std::string id = IdOf(item);
      if (id.empty() || items.Find(id)) return {};
      items.Set(id, item);
    }
    return items;
  }
  void CompareItems(const std::string& a_path, const Json& a_server, const Json& a_client) {
    const Json server = ById(a_server), client = ById(a_client);
    if (!server.IsNull() && !client.IsNull()) return CompareMembers(a_path, server, client);
    for (size_t i = 0; i < std::max(a_server.Items().size(), a_client.Items().size()); ++i) {
      Compare(fmt::format("{}/{}", a_path, i), a_server[i], a_client[i]);
    }
  }
};

}  // namespace

std::vector<std::string> Records::Faults(const Json& a_record) {
  QSJsonReader reader(a_record.ToText());
  const auto server = New<PlayerData>(reader);
  Json client = Of(*PlayerData::Current());
  // The one that comes with the player's data counts no more once the guild service has answered.
  if (const auto* guilds = QorvGuildManager::Instance())
    client.Set("m_clientGuildData", Write(Ref(guilds->PlayerGuildData())));
  Comparison comparison;
  comparison.Compare("", Of(*server), client);
  return comparison.faults;
}

}  // namespace qorv
