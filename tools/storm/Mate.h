// A friend in the same guild, who gives and is given. He needs no client: he asks the server himself.
#pragma once

#include <string>
#include <vector>

#include "Books.h"
#include "Deed.h"
#include "foundation/json/Json.h"
#include "server/LocalServer.h"

namespace qorv {

class Mate {
 public:
  Mate(const LocalServer& a_server, const Books& a_player);

  // What the player needs before his deed.
  void Prepare(Deed a_deed, int a_number);
  // Tokens, once the player asks for them; false as long as he does not.
  bool Give(int a_amount) const;

 private:
  Json Platform(const std::string& a_call, const std::string& a_fields) const;
  Json Game(const std::string& a_call, const std::string& a_cid, const std::string& a_name = "",
            const Json& a_record = {}) const;

  const LocalServer& m_server;
  const std::string m_playerCid;
  const std::string m_player;
  std::string m_cid;
  std::string m_handle;
};

}  // namespace qorv
