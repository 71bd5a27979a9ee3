#include "services/chat/QorvChat.h"

#include <algorithm>
#include <memory>
#include <set>

#include "client/start/QorvSimClient.h"
#include "foundation/collections/List_Extension.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/QVLocale.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/RecurringWebRequest.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "platform/tasks/Runnable.h"
#include "services/chat/ChannelEntry.h"
#include "services/chat/ChatClient.h"
#include "services/friends/PlayerHandle.h"
#include "services/guild/QorvGuildManager.h"
#include "services/login/LoginInterfaces.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/chat/ChatHUDView.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvChat::GameEventType) {
  QORV_MEMBERS(QorvChat::GameEventType, Generic, GainedToken, TownLevelUp, Promotion);
}
QORV_DESCRIBE(QorvChat::GameEventMessage) {
  QORV_FIELDS(EventType, ColorOverride);
}

QorvChat::GameEventMessage::GameEventMessage() = default;
QorvChat::GameEventMessage::~GameEventMessage() = default;
QorvChat::GameEventMessage::GameEventMessage(const Chat::Message& a_source) {
  FromSystem = a_source.FromSystem;
  Moderated = a_source.Moderated;
  ChannelName = a_source.ChannelName;
  CreateTime = a_source.CreateTime;
  ExternalID = a_source.ExternalID;
  FromCSR = a_source.FromCSR;
}

LogSubSystem& QorvChat::SubSys = LogSubSystem::Create("QorvChat", LogLevel::All);
Event<> QorvChat::OnDirectMessagesUpdated;
Event<> QorvChat::OnChatServiceDisabled;
std::string QorvChat::s_defaultChatChannel;
Ref<Chat::ChannelGroup> QorvChat::s_channels;
DateTime QorvChat::m_lastChatServiceCheckTime;
QorvChat::Messages QorvChat::m_directMessages;

// Never destroyed: polls may still run when the program ends.
QorvChat::Channels& QorvChat::PollingChannels() {
  static Channels& channels = *new Channels;
  return channels;
}

Ref<ChannelEntry> QorvChat::Find(const std::string& a_channel) {
  const auto found = PollingChannels().find(a_channel);
  return found == PollingChannels().end() ? nullptr : found->second;
}

// --- Channels ---

bool QorvChat::Initialized() {
  return s_channels && !s_defaultChatChannel.empty();
}
const std::vector<Chat::ChannelGroup::PublicChannelSet>* QorvChat::PublicChannels() {
  return s_channels ? &s_channels->PublicChannelSets : nullptr;
}

bool QorvChat::IsPublicChannel(const std::string& a_channelName) {
  if (!s_channels) return false;
  return std::ranges::any_of(s_channels->PublicChannelSets, [&](const Chat::ChannelGroup::PublicChannelSet& a_set) {
    return std::ranges::any_of(a_set.Channels, [&](const auto& a_channel) { return a_channel.first == a_channelName; });
  });
}

bool QorvChat::HasPlayerDataInfo() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info;
}
std::string QorvChat::ActiveChannel() {
  return HasPlayerDataInfo() ? PlayerData::Current()->Info->ActiveChatChannel : std::string();
}
void QorvChat::SetActiveChannel(const std::string& a_channel) {
  if (!HasPlayerDataInfo()) return;
  PlayerData::Current()->Info->ActiveChatChannel = a_channel;
  const auto action = New<SetActiveChatChannelAction>();
  action->m_channelName = a_channel;
  ServerActionManager::SendAction(action);
}

void QorvChat::GetDefaultChatChannel(std::function<void(const std::string&)> a_onReceivedChannel) {
  if (!a_onReceivedChannel) return;
  if (!s_defaultChatChannel.empty()) return a_onReceivedChannel(s_defaultChatChannel);
  Runnable::Run(InitChatCR(std::move(a_onReceivedChannel)), "InitChat");
}

Routine QorvChat::InitChatCR(std::function<void(const std::string&)> a_onReceivedChannel) {
  while (!ClientConfig::Get().IsInitialized()) co_await NextFrame();
  if (s_channels) {
    InitChatCallback(true, 0, s_channels, a_onReceivedChannel);
    co_return;
  }
  Chat::Client::Get().GetChannelListing(
      [a_onReceivedChannel](bool a_success, int32_t a_status, Ref<Chat::ChannelGroup> a_channels) {
        InitChatCallback(a_success, a_status, std::move(a_channels), a_onReceivedChannel);
      });
}

static Routine RetryInitChatCR(std::function<void(const std::string&)> a_onReceivedChannel) {
  const int32_t account = Account::Number();
  co_await RealSeconds(30);
  if (!Account::HasChangedSince(account)) QorvChat::GetDefaultChatChannel(std::move(a_onReceivedChannel));
}

