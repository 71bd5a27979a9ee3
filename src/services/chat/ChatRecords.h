// Records of the chat service: messages and the list of channels.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class Json;
class PlayerHandle;

namespace Chat {

class Message : public Object {
  QORV_TYPE(Message, Object)
 public:
  Message();
  ~Message() override;
  static Ref<Message> CreateMessageFromJson(const Json& a_record);  // null if the record is invalid

  bool IsTell() const { return ChannelName.empty(); }  // a direct message to the player

  std::string Text;
  bool FromSystem = false;  // for game events and token requests
  bool Moderated = false;   // not approved by the service's moderation
  std::string ChannelName;
  DateTime CreateTime;
  std::string ExternalID;  // empty unless written by a player
  bool FromCSR = false;    // from customer service
  Ref<PlayerHandle> Author;
  std::string AuthorID;
};

class ChannelGroup : public Object {
  QORV_TYPE(ChannelGroup, Object)
 public:
  struct PublicChannelSet {
    std::string Title;
    std::string Description;
    std::vector<std::string> Locales;
    std::vector<std::pair<std::string, int32_t>> Channels;  // names and user counts, in the service's order
  };
  struct PrivateChannel {
    std::string Channel;
    std::string GuildId;
  };

  // Returns null if any set of public channels cannot be read.
  static Ref<ChannelGroup> CreateChannelGroupFromJson(const Json& a_reply);

  std::vector<PublicChannelSet> PublicChannelSets;
  std::vector<PrivateChannel> PrivateChannels;
  std::vector<std::string> UngroupedChannels;
};

}  // namespace Chat
}  // namespace qorv
