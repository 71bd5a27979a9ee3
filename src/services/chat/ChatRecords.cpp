#include "services/chat/ChatRecords.h"

#include "foundation/json/Json.h"
#include "foundation/logging/Guarded.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"

namespace qorv {

QORV_DESCRIBE(Chat::Message) {
  type.Namespace("Platform.Chat");
  QORV_FIELDS(Text, FromSystem, Moderated, ChannelName, CreateTime, ExternalID, FromCSR, Author, AuthorID);
}
QORV_DESCRIBE(Chat::ChannelGroup) {
  type.Namespace("Platform.Chat");
}

}  // namespace qorv

namespace qorv::Chat {

Message::Message() = default;
Message::~Message() = default;

static std::string TextOf(const Json& a_record, std::string_view a_name) {
  return a_record[a_name].AsText().value_or("");
}

Ref<Message> Message::CreateMessageFromJson(const Json& a_record) {
  if (!a_record.IsObject()) return nullptr;
  Ref<Message> message;
  Guarded(nullptr, "reading a chat message", [&] {
    const auto read = New<Message>();
    read->Text = TextOf(a_record, "message");
    read->FromSystem = EqualsIgnoreCase(TextOf(a_record, "systemMessage"), "true");
    read->Moderated = TextOf(a_record, "status") != "Approved";
    read->ChannelName = TextOf(a_record, "channelName");
    read->CreateTime = DateTime::FromUnixMilliseconds(a_record["createTime"].AsInt64().value_or(0));
    if (!read->FromSystem && !TextOf(a_record, "playerId").empty()) {
      read->ExternalID = TextOf(a_record, "externalMessageId");
      read->FromCSR = EqualsIgnoreCase(TextOf(a_record, "qvRepresentitive"), "true");
      read->Author = PlayerHandle::CreateFromJSON(a_record);
      read->AuthorID = read->Author->id();
    }
    message = read;
  });
  return message;
}

static bool ReadSet(const Json& a_record, ChannelGroup::PublicChannelSet& a_set) {
  const Json& locales = a_record["locale"];
  const Json& channels = a_record["channels"];
  if (!locales.IsArray() || !channels.IsObject()) return false;
  a_set.Title = TextOf(a_record, "title");
  a_set.Description = TextOf(a_record, "description");
  for (const Json& locale : locales.Items()) a_set.Locales.push_back(locale.AsText().value_or(""));
  for (const auto& [name, users] : channels.Members()) {
    const std::optional<int32_t> count = users.GetKind() == Json::Kind::Integer ? users.AsInt() : std::nullopt;
    if (!count) return false;
    a_set.Channels.emplace_back(name, *count);
  }
  return true;
}

Ref<ChannelGroup> ChannelGroup::CreateChannelGroupFromJson(const Json& a_reply) {
  const auto group = New<ChannelGroup>();
  for (const Json& record : a_reply["channels"].Items()) {
    if (record.IsObject() && !ReadSet(record, group->PublicChannelSets.emplace_back())) return nullptr;
  }
  for (const Json& record : a_reply["ungroupedChannels"].Items()) {
    if (record.IsObject()) group->UngroupedChannels.push_back(TextOf(record, "channel"));
  }
  for (const Json& record : a_reply["privateChannels"].Items()) {
    if (record.IsObject()) group->PrivateChannels.push_back({TextOf(record, "channel"), TextOf(record, "guildId")});
  }
  return group;
}

}  // namespace qorv::Chat
