#include "Records.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/json/JsonRecords.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/MapPOIData.h"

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

// Who is tired, by kind. A record whose time is over counts no more.
static Json OfExhaustion(const PlayerExhaustionData* a_data) {
  Json kinds = Json::Object();
  for (const int32_t id : a_data ? a_data->GetAllCurrentExhaustionIDs() : std::vector<int32_t>()) {
    kinds.Set(std::to_string(id), WriteSet(a_data->TryGetExhaustionData(id)->GetAllExhaustedIDs()));
  }
  return kinds;
}

Json Records::Of(const PlayerData& a_player) {
  Json record = Write(a_player);
  record.Set("PlayerExhaustionData", OfExhaustion(a_player.PlayerExhaustionData.Get()));
  record.Find("Info")->Set("m_viewedAchievements", WriteSet(a_player.Info->ViewedAchievements));
  Json& challenges = *record.Find("Challenges");
  challenges.Set("m_completedQuests", WriteSet(a_player.Challenges->m_completedQuests));
  challenges.Set("m_completedTutorials", WriteSet(a_player.Challenges->m_completedTutorials));
  return record;
}

// --- How two differ ---

namespace {

constexpr std::array c_mayDiffer = {
    "/Analytics",  // of one session
    "/IsNew",      // the server's own, like the next two
    "/SystemStatus",
    "/Info/SavedDateTime",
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
      auto mayDiffer = int32_t(MapPOIData::POIFlags::Unlocked);
      // The server marks a point as seen in all runs of an event, the client in the one that it shows.
      if (a_path.starts_with("/QorvEventData/")) mayDiffer |= int32_t(MapPOIData::POIFlags::RegionPeriodicPOIViewed);
      return (a_server.AsInt().value_or(0) | mayDiffer) == (a_client.AsInt().value_or(0) | mayDiffer);
    }
    // The client chooses a unit's next quest at each start; the server once one was done.
    if (a_path.ends_with("/QST")) return IsNothing(a_server);
    // An action that reaches the server later than after an hour counts from an hour before.
    if (a_path.ends_with("/UnlockTimer/m_startTime")) return a_server.AsNumber() > a_client.AsNumber();
    // An officer has let him in, and the letter that tells of it is on its way.
    if (a_path == "/m_clientGuildData/CurrentGuildID" || a_path == "/m_clientGuildData/m_guildJoinTime") {
      return IsNothing(a_client);
    }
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
