// The part of QorvChat that sends messages of players and of the game, and that parses game events.
#include <algorithm>
#include <optional>

#include "engine/routines/Routine.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/text/String_Extension.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "services/chat/ChannelEntry.h"
#include "services/chat/ChatClient.h"
#include "services/chat/QorvChat.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

// --- Messages of players ---

std::string QorvChat::SanitizeMessage(const std::string& a_text) {
  std::string wire;
  for (const char letter : a_text) wire.append(letter == '$' ? 2 : 1, letter);
  return wire;
}
std::string QorvChat::DesanitizeMessage(const std::string& a_text) {
  std::string text;
  for (size_t i = 0; i < a_text.size(); ++i) {
    text += a_text[i];
    if (a_text.compare(i, 2, "$$") == 0) ++i;
  }
  return text;
}

bool QorvChat::CanSendChatMessage(const std::string& a_channel) {
  const Ref<ChannelEntry> entry = Initialized() && !a_channel.empty() ? Find(a_channel) : nullptr;
  return entry && !entry->IsWaitingOnPostedMessage();
}

void QorvChat::SendChatMessage(const std::string& a_channel, const std::string& a_text,
                               const std::function<void()>& a_onFailed) {
  SendMessageInternal(a_channel, SanitizeMessage(a_text), false, a_onFailed);
}

static Ref<Chat::Message> OwnMessage(const std::string& a_channel, const std::string& a_text, const DateTime& a_time) {
  const auto message = New<Chat::Message>();
  message->Text = a_text;
  message->ChannelName = a_channel;
  message->CreateTime = a_time;
  message->AuthorID = QorvUserManager::LocalPlayerHandleID();
  return message;
}

static Routine ThenCR(Routine a_routine, std::function<void()> a_next) {
  co_await Through(std::move(a_routine));
  a_next();
}

// Messages of players are shown as soon as the service has accepted them, those of the game when a poll returns them.
void QorvChat::SendMessageInternal(const std::string& a_channel, const std::string& a_wireText, bool a_isSystem,
                                   const std::function<void()>& a_onFailed) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  if (!entry) return;
  const std::string text = a_isSystem ? a_wireText : DesanitizeMessage(a_wireText);
  const Ref<ChannelEntry::Post> post = entry->AddPost(text);
  const DateTime sendTime = TimeUtility::Server();
  const auto onPosted = [=](bool a_success, int32_t a_status, const std::string&, const Ref<PlayerHandle>&) {
    const bool wasShown = post->isShown;
    const bool isAnswered = a_success || a_status > 0;
    entry->EndPost(post, isAnswered);
    const bool isDisabled = Find(a_channel) != entry;  // the chat was disabled meanwhile
    if (!a_success) {
      HandleChatError(a_status);
      if (!a_onFailed || wasShown || isDisabled) return;
      if (isAnswered) return a_onFailed();
      const auto onPolled = [=] {  // without a response, the message may still have arrived
        if (!post->isShown && Find(a_channel) == entry) a_onFailed();
      };
      Runnable::Run(ThenCR(PollChannelCR(a_channel), onPolled), "CheckPostedMessage");
      return;
    }
    if (isDisabled) return;
    if (a_isSystem) {
      entry->m_lastChannelTime = std::min(entry->m_lastChannelTime, sendTime);
      QorvGuildManager* guilds = QorvGuildManager::IsTokenRequestMessage(text) ? QorvGuildManager::Instance() : nullptr;
      if (guilds) guilds->ForceGuildInfoUpdate();
    } else if (!wasShown) {
      const Ref<Chat::Message> own = OwnMessage(a_channel, text, sendTime);
      entry->PlaceOwnCopy(own);
      entry->CacheMessage(own);  // even if the player has left the channel: he may return
      entry->NotifyReceiver({own});
    }
  };
  Chat::Client::Get().PostMessage(a_channel, "", a_wireText, a_isSystem, onPosted);
}

static std::string GuildChannel() {
  const GuildManager* guilds = GuildManager::Instance();
  return guilds ? guilds->GuildMemberChatChannel() : std::string();
}

static Routine LaterCR(std::function<void()> a_call) {
  co_await Seconds(4);
  a_call();
}

static std::string TokenRequestText(const std::string& a_requestID) {
  return QorvGuildManager::TOKEN_REQUEST_MESSAGE_PREFIX + a_requestID + QorvChat::SEPARATOR;
}

