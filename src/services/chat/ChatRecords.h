// What the chat service tells: messages, and the channels that there are.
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
  static Ref<Message> CreateMessageFromJson(const Json& a_record);  // none for what is no message

  bool IsTell() const { return ChannelName.empty(); }  // to the player alone

  std::string Text;
  bool FromSystem = false;  // events of the game, tokens that somebody asks for
  bool Moderated = false;   // not approved
  std::string ChannelName;
  DateTime CreateTime;
  std::string ExternalID;  // only what players write has one
  bool FromCSR = false;    // by the customer service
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
    std::vector<std::pair<std::string, int32_t>> Channels;  // with the number of users; in the service's order
  };
  struct PrivateChannel {
    std::string Channel;
    std::string GuildId;
  };

  // None when any of the sets cannot be read.
  static Ref<ChannelGroup> CreateChannelGroupFromJson(const Json& a_reply);

  std::vector<PublicChannelSet> PublicChannelSets;
  std::vector<PrivateChannel> PrivateChannels;
  std::vector<std::string> UngroupedChannels;
};

}  // namespace Chat
}  // namespace qorv
