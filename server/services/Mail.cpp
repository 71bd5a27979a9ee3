// The mailbox.
#include "server/GameServer.h"
#include "server/Letters.h"

namespace qorv {

// Member of messages that were sent by players.
static constexpr const char* c_ofPlayer = "isOfPlayer";

void GameServer::SendMail(const Json& a_message, const std::string& a_handle) {
  const Player* receiver = FindByHandle(a_handle);
  if (!receiver || !receiver->IsHuman()) return;
  Json message = a_message;
  if (!message.Find("sender")) message.Set("sender", Letters(*this).Senders().front().handle);
  const JsonMember usual[] = {{"category", ""},  {"unread", "true"},    {"priority", "low"},
                              {"deleteMode", 0}, {"expirationTime", 0}, {"daysUntilExpiration", 30}};
  for (const JsonMember& member : usual) {
    if (!message.Find(member.name)) message.Set(member.name, member.value);
  }
  message.Set("createTime", std::to_string(static_cast<int64_t>(Milliseconds())));
  m_state.Execute("insert into mail (handle, message) values (?, ?)", a_handle, message.ToText());
}

// Older versions sent the mails of Notify, which have no subject, in the name of the first player.
void GameServer::ReplaceSenderOfOldMail() {
  m_state.Execute(
      "update mail set message = json_set(message, '$.sender', ?) "
      "where json_extract(message, '$.sender') = (select handle from players order by id limit 1) "
      "and json_extract(message, '$.subject') = '' and json_extract(message, '$.isOfPlayer') is null",
      Letters(*this).Senders().front().handle);
}

void GameServer::Notify(const std::string& a_handle, const std::string& a_action, const Json& a_payload) {
  const Json action = Json::Object({{"consumed", Json::Object({{a_action, false}})}, {a_action, a_payload}});
  SendMail(Json::Object({{"subject", ""}, {"body", ""}, {"action", action}}), a_handle);
}

// Mails contain items either as members with their amount ("Gift", "currency"), or as a list ("items").
static void AddGoods(const Json& a_payload, std::map<std::string, int64_t>& a_goods) {
  const std::string listed = a_payload["templateId"].AsText().value_or("");
  for (const JsonMember& member : a_payload.Members()) {
    a_goods[member.name == "quantity" ? listed : member.name] += member.value.AsInt64().value_or(0);
  }
  for (const Json& part : a_payload.Items()) AddGoods(part, a_goods);
}
std::map<std::string, int64_t> GameServer::GoodsIn(const Json& a_message) {
  std::map<std::string, int64_t> goods;
  for (const char* action : {"Gift", "currency", "items"}) AddGoods(a_message["action"][action], goods);
  return goods;
}

int64_t GameServer::CountAttached(const Player& a_receiver, const std::string& a_mail, const std::string& a_item) {
  const auto rows =
      m_state.Query("select message from mail where handle = ? and cast(id as text) = ?", a_receiver.handle, a_mail);
  const Json message = rows.empty() ? Json() : Json::Parse(rows[0].Text("message"));
  if (message.IsNull() || message.Find(c_ofPlayer)) throw Refusal("UnknownMail", "Unknown mail " + a_mail + ".");
  return GoodsIn(message)[a_item];
}

namespace {

constexpr int32_t c_unknownReceiver = 212;
constexpr int32_t c_deletedOnOtherDevice = 213;

// Also finds deleted mails, because the client may request their goods afterwards.
DatabaseRow Find(ServerCall& a_call) {
  const auto rows = a_call.server.State().Query("select * from mail where handle = ? and cast(id as text) = ?",
                                                a_call.Caller().handle, a_call.Text("messageKey"));
  if (rows.empty()) throw Refusal(1, "Unknown message " + a_call.Text("messageKey") + ".");
  return rows[0];
}

Json Read(const DatabaseRow& a_row) {
  Json message = Json::Parse(a_row.Text("message"));
  message.Set("messageKey", std::to_string(a_row.Integer("id")));
  return message;
}

void Write(ServerCall& a_call, const DatabaseRow& a_row, const Json& a_message) {
  a_call.server.State().Execute("update mail set message = ? where id = ?", a_message.ToText(), a_row.Integer("id"));
}

Json GetMessages(ServerCall& a_call) {
  Letters(a_call.server).SendNext(a_call.Caller());  // also for players whose game is never closed
  Json messages = Json::Array();
  for (const DatabaseRow& row : a_call.server.State().Query(
           "select * from mail where handle = ? and id not in (select id from deleted_mail) order by id",
           a_call.Caller().handle)) {
    Json message = Read(row);
    const bool isWanted = a_call.Text("showUnreadOnly") != "true" || message["unread"].AsText() == "true";
    if (isWanted) messages.Add(message);
    if (!isWanted || a_call.Text("markAsRead") != "true") continue;
    message.Set("unread", "false");
    Write(a_call, row, message);
  }
  return Json::Object({{"result", messages}});
}

Json GetMessage(ServerCall& a_call) {
  const DatabaseRow row = Find(a_call);
  Json message = Read(row);
  message.Set("unread", "false");
  Write(a_call, row, message);
  return Json::Object({{"result", message}});
}

// Clients process most mails automatically, so players may only send gifts and notifications. The notification about a
// completed purchase can only be sent to oneself.
void CheckActions(ServerCall& a_call, const Json& a_actions) {
  for (const JsonMember& action : a_actions.Members()) {
    if (action.name == "consumed") {
      CheckActions(a_call, action.value);
      continue;
    }
    const bool isToSelf = a_call.Text("recipientAccountIds") == a_call.Caller().handle;
    if (action.name == "Gift" || action.name == "PNContent" || (action.name == "QorvPendingPurchase" && isToSelf))
      continue;
    throw Refusal(1, "Players cannot send the action " + action.name + ".");
  }
}

Json SendMessage(ServerCall& a_call) {
  constexpr size_t c_maxLength = 10000;  // bytes; the receiver loads all letters at once
  if (a_call.Text("data").size() > c_maxLength) throw Refusal(1, "The letter is too long.");
  Json message = a_call.ReadJson("data");
  CheckActions(a_call, message["action"]);
  message.Set("sender", a_call.Caller().handle);
  message.Set(c_ofPlayer, true);
  for (const char* ours : {"category", "unread", "priority", "deleteMode", "expirationTime", "daysUntilExpiration"}) {
    message.Remove(ours);
  }
  const std::string receivers = a_call.Text("recipientAccountIds") + ",";
  for (size_t begin = 0, end; (end = receivers.find(',', begin)) != std::string::npos; begin = end + 1) {
    const std::string handle = receivers.substr(begin, end - begin);
    if (!a_call.server.FindByHandle(handle)) throw Refusal(c_unknownReceiver, "Unknown player " + handle + ".");
    a_call.server.SendMail(message, handle);
  }
  return Json::Object();
}

// Clients collect a mail after they have deleted it, so only one device may do that. It may repeat the call after a
// lost response.
Json DeleteMessage(ServerCall& a_call) {
  constexpr const char* c_deletedBy = "mail deleted by";
  const int64_t id = Find(a_call).Integer("id");
  const std::string device = a_call.server.LoadValue(c_deletedBy, std::to_string(id)).AsText().value_or("");
  if (!device.empty() && device != a_call.device) {
    throw Refusal(c_deletedOnOtherDevice, "Another device of the player has deleted the message.");
  }
  a_call.server.State().Execute("insert or ignore into deleted_mail values (?)", id);
  if (device.empty()) a_call.server.StoreValue(c_deletedBy, std::to_string(id), a_call.device);
  return Json::Object();
}

Json ConfirmAction(ServerCall& a_call) {
  const DatabaseRow row = Find(a_call);
  Json message = Read(row);
  Player::Member(Player::Member(message, "action"), "consumed").Set(a_call.Text("confirm"), true);
  Write(a_call, row, message);
  return Json::Object();
}

}  // namespace

void AddMailCalls(GameServer::Calls& a_platform) {
  a_platform["MailboxService/confirmAction"] = &ConfirmAction;
  a_platform["MailboxService/deleteMessage"] = &DeleteMessage;
  a_platform["MailboxService/getMessage"] = &GetMessage;
  a_platform["MailboxService/getMessagesV2"] = &GetMessages;
  a_platform["MailboxService/sendMessage"] = &SendMessage;
}

}  // namespace qorv