void QorvChat::SendTokenRequestMessage(const std::string& a_requestID) {
  constexpr int c_retries = 3;
  const Ref<ChannelEntry> entry = Find(GuildChannel());
  const std::string text = TokenRequestText(a_requestID);
  if (entry && entry->m_sentTokenRequests.insert(text).second) PostTokenRequest(GuildChannel(), text, c_retries);
}
void QorvChat::RestoreTokenRequestMessage(const std::string& a_requestID) {
  const Ref<ChannelEntry> entry = Find(GuildChannel());
  if (!entry || !entry->IsLoaded()) return;
  const Ref<Chat::Message> message = OwnMessage(GuildChannel(), TokenRequestText(a_requestID), TimeUtility::Server());
  if (!entry->HasHash(GetMessageHash(*message))) SendTokenRequestMessage(a_requestID);
}

// Retries because the guild learns of the request only through this message, and the player cannot make another request
// for hours.
void QorvChat::PostTokenRequest(const std::string& a_channel, const std::string& a_text, int a_retries) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  if (!entry) return;
  const Ref<ChannelEntry::Post> post = entry->AddPost(a_text);
  const auto onPosted = [=](bool a_success, int32_t a_status, const std::string&, const Ref<PlayerHandle>&) {
    const bool wasShown = post->isShown;
    const bool isAnswered = a_success || a_status > 0;
    entry->EndPost(post, isAnswered);
    if (Find(GuildChannel()) != entry) return;  // the player has left the guild
    if (!isAnswered && !wasShown && a_retries > 0) {
      const auto again = [=] {  // without a response, the message may still have arrived
        if (!post->isShown && GuildChannel() == a_channel) PostTokenRequest(a_channel, a_text, a_retries - 1);
      };
      Runnable::Run(LaterCR(again), "PostTokenRequest");
      return;
    }
    if (!isAnswered) entry->m_sentTokenRequests.erase(a_text);  // for RestoreTokenRequestMessage
    if (!a_success) return HandleChatError(a_status);
    if (wasShown) return;
    const Ref<Chat::Message> own = OwnMessage(a_channel, a_text, TimeUtility::Server());
    own->FromSystem = true;
    entry->PlaceOwnCopy(own);
    entry->NotifyReceiver({own});
  };
  Chat::Client::Get().PostMessage(a_channel, "", a_text, true, onPosted);
}

// --- Game events, such as [TownLevelUp|1234|TOWNNAME,Oakham|LEVEL,12] ---

template <class Enum>
static std::string NameOf(Enum a_value) {
  const EnumMember* member = TypeOf<Enum>().FindMember(static_cast<int64_t>(a_value));
  return member ? member->name : std::string();
}
template <class Enum>
static std::optional<Enum> Named(std::string_view a_name) {
  const EnumMember* member = TypeOf<Enum>().FindMember(a_name);
  return member ? std::optional(static_cast<Enum>(member->value)) : std::nullopt;
}

static std::string OwnTownName() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town ? player->Town->TownName : std::string();
}

void QorvChat::SendLevelUpMessage() {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Town || !player->Town->XP) return;
  SendGameEventMessage(ActiveChannel(), GameEventType::TownLevelUp,
                       {{"TOWNNAME", OwnTownName()}, {"LEVEL", std::to_string(player->Town->XP->Level())}});
}

void QorvChat::SendGainedNewCitizenMessage(const UnitTemplate& a_unit) {
  SendGameEventMessage(ActiveChannel(), GameEventType::GainedToken,
                       {{"TOWNNAME", OwnTownName()},
                        {"TOKENNAME", a_unit.DisplayName() ? a_unit.DisplayName()->Text() : ""},
                        {"TOKENRARITY", NameOf(a_unit.Rarity)}});
}
void QorvChat::SendGainedNewTowerMessage(const TowerDataTemplate& a_tower) {
  SendGameEventMessage(ActiveChannel(), GameEventType::GainedToken,
                       {{"TOWNNAME", OwnTownName()},
                        {"TOKENNAME", a_tower.DisplayName ? a_tower.DisplayName->Text() : ""},
                        {"TOKENRARITY", NameOf(a_tower.m_rarity)}});
}
void QorvChat::SendMemberPromotedMessage(const std::string& a_channel, const std::string& a_memberName,
                                         GuildMemberRole a_role) {
  SendGameEventMessage(a_channel, GameEventType::Promotion, {{"MEMBER", a_memberName}, {"RANK", NameOf(a_role)}});
}

