#include "net/Account.h"

#include <string>
#include <utility>

#include "net/ports/LoginIDsPort.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

Event<> Account::OnChanging;
Event<> Account::OnChanged;

Account::Town Account::ShownTown() {
  // Must be checked first: while the previous account is being restored, no player is signed in, but requests would
  // still send the token of the other account.
  if (IsToBeChosen) return Town::ToBeChosen;
  const std::string player = LoginPort::Get().HandleID();
  const std::string owner = LoginPort::Get().StoredHandleID();
  if (owner.empty() || player == owner) return Town::Own;
  return player.empty() ? Town::OfNobody : Town::OfAnother;
}

// The contact and profile ids are set by the login response, the handle id later. The handle id is empty while the
// player signs in again, which does not count as a change.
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
