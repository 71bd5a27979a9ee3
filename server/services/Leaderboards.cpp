// The leaderboards. Those of ratings, guilds and live events are calculated here; clients submit the scores of all
// others.
#include <algorithm>
#include <set>

#include "foundation/text/Numbers.h"
#include "server/EventCalendar.h"
#include "server/Guild.h"

namespace qorv {
namespace {

// The time slice under which results are returned if the client names none.
constexpr char c_always[] = "Eternal";

// A missing or unreadable number gives the default, so malformed input is not refused.
int64_t NumberIn(const ServerCall& a_call, const char* a_field, int64_t a_default) {
  int64_t number = 0;
  return TryParse(a_call.Text(a_field), number) ? number : a_default;
}

// --- Entries of a board, unsorted ---

// Returns the players of one rank band, or of all if it is negative. In that case, the upper half of a score contains
// the band.
Json PlayersOf(ServerCall& a_call, int32_t a_band) {
  Json scores = Json::Array();
  for (const Player* player : a_call.server.Players()) {
    // Needs 64 bits, because the shift by 32 below would overflow a 32-bit number.
    const int64_t band = player->Band();
    if (a_band >= 0 && band != a_band) continue;
    Json score = a_call.server.Identity(*player);
    // Over all bands, the band decides first and the rating second. Band 2 with a rating of 1500
    // gives 2 * 4294967296 + 1500 = 8589936092, which is above any rating in band 1.
    score.Set("score", (a_band < 0 ? band << 32 : 0) + player->Rating());
    scores.Add(std::move(score));
  }
  return scores;
}

// The value is named "score" as in the other lists, because Board sorts by that field.
Json Guilds(ServerCall& a_call) {
  Json scores = Json::Array();
  for (const Guild& guild : Guild::All(a_call.server)) {
    scores.Add(Json::Object({{"guildId", std::to_string(guild.id)},
                             {"guildName", guild.record["name"]},
                             {"bannerImageKey", guild.record["banner"]},
                             {"score", guild.Score(a_call.server)}}));
  }
  return scores;
}

// A name under which nothing was submitted gives an empty list and not an error. Scores whose
// player no longer exists are skipped.
Json Submitted(ServerCall& a_call, const std::string& a_name) {
  Json scores = Json::Array();
  for (const DatabaseRow& row : a_call.server.State().Query("select * from scores where board = ?", a_name)) {
    const Player* player = a_call.server.FindPlayer(row.Text("cid"));
    if (!player) continue;
    Json score = a_call.server.Identity(*player);
    score.Set("score", row.Integer("score"));
    score.Set("xp", row.Integer("experience"));
    scores.Add(std::move(score));
  }
  return scores;
}

// Keeps only the friends that the client asks for and the player himself, if it asks for any.
Json KeepFriends(ServerCall& a_call, Json a_scores) {
  const std::string providers = a_call.Text("includeRecommendedAuthenticators");
  const bool areFriends = a_call.Text("includeQVFriends") == "true";
  const bool areStrangers = a_call.Text("includeRecommendedEveryone") == "true";
  if (!areFriends && !areStrangers && providers.empty()) return a_scores;
  std::set<std::string> wanted = {a_call.Caller().handle};
  // Somebody whom the caller ignores is left out, whatever other relation the two have.
  for (const DatabaseRow& row :
       a_call.server.State().Query("select kind, whom from relations as known where who = ? and not exists (select 1 "
                                   "from relations where kind = 'ignored' and who = known.who and whom = known.whom)",
                                   a_call.Caller().handle)) {
    const std::string kind = row.Text("kind");
    // A kind such as "on abc" holds a provider after its first three characters. The commas on
    // both sides make only whole names match: "abc" is found in ",abc,xyz,", but "ab" is not.
    const bool isLinked =
        kind.starts_with("on ") && ("," + providers + ",").find("," + kind.substr(3) + ",") != std::string::npos;
    if (isLinked || (areFriends && kind == "friend") || (areStrangers && kind == "recommended")) {
      wanted.insert(row.Text("whom"));
    }
  }
  Json kept = Json::Array();
  for (const Json& score : a_scores.Items()) {
    if (wanted.contains(score["playerId"].AsText().value_or(""))) kept.Add(score);
  }
  return kept;
}

// Returns the sorted entries with their ranks.
Json Board(ServerCall& a_call, const std::string& a_name) {
  constexpr std::string_view c_band = "BandELOBoard";
  // Event boards return here, so neither the filter for friends nor the ranking below applies to
  // them.
  if (EventCalendar::IsBoard(a_name)) return EventCalendar(a_call.server).Ranks(a_name);
  Json found;
  if (a_name == "GlobalELO") {
    found = PlayersOf(a_call, -1);
  } else if (a_name.starts_with(c_band)) {
    // "BandELOBoard3" asks for band 3. A name without a number gives band 0.
    found = PlayersOf(a_call, std::atoi(a_name.substr(c_band.size()).c_str()));
  } else {
    found = a_name == "GuildLeaderboard" ? Guilds(a_call) : Submitted(a_call, a_name);
  }
  // Entries of guilds have no "playerId", so the filter would remove all of them.
  if (a_name != "GuildLeaderboard") found = KeepFriends(a_call, std::move(found));
  std::vector<Json> scores(found.Items().begin(), found.Items().end());
  // Equal scores stay in the order in which they were read, and still get different ranks below.
  std::ranges::stable_sort(scores, std::greater(), [](const Json& a_score) { return a_score["score"].AsInt64(); });
  const std::string now = std::to_string(static_cast<int64_t>(a_call.server.Milliseconds()));
  // Ranks and total are counted after filtering, so among friends they refer to the friends only.
  for (size_t i = 0; i < scores.size(); ++i) {
    scores[i].Set("rank", static_cast<int32_t>(i + 1));
    scores[i].Set("total", static_cast<int32_t>(scores.size()));
    scores[i].Set("timestamp", now);
  }
  return Json::Array(std::move(scores));
}

// --- Responses ---

std::string TimeSlice(const ServerCall& a_call) {
  // The slice only labels the result; it does not select scores by time.
  const std::string slice = a_call.Text("timeSlices");
  return slice.empty() ? c_always : slice;
}

Json GetRanking(ServerCall& a_call) {
  Json boards = Json::Object();
  // The added comma ends the last name, so that the loop finds it like the others: "A,B" becomes
  // "A,B,".
  const std::string names = a_call.Text("leaderboards") + ",";
  for (size_t begin = 0, end; (end = names.find(',', begin)) != std::string::npos; begin = end + 1) {
    const std::string name = names.substr(begin, end - begin);
    boards.Set(name, Json::Object({{TimeSlice(a_call), Board(a_call, name)}}));
  }
  return Json::Object({{"result", boards}});
}

// Returns a page of the board, and the entries around the player or his guild.
Json GetPages(ServerCall& a_call) {
  const std::string name = a_call.Text("leaderboards");
  const Json board = Board(a_call, name);
  const int64_t size = std::clamp<int64_t>(NumberIn(a_call, "pageSize", 10), 1, 1000);
  // Pages count from 1, so page 3 with a size of 10 starts at place 20. The limits keep the
  // product well within 64 bits.
  const int64_t first = (std::clamp<int64_t>(NumberIn(a_call, "page", 1), 1, INT32_MAX) - 1) * size;
  const int64_t around = NumberIn(a_call, "contextPadding", 5);
  const std::string guild = a_call.Text("objectId");
  // If the player or guild is not on the board, this value is so far from any place that an
  // ordinary padding reaches no entry. The distance is calculated in 64 bits and cannot overflow.
  int64_t own = INT32_MIN;
  for (size_t i = 0; i < board.Items().size(); ++i) {
    const bool isOwn =
        guild.empty() ? board[i]["playerId"].AsText() == a_call.Caller().handle : board[i]["guildId"].AsText() == guild;
    if (isOwn) own = static_cast<int64_t>(i);
  }
  Json shown = Json::Array();
  for (size_t i = 0; i < board.Items().size(); ++i) {
    const auto place = static_cast<int64_t>(i);
    // One condition covers both ranges, so an entry in both appears once. With page 1 of size 10,
    // own place 57 and a padding of 5, places 0 to 9 and 52 to 62 are shown.
    if ((place >= first && place < first + size) || std::abs(place - own) <= around) shown.Add(board[i]);
  }
  const Json pages = Json::Object({{"1", shown}});
  return Json::Object({{"result", Json::Object({{name, Json::Object({{TimeSlice(a_call), pages}})}})}});
}

template <bool IsRandom>
Json GetScores(ServerCall& a_call) {
  const Json board = Board(a_call, a_call.Text("leaderboard"));
  // The commas around the ids prevent partial matches, so excluding 12 does not exclude 1 or 2.
  const std::string excluded = "," + a_call.Text("excludePlayerIds") + "," + a_call.Text("excludeGuildIds") + ",";
  std::vector<Json> scores;
  for (const Json& score : board.Items()) {
    const int64_t value = score["score"].AsInt64().value_or(0);
    const std::string id = score["playerId"].AsText().value_or(score["guildId"].AsText().value_or(""));
    // Without a minimum, negative scores are left out.
    const bool fits = value >= NumberIn(a_call, "minValue", 0) && value <= NumberIn(a_call, "maxValue", INT64_MAX);
    if (fits && excluded.find("," + id + ",") == std::string::npos) scores.push_back(score);
  }
  // Shuffles by swapping each place, from the last one down, with a random place at or before it.
  // This must happen before the list is cut, or the random choice would come from the top scores
  // only.
  for (size_t i = scores.size(); IsRandom && i > 1; --i) std::swap(scores[i - 1], scores[a_call.server.Random() % i]);
  const int64_t most = NumberIn(a_call, "maxResults", 0);
  // A limit of 0, which is also the default, returns all entries. They keep the ranks they have on
  // the full board.
  if (most > 0 && scores.size() > static_cast<size_t>(most)) scores.resize(static_cast<size_t>(most));
  return Json::Object({{"ranks", Json::Array(std::move(scores))}});
}

// The same list serves as the board and as the player's context.
Json GetFeatured(ServerCall& a_call) {
  const Json scores = Board(a_call, "GlobalELO");
  const Json board = Json::Object({{"leaderboard", scores}, {"playerScoreWithContext", scores}});
  return Json::Object({{"result", Json::Object({{"GlobalELO", Json::Object({{c_always, board}})}})}});
}

// Only the best score is stored.
Json SubmitScore(ServerCall& a_call) {
  constexpr size_t c_longest = 50;
  const std::string board = a_call.Text("leaderboard");
  if (board.empty() || board.size() > c_longest) throw Refusal(100, "Invalid leaderboard name \"" + board + "\".");
  // The values follow the order of the table's columns. An equal or lower score changes nothing,
  // so the experience and time of the first best result remain.
  a_call.server.State().Execute(
      "insert into scores values (?, ?, ?, ?, ?) on conflict (board, cid) do update set score = excluded.score, "
      "experience = excluded.experience, time = excluded.time where excluded.score > score",
      board, a_call.Caller().cid, NumberIn(a_call, "score", 0), NumberIn(a_call, "experience", 0),
      NumberIn(a_call, "timestamp", 0));
  return Json::Object();
}

}  // namespace

void AddLeaderboardCalls(GameServer::Calls& a_platform) {
  a_platform["ScoringService/getFeaturedLeaderboard"] = &GetFeatured;
  // Both variants share one function; they differ only in the shuffle.
  a_platform["ScoringService/getHighestScores"] = &GetScores<false>;
  a_platform["ScoringService/getLeaderboardList"] = &GetPages;
  a_platform["ScoringService/getRandomPlayers"] = &GetScores<true>;
  a_platform["ScoringService/getRanking"] = &GetRanking;
  a_platform["ScoringService/submitScore"] = &SubmitScore;
}

}  // namespace qorv