void QorvChat::SendGameEventMessage(const std::string& a_channel, GameEventType a_type,
                                    const EventArguments& a_arguments) {
  if (a_channel.empty() || !IsPublicChannel(ActiveChannel()) || OwnTownName().empty()) return;
  std::string text = "[" + NameOf(a_type) + "|" + QorvUserManager::LocalPlayerHandleID() + "|";
  for (const auto& [name, value] : a_arguments) text += name + "," + value + "|";
  text.erase(text.find_last_not_of('|') + 1);
  SendMessageInternal(a_channel, text + "]", true);
}

namespace {

struct GameEvent {
  QorvChat::GameEventType type;
  Ref<MadlibBlock> arguments = New<MadlibBlock>();
  Enums::RARITY rarity = Enums::RARITY::NONE;
};

// Returns the localized name of a guild role, or a_role if it is unknown.
std::string RoleText(const std::string& a_role) {
  const LocSettings& texts = LocSettings::Current();
  const std::optional<GuildMemberRole> role = Named<GuildMemberRole>(a_role);
  if (!role) return a_role;
  LocalizationText* text = *role == GuildMemberRole::MASTER    ? texts.MasterLT()
                           : *role == GuildMemberRole::OFFICER ? texts.OfficerLT()
                                                               : texts.MemberLT();
  return text ? text->Text() : a_role;
}

// Returns nullopt if an argument has no value, or one that is too long for a name: any player could send such a
// message, and it would look like one of the game.
std::optional<GameEvent> ReadEvent(QorvChat::GameEventType a_type, const std::vector<std::string>& a_parts) {
  constexpr size_t c_longestName = 40;
  GameEvent event{.type = a_type};
  for (size_t i = 2; i < a_parts.size(); ++i) {
    const std::vector<std::string> pieces = String_Extension::Split(std::string(a_parts[i]), ",");
    if (pieces.size() < 2 || Utf16Length(pieces[1]) > c_longestName) return std::nullopt;
    const bool isRole = a_type == QorvChat::GameEventType::Promotion && pieces[0] == "RANK";
    // RemoveTags must come first, because chat screens do not recognize escaped tags.
    event.arguments->AddArg(pieces[0], isRole ? RoleText(pieces[1]) : EscapeTags(RemoveTags(pieces[1])));
    if (a_type == QorvChat::GameEventType::GainedToken) {
      event.rarity = Named<Enums::RARITY>(pieces[1]).value_or(Enums::RARITY::NONE);
    }
  }
  return event;
}

Color ColorOf(const GameEvent& a_event) {
  if (a_event.type != QorvChat::GameEventType::GainedToken) return {0, 0, 0, 0};
  const bool isRare = a_event.rarity == Enums::RARITY::EPIC || a_event.rarity == Enums::RARITY::LEGENDARY;
  return isRare ? GameSettings::Tokens().GetRarityColorTint(a_event.rarity)
                : GameSettings::Screens().NegativeMessageColor();
}

}  // namespace

// The event is shown after the user that it is about has loaded. Polls return it again, even if that never happens.
void QorvChat::ProcessGameEventMessage(const Chat::Message& a_message, const std::string& a_channel) {
  if (a_message.Text.size() < 2) return;
  const std::vector<std::string> parts =
      String_Extension::Split(a_message.Text.substr(1, a_message.Text.size() - 2), "|");
  if (parts.size() < 3 || parts[1].empty()) return;
  const std::optional<GameEventType> type = Named<GameEventType>(parts[0]);
  const int32_t sourceHash = GetMessageHash(a_message);
  const Ref<ChannelEntry> known = Find(a_channel);
  if (!type || !known || known->HasHash(sourceHash)) return;
  known->AddHash(sourceHash);
  const auto message = New<GameEventMessage>(a_message);
  message->EventType = *type;
  QorvUserManager::Get().LoadUser(parts[1], [=](IAuthUser& a_user) {
    const std::optional<GameEvent> event = ReadEvent(*type, parts);
    if (!event || Find(a_channel) != known) return;  // the chat may have been disabled meanwhile
    LocalizationText* text = LocSettings::Current().GetQorvGameEventMessage(parts[0]);
    message->Text = text ? text->GetStringWithFormat(*event->arguments) : "";
    message->Subject = InterfaceRef<IAuthUser>(Ref<Object>(dynamic_cast<Object*>(&a_user)), &a_user);
    message->ColorOverride = ColorOf(*event);
    known->SendGameEventMessage(message);
  });
}

}  // namespace qorv
