#include "net/Account.h"

#include <string>
#include <utility>

#include "net/ports/LoginIDsPort.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

Event<> Account::OnGoes;
Event<> Account::OnCame;

Account::Town Account::ShownTown() {
  // On the way back nobody is signed in for a while, but the other account's token is still there.
  if (IsToBeChosen) return Town::ToBeChosen;
  const std::string player = LoginPort::Get().HandleID();
  const std::string owner = LoginPort::Get().StoredHandleID();
  if (owner.empty() || player == owner) return Town::Own;
  return player.empty() ? Town::OfNobody : Town::OfAnother;
}

// The ids come with the answer to a sign-in, and the player's handle behind them. While he signs in once more he has no
// handle, which is no change.
int32_t Account::Number() {
  static int32_t s_number = 0;
  static std::pair<std::string, std::string> s_ids;
  static std::string s_player;
  std::pair ids(LoginIDsPort::Get().CID(), LoginIDsPort::Get().PID());
  std::string player = LoginPort::Get().HandleID();
  if (player.empty()) player = s_player;
  const bool isFirstHandle = s_player.empty() && s_number > 0;
  if (ids != s_ids || (player != s_player && !isFirstHandle)) ++s_number;
  s_ids = std::move(ids);
  s_player = std::move(player);
  return s_number;
}

}  // namespace qorv
