/*
 * Maps each action to its name on the command line and to the names of server calls that belong to
 * it. Both are kept in one table whose index is the value of the enum, so a new action needs a row
 * at the same position. Name and Calls read a row by this index, and Parse searches the names and
 * turns the position back into an action.
 */
#include "tools/crash_test/PlayerAction.h"

#include <algorithm>
#include <array>
#include <sstream>
#include <stdexcept>

namespace qorv {

namespace {

struct Row {
  const char* name;
  std::vector<const char*> calls;
};

// In the order of the enum.
const std::array<Row, 13>& Rows() {
  // Static, because Name and Calls return pointers into the table that must stay valid after the
  // call.
  static const std::array<Row, 13> s_rows = {{
      {"money",
       {"verifyPurchase2", "RqCRC", "fulfillOrderV2", "RepPS", "ProcessBatch", "updateBalanceBatch", "LoadPlayerData"}},
      {"gold", {"RqCRC", "RepPS", "ProcessBatch", "updateBalanceBatch", "LoadPlayerData"}},
      {"dust", {"RqCRC", "RepPS", "ProcessBatch", "updateBalanceBatch"}},
      {"safe", {"RqCrCr", "RepPS", "ProcessBatch", "updateBalanceBatch"}},
      {"bundle", {"RqCRC", "RqCrStCr", "RqCrStCrPa", "RepPS", "ProcessBatch"}},
      {"tokens", {"RequestPurchasePvpStoreToken", "ProcessBatch", "updateBalanceBatch"}},
      {"crystal", {"RequestPurchaseDustStoreCrystalSlotItem", "ProcessBatch"}},
      {"meteor", {"RequestPurchaseDustStoreMeteorSlotItem", "ProcessBatch"}},
      {"mail", {"deleteMessage", "RqCRCG", "ProcessBatch"}},
      {"gift", {"collectPendingGifts", "RqCRCG", "ProcessBatch"}},
      {"request", {"MakeTokenRequest", "UpdatePlayerGuildState", "ProcessBatch", "postMessage"}},
      {"donate", {"UpdatePlayerGuildState", "ProcessBatch"}},
      {"idle", {"ProcessBatch"}},
  }};
  return s_rows;
}

}  // namespace

const char* PlayerActions::Name(PlayerAction a_action) {
  return Rows()[static_cast<size_t>(a_action)].name;
}

std::span<const char* const> PlayerActions::Calls(PlayerAction a_action) {
  return Rows()[static_cast<size_t>(a_action)].calls;
}

// An empty list means all actions before Idle, which must therefore stay last in the enum. Idle
// itself has to be named. Repeated names are kept, so a random choice from "gold,gold,mail" takes
// gold twice as often as mail.
std::vector<PlayerAction> PlayerActions::Parse(const std::string& a_list) {
  std::vector<PlayerAction> actions;
  if (a_list.empty()) {
    for (int i = 0; i < static_cast<int>(PlayerAction::Idle); ++i) actions.push_back(static_cast<PlayerAction>(i));
    return actions;
  }
  std::istringstream names(a_list);
  for (std::string name; std::getline(names, name, ',');) {
    const auto row = std::ranges::find(Rows(), name, [](const Row& a_row) { return std::string(a_row.name); });
    if (row == Rows().end()) throw std::invalid_argument("unknown action " + name);
    actions.push_back(static_cast<PlayerAction>(row - Rows().begin()));
  }
  return actions;
}

}  // namespace qorv