// If there is no valid list, requests it again later, because the guild chat and token requests depend on it.
void QorvChat::InitChatCallback(bool a_success, int32_t a_status, Ref<Chat::ChannelGroup> a_channels,
                                const std::function<void(const std::string&)>& a_onReceivedChannel) {
  if (!a_success || !a_channels) {
    constexpr const char* c_retry = "RetryInitChat";
    static std::set<int32_t> s_reported;  // errors that the player has seen; retries do not show them again
    const bool isDisabled = a_status == static_cast<int32_t>(Chat::Client::ChatError::DISABLED);
    Runnable::Cancel(c_retry);  // the retry of an earlier call
    if (!isDisabled) Runnable::Run(RetryInitChatCR(a_onReceivedChannel), c_retry);
    if (isDisabled || s_reported.insert(a_status).second) HandleChatError(a_status);
    return;
  }
  s_channels = std::move(a_channels);
  s_defaultChatChannel = ChooseChannel();
  if (s_defaultChatChannel.empty()) {
    log::Final(SubSys.Warning() + "The chat service lists no public channel");
    return;
  }
  a_onReceivedChannel(s_defaultChatChannel);
}

// Returns a public channel, if possible in the player's language and not full. Returns an empty string if there are no
// channels.
std::string QorvChat::ChooseChannel() {
  if (!s_channels || s_channels->PublicChannelSets.empty()) return {};
  const auto& sets = s_channels->PublicChannelSets;
  const std::string locale = QVLocale::Get().Name();
  const auto own = std::ranges::find_if(sets, [&](const Chat::ChannelGroup::PublicChannelSet& a_set) {
    return std::ranges::find(a_set.Locales, locale) != a_set.Locales.end();
  });
  const auto& channels = (own == sets.end() ? sets.front() : *own).Channels;
  const QorvSimClient* client = QorvSimClient::Instance();
  const int32_t most = client ? client->MaxUsersPerChatChannel() : 50;
  const auto free = std::ranges::find_if(channels, [most](const auto& a_channel) { return a_channel.second < most; });
  if (free != channels.end()) return free->first;
  return List_Extension::SelectRandom(channels, [](const auto&) { return true; }).first;
}

// --- Polling ---

void QorvChat::PollChannel(const std::string& a_channel, int32_t a_initialChatHistoryMinutes, Receiver a_callback) {
  if (a_channel.empty()) return;
  const bool isPublic = IsPublicChannel(a_channel);
  if (isPublic) SetActiveChannel(a_channel);
  Ref<ChannelEntry> entry = Find(a_channel);
  if (!entry) {
    entry = PollingChannels()[a_channel] = New<ChannelEntry>();
    entry->m_lastChannelTime = isPublic ? TimeUtility::Server() - TimeSpan::FromMinutes(a_initialChatHistoryMinutes)
                                        : TimeUtility::NewTimeFromEpoch();
  }
  if (!entry->m_request) {
    entry->m_request = New<RecurringWebRequest>(
        CHANNEL_POLLING_DELAY * 1000, [a_channel] { return PollChannelCR(a_channel); },
        POLL_CHANNEL_PREFIX + a_channel);
  }
  entry->m_onReceivedMessages = a_callback;
  entry->m_reportedErrors.clear();
  // Before the first response, an empty list would look like an empty channel.
  const bool isKnown = entry->IsLoaded() || !entry->m_messageCache.empty();
  if (isKnown && a_callback) a_callback(entry->m_messageCache);
  if (entry->m_request && !entry->m_request->IsRunning()) entry->m_request->Start();
}

// Must send the request before the first co_await, or responses cannot change the polling interval. If the request is
// cancelled, its callback is destroyed without being called; this expires isWaiting and ends the routine.
Routine QorvChat::PollChannelCR(std::string a_channel) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  // The signed-in account may have no access to the channels of the account whose town is shown.
  if (!entry || Account::ShowsTownOfAnother()) co_return;
  auto waiting = std::make_shared<bool>();
  const std::weak_ptr<bool> isWaiting = waiting;
  Chat::Client::Get().GetMessages(
      a_channel, entry->m_lastChannelTime, std::nullopt, std::nullopt,
      [a_channel, waiting = std::move(waiting)](bool a_success, int32_t a_status, const Messages& a_messages) {
        PollChannelCallback(a_success, a_status, a_messages, a_channel);
      });
  while (!isWaiting.expired()) co_await NextFrame();
}

static void Tell(Ref<LocalizationText> ChatHUDView::* a_text) {
  if (ChatHUDView::HasInstance()) MessageBox::OK(ChatHUDView::Instance()->*a_text);
}

void QorvChat::PollChannelCallback(bool a_success, int32_t a_status, Messages a_messages,
                                   const std::string& a_channel) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  if (!entry) return;                           // the chat was disabled meanwhile
  if (!a_success && !entry->m_request) return;  // polling was shut down meanwhile
  if (!a_success) {
    if (!entry->m_reportedErrors.insert(a_status).second) return;
    const auto handler = entry->m_customErrorHandlers.find(a_status);
    if (handler == entry->m_customErrorHandlers.end() || !handler->second.Has()) return HandleChatError(a_status);
    return Event<>(handler->second).Raise();
  }
  entry->m_reportedErrors.clear();
  if (!s_channels || s_channels->PublicChannelSets.empty()) {
    StopPollingChannel(a_channel, false);
    return Tell(s_channels ? &ChatHUDView::ChatError_ChatUnavailable : &ChatHUDView::ChatError_NotConnected);
  }
  ReadMessages(*entry, a_messages, a_channel);
  entry->CacheNewMessages(a_messages);
  entry->NotifyReceiver(std::move(a_messages));
}

