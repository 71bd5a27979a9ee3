// The chat: public channels, guild channels and private messages.
#include "foundation/text/Numbers.h"
#include "server/Guild.h"

namespace qorv {

// Times in a channel must increase, because clients request the lines after the last one that they know.
int64_t GameServer::AddChatMessage(const ChatMessage& a_message) {
  // Length of a channel's history including the line that is about to be inserted, which is why
  // the delete below works with `c_kept - 1`. Private messages have no channel and are not
  // trimmed.
  constexpr int64_t c_kept = 300;
  int64_t time = static_cast<int64_t>(Milliseconds());
  if (!a_message.channel.empty()) {
    const auto last =
        m_state.Query("select time from chat where channel = ? order by id desc limit 1", a_message.channel);
    // If the clock has not passed the newest line, the new one gets the next millisecond: with a
    // last time of 5000 and a clock at 4990 or 5000, it is stored with 5001. Otherwise a client
    // that asks for lines after 5000 would miss it.
    if (!last.empty()) time = std::max(time, last[0].Integer("time") + 1);
    // The offset of 299 finds the 300th newest line. It is removed with the older ones, so 299
    // remain and the insert makes 300. In a shorter channel the subquery yields null, the
    // comparison is not true and nothing is deleted.
    m_state.Execute(
        "delete from chat where channel = ? and id <= (select id from chat where channel = ? order by id desc limit 1 "
        "offset ?)",
        a_message.channel, a_message.channel, c_kept - 1);
  }
  m_state.Execute("insert into chat (channel, whom, author, text, is_system, time) values (?, ?, ?, ?, ?, ?)",
                  a_message.channel, a_message.receiver, a_message.author, a_message.text, a_message.isSystem, time);
  return m_state.LastInsertId();
}

// Clients choose the first channel with fewer than 50 users.
Json GameServer::PublicChannels() {
  // The counts are fixed. The first channel is reported as full with 50, so clients that follow
  // this rule pick English-2 with 49.
  return Json::Object({{"English-1", 50}, {"English-2", 49}, {"English-3", 7}});
}

namespace {

Json ListChannels(ServerCall& a_call) {
  Json guilds = Json::Array();
  // Zero counts as no guild and leaves the list of private channels empty.
  if (const int64_t guild = a_call.server.GuildOf(a_call.Caller())) {
    const std::string id = std::to_string(guild);
    // The name has to match the one that CheckChannel builds, such as Guild12 for guild 12, or
    // members would be refused in their own channel.
    guilds.Add(Json::Object({{"channel", "Guild" + id}, {"guildId", id}}));
  }
  const Json set = Json::Object({{"title", "English"},
                                 {"description", "English"},
                                 {"locale", Json::Array({"en", "en-US", "en-GB"})},
                                 {"channels", GameServer::PublicChannels()}});
  return Json::Object(
      {{"channels", Json::Array({set})}, {"ungroupedChannels", Json::Array()}, {"privateChannels", guilds}});
}

// Clients send times as text. A time of 0 lets the filter `time > ?` accept the whole stored
// history.
int64_t TimeIn(const ServerCall& a_call, const char* a_field) {
  int64_t time = 0;
  TryParse(a_call.Text(a_field), time);
  return time;
}

// Refuses access to the channels of other guilds.
void CheckChannel(ServerCall& a_call, const std::string& a_channel) {
  constexpr int32_t c_noMember = 2602;
  const bool isForOfficers = a_channel.starts_with("Officers");
  // Names without one of the two prefixes pass, including the empty name that stands for private
  // messages.
  if (!isForOfficers && !a_channel.starts_with("Guild")) return;
  std::optional<Guild> guild = Guild::Of(a_call.server, a_call.Caller().handle);
  // Compares the whole name, not just the prefix, so a member of guild 1 does not get into
  // Guild12.
  const bool isOwn = guild && a_channel == (isForOfficers ? "Officers" : "Guild") + std::to_string(guild->id);
  // The comparison relies on the order of the roles: those below Officer are refused.
  if (!isOwn || (isForOfficers && guild->RoleOf(a_call.Caller().handle) < Guild::Officer)) {
    throw Refusal(c_noMember, "The player has no access to channel " + a_channel + ".");
  }
}

// Returns the messages of a channel, the player's private messages, or both. Messages between players are hidden if one
// has blocked the other, except for token requests in a guild.
Json GetMessages(ServerCall& a_call) {
  CheckChannel(a_call, a_call.Text("chatChannel"));
  Json messages = Json::Array();
  const int32_t asked = a_call.Int("maxMessageCount");
  const std::string& self = a_call.Caller().handle;
  // The inner select takes the newest matching lines by descending id and the outer one restores
  // ascending order, so the limit drops the oldest lines. An empty channel name switches the
  // channel part off, and a request without tellLastSeenTime switches the private part off. The
  // arguments must keep the order of the question marks.
  for (const DatabaseRow& row : a_call.server.State().Query(
           "select * from (select * from chat where ((channel = ? and channel != '' and time > ?) or "
           "(? and channel = '' and (whom = ? or author = ?) and time > ?)) and (text like '$TokenRequest:%' or "
           "not exists (select 1 from relations where kind = 'blocked' and ((who = ? and relations.whom = author) or "
           "(who = author and relations.whom = ?)))) order by id desc limit ?) order by id",
           a_call.Text("chatChannel"), TimeIn(a_call, "channelLastSeenTime"), a_call.Has("tellLastSeenTime"), self,
           self, TimeIn(a_call, "tellLastSeenTime"), self, self, asked > 0 ? asked : 150)) {
    // If no player is found for the author, the message starts as an empty object and has no
    // identity fields.
    const Player* author = a_call.server.FindByHandle(row.Text("author"));
    Json message = author ? a_call.server.Identity(*author) : Json::Object();
    message.Set("message", row.Text("text"));
    message.Set("systemMessage", row.Text("is_system"));
    message.Set("status", "Approved");
    message.Set("channelName", row.Text("channel"));
    message.Set("createTime", std::to_string(row.Integer("time")));
    // Clients treat a message without an id as guild news.
    if (!row.Text("author").empty()) message.Set("externalMessageId", std::to_string(row.Integer("id")));
    messages.Add(std::move(message));
  }
  return Json::Object({{"messages", messages}});
}

Json PostMessage(ServerCall& a_call) {
  constexpr int32_t c_tooLong = 106;
  const std::string text = a_call.Text("messageToPost");
  // The size counts bytes. A character takes up to 4 bytes in UTF-8, so 200 characters fit in any
  // script; the refusal starts at 801 bytes.
  if (text.size() > 4 * 200) throw Refusal(c_tooLong, "The message is too long.");
  const std::string channel = a_call.Text("chatChannel");
  CheckChannel(a_call, channel);
  // RequirePlayer runs before the insert, so a refused receiver leaves no message behind. The
  // reply to a private message carries the receiver's identity, the reply to a channel message
  // just the id.
  Json reply =
      channel.empty() ? a_call.server.Identity(a_call.server.RequirePlayer(a_call.Text("playerId"))) : Json::Object();
  // Not the received text, which could have any length: all clients in the channel load it.
  const char* isSystem = a_call.Text("systemMessage") == "true" ? "true" : "false";
  const int64_t id =
      a_call.server.AddChatMessage({channel, a_call.Text("playerId"), a_call.Caller().handle, text, isSystem});
  reply.Set("externalMessageId", std::to_string(id));
  return reply;
}

// Leaves a line in the log; the reported message stays in the channel.
Json ReportUser(ServerCall& a_call) {
  a_call.server.Log("reported message " + a_call.Text("externalMessageId"));
  return Json::Object();
}

}  // namespace

void AddChatCalls(GameServer::Calls& a_platform) {
  a_platform["ChatService/getMessages"] = &GetMessages;
  a_platform["ChatService/listChannels"] = &ListChannels;
  a_platform["ChatService/postMessage"] = &PostMessage;
  a_platform["ChatService/reportUser"] = &ReportUser;
}

}  // namespace qorv
