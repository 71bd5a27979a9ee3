#include "driver/game/Records.h"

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

// --- Serializing the player ---

template <class T>
static Json Write(const T& a_value) {
  return ToJson(a_value, SerializerBridge::JsonSettings());
}

// Sorts the ids, because their order does not matter.
static Json WriteSet(std::vector<int32_t> a_ids) {
  std::ranges::sort(a_ids);
  return Write(a_ids);
}

// Returns the exhausted units by kind, without expired entries.
static Json ExhaustedUnitsOf(const PlayerExhaustionData* a_data) {
  Json kinds = Json::Object();
  for (const int32_t id : a_data ? a_data->GetAllCurrentExhaustionIDs() : std::vector<int32_t>()) {
    kinds.Set(std::to_string(id), WriteSet(a_data->TryGetExhaustionData(id)->GetAllExhaustedIDs()));
  }
  return kinds;
}

Json Records::Of(const PlayerData& a_player) {
  Json record = Write(a_player);
  record.Set("PlayerExhaustionData", ExhaustedUnitsOf(a_player.PlayerExhaustionData.Get()));
  record.Find("Info")->Set("m_viewedAchievements", WriteSet(a_player.Info->ViewedAchievements));
  Json& challenges = *record.Find("Challenges");
  challenges.Set("m_completedQuests", WriteSet(a_player.Challenges->m_completedQuests));
  challenges.Set("m_completedTutorials", WriteSet(a_player.Challenges->m_completedTutorials));
  return record;
}

// --- Comparing two records ---

namespace {

constexpr std::array c_mayDiffer = {
    "/Analytics",  // counts of the session
    "/IsNew",      // set by the server only; the same applies to the next two
    "/SystemStatus",
    "/Info/SavedDateTime",
    "/Town/MaxTownWalls",      // not used when a record is loaded
    "/Info/ViewedMail",        // not sent to the server
    "/Info/m_lastAccessTime",  // set by the server only; the same applies to the next one
    "/Info/TokenGiftingData/m_totalTokensGifted",
    "/PvP/Shared",  // changed by attacks of other players; the client is updated with the reports
    "/Challenges/m_playerMissionData/m_missionGroups/16",  // counts units killed by the defence, which the client
                                                           // learns from the reports
    // Stored when the player sees the newspaper. The server may already include an attack that the client does not.
    "/PvP/m_previousAttackStarAvg",
    "/PvP/m_previousDefenseStarAvg",
    "/PvP/m_previousTotalELO",
};

class Comparison {
 public:
  void Compare(const std::string& a_path, const Json& a_server, const Json& a_client) {
    if (a_server == a_client || (IsDefault(a_server) && IsDefault(a_client)) || MayDiffer(a_path, a_server, a_client)) {
      return;
    }
    if (IsSameTime(a_server, a_client)) return;
    if (a_server.IsObject() && a_client.IsObject()) return CompareMembers(a_path, a_server, a_client);
    if (a_server.IsArray() && a_client.IsArray()) return CompareItems(a_path, a_server, a_client);
    differences.push_back(fmt::format("{}: {} instead of {}", a_path, a_client.ToText(), a_server.ToText()));
  }

  std::vector<std::string> differences;

 private:
  static bool MayDiffer(const std::string& a_path, const Json& a_server, const Json& a_client) {
    // The client unlocks a point as soon as its conditions are met, the server with the first fight there. Until then,
    // the server's record may not contain the point.
    const bool isPoint = a_path.find("/POI/") != a_path.npos;
    if (isPoint && a_server.IsNull() && a_client.IsObject()) {
      return std::ranges::all_of(a_client.Members(), [&](const JsonMember& a_member) {
        return a_member.name == "TID" || IsDefault(a_member.value) ||
               MayDiffer(a_path + "/" + a_member.name, Json(), a_member.value);
      });
    }
    if (isPoint && a_path.ends_with("/FLG")) {
      auto mayDiffer = int32_t(MapPOIData::POIFlags::Unlocked);
      // The server marks a point as seen in all instances of an event, the client only in the visible one.
      if (a_path.starts_with("/QorvEventData/")) mayDiffer |= int32_t(MapPOIData::POIFlags::RegionPeriodicPOIViewed);
      return (a_server.AsInt().value_or(0) | mayDiffer) == (a_client.AsInt().value_or(0) | mayDiffer);
    }
    // The client chooses a unit's next quest at each start, the server after a completed quest.
    if (a_path.ends_with("/QST")) return IsDefault(a_server);
    // If an action reaches the server more than an hour late, the server uses the time one hour before its arrival.
    if (a_path.ends_with("/UnlockTimer/m_startTime")) return a_server.AsNumber() > a_client.AsNumber();
    // An officer has accepted the player, and the message has not arrived yet.
    if (a_path == "/m_clientGuildData/CurrentGuildID" || a_path == "/m_clientGuildData/m_guildJoinTime") {
      return IsDefault(a_client);
    }
    // The client marks bought items as new until it has shown them.
    if (a_path.ends_with("/m_isNew")) return true;
    return std::ranges::count(c_mayDiffer, a_path) > 0;
  }

  // Returns true for default values, which one of the records may omit.
  static bool IsDefault(const Json& a_value) {
    if (a_value.IsObject()) {
      return std::ranges::all_of(a_value.Members(), [](const JsonMember& a_member) {
        return a_member.name == "TID" || IsDefault(a_member.value);
      });
    }
    if (a_value.IsArray()) return a_value.Items().empty();
    return a_value.IsText() ? a_value.AsText()->empty() : a_value.AsNumber().value_or(0) <= 0;
  }

  // Returns true if the times differ only by the offset between the two clocks.
  static bool IsSameTime(const Json& a_server, const Json& a_client) {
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

  // Returns a text that identifies an item within its list; if it is empty, items are compared by index.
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

std::vector<std::string> Records::Differences(const Json& a_record) {
  QSJsonReader reader(a_record.ToText());
  const auto server = New<PlayerData>(reader);
  Json client = Of(*PlayerData::Current());
  // Once the guild service has answered, its data replaces that of the player's record.
  if (const auto* guilds = QorvGuildManager::Instance())
    client.Set("m_clientGuildData", Write(Ref(guilds->PlayerGuildData())));
  Comparison comparison;
  comparison.Compare("", Of(*server), client);
  return comparison.differences;
}

}  // namespace qorv
