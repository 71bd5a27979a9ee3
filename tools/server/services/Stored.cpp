// What clients keep here (PersistService), and the boards of the best (ScoringService).
#include <algorithm>

#include "server/EventCalendar.h"
#include "server/GameServer.h"
#include "simulation/world/PvPData.h"

namespace qorv {
namespace {

// --- Objects ---

Json LoadObjects(ServerCall& a_call) {
  Json objects = Json::Array();
  const std::string object = a_call.Text("objectId");
  for (const DatabaseRow& row :
       a_call.server.State().Query("select record from objects where cid = ? and context = ? order by id",
                                   a_call.Text("cid"), a_call.Text("contextId"))) {
    const Json record = Json::Parse(row.Text("record"));
    if (object.empty() || record["objectId"].AsText() == object) objects.Add(record);
  }
  return Json::Object({{"result", objects}});
}

Json SaveObjects(ServerCall& a_call) {
  Json answers = Json::Array();
  const std::string now = std::to_string(static_cast<int64_t>(a_call.server.Milliseconds()));
  const Json data = a_call.Record("data");
  for (Json record : data["objects"].Items()) {
    const std::string context = record["contextId"].AsText().value_or("");
    const std::string id = record["objectId"].AsText().value_or("");
    record.Set("updateTime", now);
    a_call.server.State().Execute("insert or replace into objects values (?, ?, ?, ?)", a_call.Text("cid"), context, id,
                                  record.ToText());
    answers.Add(Json::Object({{"contextId", context}, {"objectId", id}, {"updateTime", now}}));
  }
  return Json::Object({{"result", answers}});
}

Json DeleteObjects(ServerCall& a_call) {
  const std::string object = a_call.Text("objectId");
  a_call.server.State().Execute("delete from objects where cid = ? and context = ? and (? = '' or id = ?)",
                                a_call.Text("cid"), a_call.Text("contextId"), object, object);
  return Json::Object();
}

// --- Boards ---

// "BandELOBoard03" is of one band alone; all others but those of events show everybody.
Json Board(ServerCall& a_call, const std::string& a_name) {
  if (EventCalendar::IsBoard(a_name)) return EventCalendar(a_call.server).Ranks(a_name);
  const std::string c_band = "BandELOBoard";
  std::vector<Player*> players = a_call.server.Players();
  const auto rating = [](Player* a_player) {
    return a_player->At("PvP", "Shared")["ELO"].AsInt().value_or(PvPData_Shared::c_startingELO);
  };
  const auto band = [](Player* a_player) { return a_player->At("PvP")["m_currentBandID"].AsInt().value_or(0); };
  if (a_name.starts_with(c_band)) {
    const int32_t wanted = std::atoi(a_name.substr(c_band.size()).c_str());
    std::erase_if(players, [&](Player* a_player) { return band(a_player) != wanted; });
  }
  std::ranges::stable_sort(players, std::greater(), rating);
  Json scores = Json::Array();
  for (Player* player : players) {
    Json score = a_call.server.Identity(*player);
    score.Set("score", rating(player));
    score.Set("rank", static_cast<int32_t>(scores.Items().size()) + 1);
    score.Set("total", static_cast<int32_t>(players.size()));
    score.Set("timestamp", std::to_string(static_cast<int64_t>(a_call.server.Milliseconds())));
    scores.Add(std::move(score));
  }
  return scores;
}

constexpr char c_always[] = "Eternal";

std::string TimeSlice(const ServerCall& a_call) {
  const std::string slice = a_call.Text("timeSlices");
  return slice.empty() ? c_always : slice;
}

Json GetRanking(ServerCall& a_call) {
  Json boards = Json::Object();
  const std::string names = a_call.Text("leaderboards") + ",";
  for (size_t begin = 0, end; (end = names.find(',', begin)) != std::string::npos; begin = end + 1) {
    const std::string name = names.substr(begin, end - begin);
    boards.Set(name, Json::Object({{TimeSlice(a_call), Board(a_call, name)}}));
  }
  return Json::Object({{"result", boards}});
}

Json GetPages(ServerCall& a_call) {
  const std::string name = a_call.Text("leaderboards");
  const Json pages = Json::Object({{"1", Board(a_call, name)}});
  return Json::Object({{"result", Json::Object({{name, Json::Object({{TimeSlice(a_call), pages}})}})}});
}

Json GetScores(ServerCall& a_call) {
  return Json::Object({{"ranks", Board(a_call, a_call.Text("leaderboard"))}});
}

Json GetFeatured(ServerCall& a_call) {
  const Json scores = Board(a_call, "GlobalELO");
  const Json board = Json::Object({{"leaderboard", scores}, {"playerScoreWithContext", scores}});
  return Json::Object({{"result", Json::Object({{"GlobalELO", Json::Object({{c_always, board}})}})}});
}

}  // namespace

void AddStoredCalls(GameServer::Calls& a_platform) {
  a_platform["PersistService/bulkSave"] = &SaveObjects;
  a_platform["PersistService/delete"] = &DeleteObjects;
  a_platform["PersistService/load"] = &LoadObjects;
  a_platform["ScoringService/getFeaturedLeaderboard"] = &GetFeatured;
  a_platform["ScoringService/getHighestScores"] = &GetScores;
  a_platform["ScoringService/getLeaderboardList"] = &GetPages;
  a_platform["ScoringService/getRandomPlayers"] = &GetScores;
  a_platform["ScoringService/getRanking"] = &GetRanking;
}

}  // namespace qorv
