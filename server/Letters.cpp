/*
 * Keeps the letters parsed from the content folder and counts per player how many of them were
 * sent. SendNext reads this progress and decides whether a letter is due. Message then builds the
 * mail, taking the author's handle from Senders, and the new progress is stored after sending.
 */
#include "server/Letters.h"

#include <algorithm>

#include "foundation/files/Files.h"
#include "server/GameServer.h"

namespace qorv {

Letters::Letters(GameServer& a_server)
    : m_server(a_server),
      m_letters(Json::Parse(Files::Read(a_server.Settings().content + "/server/Letters.json"))["letters"]) {}

std::vector<Player> Letters::Senders() const {
  std::vector<Player> senders;
  for (const Json& letter : m_letters.Items()) {
    const std::string name = letter["from"].AsText().value_or("");
    // Handles count distinct names in order of appearance: authors A, B, A give "writer-1" for A
    // and "writer-2" for B.
    if (std::ranges::find(senders, name, &Player::name) != senders.end()) continue;
    senders.push_back(m_server.SimulatedPlayer(name, "writer-" + std::to_string(senders.size() + 1)));
  }
  return senders;
}

Json Letters::Message(size_t a_index) const {
  const Json& letter = m_letters[a_index];
  const std::vector<Player> senders = Senders();
  Json gift = Json::Object();
  gift.Set(letter["gift"]["itemId"].AsText().value_or(""), letter["gift"]["quantity"]);
  return Json::Object(
      {{"sender", std::ranges::find(senders, letter["from"].AsText().value_or(""), &Player::name)->handle},
       {"subject", letter["subject"]},
       {"body", letter["text"]},
       {"action", Json::Object({{"consumed", Json::Object({{"Gift", false}})}, {"Gift", gift}})}});
}

void Letters::SendNext(const Player& a_player) {
  const Json last = m_server.LoadValue("letter", a_player.cid);
  const int32_t sent = last["sent"].AsInt().value_or(0);
  const auto today = static_cast<double>(m_server.Today());
  // `sent` is also the index of the next letter. A new player has no stored day, so his first
  // letter goes out at once.
  if (last["day"].AsNumber() == today || sent >= static_cast<int32_t>(m_letters.Items().size())) return;
  // The second letter is about the first attack. Without neighbours, nobody attacks.
  const bool wasAttacked = !m_server.LoadValue("attacks", a_player.handle).IsNull();
  if (sent == 1 && m_server.Settings().neighbours && !wasAttacked) return;
  m_server.SendMail(Message(static_cast<size_t>(sent)), a_player.handle);
  // The day is stored only after sending, so a letter held back above can still arrive later the
  // same day.
  m_server.StoreValue("letter", a_player.cid, Json::Object({{"day", today}, {"sent", sent + 1}}));
}

}  // namespace qorv