// Passes game events on and removes them from a_messages. Messages of players and token requests remain.
void QorvChat::ReadMessages(ChannelEntry& a_entry, Messages& a_messages, const std::string& a_channel) {
  for (const Ref<Chat::Message>& message : a_messages) {
    if (message->FromSystem) {
      if (message->Text.starts_with('[')) ProcessGameEventMessage(*message, a_channel);
      if (!message->Text.starts_with(SEPARATOR)) message->Text.clear();
    } else if (message->ExternalID.empty()) {
      message->FromSystem = true;
      const auto event = New<GameEventMessage>(*message);
      event->Text = std::exchange(message->Text, {});
      a_entry.SendGameEventMessage(event);
    } else {
      message->Text = DesanitizeMessage(message->Text);
    }
  }
  std::erase_if(a_messages, [](const Ref<Chat::Message>& a_message) {
    return !a_message || (a_message->FromSystem && a_message->Text.empty());
  });
}

bool QorvChat::IsPolled(const std::string& a_channel) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  return entry && entry->m_request;
}

void QorvChat::StopPollingChannel(const std::string& a_channel, bool a_shutdown) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  if (!entry) return;
  if (entry->m_request) entry->m_request->Stop();
  if (!a_shutdown) return;
  entry->m_request = nullptr;
  entry->m_onReceivedMessages = nullptr;
  if (IsPublicChannel(a_channel)) SetActiveChannel("");
}

void QorvChat::ResumePollingChannel(const std::string& a_channel) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  if (entry && entry->m_request && !entry->m_request->IsRunning()) entry->m_request->Start();
}

// Discards all channels when the account changes: their caches treat this player's messages as those of the local
// player.
void QorvChat::Shutdown() {
  for (const auto& [channel, entry] : Channels(PollingChannels())) StopPollingChannel(channel, true);
  PollingChannels().clear();
  s_defaultChatChannel.clear();
  m_directMessages.clear();
}
[[maybe_unused]] static const bool s_subscribed = (Account::OnChanging.Add(&QorvChat::Shutdown), true);

// The hash of a token request ignores its time, so that the local copy and the polled message have the same hash.
int32_t QorvChat::GetMessageHash(const Chat::Message& a_message) {
  if (QorvGuildManager::IsTokenRequestMessage(a_message)) {
    return static_cast<int32_t>(HashAlgorithms::DJBHash(a_message.Text));
  }
  const std::string time = std::to_string(a_message.CreateTime.ToUnixMilliseconds());
  return static_cast<int32_t>(HashAlgorithms::DJBHash(a_message.Text + time));
}

// --- Errors ---

Event<>* QorvChat::ErrorsOf(const std::string& a_channel, int32_t a_status) {
  const Ref<ChannelEntry> entry = Find(a_channel);
  return entry ? &entry->m_customErrorHandlers[a_status] : nullptr;
}

void QorvChat::HandleChatError(int32_t a_statusCode) {
  using enum Chat::Client::ChatError;
  switch (Chat::Client::ChatError(a_statusCode)) {
    case MESSAGE_TOO_LONG:
      return Tell(&ChatHUDView::ChatError_MessageTooLong);
    case INVALID_CHANNEL:
      return Tell(&ChatHUDView::ChatError_InvalidChannel);
    case DISABLED:
      return OnDisabled();
    case DISABLED_CHANNEL:
      return Tell(&ChatHUDView::ChatError_DisabledChannel);
    case TARGET_BLOCKED:
      return Tell(&ChatHUDView::ChatError_Blocked);
    case CANNOT_SEND_TO_SELF:
      return Tell(&ChatHUDView::ChatError_Muted);
    case NOT_CHANNEL_MEMBER:
      return Tell(&ChatHUDView::ChatError_NotChannelMember);
    default:
      return;
  }
}

void QorvChat::OnDisabled() {
  if (s_channels) Tell(&ChatHUDView::ChatError_ChatDisabled);
  for (const auto& [channel, entry] : std::exchange(PollingChannels(), {})) {
    if (entry->m_request) entry->m_request->Stop();
  }
  m_directMessages.clear();
  s_channels = nullptr;
  s_defaultChatChannel.clear();
  m_lastChatServiceCheckTime = TimeUtility::Server();
  OnChatServiceDisabled.Raise();
}

bool QorvChat::ShouldCheckForChatAvailability() {
  if (m_lastChatServiceCheckTime <= TimeUtility::EPOCH_START) return false;
  return TimeUtility::Server() - m_lastChatServiceCheckTime > AVAILABILITY_CHECK_INTERVAL;
}

}  // namespace qorv
