// Messages that attackers leave for the players they attacked, sent as direct chat messages:
//   $LogID=<battle>$$MessageID=7$p          a predefined message, by its number
//   $LogID=<battle>$$unfiltered=<text>$p    text written by the attacker
//   $LogID=<battle>$<text>                  the same, if the chat service moderates the text
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/TimeUtility.h"
#include "services/chat/ChatClient.h"
#include "services/chat/QorvChat.h"
#include "services/friends/PlayerHandle.h"
#include "ui/base/GameSettings.h"
#include "ui/ranks/PVPMessageSettings.h"

namespace qorv {

void QorvChat::SendNote(const std::string& a_text, const std::string& a_playerID) {
  Chat::Client::Get().PostMessage("", a_playerID, a_text, false, nullptr);
}

void QorvChat::SendPVPMessage(int32_t a_messageID, const std::string& a_playerID, const std::string& a_battleID) {
  SendNote(SEPARATOR + (PVP_MESSAGE_LOG_TOKEN + a_battleID) + SEPARATOR + SEPARATOR + PVP_MESSAGE_ID_TOKEN +
               std::to_string(a_messageID) + SEPARATOR + PVP_MESSAGE_NOT_BLANK_TOKEN,
           a_playerID);
}

void QorvChat::SendPVPMessage(const std::string& a_message, const std::string& a_playerID,
                              const std::string& a_battleID) {
  const bool isFiltered = GameSettings::PVPMessages().UseCleanSpeak();
  const std::string head = SEPARATOR + (PVP_MESSAGE_LOG_TOKEN + a_battleID) + SEPARATOR;
  SendNote(isFiltered
               ? head + a_message
               : head + SEPARATOR + PVP_MESSAGE_UNCLEAN_TOKEN + a_message + SEPARATOR + PVP_MESSAGE_NOT_BLANK_TOKEN,
           a_playerID);
}

void QorvChat::UpdateDirectMessages() {
  const auto onMessages = [account = Account::Number()](bool a_success, int32_t, const Messages& a_messages) {
    if (a_success && !Account::HasChangedSince(account)) m_directMessages = a_messages;
    OnDirectMessagesUpdated.Raise();
  };
  Chat::Client::Get().GetMessages(std::nullopt, std::nullopt, TimeUtility::NewTimeFromEpoch(), std::nullopt,
                                  onMessages);
}

// --- Parsing messages of attackers ---

// Returns the position of the second "$", which ends the battle id, or the length of the text if there is none.
static size_t EndOfHead(const std::string& a_text) {
  const size_t first = a_text.find('$');
  return std::min(first == std::string::npos ? first : a_text.find('$', first + 1), a_text.size());
}

static std::string BattleOf(const std::string& a_text) {
  const size_t token = a_text.find(QorvChat::PVP_MESSAGE_LOG_TOKEN);
  const size_t end = EndOfHead(a_text);
  if (token == std::string::npos || end == a_text.size()) return {};
  const size_t start = token + std::string_view(QorvChat::PVP_MESSAGE_LOG_TOKEN).size();
  return end < start ? std::string() : a_text.substr(start, end - start);
}

// Reads the text after a_token, without the two closing characters "$p". Returns false if the text has no a_token.
static bool ReadAfter(const std::string& a_text, std::string_view a_token, std::string& a_note) {
  const size_t token = a_text.find(a_token);
  if (token == std::string::npos) return false;
  const size_t start = token + a_token.size();
  a_note = a_text.size() < start + 2 ? "" : a_text.substr(start, a_text.size() - start - 2);
  return true;
}

std::string QorvChat::GetPVPMessage(const std::string& a_battleGuid, bool& a_isPreGenerated) {
  for (const Ref<Chat::Message>& message : m_directMessages) {
    const std::string& text = message->Text;
    if (a_battleGuid.empty() || BattleOf(text) != a_battleGuid) continue;
    std::string note;
    a_isPreGenerated = ReadAfter(text, PVP_MESSAGE_ID_TOKEN, note);
    if (a_isPreGenerated || ReadAfter(text, PVP_MESSAGE_UNCLEAN_TOKEN, note)) return note;
    const size_t head = EndOfHead(text);
    return head + 1 < text.size() ? text.substr(head + 1) : text;
  }
  return {};
}

}  // namespace qorv
